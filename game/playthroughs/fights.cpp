// How the player of a playthrough fights: `fight`, `strike`, `stab` (docs/playthroughs.md).
#include "game/playthroughs/fights.h"

#include <array>
#include <map>
#include <span>

#include "engine/core/living.h"
#include "engine/physics/physics.h"
#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"
#include "game/bosses/witch/witch_boss.h"
#include "game/bosses/witch/witch_pot_party.h"
#include "game/playthroughs/foes.h"
#include "game/playthroughs/frog_floor.h"
#include "game/world/objects/pots/pot.h"

namespace scripted {
namespace {

// --- Whom he strikes

struct Target {
    Damageable* who = nullptr;
    Vec3 at{0};  // his nearest point
    float away = 1e6f;
};

/// Who can't be reached, or takes his blows without harm, is left alone for a while.
class Patience {
public:
    bool isLostWith(const Damageable& who) const {
        const auto one = tried.find(&who);
        return one != tried.end() && one->second.until > Clock::time();
    }
    void spend(const Damageable& who, float seconds) {
        constexpr float most = 4, leavesHim = 7;  // seconds
        Tries& tries = tried[&who];
        if (tries.health != who.currentHealth) tries = {who.currentHealth};
        tries.spent += seconds;
        if (tries.spent > most) tries = {who.currentHealth, 0, Clock::time() + leavesHim};
    }

private:
    struct Tries {
        float health = -1;
        float spent = 0;
        float until = 0;
    };
    std::map<const Damageable*, Tries> tried;
} patience;

/// Some hurt whoever is near, always. After a while without a blow of his own he strikes all the same.
class Courage {
public:
    /// Asked before each move.
    bool isUp() {
        constexpr float waitsFor = 4, restsFor = 2;  // seconds
        const float now = Clock::time();
        if (now > std::exchange(lastMove, now) + restsFor) lastBlow = now;  // a new fight
        return now > lastBlow + waitsFor;
    }
    void struck() { lastBlow = Clock::time(); }

private:
    float lastMove = 0, lastBlow = 0;
} courage;

/// The nearest enemy whom a blow can reach from the player's floor, and hurt.
Target findTarget(const Arena& arena) {
    constexpr float above = 1.9f, below = 1.2f, hip = 0.8f, soon = 0.25f, near = 4;
    static std::array<physics::Hit, 200> found;
    const std::size_t count =
        physics::sphereOverlap(arena.middle, arena.range, found, LayerMask::of({"Enemy"}));
    Target best;
    for (const physics::Hit& hit : std::span(found.data(), count)) {
        Damageable* who = Damageable::of(hit.collider.get());
        if (!who || !who->isEnabled() || !who->IsAlive() || who->invulTimer > soon) continue;
        if (PlayerGlobal::instance->IsDamageablePlayer(who) || patience.isLostWith(*who)) continue;
        if (arena.dodges && foes::isSpent(*who)) continue;
        const Vec3 at = hit.collider->closestPoint(here() + axis::up * hip);
        if (at.y > here().y + above || at.y < here().y - below) continue;
        const float away = length(flat(at - here()));
        const auto* brain = who->object().getInParents<AI_Brain>();
        if (!brain || away >= best.away || !foes::isOpponent(*brain)) continue;
        if (away < near || arena.name.empty() || brain->object().name == arena.name)
            best = {who, at, away};
    }
    return best;
}

/// The pots among which the witch hides run in a ring, as fast as he does. Which one is hers isn't to be
/// seen: he waits on their way, and strikes at each that comes.
Routine strikePots(const WitchPotParty& ring) {
    constexpr float inside = 1, there = 0.6f, reach = 1.9f;
    constexpr float ahead = 1.5f;      // a pot is that much farther when the blow lands
    constexpr float blowTakes = 0.3f;  // seconds
    const Vec3 middle = ring.roomCenter->position(), way = flat(here() - middle);
    const Vec3 goal = middle + unit(way) * (ring.radius - inside) - here();
    steer(length(flat(goal)) > there ? unit(flat(goal)) : Vec3(0));
    for (Pot& pot : living(ring.potList)) {
        if (pot.smashed) continue;
        const Vec3 place = pot.object().position();
        const Vec3 at = place + unit(cross(axis::up, flat(place - middle))) * ahead;
        if (length(flat(at - here())) > reach) continue;
        steer(unit(flat(at - here())));
        press("Attack");
        co_await pause(blowTakes);
        co_return;
    }
    co_await frame();
}

// --- How he moves

/// Aside from somebody's way, where there is room.
Routine rollFrom(Vec3 danger) {
    constexpr float length = 4, forwards = 0.2f;
    constexpr float begins = 0.1f, lasts = 0.4f;  // seconds
    const Vec3 way = unit(flat(danger - here()));
    const Vec3 aside{way.z, 0, -way.x};
    for (const Vec3& to :
         {unit(aside - way * forwards), unit(-aside - way * forwards), -way, way}) {
        if (!isFree(to, length)) continue;
        steer(to);
        press("Dodge");
        break;
    }
    co_await pause(begins);
    steer(Vec3(0));
    co_await pause(lasts);
}

/// Around somebody whom nothing hurts now, neither near nor far.
void circle(Vec3 somebody) {
    constexpr float near = 5, far = 9, step = 2;
    static float side = 1;
    const Vec3 away = flat(here() - somebody);
    const float outwards = length(away) < near ? 0.8f : length(away) > far ? -0.6f : 0;
    const auto way = [&] { return unit(Vec3{away.z, 0, -away.x} * side + unit(away) * outwards); };
    if (!isFree(way(), step)) side = -side;
    steer(isFree(way(), step) ? way() : isGround(here() - unit(away)) ? -unit(away) : Vec3(0));
}

/// It brings back the floor below him.
Routine strikeSceptre(Vec3 place) {
    constexpr float reach = 2.2f, blowTakes = 0.4f;
    const Vec3 way = flat(place - here());
    if (length(way) > reach) {
        steer(wayOverTiles(place));
    } else {
        steer(unit(way));
        press("Attack");
        co_await pause(blowTakes);
    }
    co_await frame();
}

/// Whom a servant's fork has slowed taps until he is free.
Routine struggle() {
    constexpr float quick = 0.08f;  // seconds
    steer(Vec3(0));
    press("Attack");
    co_await pause(quick);
}

}  // namespace

Routine makeMove(Arena arena) {
    constexpr float slowed = 0.5f;
    if (arena.dodges && PlayerGlobal::instance->speedMultiplier < slowed) {
        co_await struggle();
        co_return;
    }
    constexpr float reach = 1.9f, ahead = 1.2f;
    constexpr float rollsBefore = 0.15f, strikesBefore = 0.5f;  // seconds before a blow lands
    constexpr float blowTakes = 0.3f, patienceForBlow = 0.8f;
    const foes::Blow blow = !arena.dodges    ? foes::Blow{}
                            : courage.isUp() ? foes::nextRush(here())
                                             : foes::nextBlow(here());
    if (blow.landsIn < rollsBefore) {
        co_await rollFrom(blow.by->object().position());
        co_return;
    }
    if (const Vec3 firm = wayToFirmGround(); arena.dodges && firm != Vec3(0)) {
        steer(firm);
        co_await frame();
        co_return;
    }
    Vec3 aside = foes::wayOffLines(here());
    if (aside == Vec3(0) && !arena.name.empty()) aside = foes::wayOffPots(here());
    if (arena.dodges && aside != Vec3(0)) {
        constexpr float ahead = 1.2f;
        steer(isFree(aside, ahead) ? aside : -aside);
        co_await frame();
        co_return;
    }
    if (const Vec3 way = foes::wayToReturn(here()); arena.dodges && way != Vec3(0)) {
        steer(way);
        press("Attack");
        co_await pause(blowTakes);
        co_return;
    }
    if (const Vec3 shot = foes::findShot(here()); arena.dodges && shot != Vec3(0)) {
        co_await rollFrom(here() - shot);
        co_return;
    }
    const AI_Brain* somebody = foes::nearest(arena.middle, arena.range);
    if (const auto sceptre = somebody && arena.dodges ? findSceptre(*somebody) : std::nullopt) {
        co_await strikeSceptre(*sceptre);
        co_return;
    }
    const Target target = somebody ? findTarget(arena) : Target{};
    if (!somebody) {
        steer(Vec3(0));
    } else if (somebody->GetState() == WitchBoss::InPot &&
               somebody->object().get<WitchPotParty>()) {
        co_await strikePots(*somebody->object().get<WitchPotParty>());
        co_return;
    } else if (!target.who) {
        circle(somebody->object().position());
    } else if (target.away > reach) {
        const Vec3 goal = flat(target.at - here()) + foes::wayUntilMet(*somebody, here());
        const Vec3 way = arena.dodges ? wayOverTiles(here() + goal) : wayTo(here() + goal);
        steer(isGround(here() + way * ahead) ? way : Vec3(0));
        patience.spend(*target.who, Clock::frameTime());
    } else {
        steer(unit(flat(target.at - here())));
        if (blow.landsIn > strikesBefore) {
            press("Attack");
            courage.struck();
            patience.spend(*target.who, patienceForBlow);
            co_await pause(blowTakes);
            co_return;
        }
    }
    co_await frame();
}

namespace {

Routine fight(Words words) {
    constexpr float noEnd = 1e6f;   // seconds
    constexpr float isSure = 2.5f;  // some vanish for a moment, and a next wave may come
    const std::string name = words.size() > 2 ? words[2] : std::string();
    const float end = Clock::unscaledTime() + number(words, 1, noEnd);
    co_await frame();
    const Arena arena{here(), number(words, 0), name};
    for (float lastSeen = Clock::unscaledTime(); Clock::unscaledTime() < end;) {
        if (foes::nearest(arena.middle, arena.range, name) || foes::isSomebodyAway())
            lastSeen = Clock::unscaledTime();
        else if (Clock::unscaledTime() > lastSeen + isSure)
            break;
        co_await makeMove(arena);
    }
    steer(Vec3(0));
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
void roam(Vec3 away) {
    constexpr float tilted = 0.15f, farthest = 8;
    const auto isOpen = [](Vec3 to) {
        return isGround(here() + to * 1.3f) && isGround(here() + to * 2.6f);
    };
    static Vec3 way = axis::forward;
    const auto floor = physics::ray(here() + axis::up, -axis::up, 2, LayerMask::of({"World"}));
    if (const Vec3 downhill = floor ? flat(floor->normal) : Vec3(0); length(downhill) > tilted)
        return steer(unit(-downhill));
    if (length(away) > farthest && isOpen(-unit(away))) way = -unit(away);
    for (int turns = 0; turns < 4 && !isOpen(way); ++turns) way = {way.z, 0, -way.x};
    steer(isOpen(way) ? way : Vec3(0));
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

/// Straight at him, but not into the water: from there he draws back, and lets the other come.
Routine strikeOnce(const AI_Brain& enemy, bool fromBehind) {
    constexpr float closeEnough = 0.7f, ahead = 1.3f;
    constexpr float blowTakes = 0.4f;
    const Vec3 away = flat(here() - enemy.object().position());
    const bool isWrongSide = fromBehind && dot(away, enemy.object().forward()) > 0;
    const Vec3 way = flat(placeToStrike(enemy, away, fromBehind) - here());
    if (isAway(enemy)) {
        roam(away);
    } else if (isWrongSide || length(way) > closeEnough) {
        const Vec3 to = unit(way);
        if (!isWater(here() + to * ahead))
            steer(to);
        else
            steer(isWater(here() - to * ahead) ? Vec3(0) : -to);
    } else {
        steer(unit(-away));
        press("Attack");
        co_await pause(blowTakes);
    }
}

Routine strikeStraight(Words words, bool fromBehind) {
    constexpr float anywhere = 1e6f;
    const std::string name = words.empty() ? std::string() : words[0];
    const float end = Clock::unscaledTime() + number(words, 1);
    co_await frame();
    while (Clock::unscaledTime() < end) {
        const AI_Brain* enemy = foes::nearest(here(), anywhere, name);
        if (!enemy || enemy->GetState() == AI_Brain::AIState::Stunned) break;
        co_await strikeOnce(*enemy, fromBehind);
        co_await frame();
    }
    steer(Vec3(0));
}

Routine strike(Words words) { return strikeStraight(std::move(words), false); }
Routine stab(Words words) { return strikeStraight(std::move(words), true); }

[[maybe_unused]] const bool told = [] {
    Playthrough::addTask("fight", fight);
    Playthrough::addTask("strike", strike);
    Playthrough::addTask("stab", stab);
    return true;
}();

}  // namespace
}  // namespace scripted
