/*
 * Runs the boss as a state machine. Each step counts down the shared timer, updates the health
 * bars and the phase, and then lets the current state act. Entering a state sets it up; acting on
 * it moves him and picks the next one, often through chooseAttack, which does nothing while the
 * timer runs. The taking of the bar runs beside this and reports back through hasBar.
 */
#include "game/bosses/lord_of_walls/lord_of_walls.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "game/actors/player_global.h"
#include "game/bosses/lord_of_walls/boss_weapon_hp_bar.h"
#include "game/bosses/lord_of_walls/portal_mover.h"
#include "game/bosses/lord_of_walls/returning_arrow.h"
#include "game/bosses/lord_of_walls/wall4_hp_grabber.h"
#include "game/input_camera/screen_shake.h"
#include "game/weapons/inventory.h"
#include "game/weapons/player_equipment.h"

COMPONENT(LordOfWalls, _BOSS,
          FIELDS(teleportPoints, portal, portalScale, uiGrabHand, grabOffset, grabCurve,
                 grabOffsetYCurve, pullCurve, pullRotateCurve, hpBarWeapon, grip, dashCurve,
                 arrowHandBone) CALLS(doTeleport, OnDeath))

bool LordOfWalls::isNear() const {
    constexpr float reach = 15;
    return playerDistance() < reach;
}

// --- The fight

void LordOfWalls::onStart() {
    _BOSS::onStart();
    need(*this, portal, eSpawner, arrows, hpGrabber, hpBarWeapon, uiGrabHand, grip, dmg, anim,
         body);
    arrows->Init(object(), {}, nullptr, arrowHandBone.get());
    portal->object().setLocalScale(portalScale);
    sound("WallsBossStart");
}

void LordOfWalls::onDisable() {
    _BOSS::onDisable();
    if (UIBossHealthBar::instance)
        UIBossHealthBar::instance->object().setLocalRotation(noTurn);  // others fight, too
    hideBossHealth();
}

/// Who has just won is left in peace.
void LordOfWalls::OnDeath() {
    eSpawner->KillEnemies();
    clearShots();
}

void LordOfWalls::onStep() {
    countDown(timer, Clock::stepTime);
    hpBarWeapon->SetPercent(GetHealthPercent());
    hasBar ? tellBossHealth(dmg.get()) : showBossHealth(dmg.get());
    updatePhase();
    // While he is inside the wall the portal carries him to his goal, and roaming could send it
    // elsewhere.
    if (phase == 2 && state != InsideWall) roamPortal();
    act();
}

// From 0.8 up the phase stays as it is, from 0.6 to below 0.8 it becomes 1, and below that 2. A
// blow from 0.85 to 0.5 skips phase 1. The exchange lets giveSword run only on the step that
// enters phase 2.
void LordOfWalls::updatePhase() {
    constexpr float hurt = 0.8f, badlyHurt = 0.6f;
    const float health = GetHealthPercent();
    if (health >= badlyHurt) {
        if (health < hurt) phase = 1;
        return;
    }
    if (std::exchange(phase, 2) != 2) giveSword();
}

/// It is the player's from then on, whatever he takes up later.
void LordOfWalls::giveSword() {
    constexpr const char* sword = "truth_sword";
    if (Inventory::instance && Inventory::instance->GetItemCount(sword) == 0)
        Inventory::instance->AddItem(sword, 1);
    if (PlayerEquipment::instance) PlayerEquipment::instance->SetRightHandWeapon(sword, true);
}

/// Each of his states is one of his animator's, too.
bool LordOfWalls::SetState(AIState newState) {
    constexpr float blendTime = 0.15f;
    // When the base refuses the change, clip and timer stay as they are.
    if (!_BOSS::SetState(newState)) return false;
    anim->crossFade(enumName(newState), blendTime);
    enter(newState);
    return true;
}

// Sets up a state once. Where the timer starts at 1, 1 - timer can serve as progress from 0 to 1
// over a second. States without a case keep the old timer.
void LordOfWalls::enter(AIState newState) {
    constexpr float backOff = 0.5f, drawTime = 2;
    switch (newState) {
        case GrabHealth: hpGrabber->StartGrab(); break;
        case AIState::PrepDash:
            setKinematic(false);
            timer = backOff;
            break;
        case AIState::Attack:
            timer = drawTime;
            // With the arrow still out he can't draw, so this nested change sends him to
            // PrepAttack to call it back.
            if (!arrows->CanShoot()) SetState(AIState::PrepAttack);
            break;
        case AIState::SwordSlam:
            grip->setLocalRotation(fromEuler({0, 90, 0}));
            timer = 1;
            ScreenShake::ShakeXY(4, 20, 8, 0);
            break;
        case AIState::Teleport:
            setKinematic(true);
            chooseTeleportPoint();
            timer = 1;
            portal->object().setPosition(object().position());
            break;
        case AIState::TeleportOut:
            teleportStartPos = object().position();
            timer = 1;
            break;
        case AIState::DecideAttack:
        case AIState::Dash:
        case AIState::PrepSwordSlam:
        case InsideWall:
        case AIState::TeleportIn:
        case AIState::TeleportEnd: timer = 1; break;
        default: break;
    }
}

void LordOfWalls::act() {
    constexpr float slowTurn = 5, quickTurn = 15, raising = 5;
    switch (state) {
        case AIState::Idle:
            if (CanSeePlayer(false)) SetState(AIState::DecideAttack);
            return;
        case AIState::DecideAttack: turnTowardPlayer(slowTurn); return chooseAttack();
        case AIState::SwordSlam: return chooseAttack();
        case GrabHealth:
            if (!hpGrabber->IsGrabbing()) SetState(AIState::DecideAttack);
            return;
        case AIState::PrepAttack:
            turnTowardPlayer(slowTurn);
            arrows->CanShoot() ? void(SetState(AIState::PrepDash)) : arrows->Held();
            return;
        case AIState::PrepDash: return prepareDash();
        case AIState::Dash: return dash();
        case AIState::Attack:
            turnTowardPlayer(slowTurn);
            arrows->Held();
            aimBow();
            if (timer > 0) return;
            arrows->Release();
            SetState(AIState::DecideAttack);
            return;
        case AIState::GrabSword:
            // hasBar is set before the pull is over, but pullBar holds the timer at 1 until then,
            // so the choice comes a second after its end.
            if (hasBar) chooseAttack();
            return;
        case AIState::PrepSwordSlam:
            turnTowardPlayer(quickTurn);
            grip->setLocalRotation(
                blend(grip->localRotation(), fromEuler({0, 90, 120}), raising * Clock::stepTime));
            if (timer <= 0) SetState(AIState::SwordSlam);
            return;
        default: return travel();
    }
}

// --- What he does next

void LordOfWalls::chooseAttack() {
    // Takes the first branch that fits. In phase 0 a round without theft or journey runs
    // PrepAttack, PrepDash, Dash, Attack and back to DecideAttack.
    constexpr float muchHealth = 4;
    constexpr int betweenGrabs = 4;  // other attacks
    if (timer > 0) return;
    const float health = dmg->GetCurrentHealth();
    logInfo("old: ", oldHealth, "new: ", health);
    // He flees after losing more than 4 since his last journey, but not twice in a row. With
    // oldHealth at 999 and a health of 100 the first choice is a journey; after that 96 keeps him
    // here and 95 sends him off.
    const bool flees = phase < 2 && !justTeleported && oldHealth - health > muchHealth;
    justTeleported = flees;
    if (flees) {
        oldHealth = health;
        SetState(AIState::Teleport);
    } else if (phase > 0 && !hasBar) {
        startGrabbingBar();
    } else if (phase == 2) {
        SetState(isNear()             ? AIState::PrepSwordSlam
                 : arrows->CanShoot() ? AIState::Attack
                                      : AIState::PrepAttack);
    } else if (phase == 1) {
        SetState(isNear() ? AIState::PrepSwordSlam : AIState::PrepDash);
    } else if (attackCounter <= 0 && !HpPickup::instance && PlayerGlobal::instance &&
               PlayerGlobal::instance->GetHealth() > 1) {
        attackCounter = betweenGrabs;
        SetState(GrabHealth);
    } else {
        --attackCounter;
        SetState(AIState::PrepAttack);
    }
}

// --- Charge, bow and sword

void LordOfWalls::turnTowardPlayer(float speed) {
    // Each step covers a share of the angle that is left, so the turn slows toward its end.
    const float away = heading(-toPlayer());
    const float yaw = blendAngle(object().eulerAngles().y, away, speed * Clock::stepTime);
    object().setRotation(turnAbout(axis::up, yaw));
}

// The old velocity is cleared both ways, so no dash carries over into the next mode.
void LordOfWalls::setKinematic(bool value) {
    body->setVelocity(Vec3(0));
    body->isKinematic = value;
}

void LordOfWalls::prepareDash() {
    constexpr float backwards = 2, turning = 15;
    turnTowardPlayer(turning);
    // Renewed on each step of the preparation, so the dash keeps the last direction and doesn't
    // follow the player.
    dashVector = -unit(flat(toPlayer()));
    body->setVelocity(dashVector * backwards);
    if (timer <= 0) SetState(AIState::Dash);
}

void LordOfWalls::dash() {
    constexpr float speed = 100, end = 0.45f;  // of its second
    body->setVelocity(dashVector * -speed * dashCurve(1 - timer));
    if (timer >= end) return;
    setKinematic(true);
    logInfo("END DASH: ", phase);
    // Outside phase 0 chooseAttack returns until the timer is out. Until then dash runs again on
    // each step, and setKinematic clears the velocity that it has just set, so he stands still for
    // the last 0.45 seconds.
    phase == 0 ? void(SetState(AIState::Attack)) : chooseAttack();
}

void LordOfWalls::aimBow() {
    const Vec3 hand = arrowHandBone->position();  // the arrow sets out there, not at the bow
    arrows->object().setRotation(turnAbout(axis::up, heading(hand - playerPosition())));
}
