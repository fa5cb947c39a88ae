// How the old crow moves: leaps, dashes, lays his egg, and shoots along the chains.
#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/bosses/old_crow/crow_dash_line.h"
#include "game/bosses/old_crow/old_crow_boss.h"
#include "game/bosses/old_crow/old_crow_egg.h"
#include "game/core/spawn_part.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"

namespace {

// turn() and skid() must agree on this number: the one decides whether another dash is announced,
// the other whether the run is over.
constexpr int dashesInARun = 3;

/// Adds this time's share of the whole, up to 1.
void advance(float& share, float whole) {
    // The cap makes 1 a value that is reached exactly, which the loops and curves here rely on.
    // The whole must be above zero.
    share = std::min(share + Clock::frameTime() / whole, 1.0f);
}

}  // namespace

void OldCrowBoss::turnTo(Vec3 way, float share) { control->UpdateRotation(share, way, 0); }

/// The share is that of a 60th of a second.
void OldCrowBoss::turnGradually(Vec3 way, float share) {
    constexpr float meantForRate = 60;
    // What is left after each 60th is multiplied up over the frame, so the turn doesn't depend on
    // the frame rate. A share of 0.1 over a 30th of a second gives 1 - 0.9 * 0.9 = 0.19. The share
    // must not exceed 1.
    turnTo(way, 1 - std::pow(1 - share, Clock::frameTime() * meantForRate));
}

// --- Leaps

Move OldCrowBoss::leap() {
    constexpr float farAway = 40, aimsUntil = 0.7f, divesFrom = 0.8f, turns = 0.25f;
    trigger("jump");
    const Vec3 start = object().position();
    co_await clip("Anim_StartJump");

    // With enter() this move goes on in the new state; SetState would begin another move in its
    // place. From here on he moves by frames.
    enter(AIState::Jump);
    const bool longRange = playerDistance() > farAway;
    logInfo("JUMP: range check ", playerDistance(), " longRange jump? ", longRange);
    const Curve& homing = longRange ? jumpHomingCurveLong : jumpHomingCurve;
    Vec3 target = playerPosition();
    bool dives = false;
    for (float share = 0; share < 1;) {
        co_await nextStep;
        advance(share, maxJumpTime);
        // He follows the player for the first 0.84 of 1.2 seconds. Then the target stays put, so
        // the player can still get out from under him.
        if (share < aimsUntil && PlayerGlobal::instance) target = playerPosition();
        // The place is worked out anew from the start each time, not added up, so a target that
        // moves shifts the whole path and no error builds up.
        fly(start + (target - start) * homing(share), jumpHeightCurve(share));
        turnGradually(target - object().position(), share * turns);
        // The exchange lets this happen once, at the first frame past 0.8 of the leap.
        if (share >= divesFrom && !std::exchange(dives, true)) {
            trigger("slam");
            sound("OldCrowDives");
        }
    }
    co_await fallOn(target);
}

Move OldCrowBoss::fallOn(Vec3 target) {
    constexpr float nearGround = 0.85f;
    enter(AIState::JumpSlam);
    const Vec3 start = object().position();
    bool lands = false;
    float share = 0;
    // The clip's event ends the fall, not the curve. If the share gets to 1 first, he stays at the
    // curve's end until the event comes.
    co_await clip("Anim_LandSlam", [&] {
        advance(share, maxFallTime);
        if (share >= nearGround && !std::exchange(lands, true)) trigger("full_slam");
        fly(start + (target - start) * fallHomingCurve(share), fallHeightCurve(share));
    });
    land();
}

/// Above this place, to a share of his greatest height above the arena's floor.
void OldCrowBoss::fly(Vec3 place, float height) {
    object().setPosition({place.x, spawnPoint.y + height * maxJumpHeight, place.z});
}

void OldCrowBoss::land() {
    constexpr int landingsBetweenScreams = 2;
    constexpr float badlyHurt = 0.4f;
    ScreenShake::ShakeXY(4, 20, 8, 0);
    rumble(0.9f, 0.35f);
    if (playerInFront) {
        // A new run starts here; dash() counts itself, so the first dash is number 1.
        dashCount = 0;
        setBool("dash", true);
        sound("OldCrowPrepDash");
        SetState(AIState::Dash);
    } else {
        // Counts landings that don't lead to a dash. The first one screams and sets the count to
        // 2, the next two bring it down to 0, and the one after screams again.
        if (screamCount <= 0) {
            trigger(dmg->GetCurrentHealthPercent() < badlyHurt ? "spawn_crows" : "scream_mini");
            // skid() reads this and goes to Stunned instead of on to a dash. It has to be set
            // before the turn begins.
            miniScream = true;
            logInfo("mini scream");
            screamCount = landingsBetweenScreams;
        } else {
            --screamCount;
        }
        SetState(AIState::Turn);
    }
    emitDust(30);
}

// --- Dashes

Move OldCrowBoss::dash() {
    constexpr float longest = 2, behindHim = -0.1f, aim = 0.04f;
    // One unit behind him, so that the first direction measured is straight ahead and not a
    // leftover from his last move.
    oldPos = object().position() - object().forward();
    control->AbsorbCurrentAngle();
    ++dashCount;
    float speed = 0;
    for (float left = longest;;) {
        co_await nextStep;
        advance(speed, dashBuildTime);
        anim->setFloat("dash_speed", speed);
        // The player counts as passed once he is a little more than a right angle off the crow's
        // heading, about 96 degrees. That or two seconds ends the dash.
        const bool isPast = dot(unit(toPlayer()), object().forward()) < behindHim;
        if (countDown(left, Clock::stepTime) || isPast) break;
        // The aim is slight, 0.04 a step, and stops once he no longer closes in, so a dash can be
        // sidestepped.
        if (playerInFront) turnTo(toPlayer(), aim);
        trackDirection();
    }
    SetState(AIState::Turn);
}

void OldCrowBoss::trackDirection() {
    control->AbsorbCurrentAngle();
    const Vec3 here = object().position();
    direction = flat(here - oldPos);
    // The old place moves halfway to the new one, which smooths the direction over several steps.
    // At a steady 0.3 units a step it settles at 0.6, twice the step.
    oldPos = blend(oldPos, here, 0.5f);
}

/// He skids, comes round, and dashes again, unless the skid ends in something else.
Move OldCrowBoss::turn() {
    constexpr float turnTime = 0.5f;
    const bool dashesOn = dashCount < dashesInARun;
    trigger("turn");
    setBool("dash", dashesOn);
    // One value runs through all four clips below, so the skid slows down once as a whole and
    // doesn't begin anew with each clip.
    float slowDown = 0;
    co_await clip("Anim_TurnParticles", [&] { skid(slowDown); });
    co_await clip("Anim_Turning", [&] {
        emitDust(1);
        skid(slowDown);
    });
    if (dashesOn && !miniScream) sound("OldCrowPrepDash");
    const float start = object().eulerAngles().y;
    // Start and angle are measured once, before the turn. A player who runs on during it is not
    // followed.
    const float way = angleDifference(start, heading(toPlayer()));
    float turned = 0;
    co_await clip("Anim_EndTurn", [&] {
        advance(turned, turnTime);
        object().setRotation(turnAbout(axis::up, start + turned * way));
        control->AbsorbCurrentAngle();
        emitDust(1);
        skid(slowDown);
    });
    co_await clip("Anim_Dashing", [&] { skid(slowDown); });
    // Reached when the skid has not led to another state by the time the clip is done.
    SetState(AIState::Dash);
}

/// On the way he came. Walls stop him.
void OldCrowBoss::skid(float& slowDown) {
    constexpr float nearlyStill = 0.7f;
    advance(slowDown, skidTime);
    // The speed is given in units a step and the body wants units a second, hence the division by
    // the step time.
    body->setVelocity(unit(direction) * skidSpeed * rotationSpeedCurve(slowDown) / Clock::stepTime);
    // At 0.7 of 0.8 seconds, so after about 0.56, he is slow enough for what comes next. With
    // neither case below, the turn simply goes on.
    if (slowDown < nearlyStill) return;
    if (miniScream)
        SetState(AIState::Stunned);
    else if (dashCount >= dashesInARun)
        endDashRun();
}

/// What comes after his third dash.
void OldCrowBoss::endDashRun() {
    constexpr int half = 50, chained = 2, laysEggAbove = 80;  // of 100
    constexpr float laysEggsBelow = 0.6f;                     // of his health
    const bool isHurt = dmg->GetCurrentHealthPercent() < laysEggsBelow;
    // One egg at a time, and then on about one roll in five.
    if (isHurt && !egg && chance().range(0, 100) > laysEggAbove) {
        SetState(LayEgg);
        return;
    }
    // Flipped when no egg is laid, so mega dashes and leaps take turns, beginning with a mega
    // dash. An egg leaves the turn as it was.
    justDidMegaDash = !justDidMegaDash;
    if (!justDidMegaDash) {
        SetState(AIState::PrepJump);
        return;
    }
    // Either one dash at the player and then a random pattern, or three dashes at him: this one
    // and the two that the chain still holds.
    singleDash = chance().range(0, 100) <= half;
    fashDashChain = singleDash ? 0 : chained;
    SetState(AIState::MegaDashAtPlayer);
}

// --- The egg

Move OldCrowBoss::layEgg() {
    trigger("egg");
    // Kept in the member so that breakOff() can remove it before the throw, and endDashRun() knows
    // that there is one already.
    egg = spawnPart<OldCrowEgg>(eggPrefab, eggSpawnBone->position(), noTurn, eggSpawnBone.get());
    if (egg) egg->SetMaster(this);
    co_await clip("Anim_LaunchEgg");
    sound("OldCrow_EggFire");
    if (egg) throwEgg();
    co_await wait(1);
    SetState(AIState::PrepJump);
}

void OldCrowBoss::throwEgg() {
    constexpr float ahead = 20, beforeWall = 2;
    // Beyond a wall nobody could break it.
    const auto wall = physics::ray(object().position() + axis::up, object().forward(), ahead,
                                   LayerMask::of({"World", "NoArrows"}), physics::Triggers::ignore);
    // A wall 12 units ahead gives a throw of 10. One closer than 2 gives 0, not a throw backwards,
    // and the egg comes down where he stands.
    const float way = wall ? std::max(wall->distance - beforeWall, 0.0f) : ahead;
    egg->ThrowAt(object().position() + object().forward() * way);
}

// --- Mega dashes: he draws the chains, then he shoots along them, one after the other

Move OldCrowBoss::megaDash() {
    // Must be read before enter() below replaces the state, as one move serves both kinds.
    const bool atPlayer = state == AIState::MegaDashAtPlayer;
    dashLineData = atPlayer ? lineThroughPlayer() : randomPattern();
    trigger("prep_mega_dash");
    co_await drawLines(atPlayer ? 1 : 2);

    enter(AIState::MegaDash);
    setBool("mega_dash", true);
    sound("OldCrow_ChainDash");
    co_await shootAlongLines();
    setBool("mega_dash", false);
    control->AbsorbCurrentAngle();

    // The chain comes first: he reappears elsewhere and aims anew. When it is used up, singleDash
    // decides between a pattern and a leap.
    if (fashDashChain > 0) {
        --fashDashChain;
        comeBackElsewhere();
        SetState(AIState::MegaDashAtPlayer);
    } else {
        SetState(std::exchange(singleDash, false) ? AIState::MegaDashPrep : AIState::PrepJump);
    }
}

std::vector<Ref<CrowDashLine>> OldCrowBoss::randomPattern() const {
    if (megaDashData.empty()) return {};
    // The upper end of the range is not among the results, so the size itself is passed.
    const Ref<SceneObject>& pattern = megaDashData[chance().range(0, int(megaDashData.size()))];
    if (!pattern) return {};
    pattern->setPosition(playerPosition());
    const auto lines = pattern->getAllInChildren<CrowDashLine>();
    return {lines.begin(), lines.end()};
}

std::vector<Ref<CrowDashLine>> OldCrowBoss::lineThroughPlayer() const {
    const Vec3 here = object().position(), player = playerPosition();
    dashAtPlayerLine->object().setPosition(player);
    dashAtPlayerLine->AimAtPlayer(here, unit(flat(player - here)));
    // The same line is moved and aimed for each dash at the player, not spawned anew.
    return {dashAtPlayerLine};
}

Move OldCrowBoss::drawLines(float leastTime) {
    const auto& lines = dashLineData;
    if (!lines.empty()) lines[0]->StartGeneration();
    std::size_t drawn = 0;
    // Goes on until the least time is over and all lines are drawn, whichever takes longer.
    // Without lines it just waits.
    for (float left = leastTime; left > 0 || drawn < lines.size();
         countDown(left, Clock::stepTime)) {
        co_await nextStep;
        if (!lines.empty()) turnGradually(lines[0]->GetDirection(), 0.05f);
        // The order matters: a finished line is counted first, and then the next one starts if
        // there is one. So lines are drawn one after the other.
        if (drawn < lines.size() && !lines[drawn]->IsGenerating() && ++drawn < lines.size())
            lines[drawn]->StartGeneration();
    }
}

Move OldCrowBoss::shootAlongLines() {
    constexpr float fallOff = 45;
    // The move keeps its own copy, because OnDeath empties the member. living() passes over lines
    // destroyed meanwhile.
    const std::vector<Ref<CrowDashLine>> lines = dashLineData;
    for (CrowDashLine& line : living(lines)) {
        Vec3 place = line.GetPosition(0);  // his way to it hurts nobody
        for (float time = 0; time < maxMegaDashTime;) {
            co_await nextStep;
            time += Clock::frameTime();
            // The last frame is cut to 1, so he gets to the very end of each line at any frame
            // rate.
            const float share = std::min(time / maxMegaDashTime, 1.0f);
            const Vec3 before = std::exchange(place, line.GetPosition(share));
            object().setPose(place, lookAlong(flat(line.GetDirection())));
            line.UpdateParticles(share);
            line.EnableCollision();
            rumbleFrom(place, 0.6f, 0.1f, fallOff);
            hitBetween(before, place);
        }
        sound("OldCrow_ChainDash");
        const Vec3 ahead = object().forward();
        ScreenShake::ShakeVector({ahead.x, ahead.y}, 10, 8, -1);
    }
}

/// All of his way counts, however fast he is.
void OldCrowBoss::hitBetween(Vec3 from, Vec3 to) const {
    constexpr float radius = 3;
    const Vec3 way = to - from;
    // A ball of radius 3 is swept from the last place to this one, raised by its radius so that it
    // rests on the ground.
    for (const Strike::Target& one : Strike(from + axis::up * radius, radius, way, length(way)))
        if (one->object().get<PlayerGlobal>()) hurt(*one.struck);
}

void OldCrowBoss::comeBackElsewhere() {
    constexpr float away = 50;
    // At a random angle 50 units from the player, so the next dash in the chain can come from any
    // side.
    const Vec3 place = playerPosition() + ::direction(chance().range(0.0f, 360.0f)) * away;
    object().setPosition({place.x, spawnPoint.y, place.z});
    if (!particleTracker) return;
    particleTracker->setPosition(object().position());
    if (auto* burst = particleTracker->get<ParticleSystem>()) burst->play();
}
