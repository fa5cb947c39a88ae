// What a playthrough can have the player do by himself, with the stick and the buttons alone:
//
//     walk 23.5 -17     to a place (x and z)
//     fight 12          until no enemy within so many units is alive; he rolls out of the way of blows
//     fight 12 25 Yeti  the same for at most so many seconds, and only the one of this name
//     strike Ogre 10    until he is stunned or dead, for ten seconds at most
//     stab Ogre 10      the same from behind
#include <algorithm>
#include <array>
#include <deque>
#include <map>
#include <optional>
#include <span>

#include "engine/app/playthrough.h"
#include "engine/input/scripted_input.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"

namespace {

using Words = Playthrough::Words;

float number(const Words& words, std::size_t index) {
    return words.size() > index ? std::strtof(words[index].c_str(), nullptr) : 0;
}

/// As seen from the camera, "up" is away from it.
void steer(Vec3 way) {
    const Camera* camera = PlayerGlobal::GetCamera();
    if (!camera) return;
    const Vec3 ahead = unit(flat(camera->object().forward()));
    const Vec3 right{ahead.z, 0, -ahead.x};
    Playthrough::hands().setStick(Stick::left, {dot(way, right), dot(way, ahead)});
}

/// The next corner on the way there, or the goal itself where no path is known.
Vec3 nextCorner(Vec3 here, Vec3 goal) {
    constexpr float lookEvery = 1, passed = 0.5f;
    static std::deque<Vec3> corners;
    static Vec3 askedFor{0};
    static float untilLook = 0;
    if (distance(goal, askedFor) > 1) untilLook = 0;
    if (untilLook <= 0) {
        untilLook = lookEvery;
        askedFor = goal;
        navigation::findPath(*PlayerGlobal::instance, here, goal, [](const NavPath& path) {
            corners.assign(path.points.begin(), path.points.end());
        });
    }
    untilLook -= Clock::frameTime();
    while (!corners.empty() && length(flat(corners.front() - here)) < passed) corners.pop_front();
    if (!corners.empty()) return corners.front();
    return goal;
}

bool walk(const Words& words) {
    constexpr float closeEnough = 0.35f;
    if (!PlayerGlobal::instance) return false;
    const Vec3 here = PlayerGlobal::instance->object().position();
    const Vec3 goal{number(words, 0), here.y, number(words, 1)};
    const bool isThere = length(goal - here) < closeEnough;
    steer(isThere ? Vec3(0) : unit(flat(nextCorner(here, goal) - here)));
    return isThere;
}

/// Some never die, and leave instead.
bool isInFight(const Ref<AI_Brain>& brain) {
    return brain && brain->object().isOnInScene() && brain->IsAlive() &&
           brain->GetState() != AI_Brain::AIState::Dead;
}

/// Without a name any of them.
AI_Brain* nearestEnemy(Vec3 from, float range, std::string_view name = {}) {
    AI_Brain* nearest = nullptr;
    for (const Ref<AI_Brain>& brain : AI_Brain::brainList) {
        if (!isInFight(brain) || (!name.empty() && brain->object().name != name)) continue;
        const float away = distance(brain->object().position(), from);
        if (away >= range) continue;
        range = away;
        nearest = brain.get();
    }
    return nearest;
}

/// Somebody has vanished from a fight and will be back.
bool isSomebodyAway() {
    return std::ranges::any_of(AI_Brain::brainList, [](const Ref<AI_Brain>& brain) {
        return isInFight(brain) && brain->GetState() == AI_Brain::AIState::Teleport;
    });
}

/// Whose blow would reach the player, and how many seconds are left until it lands.
std::map<const AI_Brain*, float> blows;

void watchBlows(Vec3 here) {
    using State = AI_Brain::AIState;
    struct Blow {
        State state;
        float reach;  // with the way he makes meanwhile
        float landsAfter;
    };
    constexpr Blow known[] = {{State::Attack, 3.5f, 0.6f},
                              {State::PrepAttack, 6.5f, 0.95f},
                              {State::JumpSlam, 7.5f, 0.95f}};
    std::map<const AI_Brain*, float> seen;
    for (const Ref<AI_Brain>& brain : AI_Brain::brainList) {
        if (!isInFight(brain)) continue;
        for (const Blow& blow : known) {
            if (brain->GetState() != blow.state) continue;
            const auto before = blows.find(brain.get());
            if (before != blows.end())
                seen[brain.get()] = before->second - Clock::frameTime();
            else if (distance(brain->object().position(), here) < blow.reach)
                seen[brain.get()] = blow.landsAfter;
        }
    }
    blows = std::move(seen);
}

/// Somebody whose blow lands within so many seconds.
const AI_Brain* whoStrikes(float within) {
    for (const auto& [brain, left] : blows)
        if (left > 0 && left < within) return brain;
    return nullptr;
}

/// The way of a shot that is about to hit him; none: zero.
Vec3 findShot(Vec3 here) {
    constexpr float near = 2.6f;
    std::array<physics::Hit, 8> hits;
    const std::size_t count =
        physics::sphereOverlap(here + axis::up, near, hits, LayerMask::of({"EnemyBullets"}));
    for (const physics::Hit& hit : std::span(hits.data(), count)) {
        const auto* shot = hit.collider->object().getInParents<Body>();
        const Vec3 way = shot ? unit(flat(shot->velocity())) : Vec3(0);
        if (dot(way, here - hit.collider->object().position()) > 0) return way;
    }
    return Vec3(0);
}

std::optional<physics::Hit> below(Vec3 place) {
    constexpr float depth = 2;
    return physics::ray(place + axis::up, -axis::up, 1 + depth);
}

bool isWater(Vec3 place) {
    const auto hit = below(place);
    return hit && hit->collider->object().layer() == layers::find("Water");
}

/// Neither a hole nor water.
bool isGround(Vec3 place) { return below(place) && !isWater(place); }

/// His blows carry him along. From the water he draws back, and lets the others come.
bool drawBack(Vec3 here, Vec3 way, float ahead = 2.6f) {
    if (!isWater(here + way * ahead)) return false;
    steer(isWater(here - way * ahead) ? Vec3(0) : -way);
    return true;
}

/// Aside from somebody's way, to the right if there is ground.
void rollAside(Vec3 here, Vec3 way) {
    constexpr float length = 3.5f, forwards = 0.4f;
    const Vec3 aside{way.z, 0, -way.x};
    for (const Vec3& to : {unit(way * forwards + aside), unit(way * forwards - aside), -way, way}) {
        if (!isGround(here + to * length)) continue;
        steer(to);
        Playthrough::hands().tap("Dodge");
        return;
    }
}

bool fight(const Words& words) {
    constexpr float reach = 2.4f;
    constexpr float afterBlow = 0.35f, afterRoll = 0.55f;  // seconds
    constexpr float rollsBefore = 0.25f;                   // seconds before a blow lands
    static float busy = 0;
    if (!PlayerGlobal::instance) return false;
    const Vec3 here = PlayerGlobal::instance->object().position();
    const std::string_view name = words.size() > 2 ? words[2] : std::string_view();
    const AI_Brain* enemy = nearestEnemy(here, number(words, 0), name);
    if (!enemy) {
        steer(Vec3(0));
        return !isSomebodyAway();
    }
    watchBlows(here);
    if (busy > 0 && !countDown(busy, Clock::frameTime())) return false;
    if (const AI_Brain* blow = whoStrikes(rollsBefore)) {
        const Vec3 towards = unit(flat(blow->object().position() - here));
        rollAside(here, towards);
        busy = afterRoll;
        return false;
    }
    if (const Vec3 shot = findShot(here); shot != Vec3(0)) {
        rollAside(here, -shot);
        busy = afterRoll;
        return false;
    }
    const Vec3 way = flat(enemy->object().position() - here);
    const Vec3 next = unit(flat(nextCorner(here, here + way) - here));
    if (drawBack(here, next)) return false;
    steer(next);
    if (length(way) > reach || whoStrikes(1)) return false;
    Playthrough::hands().tap("Attack");
    busy = afterBlow;
    return false;
}

/// From the middle of somebody to where a blow still meets him.
float reachOf(const AI_Brain& enemy) {
    constexpr float usual = 2.4f, beyondHisSide = 1.4f;
    const auto* body = enemy.object().get<SphereCollider>();
    return std::max(usual, body ? body->radius + beyondHisSide : 0);
}

/// Somebody leaps about, or is in the water.
bool isAway(const AI_Brain& enemy) {
    using State = AI_Brain::AIState;
    const State state = enemy.GetState();
    return state == State::JumpSlam || state == State::TeleportOut || state == State::Jump ||
           !isGround(enemy.object().position());
}

/// Never long in one place, never into the water, uphill where the ground is tilted, and not far from
/// somebody.
void roam(Vec3 here, Vec3 away) {
    constexpr float tilted = 0.15f, farthest = 8;
    const auto isFree = [&](Vec3 to) {
        return isGround(here + to * 1.3f) && isGround(here + to * 2.6f);
    };
    static Vec3 way = axis::forward;
    const auto floor = physics::ray(here + axis::up, -axis::up, 2, LayerMask::of({"World"}));
    if (const Vec3 downhill = floor ? flat(floor->normal) : Vec3(0); length(downhill) > tilted)
        return steer(unit(-downhill));
    if (length(away) > farthest && isFree(-unit(away))) way = -unit(away);
    for (int turns = 0; turns < 4 && !isFree(way); ++turns) way = {way.z, 0, -way.x};
    steer(isFree(way) ? way : Vec3(0));
}

/// Where a blow meets somebody, or the way around him to there.
Vec3 placeToStrike(const AI_Brain& enemy, Vec3 away, bool fromBehind) {
    constexpr float around = 1;
    const SceneObject& him = enemy.object();
    const float reach = reachOf(enemy);
    if (!fromBehind) return him.position() + unit(away) * reach;
    if (dot(away, him.forward()) < 0) return him.position() - him.forward() * reach;
    return him.position() +
           him.right() * (dot(away, him.right()) > 0 ? 1.0f : -1.0f) * (reach + around);
}

/// Where no path leads, as on rafts.
bool strikeStraight(const Words& words, bool fromBehind) {
    constexpr float closeEnough = 0.7f, ahead = 1.3f;
    constexpr float pause = 0.4f;  // seconds between two blows
    static float busy = 0, passed = 0;
    if (!PlayerGlobal::instance) return false;
    const Vec3 here = PlayerGlobal::instance->object().position();
    constexpr float anywhere = 1e6f;
    const AI_Brain* enemy = words.empty() ? nullptr : nearestEnemy(here, anywhere, words[0]);
    passed += Clock::frameTime();
    countDown(busy, Clock::frameTime());
    if (!enemy || enemy->GetState() == AI_Brain::AIState::Stunned || passed > number(words, 1)) {
        passed = 0;
        steer(Vec3(0));
        return true;
    }
    const Vec3 away = flat(here - enemy->object().position());
    if (isAway(*enemy)) return roam(here, away), false;
    const bool isWrongSide = fromBehind && dot(away, enemy->object().forward()) > 0;
    const Vec3 way = flat(placeToStrike(*enemy, away, fromBehind) - here);
    if (isWrongSide || length(way) > closeEnough) {
        if (!drawBack(here, unit(way), ahead)) steer(unit(way));
        return false;
    }
    steer(unit(-away));
    if (busy > 0) return false;
    Playthrough::hands().tap("Attack");
    busy = pause;
    return false;
}

bool strike(const Words& words) { return strikeStraight(words, false); }
bool stab(const Words& words) { return strikeStraight(words, true); }

bool fightForAWhile(const Words& words) {
    constexpr float noEnd = 1e6f;
    static float left = 0;
    if (left <= 0) left = words.size() > 1 ? number(words, 1) : noEnd;
    if (!fight(words) && !countDown(left, Clock::frameTime())) return false;
    left = 0;
    steer(Vec3(0));
    return true;
}

[[maybe_unused]] const bool tasksTold = [] {
    Playthrough::addTask("walk", walk);
    Playthrough::addTask("fight", fightForAWhile);
    Playthrough::addTask("strike", strike);
    Playthrough::addTask("stab", stab);
    return true;
}();

}  // namespace
