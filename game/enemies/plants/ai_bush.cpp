/*
 * Runs a state machine in which steps and clips share the work. Each step looks for the player,
 * turns to fear if health was lost, counts the pauses down, acts by state and last checks whether
 * he is close enough to hide from. The clips call back to fire, to end an attack and to end
 * hiding, and these calls lead back to Idle with a pause. After death only the decay goes on.
 */
#include "game/enemies/plants/ai_bush.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/render/particle_system.h"
#include "game/actors/bullet.h"
#include "game/actors/damageable.h"
#include "game/actors/movement/character_knock_back.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/movement/footing.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/combat_engager.h"
#include "game/core/spawn_part.h"

COMPONENT(AI_Bush, AI_Wanderer,
          FIELDS(defendDistance, bufferDist, tooFarDist, trackingSpeed, bulletTemplate)
              CALLS(OnDeath, Anim_Shoot, Anim_AimEnd, Anim_EndShoot, Anim_FullyHidden,
                    Anim_EndDefence, Anim_Popup))

void AI_Bush::onStart() {
    AI_Wanderer::onStart();
    need(*this, control, dmg, body, anim, combatEngagement, hunter, knock, poof);
    crumbling.take(object());
    control->SetDefaultRotationOffset(0);
    initialHealth = dmg->maxHealth;
}

// --- From state to state

bool AI_Bush::SetState(AIState newState) {
    // The base class may refuse a change; then nothing of the body, the clips or the sounds may
    // change either.
    if (!AI_Wanderer::SetState(newState)) return false;
    logInfo("SetState: ", enumName(newState));
    const bool hides = newState == AIState::Defend;
    // Fixed in place while it hides; every other state that is entered lets it move again.
    body->isKinematic = hides;
    if (hides) {
        setBool("hide", true);
        sound("SeedlingHide");
    } else if (newState == AIState::Feared) {
        // The lower health becomes the new mark, so that only a further loss frightens it again.
        initialHealth = dmg->GetCurrentHealth();
        DisengageCombat();
        object().setLayer("Enemy");  // it may have been hidden
        setBool("hide", false);
        setBool("fear", true);
    } else if (newState == AIState::Attack) {
        canAim = true;
        // Aiming starts from where it faces now, so that it does not jump to an old heading.
        angle = object().eulerAngles().y;
        trigger("shoot");
        sound("SeedlingAim");
    }
    return true;
}

void AI_Bush::goIdle(float pause) {
    SetState(AIState::Idle);
    wTimer = pause;
}

// --- Each step

void AI_Bush::onStep() {
    if (state == AIState::Dead) return decayAway();
    if (!PlayerGlobal::instance) return;
    look();
    if (dmg->GetCurrentHealth() < initialHealth) SetState(AIState::Feared);
    countDown(timer, Clock::stepTime);
    countDown(wTimer, Clock::stepTime);
    act();
    // Comes after act and so overrules what that chose, even an attack under way. Fear is exempt:
    // it runs instead of hiding.
    if (state != AIState::Feared) checkDefence();
}

void AI_Bush::checkDefence() {
    if (playerDistance() < defendDistance) SetState(AIState::Defend);
}

void AI_Bush::look() {
    constexpr float standing = 2;
    // In a fight it notices him on all sides, before that only within its field of view.
    canSeePlayerThisFrame = IsInCombat() ? CanSeePlayer(false) : CanSeePlayer(fov, false);
    anim->setBool("walk", length(flat(body->velocity())) > standing);
}

void AI_Bush::act() {
    switch (state) {
        case AIState::Idle: return beIdle();
        case AIState::Feared: return updateWander();
        case AIState::Chase: return chase();
        case AIState::Attack: return aim();
        case AIState::Defend: return stayHidden();
        default: return;
    }
}

void AI_Bush::beIdle() {
    if (wanderIdle) updateWander();
    // The pause holds back the next attack, but not the stroll above.
    if (wTimer > 0 || !canSeePlayerThisFrame) return;
    combatEngagement->Engage();
    endWandering();
    chooseAction();
}

void AI_Bush::chase() {
    constexpr float nearTarget = 2;
    if (canSeePlayerThisFrame && playerDistance() < tooFarDist) return chooseAction();
    // Also the way when he is in sight but too far off: it walks until he is near enough to choose
    // anew.
    pathfinder->MoveToPoint(hunter->GetLastKnownPlayerPosition(), nearTarget);
}

void AI_Bush::stayHidden() {
    constexpr float untilNextStep = 0.1f;
    // Two limits keep it from flickering: with 4 and 2 it hides below 4 and comes out beyond 6.
    // The state stays Defend until the clip reports Anim_EndDefence.
    if (!canSeePlayerThisFrame || playerDistance() > defendDistance + bufferDist)
        anim->setBool("hide", false);
    // Renewed in each step, so the protection lasts while it opens again and runs out soon after
    // Defend ends.
    dmg->SetInvul(untilNextStep);
}

// With the default distances and the player in sight: at 3 it hides, at 10 it attacks, or idles
// while the pause runs, and at 25 it follows. Unseen, he is followed too.
void AI_Bush::chooseAction() {
    AIState next = AIState::Chase;
    if (canSeePlayerThisFrame) {
        logInfo("SCRUB:- sees player");
        pathfinder->StopMovement();
        if (playerDistance() < defendDistance)
            next = AIState::Defend;
        else if (playerDistance() <= tooFarDist)
            next = wTimer > 0 ? AIState::Idle : AIState::Attack;
    }
    SetState(next);
}

void AI_Bush::aim() {
    if (!canAim) return;
    // Goes a share of the remaining angle, so it turns more slowly the closer its aim is.
    angle = blendAngle(angle, heading(toPlayer()), Clock::stepTime * trackingSpeed);
    object().setRotation(fromEuler({0, angle, 0}));
    control->AbsorbCurrentAngle();
}

// --- Told by its clips

void AI_Bush::Anim_Shoot() {
    constexpr float recoilTime = 0.5f, slide = recoilTime / 2, margin = 1;
    float recoil = 20;
    const Vec3 ahead = object().forward();
    sound("SeedlingFire");
    if (auto* bullet = spawnPart<Bullet>(bulletTemplate, object().position() + ahead + axis::up))
        bullet->Shoot(ahead, 1);
    // Looks for ground at every unit behind it, as far as the recoil slides plus a margin. A
    // recoil of 20 slides 20 * 0.25 = 5, so 1 to 6 are tested; if one fails, 15 tests 1 to 4, and
    // so on down to no recoil at all.
    const auto staysOnGround = [&] {
        for (float way = margin; way <= recoil * slide + margin; ++way)
            if (!isFooting(object().position() - ahead * way)) return false;
        return true;
    };
    while (recoil > 0 && !staysOnGround()) recoil -= 5;
    knock->ApplyExternalVelocity(-ahead * recoil, recoilTime);
}

void AI_Bush::Anim_EndShoot() { goIdle(4); }

// The layer stays changed until Anim_EndDefence or fear sets it back.
void AI_Bush::Anim_FullyHidden() {
    object().setLayer("Corpses");
    poof->emit(18);
}

void AI_Bush::Anim_EndDefence() {
    object().setLayer("Enemy");
    goIdle(1);
    resetWander();
}

void AI_Bush::Anim_Popup() { poof->emit(12); }

// --- Its end

void AI_Bush::OnDeath() {
    constexpr float speed = 50;
    logInfo("Died");
    DisengageCombat();
    SetState(AIState::Dead);
    body->isKinematic = false;
    // All locks are lifted, so that the body can tumble as it is flung away from the player.
    body->frozen = Frozen::none;
    body->setVelocity(-unit(toPlayer()) * speed);
}

void AI_Bush::decayAway() {
    constexpr float time = 1.2f;
    // Decay ends at 2, so this takes 2.4 seconds.
    crumbling.goOn(Clock::stepTime / time);
}
