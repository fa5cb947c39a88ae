/*
 * Runs an archer who patrols or wanders until he notices the player, runs into range, shoots, and
 * then moves to another spot near him. onStep refreshes what he sees, counts the timers down and
 * lets act handle the state. The Anim_ methods, called from outside act, charge, release and
 * finish the shot. Both sides share theArrow, which is set from nockArrow until the shot or
 * dropArrow clears it.
 */
#include "game/enemies/shooters/ai_ghoul.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/ai_patrol.h"
#include "game/rooms/game_room.h"
#include "game/weapons/powers/arrow_bullet.h"

COMPONENT(AI_Ghoul, AI_Wanderer,
          FIELDS(meleeRange, shootRange, maxShootCooldown, roamDistance, rapidFire, arrowTemplate,
                 arrowBone, bowBone, activeBow, holsteredBow)
              CALLS(Stagger, OnDeath, Anim_ArrowCharged, Anim_ShootArrow, Anim_RepeatShoot,
                    Anim_FinishShoot, updateLostTimer))

namespace {

constexpr float nearTarget = 2;
constexpr float patience = 1.5f;  // seconds without a path until he gives up

}  // namespace

void AI_Ghoul::onStart() {
    constexpr float turning = 5;
    AI_Wanderer::onStart();
    need(*this, control, hunter, anim, arrowBone, body, activeBow, holsteredBow, lookIk, bowBone);
    setWeaponState(DrawnWeapon::Unarmed);
    control->SetDefaultRotationOffset(0);
    control->SetRotationSpeed(turning);
}

Vec3 AI_Ghoul::lastSeenPlayer() const { return hunter->GetLastKnownPlayerPosition(); }

// --- From state to state

bool AI_Ghoul::SetState(AIState newState) {
    // When the base class refuses the change, nothing below runs: no arrow is nocked and no
    // cooldown starts.
    if (!AI_Wanderer::SetState(newState)) return false;
    logInfo("SET STATE: ", enumName(newState));
    switch (newState) {
        case AIState::Idle: setWeaponState(DrawnWeapon::Unarmed); break;
        case AIState::Chase:
            pathfinder->StopMovement();
            runPathCheckTimer = patience;
            setWeaponState(DrawnWeapon::Bow);
            break;
        case AIState::Laser:
        case AIState::Shoot:
            shootCooldown = maxShootCooldown;
            anim->setBool("cancelshot", false);
            anim->setTrigger(newState == AIState::Laser ? "shoot_multi" : "shoot");
            sound("GhoulChargeArrow");
            nockArrow();
            break;
        default: break;
    }
    return true;
}

void AI_Ghoul::WakeSibling() {
    AI_Wanderer::WakeSibling();
    // Only an idle one is drawn in, so a shot or a stagger under way isn't cut short.
    if (state != AIState::Idle) return;
    EngageCombat();
    SetState(AIState::Chase);
}

// --- Each step

void AI_Ghoul::onStep() {
    constexpr float weaponEase = 4;  // share of the way a second
    if (state == AIState::Dead) return;
    look();
    countDown(shootCooldown, Clock::stepTime);
    countDown(timer, Clock::stepTime);
    act();
    // Must come after act: run compares the two to notice the step at which the player comes into
    // sight.
    sawPlayerLastFrame = canSeePlayer;
    // Covers a share of what is left: a step of 0.02 seconds closes 8 percent of the gap. The
    // clamp keeps a long step from overshooting.
    useWeaponStateValue =
        blend(useWeaponStateValue, weaponStateValue, clamp01(weaponEase * Clock::stepTime));
    anim->setFloat("Weapon", useWeaponStateValue);
}

void AI_Ghoul::look() {
    // Sight is tested only now and then, at least a second apart plus a random part; in between
    // canSeePlayer keeps its old value. beIdle makes its own test at each step and doesn't wait
    // for this one.
    if (raycastTimer > 0) {
        raycastTimer -= Clock::stepTime;
        return;
    }
    canSeePlayer = CanSeePlayer(true);
    raycastTimer = 1 + chance().value();
}

void AI_Ghoul::act() {
    switch (state) {
        case AIState::Idle: return beIdle();
        case AIState::Chase: return run();
        case AIState::Shoot:
        case AIState::Laser: return aim();
        case AIState::Interrupt:
            if (timer <= 0) SetState(AIState::Chase);
            return;
        default: return;
    }
}

void AI_Ghoul::beIdle() {
    if (alwaysKnowWherePlayerIs || CanSeePlayer(fov, false)) {
        EngageCombat();
        SetState(AIState::Chase);
    } else if (patrol && patrol->HasPatrolRoute()) {
        patrol->FollowPatrolRoute();
    } else if (wanderIdle) {
        updateWander();
    }
}

void AI_Ghoul::run() {
    constexpr float standing = 0.1f;
    if (pathfinder->HasPath()) {
        runPathCheckTimer = patience;
    } else {
        // Each step with a path refills the 1.5 seconds, so only an unbroken stretch without one
        // sends him back to Idle.
        if (runPathCheckTimer <= 0) {
            SetState(AIState::Idle);
            return;
        }
        runPathCheckTimer -= Clock::stepTime;
    }
    const Vec3 player = lastSeenPlayer();
    if (!canSeePlayer) return pathfinder->MoveToPoint(player, nearTarget);
    // He has just come into sight, so the walk to where he was last known is dropped before the
    // distance is judged.
    if (!sawPlayerLastFrame) pathfinder->StopMovement();
    const float away = glm::length(flat(player - object().position()));
    // Say meleeRange is 3 and shootRange 15: at 20 he walks up, at 10 he may shoot, at 2 he gets
    // no new order here.
    if (away < meleeRange) return;
    if (away >= shootRange) return pathfinder->MoveToPoint(player, shootRange);
    // He shoots only from a stand, so he first has to slow below 0.1 even when the cooldown is
    // over.
    if (shootCooldown > 0 || glm::length(control->GetVelocity()) >= standing) return;
    pathfinder->StopMovement();
    SetState(rapidFire ? AIState::Laser : AIState::Shoot);
}

void AI_Ghoul::updateLostTimer() {
    constexpr float untilLost = 4;
    // Adds frame time, so the 4 seconds hold only if it is called once a frame.
    lostTimer += Clock::frameTime();
    if (lostTimer < untilLost) return;
    lostTimer = 0;
    SetState(AIState::Idle);
}

// --- The shot

void AI_Ghoul::aim() {
    constexpr float turning = 4;  // share of the way a second
    control->UpdateRotation(turning * Clock::stepTime, object().position() - lastSeenPlayer(), 180);
    // Refilled at each step of the aim, so the cooldown really begins when he leaves the shooting
    // state.
    shootCooldown = maxShootCooldown;
    // The arrow is a child of the ghoul's object and not of the bone, so it has to be moved along
    // with the hand.
    if (theArrow) theArrow->object().setPose(arrowBone->position(), arrowBone->rotation());
}

void AI_Ghoul::nockArrow() {
    // An arrow still in hand is destroyed first, or it would be left hanging on him with nothing
    // pointing to it.
    dropArrow();
    logInfo("SPAWN ARROW");
    theArrow = spawn(arrowTemplate, arrowBone->position(), arrowBone->rotation(), &object());
    if (theArrow) theArrow->SetPowerCharge(0);
}

void AI_Ghoul::dropArrow() {
    if (theArrow) theArrow->object().destroy();
    theArrow = nullptr;
}

void AI_Ghoul::Anim_ArrowCharged() {
    // A stagger may have taken the arrow away before this call comes.
    if (!theArrow) return;
    theArrow->SetPowerCharge(1);
    theArrow->FullyCharged("GhoulPreFire");
}

void AI_Ghoul::Anim_ShootArrow() {
    // Lets go of the arrow before it flies, so that a later dropArrow can't destroy it in the air.
    if (const Ref<ArrowBullet> arrow = std::exchange(theArrow, nullptr)) {
        // Under the room's contents it no longer moves along with the ghoul.
        arrow->object().setParent(GameRoom::GetCurrentContents());
        if (auto* flying = arrow->object().get<Body>()) {
            flying->frozen = Frozen::rotation;
            flying->isKinematic = false;
        }
        // Flattened, so the shot flies level however the hand is tilted.
        arrow->Shoot(unit(flat(-arrow->object().forward())), 1);
        sound("GhoulFire");
    }
}

void AI_Ghoul::Anim_RepeatShoot() {
    // Nocks the next arrow without a change of state, so a rapid series isn't held up by the
    // cooldown.
    sound("GhoulChargeArrow");
    nockArrow();
}

void AI_Ghoul::Anim_FinishShoot() {
    constexpr float closer = 0.8f;  // than he can shoot
    const Vec3 player = lastSeenPlayer();
    const float angle = chance().range(-roamDistance, roamDistance);
    const Vec3 back = unit(player - object().position()) * closer * shootRange;
    // Must come before the new order, because entering Chase stops the pathfinder.
    SetState(AIState::Chase);
    // Despite its name, roamDistance is an angle in degrees. With shootRange 10 and roamDistance
    // 30 he heads for a spot 8 units from the player, up to 30 degrees to either side of where he
    // stands now.
    pathfinder->MoveToPoint(player - turnAbout(axis::up, angle) * back, nearTarget);
}

// --- Being hit

void AI_Ghoul::Stagger() {
    constexpr float staggerTime = 0.5f;
    logInfo("GHOUL STAGGER");
    body->setVelocity(Vec3(0));
    control->SetVelocity(Vec3(0));
    pathfinder->StopMovement();
    // act holds him in Interrupt until this runs out, then sends him back to Chase.
    timer = staggerTime;
    dropArrow();
    trigger("cancelshot");
    SetState(AIState::Interrupt);
    trigger("hit");
}

void AI_Ghoul::OnDeath() {
    // onStep does nothing more once he is dead, so a half-drawn arrow has to go now.
    dropArrow();
    DisengageCombat();
    SetState(AIState::Dead);
}

// --- What is seen of him

void AI_Ghoul::setWeaponState(DrawnWeapon w) {
    const auto show = [this](bool inHand) {
        activeBow->setOn(inHand);
        holsteredBow->setOn(!inHand);
        logInfo("GHOUL BOW: ", inHand ? "True" : "False");
    };
    show(w == DrawnWeapon::Bow);
    weaponState = w;
    // The value onStep eases towards: -1 for the bow, 0 for empty hands, 1 for the sword.
    weaponStateValue = w == DrawnWeapon::Bow ? -1 : w == DrawnWeapon::Sword ? 1 : 0;
}

void AI_Ghoul::onFrame() {
    constexpr float fullSpeed = 10;
    if (!PlayerGlobal::instance) return;
    // With an arrow in hand this is left out; aim turns his whole body instead.
    if (canSeePlayer && IsInCombat() && !theArrow) lookIk->LookAt(lastSeenPlayer(), 1);
    anim->setFloat("speed", glm::length(control->GetVelocity()) / fullSpeed);
}

// Done at each frame, even while the bow in hand is hidden, so it is already in place when it is
// shown.
void AI_Ghoul::onLateFrame() { activeBow->setPose(bowBone->position(), bowBone->rotation()); }
