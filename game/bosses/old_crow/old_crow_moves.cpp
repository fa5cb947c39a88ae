// How the old crow moves: dashes and skids on the ground, leaps, and mega dashes along the chains.
#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/bosses/old_crow/crow_dash_line.h"
#include "game/bosses/old_crow/old_crow_boss.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"

void OldCrowBoss::turnTo(Vec3 way, float share) { control->UpdateRotation(share, way, 0); }

/// The share is that of one frame in 60 a second.
void OldCrowBoss::turnInFrame(Vec3 way, float share, float time) {
    constexpr float meantForRate = 60;
    turnTo(way, 1 - std::pow(1 - share, time * meantForRate));
}

// --- Dashes

void OldCrowBoss::dash() {
    constexpr float behindHim = -0.1f, aim = 0.04f;
    countDown(dashTimer, Clock::stepTime);
    anim->setFloat("dash_speed", 1 - dashTimer / dashBuildTime);
    if (timer <= 0 || dot(unit(toPlayer()), object().forward()) < behindHim) {
        SetState(AIState::Turn);
        return;
    }
    if (playerInFront) turnTo(toPlayer(), aim);
    trackDirection();
}

void OldCrowBoss::trackDirection() {
    control->AbsorbCurrentAngle();
    const Vec3 here = object().position();
    direction = flat(here - oldPos);
    oldPos = blend(oldPos, here, 0.5f);
}

/// He slides on the way he came, and turns meanwhile. Walls stop him.
void OldCrowBoss::skid() {
    constexpr float nearlyStill = 0.7f;
    if (turningEmit) emitDust(1);
    if (slowDown < 1) slowDown += Clock::stepTime / skidTime;
    body->setVelocity(unit(direction) * skidSpeed * rotationSpeedCurve(slowDown) / Clock::stepTime);
    if (slowDown < nearlyStill) return;
    if (miniScream)
        SetState(AIState::Stunned);
    else if (dashCount >= 3)
        endDashRun();
}

void OldCrowBoss::Anim_Turning() {
    turning = true;
    startAngle = object().eulerAngles().y;
    endAngle = heading(toPlayer());
    turnTimer = 0;
}

void OldCrowBoss::quickTurn(float time) {
    constexpr float turns = 2;  // a second
    turnTimer = std::min(turnTimer + time * turns, 1.0f);
    turning = turnTimer < 1;
    const float angle = startAngle + turnTimer * angleDifference(startAngle, endAngle);
    object().setRotation(turnAbout(axis::up, angle));
    control->AbsorbCurrentAngle();
}

// --- Leaps

/// To a height above the arena's floor, and part of the way from where he left to the target.
void OldCrowBoss::fly(float height, Vec3 target, float homing) {
    const Vec3 place = jumpStartPos + (target - jumpStartPos) * homing;
    object().setPosition({place.x, spawnPoint.y + height * maxJumpHeight, place.z});
}

void OldCrowBoss::rise(float time) {
    constexpr float aimsUntil = 0.7f, divesFrom = 0.8f, turn = 0.25f;
    if (jumpTween < 1) jumpTween += time / maxJumpTime;
    if (jumpTween < aimsUntil && PlayerGlobal::instance) jumpEndPos = playerPosition();
    fly(jumpHeightCurve(jumpTween), jumpEndPos,
        (longRange ? jumpHomingCurveLong : jumpHomingCurve)(jumpTween));
    turnInFrame(jumpEndPos - object().position(), std::min(jumpTween, 1.0f) * turn, time);
    if (jumpTween >= divesFrom && !std::exchange(doneSlamAnim, true)) {
        trigger("slam");
        sound("OldCrowDives");
    }
    if (jumpTween < 1) return;
    doneSlamAnim = false;
    jumpTween = 1;
    SetState(AIState::JumpSlam);
}

void OldCrowBoss::fall(float time) {
    constexpr float nearGround = 0.85f;
    jumpTween = std::min(jumpTween + time / maxFallTime, 1.0f);
    if (jumpTween >= nearGround && !std::exchange(jumpSlam, true)) trigger("full_slam");
    fly(fallHeightCurve(jumpTween), jumpEndPos, fallHomingCurve(jumpTween));
}

void OldCrowBoss::Anim_LandSlam() {
    constexpr int landingsBetweenScreams = 2;
    constexpr float badlyHurt = 0.4f;
    ScreenShake::ShakeXY(4, 20, 8, 0);
    rumble(0.9f, 0.35f);
    if (playerInFront) {
        dashCount = 0;
        setBool("dash", true);
        SetState(AIState::Dash);
    } else {
        if (screamCount <= 0) {
            trigger(dmg->GetCurrentHealthPercent() < badlyHurt ? "spawn_crows" : "scream_mini");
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

// --- Mega dashes: first he draws the chains

bool OldCrowBoss::isMegaDashing() const {
    return state == AIState::MegaDashPrep || state == AIState::MegaDashAtPlayer ||
           state == AIState::MegaDash;
}

CrowDashLine* OldCrowBoss::currentLine() const {
    return currentMegaDashLineIndex < dashLineData.size()
               ? dashLineData[currentMegaDashLineIndex].get()
               : nullptr;
}

void OldCrowBoss::choosePattern() {
    dashLineData.clear();
    if (megaDashData.empty() || !PlayerGlobal::instance) return;
    const Ref<SceneObject>& pattern = megaDashData[chance().range(0, int(megaDashData.size()))];
    if (!pattern) return;
    pattern->setPosition(playerPosition());
    for (CrowDashLine* line : pattern->getAllInChildren<CrowDashLine>())
        dashLineData.push_back(line);
    startLines();
}

void OldCrowBoss::aimAtPlayer() {
    dashLineData.clear();
    if (!dashAtPlayerLine || !PlayerGlobal::instance) return;
    const Vec3 here = object().position(), player = playerPosition();
    dashAtPlayerLine->object().setPosition(player);
    dashAtPlayerLine->AimAtPlayer(here, unit(flat(player - here)));
    dashLineData.push_back(dashAtPlayerLine);
    startLines();
}

void OldCrowBoss::startLines() {
    currentMegaDashLineIndex = genLine = 0;
    megaDashTimer = 0;
    if (!dashLineData.empty()) dashLineData.front()->StartGeneration();
}

void OldCrowBoss::drawLines() {
    if (genLine < dashLineData.size()) {
        const Ref<CrowDashLine>& line = dashLineData[genLine];
        if (line && line->IsGenerating()) return;
        if (++genLine < dashLineData.size() && dashLineData[genLine])
            dashLineData[genLine]->StartGeneration();
        return;
    }
    if (timer <= 0) SetState(AIState::MegaDash);
}

// --- Then he shoots along them, one after the other

void OldCrowBoss::followLine(float time) {
    constexpr float fallOff = 45;
    CrowDashLine* line = currentLine();
    if (!line) return endMegaDash();
    megaDashTimer += time;
    const float part = std::min(megaDashTimer / maxMegaDashTime, 1.0f);
    object().setPose(line->GetPosition(part), lookAlong(flat(line->GetDirection())));
    line->UpdateParticles(part);
    line->EnableCollision();
    rumbleFrom(object().position(), 0.6f, 0.1f, fallOff);
    if (megaDashTimer < maxMegaDashTime) return;
    hitOnTheWay();  // to its very end
    sound("OldCrow_ChainDash");
    const Vec3 ahead = object().forward();
    ScreenShake::ShakeVector({ahead.x, ahead.y}, 10, 8, -1);
    megaDashTimer = 0;
    ++currentMegaDashLineIndex;
    if (const CrowDashLine* next = currentLine())
        oldPos = next->GetPosition(0);
    else
        endMegaDash();
}

void OldCrowBoss::endMegaDash() {
    constexpr float away = 50;
    currentMegaDashLineIndex = 0;
    setBool("mega_dash", false);
    control->AbsorbCurrentAngle();
    if (fashDashChain > 0 && PlayerGlobal::instance) {
        --fashDashChain;
        const Vec3 place = playerPosition() + ::direction(chance().range(0.0f, 360.0f)) * away;
        object().setPosition({place.x, spawnPoint.y, place.z});
        if (particleTracker) {
            particleTracker->setPosition(object().position());
            if (auto* burst = particleTracker->get<ParticleSystem>()) burst->play();
        }
        SetState(AIState::MegaDashAtPlayer);
    } else if (std::exchange(singleDash, false)) {
        SetState(AIState::MegaDashPrep);
    } else {
        SetState(AIState::PrepJump);
    }
}

/// All the way since the last step counts, however fast he is.
void OldCrowBoss::hitOnTheWay() {
    constexpr float radius = 3;
    const Vec3 from = std::exchange(oldPos, object().position()), way = oldPos - from;
    for (const Strike::Target& one : Strike(from + axis::up * radius, radius, way, length(way)))
        if (one->object().get<PlayerGlobal>()) hurt(*one.struck);
}
