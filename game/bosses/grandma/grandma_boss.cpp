#include "game/bosses/grandma/grandma_boss.h"

#include "engine/animation/animator.h"
#include "engine/animation/ik.h"
#include "engine/animation/spring_bone.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable_character.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/bosses/boss.h"
#include "game/bosses/grandma/grandma_fire_detector.h"
#include "game/bosses/grandma/grandma_helpers.h"
#include "game/bosses/grandma/grandma_pot.h"
#include "game/core/base_key.h"
#include "game/core/screen_fade.h"
#include "game/enemies/accessories/chaser_bullet.h"
#include "game/platform/achievement_control.h"
#include "game/story/cutscenes/soul_scenes.h"
#include "game/world/objects/pots/hurl_pot.h"

COMPONENT(GrandmaBoss, AI_Brain,
          FIELDS(roomCentre, roomRadius, dropPoints, enterTrigger, dropBridgeTrigger, lockMusic,
                 grannyCam, orbitSpeed, accel, maxSpeed, dashCurve, spiralCurve, spinCurve, potHand,
                 potHandLeft, pot_explodePrefab, pot_MagicPrefab, poofPrefab, poofPrefabGreen,
                 poofPrefabTeleport, potSlamImpactPrefab, bulletPrefab, mageBulletPrefab,
                 bulletParticles, maxBullets, timeBetweenShots, angleBetweenBullets, spiralShotArc,
                 centreBone, potBone, potExternalBone, potBoneoffset, potCollider, bodyCollider,
                 detector, hairFire, disableOnDead, decayTime, soul)
              CALLS(OnDeath, SetOnFire, Anim_SpawnPotInHand, Anim_PotAppearDouble, Anim_ThrowPot,
                    Anim_DoubleThrow, Anim_Teleport, Anim_ThrowTeleport, Anim_TeleportFinish,
                    Anim_TeleportPoof, Anim_SkirtReset, Anim_IKOff, Anim_IKOn, Anim_FaceOut,
                    Anim_TransformIntoPot, Anim_FinishedPotTransform, Anim_Pot_FullTransform,
                    Anim_PotHop, Anim_LandIntoPot, Anim_HitShake, Anim_HitboxBody, Anim_HitboxPot,
                    Anim_TenseShoot, Anim_CannonMode, Anim_FireExplode, Anim_StopHairFire,
                    Anim_DashPrepped, Anim_FinishedDash, Anim_FocusCentre, Anim_Visible,
                    Anim_DeadPotDroppedBounce, Anim_DeadPotDropped))

namespace {

template <class Part>
std::vector<Ref<Part>> allBelow(const SceneObject& object) {
    constexpr bool alsoOff = true;
    std::vector<Ref<Part>> found;
    for (Part* one : object.getAllInChildren<Part>(alsoOff)) found.push_back(one);
    return found;
}

std::string_view nameOf(AI_Brain::AIState state) { return enumNames(state)[std::size_t(state)]; }

bool isOpen(const Ref<BaseKey>& key) { return !key || key->IsUnlocked(); }

}  // namespace

void GrandmaBoss::onCreate() {
    instance = this;
    ChaserBullet::appeared.join(this, [this](ChaserBullet& shot) { AddChaser(shot); });
    logInfo("CREATE GRANDMA INSTANCE");
}

void GrandmaBoss::onDestroy() {
    AI_Brain::onDestroy();
    if (instance != this) return;
    logInfo("DELETE GRANDMA INSTANCE");
    instance = nullptr;
}

void GrandmaBoss::onStart() {
    AI_Brain::onStart();
    need(*this, ikControl, dmg, body, anim, skirt, bodyCollider, potCollider, detector, hairFire,
         biped, dmgChar, soul, potExternalBone, potBone);
    meshList = allBelow<Drawable>(object());
    colliderList = allBelow<Collider>(object());
    fillPool();
    EngageCombat();
    if (isOpen(enterTrigger)) SetState(AIState::Teleport);
}

// --- The fight

/// Whoever plays the music also opens the room.
void GrandmaBoss::startFight() {
    if (!playedMusic) {
        if (dropBridgeTrigger) dropBridgeTrigger->Unlock();
        if (!lockMusic || lockMusic->IsLocked()) {
            playedMusic = true;
            sound("GrandmaBossStart_NoIntro");
        }
    }
    SetState(AIState::Teleport);
}

bool GrandmaBoss::SetState(AIState newState) {
    logInfo("STATE CHANGE: ", nameOf(newState), " FROM CURRENT STATE: ", nameOf(state));
    const bool changes = AI_Brain::SetState(newState);
    if (changes) enter();
    if (oldState == ChaseAsPot) {
        setBool("hop", false);
        chasing = false;
    }
    return changes;
}

void GrandmaBoss::enter() {
    constexpr float beforeTeleport = 0.25f, unseen = 0.5f, asPot = 5, asCannon = 8;
    switch (state) {
        case AIState::Idle: takeYaw(); break;
        case ThrowPots:
            trigger("throw");
            takeYaw();
            break;
        case AIState::PrepTeleport: timer = beforeTeleport; break;
        case AIState::Teleport:
            setBool("teleport", true);
            stiffenSkirt(true);
            if (grannyCam) grannyCam->SetFocus(nullptr);
            break;
        case AIState::TeleportIn: timer = unseen; break;
        case AIState::TeleportEnd:
            object().setPosition(randomRingPoint());
            if (grannyCam) grannyCam->SetFocus(&object());
            break;
        case AIState::PrepDash:
            stiffenSkirt(true);
            trigger("spin");
            dashPushPower = spiralCounter = 0;
            spiralStartAngle = angle;
            break;
        case AIState::Dash: enterDash(); break;
        case GoToCentre:
            takeYaw();
            setBool("endanim", false);
            timer = 1;
            break;
        case IntoPot: setBool("pot", true); break;
        case ChaseAsPot:
            setBool("faceout", true);
            timer = asPot;
            break;
        case AimCannon:
            didPlayShoot = false;
            timer = asCannon;
            break;
        case AIState::Shoot:
            shotTimer = 0;
            shotCount = 0;
            targetLookIkWeight = 0;
            lookIkWeight *= 0.4f;
            trigger("shootsqueeze");
            break;
        default: break;
    }
}

void GrandmaBoss::onFrame() {
    constexpr float looking = 10, burningYaw = 135, burningTurn = 5;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return;
    const float time = Clock::frameTime();
    const Vec3 playerPlace = player->object().position();
    if (state != AIState::PrepDash && state != AIState::Dash)
        ikControl->LookAt(playerPlace, lookIkWeight);
    switch (state) {
        case AIState::Idle:
            turnToward(playerPlace, 1, time);
            if (isOpen(enterTrigger))
                startFight();
            else
                guardSleep(dmg.get());
            break;
        case ThrowPots: turnToward(playerPlace, 1, time); break;
        case GoToCentre:
            if (roomCentre) turnToward(roomCentre->position(), 1, time);
            break;
        case AIState::Dash: moveDash(time); break;
        case Burn:
            angle = blendAngle(angle, burningYaw, burningTurn * time);
            showYaw(angle);
            break;
        case AIState::Dead: decay(time); break;
        default: break;
    }
    lookIkWeight = blend(lookIkWeight, targetLookIkWeight, looking * time);
}

void GrandmaBoss::onStep() {
    constexpr float gliding = 0.97f, braking = 0.9f, nearerCentre = 0.8f, atOnce = 100;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    const float time = Clock::stepTime;
    timer -= time;
    switch (state) {
        case ThrowPots:
        case AIState::Teleport: orbit(1, 1, gliding); break;
        case AIState::PrepTeleport:
            orbit(1, 1, gliding);
            if (timer <= 0) SetState(AIState::Teleport);
            break;
        case AIState::TeleportIn:
            orbit(1, 1, gliding);
            if (timer > 0) break;
            setBool("teleport", false);
            trigger("teleportin");
            SetState(AIState::TeleportEnd);
            break;
        case AIState::TeleportEnd:
            if (player) turnToward(player->object().position(), atOnce, time);
            break;
        case AIState::PrepDash: shove(); break;
        case AIState::Dash:
            if (currentPhase == 2) shootSpiral();
            shove();
            break;
        case GoToCentre:
            throwCounter = doubleCounter = 0;
            orbit(0, nearerCentre, braking);
            if (timer <= 0) SetState(IntoPot);
            break;
        case ChaseAsPot:
            if (faceFullyOut) chase();
            if (timer > 0) break;
            setBool("faceout", false);
            trigger("potcannon");
            SetState(AimCannon);
            break;
        case AimCannon:
            if (cannonMode) turnCannon(time);
            if (!cannonMode || timer > 0) break;
            cannonMode = false;
            trigger("endanim");
            break;
        case AIState::Shoot: volley(time); break;
        case AIState::Dead: driftInDeath(); break;
        default: break;
    }
    readPhase();
    if (state != AIState::Idle && state != AIState::Dead) showBossHealth(dmg.get());
}

void GrandmaBoss::readPhase() {
    constexpr float second = 0.7f, third = 0.3f;  // shares of her health
    const float health = dmg->GetCurrentHealthPercent();
    currentPhase = health > second ? 0 : health > third ? 1 : 2;
}

// --- Around the room

/// She sways as she turns.
void GrandmaBoss::turnToward(Vec3 point, float speed, float time) {
    constexpr float swaying = 2, widest = 10;
    angleSine += swaying * time;
    angle = blendAngle(angle, heading(point - object().position()), speed * time);
    showYaw(angle + widest * std::sin(angleSine));
}

void GrandmaBoss::showYaw(float yaw) { object().setRotation(turnAbout(axis::up, yaw)); }
void GrandmaBoss::takeYaw() { angle = toEuler(object().rotation()).y; }

/// The ring breathes.
Vec3 GrandmaBoss::ringPoint(float reach) const {
    constexpr float breath = 3;
    const Vec3 centre = roomCentre ? roomCentre->position() : spawnPoint;
    const Vec3 way = turnAbout(axis::up, radiusPosition) * axis::right;
    return centre + way * (roomRadius + breath * std::sin(radiusSine)) * reach;
}

void GrandmaBoss::orbit(float pace, float reach, float friction) {
    constexpr float isThere = 1;
    radiusSine += Clock::stepTime;
    radiusPosition += Clock::stepTime * orbitSpeed * pace;
    const Vec3 way = ringPoint(reach) - object().position();
    Vec3 velocity = body->velocity();
    if (glm::length(way) > isThere) velocity += way * accel;
    velocity *= friction;
    if (glm::length(velocity) > maxSpeed) velocity = unit(velocity) * maxSpeed;
    body->setVelocity(velocity);
}

/// On the other side of the room.
Vec3 GrandmaBoss::randomRingPoint() {
    body->setVelocity(Vec3(0));
    radiusPosition += chance().range(160.0f, 200.0f);
    return ringPoint(1);
}

// --- She vanishes and comes back

void GrandmaBoss::Anim_Teleport() {
    anim->clearTrigger("throw");
    SetState(AIState::TeleportIn);
}

void GrandmaBoss::Anim_TeleportFinish() {
    constexpr int throwsUntilPot = 5;
    if (throwCounter >= throwsUntilPot) {
        throwCounter = 0;
        SetState(GoToCentre);
    } else {
        const bool shootsNow = currentPhase != 0 && (throwCounter == 1 || throwCounter == 3);
        SetState(shootsNow ? AIState::Shoot : ThrowPots);
    }
    stiffenSkirt(false);
}

void GrandmaBoss::poof(const Ref<SceneObject>& place) {
    if (place) spawn(poofPrefabTeleport, place->position());
}

void GrandmaBoss::Anim_TeleportPoof() { poof(centreBone); }
void GrandmaBoss::Anim_SkirtReset() { stiffenSkirt(false); }

void GrandmaBoss::stiffenSkirt(bool stiff) {
    constexpr float hard = 0.8f, loose = 0.12f;
    skirt->elasticity = stiff ? hard : loose;
}

void GrandmaBoss::Anim_Visible(int value) {
    logInfo("Grandma - visible: ", value);
    for (Collider& one : living(colliderList)) one.setEnabled(value != 0);
    for (Drawable& one : living(meshList)) one.setEnabled(value != 0);
}

void GrandmaBoss::Anim_HitboxBody(int value) { bodyCollider->setEnabled(value != 0); }

void GrandmaBoss::Anim_HitboxPot(int value) { potCollider->setEnabled(value != 0); }

// --- Fire

void GrandmaBoss::SetOnFire() {
    if (state == AIState::Dead) return;
    timer = 0;
    cannonMode = false;
    setBool("faceout", false);  // else she would skip becoming a pot the next time
    trigger("setonfire");
    sound("GrandmaBoss_FireWeakness");
    AchievementControl::UnlockAchievement("ach_hotpot");
    SetState(Burn);
}

void GrandmaBoss::Anim_FireExplode() {
    detector->FireOff();
    hairFire->play();
}

void GrandmaBoss::Anim_StopHairFire() { hairFire->stop(); }

// --- Her end

void GrandmaBoss::AddChaser(ChaserBullet& shot) {
    std::erase_if(chaserList, [](const Ref<ChaserBullet>& one) { return !one; });
    chaserList.push_back(&shot);
}

void GrandmaBoss::OnDeath() {
    constexpr float flashTime = 0.5f;
    ikControl->SetMasterWeight(0);
    SetState(AIState::Dead);
    for (const AnimatorParameter& one : anim->parameters()) {
        if (one.kind == AnimatorParameter::Kind::boolean) anim->setBool(one.name, false);
        if (one.kind == AnimatorParameter::Kind::trigger) anim->clearTrigger(one.name);
    }
    anim->setTrigger("dead");
    for (ChaserBullet& one : living(chaserList)) one.object().destroy();
    chaserList.clear();
    clearShots();
    biped->setEnabled(false);
    ikControl->setEnabled(false);
    body->setVelocity(Vec3(0));
    Anim_Visible(1);
    GrandmaPot::DestroyAll();
    for (SceneObject& one : living(potList)) one.destroy();
    potList.clear();
    hideBossHealth();
    ScreenFade::Flash(Colour::white, flashTime);
    sound("GrandmaBoss_Death");
    if (auto* beaten = object().get<BaseKey>()) beaten->Unlock();
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player || !player->IsAlive()) return;
    player->SetGodMode(true);
    player->PauseInput(*this);
    player->ClearSpeed();
}

void GrandmaBoss::decay(float time) {
    static const ValueName amount = "_Decay";
    if (decayed >= 1) return;
    decayed = std::min(decayed + time / decayTime, 1.0f);
    for (Drawable& one : living(dmgChar->mesh)) one.properties.set(amount, decayed);
    if (decayed < 1) return;
    for (Drawable& one : living(disableOnDead)) one.setEnabled(false);
}

/// What falls there is to be seen.
void GrandmaBoss::driftInDeath() {
    constexpr float farthest = 12;
    if (deadDropDone || !roomCentre) return;
    const Vec3 here = object().position(), centre = roomCentre->position();
    if (distance(here, centre) <= farthest) return;
    object().setPosition(blend(here, centre + unit(here - centre) * farthest, Clock::stepTime));
}

void GrandmaBoss::Anim_DeadPotDropped() {
    deadDropDone = true;
    soul->StartCutscene();
}

/// Once her soul has left, she is gone, and the player has his hands back.
void GrandmaBoss::onDisable() {
    AI_Brain::onDisable();
    if (object().isOnInScene()) return;
    hideBossHealth();
    if (state != AIState::Dead || !PlayerGlobal::instance) return;
    PlayerGlobal::instance->SetGodMode(false);
    PlayerGlobal::instance->UnPauseInput(*this);
}
