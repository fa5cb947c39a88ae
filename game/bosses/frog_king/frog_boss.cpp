/*
 * Runs the frog king's fight as a state machine fed by three sources. Clip events start and end
 * his leaps, onFrame moves and turns him along curves, and onStep opens the fight and counts down
 * his timers. SetState is where a new state gets its timers, clip triggers and hop count. A leap
 * is planned from his present position, followed each frame, and closed by a slam event that makes
 * him solid and vulnerable again. Blows reach him through FrogWeakspot, which lets through only
 * those from behind and hands them to WeakspotHit.
 */
#include "game/bosses/frog_king/frog_boss.h"

#include "engine/core/living.h"
#include "engine/physics/physics.h"
#include "engine/render/particle_system.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/game_node.h"
#include "game/bosses/frog_king/fat_spawner.h"
#include "game/bosses/frog_king/frog_septre.h"
#include "game/bosses/frog_king/frog_tile.h"
#include "game/core/base_key.h"
#include "game/core/game_time.h"
#include "game/effects/temporary_particles.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(FrogBoss, AI_Brain,
          FIELDS(fattyContainer, septre, floorCentre, floorSize, startKey, fightKey, musicControl,
                 pogoRange, maxPogoTime, jumpCurve, smashCurve, impactSlamPrefab, splashPrefab,
                 weakspotBreakPrefab, maceSlamPoint, dripParticles, weakSpot1, weakSpot2, weakSpot3,
                 particleWeak1, particleWeak2, particleWeak3, timeSlowdown, stunnedJumpCurve,
                 stunnedDistanceCurve, maxPogoJumps)
              CALLS(Anim_PrepJump, Anim_StartPogo, Anim_PogoDrop, Anim_PogoSlam, Anim_StartSmash,
                    Anim_MaceSlam))
COMPONENT(FrogWeakspot, Damageable, FIELDS(master))

using RumbleCurve = RumbleShake::RumbleCurve;

void FrogBoss::onStart() {
    AI_Brain::onStart();
    need(*this, control, weakspot, maceSlamPoint, dripParticles, fattyContainer, floorCentre,
         musicControl, septre);
    // Hops look for their target at this height, even when he starts one from deep under water.
    startHeight = object().position().y;
    control->AbsorbCurrentAngle();
}

// --- The fight

bool FrogBoss::isStarted() {
    // Asked every step until the key is open; from then on the key no longer matters.
    if (started) return true;
    if (startKey && startKey->IsLocked()) return false;
    started = true;
    SetState(AIState::PrepJump);
    if (fightKey) fightKey->Unlock();
    return true;
}

void FrogBoss::onStep() {
    constexpr float below = 2;
    if (!isStarted()) return;
    musicControl->PlayFromFrog();
    countDown(timer, Clock::stepTime);
    // splash() is called on every step below this line but acts only on the first. Coming up again
    // rearms it for the next dive.
    if (object().position().y < floorCentre->position().y - below)
        splash();
    else
        didSplash = false;
    if (state == AIState::Idle && timer <= 0) SetState(AIState::PrepJump);
}

// If the base class refuses the change, no timer, trigger or count is touched.
bool FrogBoss::SetState(AIState newState) {
    const AIState before = state;
    if (!AI_Brain::SetState(newState)) return false;
    // Every way out of the slow motion passes here, so the game can't stay slow after it.
    if (before == FlungSlowly) GameTime::Slow(*this, 1);
    logInfo("State: ", enumName(before), " to: ", enumName(newState));
    shine = 0;
    // An offset of 1 puts the light past the end of all laces, so none stays lit halfway when the
    // state changes.
    showShine(1);
    switch (newState) {
        case AIState::Idle: timer = 2; break;
        case AIState::PrepJump:
            trigger("pogo");
            pogoCount = 0;
            break;
        case PrepSmash:
            trigger("smash");
            pogoCount = 0;
            break;
        case AIState::Swim:
            // The two timers overlap on purpose: after 2 seconds a tile is chosen, and at 2.4 he
            // prepares his leap, which leaves the tile about 0.4 seconds of warning.
            timer = 2;
            tileTimer = 2.4f;
            pogoCount = 0;
            break;
        case FlungSlowly:
            // The lace has not snapped yet, so these are the particles of the one just struck.
            for (ParticleSystem& one : living(laceParticles())) one.play();
            break;
        default: break;
    }
    return true;
}

void FrogBoss::onFrame() {
    constexpr float turning = 4, slowTurning = 2.4f;  // shares a second
    switch (state) {
        case AIState::Idle:
        case AIState::PrepJump:
            if (started) shineWeakspot();
            return;
        case PogoHop:
            followHop(jumpCurve);
            turnTo(pogoDiff, turning * Clock::frameTime());
            return;
        case SmashLeap:
            followHop(smashCurve);
            turnTo(pogoCount > 0 ? pogoDiff : wayToPlayer(), slowTurning * Clock::frameTime());
            return;
        case PrepSmash: return turnToPlayer(slowTurning * Clock::frameTime());
        case AIState::Swim: return swim();
        // The flight begins while time is still slow and goes on in Flung. Both states share
        // `submergeTween`, so the change doesn't restart it.
        case FlungSlowly: runSlowMotion(); return fling();
        case Flung: return fling();
        default: return;
    }
}

void FrogBoss::onDisable() {
    AI_Brain::onDisable();
    // He may be switched off or destroyed in the middle of the slow motion, and its slowdown must
    // not outlive him.
    GameTime::Slow(*this, 1);
}

// --- Where he looks

void FrogBoss::turnTo(Vec3 way, float share) {
    constexpr float shortest = 0.1f;
    // A hop on the spot has almost no direction, so he keeps the way he is facing.
    if (length(flat(way)) > shortest) control->UpdateRotation(share, -way, 180);
}

Vec3 FrogBoss::wayToPlayer() const {
    return PlayerGlobal::instance ? flat(toPlayer()) : object().forward();
}

void FrogBoss::turnToPlayer(float share) { turnTo(wayToPlayer(), share); }

// --- Hops

void FrogBoss::Anim_PrepJump() { sound("SwampKingPrepJump"); }
void FrogBoss::Anim_PogoDrop() { sound("SwampKingDrop"); }

void FrogBoss::Anim_StartPogo() {
    // The clip can still send this event after a blow; taking off now would pull him out of the
    // stun.
    if (state == FlungSlowly) return logInfo("POGO WHILE STUNNED EDGE CASE");
    takeOff();
    sound("SwampKingJump");
    planHop();
    logInfo("POGO: ", pogoCount);
    // With maxPogoJumps at 2, planHop counts 1, 2, 3, and the third hop ends the row. The -1 also
    // tells Anim_PogoSlam to play the last bounce.
    if (pogoCount > maxPogoJumps) {
        pogoCount = -1;
        trigger("endpogo");
    }
    SetState(PogoHop);
}

/// In the air nobody reaches him or runs into him.
void FrogBoss::takeOff() {
    constexpr float untilHeLands = 10;
    object().setLayer("Corpses");
    // Ten seconds only need to outlast the hop; land() takes the protection away. Each take-off
    // therefore needs a slam event after it.
    weakspot->SetInvul(untilHeLands);
}

void FrogBoss::planHop() {
    pogoTimer = 0;
    pogoStartPos = object().position();
    pogoDiff = chooseNextNode() - pogoStartPos;
    ++pogoCount;
}

/// Along the rows of the floor, never across them.
Vec3 FrogBoss::chooseNextNode() const {
    constexpr float around = 5, closeBy = 24;
    const Vec3 here = object().position(), way = wayToPlayer();
    // Keeps the longer axis only. For a way of (6, 0, -3) and a pogoRange of 8, he looks for a
    // node 8 units along +x. If both are equal, z wins.
    const Vec3 along = std::abs(way.x) > std::abs(way.z) ? Vec3(way.x, 0, 0) : Vec3(0, 0, way.z);
    const Vec3 near = Vec3(here.x, startHeight, here.z) + unit(along) * pogoRange;
    GameNode* node = GameNode::GrabNode(near, around, false);
    if (!node) {
        logInfo("Panic, get nearby node");
        node = GameNode::GrabClosestNode(here, closeBy);
    }
    // Without any node he hops on the spot.
    return node ? node->GetPosition() : here;
}

void FrogBoss::followHop(const Curve& curve) {
    if (pogoTimer >= 1) return;
    // The timer is a share of the hop, clamped so that the curve is read at exactly 1. Arriving
    // changes no state; the clip's slam event does that.
    pogoTimer = std::min(pogoTimer + Clock::frameTime() / maxPogoTime, 1.0f);
    object().setPosition(pogoStartPos + pogoDiff * curve(pogoTimer));
}

void FrogBoss::land() {
    object().setLayer("Enemy");
    weakspot->SetInvul(0);
}

void FrogBoss::Anim_PogoSlam() {
    land();
    ScreenShake::ShakeXY(5, 20, 12, 0);
    rumbleFrom(object().position(), 0.8f, 0.2f, rumbleRange, RumbleCurve::Fast);
    spawn(impactSlamPrefab, object().position(), fromEuler({-90, 0, 0}));
    sound(pogoCount <= 0 ? "SwampKingLastBounce" : "SwampKingPogoBounce");
    breakTileBelow();
}

void FrogBoss::breakTileBelow() const {
    // Starts one unit above his feet so the floor he stands on isn't missed, and asks for "World"
    // alone so his own body isn't in the way.
    const auto hit = physics::ray(object().position() + axis::up, -axis::up, physics::endless,
                                  LayerMask::of({"World"}));
    FrogTile* tile = hit ? hit->collider->object().get<FrogTile>() : nullptr;
    if (!tile) return;
    logInfo("HIT A TILE");
    const Vec3 there = tile->object().position();
    tile->ReceiveDamage({.from = there, .type = Damageable::DamageType::Explosion});
}

void FrogBoss::Anim_MaceSlam() {
    land();
    ScreenShake::ShakeXY(8, 40, 16, 0);
    rumbleFrom(object().position(), 0.8f, 0.25f, rumbleRange, RumbleCurve::Slow);
    spawn(impactSlamPrefab, maceSlamPoint->position(), fromEuler({-90, 0, 0}));
    const Vec3 here = object().position();
    septre->ReceiveDamage({.from = here});
    // Begins the two seconds of rest in which his back can be struck, before the next row of hops.
    SetState(AIState::Idle);
    sound("SwampKingScepterSlam");
}

// --- The blow on his back

bool FrogWeakspot::CanHit(Vec3 origin, DamageType type) {
    constexpr float behind = -0.1f;
    if (!master) return false;
    const SceneObject& king = master->object();
    // Straight behind him gives -1 and straight beside him 0, which is refused. The blow must come
    // from more than about 96 degrees off his forward direction.
    return dot(unit(origin - king.position()), king.forward()) < behind &&
           Damageable::CanHit(origin, type);
}

bool FrogWeakspot::ReceiveDamage(const Hit& hit) {
    // This also guards `master` below, since CanHit refuses when there is none.
    if (!CanHit(hit.from, hit.type)) return false;  // only blades ask before
    Damageable::ReceiveDamage(hit);
    master->WeakspotHit();
    return true;
}
