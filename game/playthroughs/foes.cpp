#include "game/playthroughs/foes.h"

#include <array>
#include <map>
#include <span>

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/render/line_renderer.h"
#include "game/actors/damageable_variants.h"
#include "game/actors/hit_back_projectile.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"
#include "game/bosses/flower_boss/vine_tentacle.h"
#include "game/bosses/forest_mother/damageable_vine.h"
#include "game/bosses/knight/laser_beam.h"
#include "game/bosses/lord_of_doors/bullknocker.h"
#include "game/bosses/lord_of_doors/lord_boss.h"
#include "game/bosses/lord_of_doors/lord_roller.h"
#include "game/bosses/lord_of_doors/mega_sphere.h"
#include "game/bosses/old_crow/crow_dash_line.h"
#include "game/bosses/old_crow/old_crow_boss.h"
#include "game/bosses/old_crow/tiny_crow.h"
#include "game/bosses/redeemer/redeemer_laser.h"
#include "game/bosses/redeemer/redeemer_missile.h"
#include "game/bosses/silent_servant/ai_silent_servant.h"
#include "game/world/objects/pots/hurl_pot.h"

namespace foes {
namespace {

using State = AI_Brain::AIState;

/// What is seen of somebody: his state, and that of his animator.
using Motion = std::pair<State, std::string>;

/// Who knows his left fist knows his right one, and the blow back after a blow.
Motion eitherHand(State state, std::string clip) {
    constexpr std::string_view left = "Left", right = "Right", slashBack = "SlashBack";
    if (const std::size_t at = clip.find(left); at != std::string::npos)
        clip.replace(at, left.size(), right);
    if (clip == slashBack) clip = "Slash";
    return {state == State::SlamLeft ? State::SlamRight : state, std::move(clip)};
}

/// What somebody does, and for how many seconds he has done it.
struct Deed {
    Motion motion;
    float since = 0;
    Vec3 place{0}, velocity{0};
    Vec3 lately{0};      // where he was a moment ago
    Motion before = {};  // what led to it, and how long that took
    float beforeTook = 0;
    float clipTime = 0;  // of the animator's state; it falls when he does the same once more

    /// A frame later.
    Deed after(const AI_Brain& brain) const {
        const float time = Clock::frameTime();
        Deed now = of(brain);
        const bool goesOn = now.motion == motion && now.clipTime >= clipTime;
        // A brain and its animator don't always change in the same frame.
        constexpr float blink = 0.07f;  // seconds
        const bool hasBegun = !goesOn && since > blink;
        now.before = hasBegun ? motion : before;
        now.beforeTook = hasBegun ? since : beforeTook;
        if (goesOn) now.since = since + time;
        // Bodies move in steps: between two of them they seem to stand.
        constexpr float glance = 0.06f;  // seconds
        if (time > 0)
            now.velocity =
                blend(velocity, flat(now.place - place) / time, std::min(time / glance, 1.0f));
        constexpr float moment = 0.4f;  // seconds
        now.lately = blend(lately, now.place, time / moment);
        return now;
    }
    static Deed of(const AI_Brain& brain) {
        return {.motion = eitherHand(brain.GetState(),
                                     std::string(brain.anim ? brain.anim->currentState() : "")),
                .place = brain.object().position(),
                .lately = brain.object().position(),
                .clipTime = brain.anim ? brain.anim->stateTime() : 0};
    }
};
std::map<const AI_Brain*, Deed> deeds;

/// So many seconds after one of a kind has begun a motion his blow lands, so far from him.
struct Lesson {
    float after;
    float reach;
};
std::map<std::pair<std::string, Motion>, std::vector<Lesson>> lessons;

/// Of whom the player knows nothing yet. Bosses, who never sleep, use the states in their own way.
std::vector<Lesson> usualBlows(const AI_Brain& brain, State state) {
    if (!brain.cullAtRange) return {};
    if (state == State::Attack) return {{0.6f, 3.5f}};
    if (state == State::PrepAttack) return {{0.95f, 6.5f}};
    if (state == State::JumpSlam) return {{0.95f, 7.5f}};
    return {};
}

/// Some never die, and leave instead; a few fight on without health.
bool isInFight(const Ref<AI_Brain>& brain) {
    if (!brain || !brain->object().isOnInScene()) return false;
    const State state = brain->GetState();
    return state == State::LastStand1 || state == State::LastStand2 ||
           (brain->IsAlive() && state != State::Dead);
}

bool isAwake(const AI_Brain& brain) {
    const State state = brain.GetState();
    return state != State::Idle && state != State::Patrol;
}

bool isSeen(const AI_Brain& brain) {
    const Vec3 eyes = PlayerGlobal::instance->object().position() + axis::up;
    return !physics::lineBlocked(eyes, brain.object().position() + axis::up,
                                 LayerMask::of({"World"}));
}

/// What circles somebody or flies past isn't one of his blows.
bool isShotNear(Vec3 here) {
    constexpr float near = 1.2f;
    std::array<physics::Hit, 8> hits;
    const std::size_t count = physics::sphereOverlap(
        here + axis::up, near, hits, LayerMask::of({"EnemyBullets", "PassingShots"}));
    return std::ranges::any_of(std::span(hits.data(), count), [](const physics::Hit& hit) {
        return !hit.collider->object().getInParents<AI_Brain>();
    });
}

/// From whoever stands nearest to the player, who has just been hurt.
void learn(Vec3 here) {
    constexpr float farthest = 6;  // what comes from farther away is a shot
    constexpr float same = 0.22f;  // seconds
    if (isShotNear(here)) return;
    const AI_Brain* by = nearest(here, farthest);
    const auto deed = deeds.find(by);
    if (deed == deeds.end()) return;
    // A blow at the beginning of something was seen coming before it.
    constexpr float atOnce = 0.16f;  // seconds; too late to roll
    const bool isFromBefore = deed->second.since < atOnce && deed->second.beforeTook > atOnce;
    const float since = deed->second.since + (isFromBefore ? deed->second.beforeTook : 0);
    const Motion& motion = isFromBefore ? deed->second.before : deed->second.motion;
    // Who leaps at him reaches farther than his arms.
    const float away = std::max(length(flat(by->object().position() - here)),
                                length(flat(deed->second.lately - here)));
    std::vector<Lesson>& known = lessons[{by->object().name, motion}];
    for (Lesson& lesson : known) {
        if (std::abs(lesson.after - since) > same) continue;
        lesson = {std::min(lesson.after, since), std::max(lesson.reach, away)};
        return;
    }
    known.push_back({since, away});
}

}  // namespace

void watch() {
    std::map<const AI_Brain*, Deed> now;
    for (const Ref<AI_Brain>& brain : AI_Brain::brainList) {
        if (!isInFight(brain)) continue;
        const auto before = deeds.find(brain.get());
        now[brain.get()] = before == deeds.end() ? Deed::of(*brain) : before->second.after(*brain);
    }
    deeds = std::move(now);

    static int health = 0;
    const int healthNow = PlayerGlobal::instance->GetHealth();
    if (healthNow < std::exchange(health, healthNow))
        learn(PlayerGlobal::instance->object().position());
}

int countLessons() {
    int count = 0;
    for (const auto& [motion, blows] : lessons) count += int(blows.size());
    return count;
}

bool isOpponent(const AI_Brain& brain) { return isAwake(brain) || isSeen(brain); }

AI_Brain* nearest(Vec3 from, float range, std::string_view name) {
    AI_Brain* nearest = nullptr;
    for (const Ref<AI_Brain>& brain : AI_Brain::brainList) {
        if (!isInFight(brain)) continue;
        if (name.empty() ? !isOpponent(*brain) : brain->object().name != name) continue;
        const float away = distance(brain->object().position(), from);
        if (away >= range) continue;
        range = away;
        nearest = brain.get();
    }
    return nearest;
}

bool isSomebodyAway() {
    for (const LodRoller* lord : world().all<LodRoller>())  // rolled up, he has no brain
        if (lord->object().isOnInScene()) return true;
    return std::ranges::any_of(AI_Brain::brainList, [](const Ref<AI_Brain>& brain) {
        if (!isInFight(brain)) return false;
        const State state = brain->GetState();  // gone, or high above before he comes down
        return state == State::Teleport || state == State::MegaDashAtPlayer;
    });
}

bool isSomebodyComing(Vec3 here) {
    constexpr float near = 6.5f, floor = 1.5f;
    return std::ranges::any_of(AI_Brain::brainList, [&](const Ref<AI_Brain>& brain) {
        if (!isInFight(brain)) return false;
        const Vec3 way = brain->object().position() - here;
        return length(flat(way)) < near && std::abs(way.y) < floor && isAwake(*brain) &&
               brain->GetState() != State::Defend && isSeen(*brain);
    });
}

/// In how many seconds somebody runs into the player there.
static float meetsIn(const Deed& deed, Vec3 here) {
    constexpr float rush = 9, girth = 2.4f, straight = 0.85f;
    const Vec3 way = flat(here - deed.place);
    const float speed = length(deed.velocity);
    const bool isMeant = speed > rush && dot(deed.velocity / speed, unit(way)) > straight;
    return isMeant ? std::max(length(way) - girth, 0.0f) / speed : Blow{}.landsIn;
}

Blow nextRush(Vec3 here) {
    Blow next;
    for (const auto& [brain, deed] : deeds)
        if (const float left = meetsIn(deed, here); left < next.landsIn) next = {brain, left};
    return next;
}

Blow nextBlow(Vec3 here) {
    constexpr float step = 1.2f;  // that he takes meanwhile
    constexpr float late = 0.02f;
    Blow next = nextRush(here);
    for (const auto& [brain, deed] : deeds) {
        const auto learned = lessons.find({brain->object().name, deed.motion});
        const bool isKnown = learned != lessons.end();
        const float away = length(flat(brain->object().position() - here));
        for (const Lesson& blow :
             isKnown ? learned->second : usualBlows(*brain, deed.motion.first)) {
            const float left = blow.after - deed.since;
            if (left > -late && left < next.landsIn && away < blow.reach + step)
                next = {brain, left};
        }
    }
    return next;
}

Vec3 wayUntilMet(const AI_Brain& somebody, Vec3 here) {
    constexpr float playersSpeed = 6, longest = 1.5f;  // units a second; seconds
    constexpr float slow = 3, near = 4;
    const auto deed = deeds.find(&somebody);
    if (deed == deeds.end() || somebody.cullAtRange) return Vec3(0);
    const Vec3& velocity = deed->second.velocity;
    const float away = length(flat(somebody.object().position() - here));
    if (length(velocity) < slow || away < near) return Vec3(0);
    return velocity * std::min(away / playersSpeed, longest);
}

/// How far a place is from the nearest line along which somebody will come, or where he comes down.
class Distance {
public:
    explicit Distance(Vec3 place) : place{flat(place)} {}
    /// What takes more or less room than usual is as good as so much farther away or nearer.
    void toPlace(const SceneObject* sign, float farther = 0) {
        if (sign && sign->isOnInScene())
            nearest = std::min(nearest, length(place - flat(sign->position())) + farther);
    }
    void toLine(Vec3 from, Vec3 to, float farther = 0) {
        const Vec3 way = flat(to - from), off = place - flat(from);
        if (length(way) < 1) return;
        const Vec3 beside = off - unit(way) * dot(off, unit(way));
        nearest = std::min(nearest, length(beside) + farther);
    }
    void toChain(const SceneObject& owner) {
        const auto* chain = owner.getInChildren<LineRenderer>();
        if (chain && chain->isEnabled() && chain->points.size() >= 2)
            toLine(chain->points.front(), chain->points.back());
    }
    float get() const { return nearest; }

private:
    Vec3 place;
    float nearest = 1e6f;
};

static float awayFromLines(Vec3 place) {
    constexpr float missile = 1.6f, bull = 1.6f, roller = -3;  // he is fast at once
    constexpr float beside = 3;                                // a step off the edge is enough
    Distance distance{place};
    for (const CrowDashLine* line : world().all<CrowDashLine>()) distance.toChain(line->object());
    for (const AI_SilentServant* servant : world().all<AI_SilentServant>())
        distance.toChain(servant->object());
    for (const Bullknocker* door : world().all<Bullknocker>()) {
        const Vec3 from = door->object().position();
        if (door->isTriggered) distance.toLine(from, from + door->object().forward() * 2.0f, bull);
    }
    for (const RedeemerMissile* shot : world().all<RedeemerMissile>())
        distance.toPlace(shot->target.get(), missile);
    for (const LodRoller* lord : world().all<LodRoller>())
        distance.toPlace(&lord->object(), roller);
    for (const LodBoss* lord : world().all<LodBoss>()) distance.toPlace(lord->slamTarget.get());
    for (const MegaSphere* sphere : world().all<MegaSphere>())
        distance.toPlace(&sphere->object(), beside - sphere->maxRadius);
    for (const OldCrowBoss* crow : world().all<OldCrowBoss>())
        distance.toPlace(crow->landingSign.get());
    return distance.get();
}

Vec3 wayOffLines(Vec3 here) {
    constexpr float near = 3.8f, steps[] = {2, 4}, between = 30;
    float farthest = awayFromLines(here);
    Vec3 best{0};
    if (farthest > near) return best;
    for (const float step : steps)
        for (float angle = 0; angle < 360; angle += between)
            if (const Vec3 way = direction(angle); awayFromLines(here + way * step) > farthest) {
                farthest = awayFromLines(here + way * step);
                best = way;
            }
    return best;
}

Vec3 wayOffPots(Vec3 here) {
    constexpr float near = 2.6f, soon = 7;  // units
    for (const HurlPot* pot : world().all<HurlPot>()) {
        if (distance(pot->object().position(), pot->goal()) > soon) continue;
        const Vec3 way = flat(here - pot->goal());
        if (pot->inAir && length(way) < near) return length(way) > 0.1f ? unit(way) : axis::right;
    }
    return Vec3(0);
}

bool isSpent(const Damageable& limb) {
    if (const auto* segment = limb.object().get<TentacleSegment>())
        return segment->parentTentacle->IsInjured();
    const auto* diversion = limb.object().get<DamageDiversion>();
    const auto* vine = diversion && diversion->target
                           ? diversion->target->object().get<DamageableVine>()
                           : nullptr;
    return vine && vine->broken;
}

/// The end of a laser that runs after the player.
static Vec3 findBeam(Vec3 here, float near) {
    const auto comes = [&](Vec3 end) { return length(flat(here - end)) < near; };
    for (const AccelerationAim* aim : world().all<AccelerationAim>())
        if (!aim->hardTrack && comes(aim->object().position()))
            return unit(flat(here - aim->object().position()));
    for (const RedeemerLaser* laser : world().all<RedeemerLaser>())
        if (laser->active && comes(laser->GetTargetPosition()))
            return unit(flat(here - laser->GetTargetPosition()));
    return Vec3(0);
}

/// Who has rolled up has no brain, and is as fast as a shot.
static Vec3 findRoller(Vec3 here) {
    constexpr float soon = 0.2f, girth = 2, straight = 0.8f;  // seconds; units
    for (const LodRoller* roller : world().all<LodRoller>()) {
        const auto* body = roller->object().get<Body>();
        if (!body || !roller->object().isOnInScene()) continue;
        const Vec3 way = flat(here - roller->object().position());
        const Vec3 velocity = flat(body->velocity());
        if (length(way) < length(velocity) * soon + girth &&
            dot(unit(way), unit(velocity)) > straight)
            return unit(velocity);
    }
    return Vec3(0);
}

Vec3 wayToReturn(Vec3 here) {
    constexpr float near = 2.4f, slow = 7;
    std::array<physics::Hit, 8> hits;
    const std::size_t count =
        physics::sphereOverlap(here + axis::up, near, hits, LayerMask::of({"EnemyBullets"}));
    for (const physics::Hit& hit : std::span(hits.data(), count)) {
        const SceneObject& shot = hit.collider->object();
        const auto* body = shot.get<Body>();
        const Vec3 way = flat(shot.position() - here);
        if (shot.get<HitBackProjectile>() && body && length(body->velocity()) < slow &&
            dot(body->velocity(), way) < 0)
            return unit(way);
    }
    return Vec3(0);
}

Vec3 findShot(Vec3 here) {
    constexpr float near = 2.6f;
    std::array<physics::Hit, 8> hits;
    const std::size_t count = physics::sphereOverlap(
        here + axis::up, near, hits, LayerMask::of({"EnemyBullets", "PassingShots"}));
    for (const physics::Hit& hit : std::span(hits.data(), count)) {
        if (hit.collider->object().get<TinyCrow>()) continue;  // they only weigh him down
        const auto* shot = hit.collider->object().getInParents<Body>();
        const Vec3 way = shot ? unit(flat(shot->velocity())) : Vec3(0);
        if (dot(way, here - hit.collider->object().position()) > 0) return way;
    }
    const Vec3 beam = findBeam(here, near);
    return beam == Vec3(0) ? findRoller(here) : beam;
}

}  // namespace foes
