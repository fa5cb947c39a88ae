/*
 * Runs a shielded fighter whose choices all pass through decideAttack: come closer, raise the
 * shields, jump back, bite or twirl. onStep lowers the timers and act does the work of the state,
 * while many changes come from clip calls such as anim_DefenceActive and ShieldSlam. One timer is
 * shared by the states, so whoever sets it must mind what the next state does with it. Once his
 * defence is broken he can't raise the shields for a while and attacks instead. Death leaves a
 * ragdoll in the room where he fell.
 */
#include "game/enemies/grimace/ai_grimace_knight.h"

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "engine/render/particle_system.h"
#include "game/actors/corpses/ragdoll_clone.h"
#include "game/actors/hitters/weapon_hitboxes.h"
#include "game/actors/player/foot_step_detector.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/turning.h"
#include "game/core/spawn_part.h"
#include "game/enemies/accessories/chaser_bullet.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/game_room.h"

COMPONENT(AI_GrimaceKnight, AI_Brain,
          FIELDS(rotationSpeed, trackSpeed, vomitPrefab, dmgHitbox, shieldDmgHitbox, leftFoot,
                 rightFoot, shieldBashParticles, shieldDefenceParticles, slamImpactPrefab,
                 ragdollPrefab, biteParticles)
              CALLS(Generate, DefenceBroken, anim_StartDef, anim_DefenceActive, ShieldSlam,
                    anim_StartBite, anim_Bite, anim_BiteEnd, anim_JumpBackStart, anim_BackstepLand,
                    anim_Vomit, anim_EndVomit, anim_InvStep, anim_Step, anim_PlaySound))

void AI_GrimaceKnight::onStart() {
    AI_Brain::onStart();
    need(*this, lookIk, pathfinder, shieldCollider, shieldDmgHitbox, anim, dmgHitbox);
    setDefending(false);
}

// --- From state to state

bool AI_GrimaceKnight::SetState(AIState newState) {
    if (!AI_Brain::SetState(newState)) return false;
    // Takes the shields down however Defend was left, so the collider and the clip's flags don't
    // outlast it.
    if (oldState == AIState::Defend && defending) setDefending(false);
    enter(newState);
    return true;
}

void AI_GrimaceKnight::enter(AIState newState) {
    switch (newState) {
        // Kept now because the corpse is made a second later, when another room may be the current
        // one.
        case AIState::Dead: currentRoom = GameRoom::currentRoom; return sound("GrimaceLastHit");
        case AIState::Attack: timer = 5; return;
        case AIState::PrepSwordSlam: trigger("spin"); return sound("GrimaceBeginTwirl");
        case AIState::SwordSlam: timer = 1; return;
        case AIState::JumpSlam:
            timer = 4;
            trigger("backstep");
            return sound("GrimacePrepBackstep");
        case AIState::Defend: return setDefending(true);
        default: return;
    }
}

void AI_GrimaceKnight::decideAttack() {
    constexpr float closeBy = 8;
    constexpr int keepsAway = 50;  // percent of the times
    // Clip calls and timers may still lead here after his death; they mustn't wake him.
    if (state == AIState::Dead) return;
    setDefending(false);
    if (playerDistance() > closeBy) {
        SetState(AIState::Chase);
        return;
    }
    setBool("walking", false);
    // Shields come first whenever they can be raised. While they are broken, about half the
    // choices are a jump back. The others alternate: a bite sets didBite, so the next of them is
    // the twirl, which clears it, and then a bite follows again.
    if (defenceBroken <= 0)
        SetState(AIState::Defend);
    else if (chance().range(0, 100) < keepsAway)
        SetState(AIState::JumpSlam);
    else
        SetState(std::exchange(didBite, false) ? AIState::PrepSwordSlam : AIState::PrepAttack);
}

// --- Each step

void AI_GrimaceKnight::onStep() {
    if (!PlayerGlobal::instance) return;
    // Runs on below zero, so the states test for zero or less and not for zero itself.
    timer -= Clock::stepTime;
    countDown(defenceBroken, Clock::stepTime);
    act();
}

void AI_GrimaceKnight::act() {
    switch (state) {
        case AIState::Idle:
            if (CanSeePlayer(false)) decideAttack();
            return;
        case AIState::Dead:
            if (timer <= 0) leaveCorpse();
            return;
        case AIState::Chase: return chase();
        case AIState::Attack:
            // Turns for the 0.2 seconds that anim_StartBite grants; after that the player can step
            // aside.
            if (rotateTimer > 0) turnToPlayer(1);
            countDown(rotateTimer, Clock::stepTime);
            // Ends when anim_StartBite sets the timer to 0, or after 5 seconds at the latest.
            if (timer > 0) lookAtPlayer();
            return;
        case AIState::PrepAttack:
            // enter sets no timer for this state, so he waits out what is left of the last one: a
            // second after DefenceBroken, nothing if it has already run out.
            if (timer > 0) return;
            trigger("bite");
            trigger("bitedash");
            sound("GrimacePrepBite");
            SetState(AIState::Attack);
            return;
        // Goes on until the clip calls ShieldSlam, which moves him to SwordSlam and its second of
        // rest.
        case AIState::PrepSwordSlam: return turnToPlayer(1);
        case AIState::SwordSlam:
            if (timer <= 0) decideAttack();
            return;
        case AIState::JumpSlam:
            if (rotateTimer > 0) turnToPlayer(2);
            countDown(rotateTimer, Clock::stepTime);
            if (timer <= 0) decideAttack();
            return;
        case AIState::Defend: lookAtPlayer(); return defend();
        default: return;
    }
}

void AI_GrimaceKnight::turnToPlayer(float pace) {
    turnToFace(object(), toPlayer(), Clock::stepTime * pace * trackSpeed);
}

void AI_GrimaceKnight::lookAtPlayer() { lookIk->LookAt(playerPosition(), 0.5f); }

/// His clip carries him; he only turns.
void AI_GrimaceKnight::chase() {
    constexpr float nearPlayer = 2, closeBy = 8;
    pathfinder->CreatePathToPoint(playerPosition(), nearPlayer);
    // Both ways must be short. A player 5 away behind a wall, but 15 by the path, is still walked
    // to. The straight distance is asked too because decideAttack would otherwise send him back to
    // Chase.
    if (pathfinder->DistanceToDestination() < closeBy && playerDistance() <= closeBy)
        return decideAttack();
    setBool("walking", true);
    const Vec3 way = flat(pathfinder->GetNextWayPoint() - object().position());
    // A way of no length gives no direction to look along.
    if (way == Vec3(0)) return;
    object().setRotation(
        blend(object().rotation(), lookAlong(way), Clock::stepTime * rotationSpeed));
}

// --- Behind his shields

void AI_GrimaceKnight::setDefending(bool on) {
    if (!on) defending = false;  // raised, they count from `anim_DefenceActive` on
    setBool("defence", on);
    // The collider works from the moment the shields are ordered up, earlier than the flag that
    // lets defend act.
    shieldCollider->setEnabled(on);
    setBool("turn_ccw", false);
    setBool("turn_cw", false);
}

void AI_GrimaceKnight::defend() {
    constexpr float tooFar = 20, inFront = 0.2f;
    // Until the clip says the shields are planted he neither turns nor gives up his guard.
    if (!defending) return;
    if (playerDistance() > tooFar) return decideAttack();
    const Vec3 way = unit(toPlayer());
    // At equal height 0.2 means more than about 78 degrees off his front. He then turns by a clip,
    // to the side where the player is.
    const bool turns = dot(way, object().forward()) < inFront;
    const bool left = dot(way, object().right()) < 0;
    setBool("turn_ccw", turns && left);
    setBool("turn_cw", turns && !left);
}

void AI_GrimaceKnight::anim_DefenceActive() {
    constexpr float size = 0.6f;
    // The clip may still call when he has died in the middle of raising them.
    if (state == AIState::Dead) return;
    defending = true;
    shieldDmgHitbox->CheckHitPlayer(object().position());
    sound("GrimaceShieldSlam");
    slamGround(shieldDefenceParticles, size);
    SetState(AIState::Defend);
}

/// Once: another blow would start the clip anew, and its end would never come.
void AI_GrimaceKnight::BreakDefence() {
    defending = false;
    trigger("breakdef");
}

void AI_GrimaceKnight::SetShieldStamina(float percent) { anim->setFloat("shield", percent); }

void AI_GrimaceKnight::DefenceBroken() {
    constexpr float openFor = 10;
    // For these 10 seconds decideAttack leaves out Defend.
    defenceBroken = openFor;
    setDefending(false);
    // Set before the change of state, which leaves it alone: this is the pause before the bite.
    timer = 1;
    SetState(AIState::PrepAttack);
}

// --- His blows

void AI_GrimaceKnight::slamGround(const Ref<SceneObject>& at, float size) {
    ScreenShake::ShakeXY(5, 20, 12, 0);
    // The shake comes even without a place for the impact.
    if (!at) return;
    const auto impact = spawn(slamImpactPrefab, at->position(), turnAbout(axis::right, -90));
    if (impact) impact->setLocalScale(impact->localScale() * size);
}

void AI_GrimaceKnight::anim_StartBite() {
    rotateTimer = 0.2f;
    // Ends the look at the player that Attack keeps up while the timer runs.
    timer = 0;
    sound("GrimaceBite");
}

void AI_GrimaceKnight::anim_Bite() {
    didBite = true;
    dmgHitbox->CheckHitPlayer();
    if (biteParticles) biteParticles->play();
}

void AI_GrimaceKnight::ShieldSlam() {
    // The state comes first: entering it starts the second after which act decides anew.
    SetState(AIState::SwordSlam);
    shieldDmgHitbox->CheckHitPlayer();
    sound("GrimaceTwirlSlam");
    slamGround(shieldBashParticles, 1);
}

void AI_GrimaceKnight::anim_JumpBackStart() {
    rotateTimer = 0.2f;
    sound("GrimaceBackstep");
}

void AI_GrimaceKnight::anim_Vomit() {
    auto* bullet = spawnPart<ChaserBullet>(vomitPrefab, object().position() + eyeLine);
    if (bullet) bullet->Shoot(axis::up + object().forward(), 1);
    ScreenShake::ShakeXY(10, 20, 8, 0);
    sound("GrimaceBullet");
}

void AI_GrimaceKnight::anim_Step(int right) {
    const Ref<FootStepDetector>& foot = right > 0 ? rightFoot : leftFoot;
    if (foot) foot->Step();
    sound("GrimaceStep");
}

// --- The end

void AI_GrimaceKnight::Die() {
    SetState(AIState::Dead);
    trigger("dead");
    // How long the death clip plays before act calls leaveCorpse.
    timer = 1;
}

void AI_GrimaceKnight::leaveCorpse() {
    // The clone is handed this object to work from, so he is destroyed last.
    if (auto* clone =
            spawnPart<RagdollClone>(ragdollPrefab, object().position(), object().rotation(),
                                    currentRoom ? currentRoom->contents.get() : nullptr))
        clone->Generate(&object());
    sound("GrimaceDeath");
    object().destroy();
}

// --- His model

void AI_GrimaceKnight::Generate() {
    // Walks down the model and empties the two shield objects, which stay themselves. It doesn't
    // go below gk_Tongue, unless that hangs under a shield and is removed with the rest.
    const auto clear = [](const auto& self, SceneObject& top) -> void {
        const bool isShield = top.name == "Shield_L" || top.name == "Shield_R";
        std::vector<Ref<SceneObject>> below;
        // The children are listed first, because destroying one would change the row being walked.
        for (SceneObject& child : top.children()) below.push_back(&child);
        for (const Ref<SceneObject>& child : below) {
            if (isShield)
                child->destroyNow();
            else if (child->name != "gk_Tongue")
                self(self, *child);
        }
    };
    clear(clear, object());
}
