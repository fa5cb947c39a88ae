/*
 * Runs the boss as a state machine whose states are coroutines. SetState begins the Move that
 * moveOf gives for the new state, onStep resumes it once a step, and many Moves end by setting the
 * next state. Their timing comes from the animation: a Move waits in clip for a named event and
 * runs a small action meanwhile. The usual round is vanish, stayAway, comeBack and an attack
 * chosen by currentPhase and throwCounter. SetOnFire and OnDeath cut into it from outside, so they
 * clear what the broken Move has left behind.
 */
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

// The Moves wait for the names under HEARS, as vanish does for Anim_Teleport, so the spelling in
// clip has to match the one here.
COMPONENT(GrandmaBoss, AI_Brain,
          FIELDS(roomCentre, roomRadius, dropPoints, enterTrigger, dropBridgeTrigger, lockMusic,
                 grannyCam, orbitSpeed, accel, maxSpeed, dashCurve, spiralCurve, spinCurve, potHand,
                 potHandLeft, pot_explodePrefab, pot_MagicPrefab, poofPrefab, poofPrefabGreen,
                 poofPrefabTeleport, potSlamImpactPrefab, bulletPrefab, mageBulletPrefab,
                 bulletParticles, maxBullets, timeBetweenShots, angleBetweenBullets, spiralShotArc,
                 centreBone, potBone, potExternalBone, potBoneoffset, potCollider, bodyCollider,
                 detector, hairFire, disableOnDead, decayTime, soul)
              CALLS(OnDeath, SetOnFire, Anim_ThrowTeleport, Anim_TeleportPoof, Anim_SkirtReset,
                    Anim_IKOff, Anim_IKOn, Anim_TransformIntoPot, Anim_PotHop, Anim_HitShake,
                    Anim_HitboxBody, Anim_HitboxPot, Anim_FireExplode, Anim_StopHairFire,
                    Anim_FocusCentre, Anim_Visible, Anim_DeadPotDroppedBounce)
                  HEARS(Anim_SpawnPotInHand, Anim_PotAppearDouble, Anim_ThrowPot, Anim_DoubleThrow,
                        Anim_Teleport, Anim_TeleportFinish, Anim_TenseShoot, Anim_DashPrepped,
                        Anim_FinishedDash, Anim_LandIntoPot, Anim_FinishedPotTransform,
                        Anim_FaceOut, Anim_CannonMode, Anim_Pot_FullTransform, Anim_DeadPotDropped))

namespace {

template <class Part>
std::vector<Ref<Part>> allBelow(const SceneObject& object) {
    // Parts on objects that are switched off count too, or Anim_Visible could never show them.
    constexpr bool alsoOff = true;
    std::vector<Ref<Part>> found;
    for (Part* one : object.getAllInChildren<Part>(alsoOff)) found.push_back(one);
    return found;
}

// A key that isn't set counts as open, so a scene without enterTrigger starts the fight at once.
bool isOpen(const Ref<BaseKey>& key) { return !key || key->IsUnlocked(); }

}  // namespace

void GrandmaBoss::onCreate() {
    instance = this;
    // Collects the chasing shots as they appear, so that OnDeath can destroy those still in
    // flight.
    ChaserBullet::appeared.join(this, [this](ChaserBullet& shot) { AddChaser(shot); });
    logInfo("CREATE GRANDMA INSTANCE");
}

void GrandmaBoss::onDestroy() {
    AI_Brain::onDestroy();
    // A newer instance may have taken the place in onCreate; it must not be wiped out by the old
    // one's end.
    if (instance != this) return;
    logInfo("DELETE GRANDMA INSTANCE");
    instance = nullptr;
}

void GrandmaBoss::onStart() {
    AI_Brain::onStart();
    need(*this, ikControl, dmg, body, anim, skirt, bodyCollider, potCollider, detector, hairFire,
         biped, dmgChar, soul, potExternalBone, potBone);
    // Gathered once: whatever is put below her later isn't covered by Anim_Visible.
    meshList = allBelow<Drawable>(object());
    colliderList = allBelow<Collider>(object());
    fillPool();
    EngageCombat();
    if (isOpen(enterTrigger))
        SetState(AIState::Teleport);
    else
        moves.begin(sleep());
}

// --- The fight

bool GrandmaBoss::SetState(AIState newState) {
    logInfo("STATE CHANGE: ", enumName(newState), " FROM CURRENT STATE: ", enumName(state));
    // A refused change leaves the running Move as it is. An accepted one replaces it, and often
    // that is the very Move that called, so vanish and its like do nothing more after SetState.
    if (!AI_Brain::SetState(newState)) return false;
    moves.begin(moveOf(newState));
    return true;
}

Move GrandmaBoss::moveOf(AIState newState) {
    switch (newState) {
        case AIState::Idle: return sleep();
        case AIState::PrepTeleport: return waitToVanish();
        case AIState::Teleport: return vanish();
        case AIState::TeleportIn: return stayAway();
        case AIState::TeleportEnd: return comeBack();
        case ThrowPots: return throwPots();
        case AIState::Shoot: return volley();
        case AIState::PrepDash: return spinUp();
        case AIState::Dash: return dash();
        case GoToCentre: return goToCentre();
        case IntoPot: return becomePot();
        case ChaseAsPot: return hopAfterPlayer();
        case AimCannon: return shootAround();
        case Burn: return burn();
        case AIState::Dead: return die();
        // A state without an entry gets an empty Move, so nothing drives her until the state
        // changes again.
        default: return {};
    }
}

void GrandmaBoss::breakOff() {
    // Once she is dead, OnDeath has already cleared the flags, and the end must not be disturbed.
    if (state == AIState::Dead) return;
    for (const char* name : {"hop", "faceout", "teleport"}) setBool(name, false);
    leavePot();
}

void GrandmaBoss::onStep() {
    // Without a player the Move stands still where it is, as the Moves read the player's position
    // freely.
    if (PlayerGlobal::instance) moves.step();
    readPhase();
    if (state != AIState::Idle && state != AIState::Dead) showBossHealth(dmg.get());
}

void GrandmaBoss::onFrame() {
    constexpr float looking = 10;
    if (!PlayerGlobal::instance) return;
    // While she prepares a dash and dashes, the look target stays where it was; only its weight
    // goes on changing.
    if (state != AIState::PrepDash && state != AIState::Dash)
        ikControl->LookAt(playerPosition(), lookIkWeight);
    lookIkWeight = blend(lookIkWeight, targetLookIkWeight, looking * Clock::frameTime());
}

Move GrandmaBoss::sleep() {
    // turnToward works from angle, not from the object, so without this she would start turning
    // from a stale direction.
    takeYaw();
    do {
        co_await nextStep;
        turnToward(playerPosition());
        guardSleep(dmg.get());
    } while (!isOpen(enterTrigger));
    startFight();
}

/// Whoever plays the music also opens the room.
void GrandmaBoss::startFight() {
    if (!playedMusic) {
        if (dropBridgeTrigger) dropBridgeTrigger->Unlock();
        // If lockMusic is set and already unlocked, no music starts here and playedMusic stays
        // false.
        if (!lockMusic || lockMusic->IsLocked()) {
            playedMusic = true;
            sound("GrandmaBossStart_NoIntro");
        }
    }
    SetState(AIState::Teleport);
}

void GrandmaBoss::readPhase() {
    constexpr float second = 0.7f, third = 0.3f;  // shares of her health
    const float health = dmg->GetCurrentHealthPercent();
    // Worked out anew each step: 0.71 of her health is phase 0, 0.7 and 0.5 are phase 1, and 0.3
    // or less is phase 2.
    currentPhase = health > second ? 0 : health > third ? 1 : 2;
}

// --- Around the room

/// She sways as she turns.
void GrandmaBoss::turnToward(Vec3 point, float speed) {
    constexpr float swaying = 2, widest = 10;
    angleSine += swaying * Clock::stepTime;
    angle = blendAngle(angle, heading(point - object().position()), speed * Clock::stepTime);
    // The sway of up to 10 degrees is added only to what is shown. Stored in angle, it would feed
    // into the next step's turn. One full sway takes about 3.1 seconds.
    showYaw(angle + widest * std::sin(angleSine));
}

void GrandmaBoss::showYaw(float yaw) { object().setRotation(turnAbout(axis::up, yaw)); }
void GrandmaBoss::takeYaw() { angle = toEuler(object().rotation()).y; }

/// The ring breathes.
Vec3 GrandmaBoss::ringPoint(float reach) const {
    constexpr float breath = 3;
    const Vec3 centre = roomCentre ? roomCentre->position() : spawnPoint;
    const Vec3 way = turnAbout(axis::up, radiusPosition) * axis::right;
    // With a roomRadius of 20 the ring goes from 17 to 23 and back; a reach of 0.5 halves that to
    // 8.5 to 11.5.
    return centre + way * (roomRadius + breath * std::sin(radiusSine)) * reach;
}

void GrandmaBoss::orbit(float pace, float reach, float friction) {
    constexpr float isThere = 1;
    radiusSine += Clock::stepTime;
    radiusPosition += Clock::stepTime * orbitSpeed * pace;
    // She isn't placed on the ring but pulled after a point that travels along it. The pull grows
    // with the distance and stops within 1 unit, where friction alone slows her.
    const Vec3 way = ringPoint(reach) - object().position();
    Vec3 velocity = body->velocity();
    if (glm::length(way) > isThere) velocity += way * accel;
    velocity *= friction;
    // Cut last, so a long way to the point, and with it a strong pull, can't push her past
    // maxSpeed.
    if (glm::length(velocity) > maxSpeed) velocity = unit(velocity) * maxSpeed;
    body->setVelocity(velocity);
}

Move GrandmaBoss::glide(float seconds) {
    // Zero or less ends it at once, without waiting a step.
    for (; seconds > 0; countDown(seconds, Clock::stepTime)) {
        co_await nextStep;
        orbit();
    }
}

void GrandmaBoss::circlePlayer() {
    turnToward(playerPosition());
    orbit();
}

/// On the other side of the room.
Vec3 GrandmaBoss::randomRingPoint() {
    body->setVelocity(Vec3(0));
    // Turning radiusPosition itself by nearly half a circle keeps orbit in step: it goes on from
    // the new place instead of pulling her back to the old one.
    radiusPosition += chance().range(160.0f, 200.0f);
    return ringPoint(1);
}

// --- She vanishes and comes back

Move GrandmaBoss::waitToVanish() {
    constexpr float aMoment = 0.25f;
    co_await glide(aMoment);
    SetState(AIState::Teleport);
}

Move GrandmaBoss::vanish() {
    setBool("teleport", true);
    // Stays stiff through the jump until comeBack or Anim_SkirtReset loosens it, so the springs
    // don't swing out when she changes place in one step.
    stiffenSkirt(true);
    // The camera lets go before she jumps and takes her up again in comeBack, after the new
    // position is set; otherwise it would be drawn across the room.
    if (grannyCam) grannyCam->SetFocus(nullptr);
    co_await clip("Anim_Teleport", [&] { orbit(); });
    SetState(AIState::TeleportIn);
}

Move GrandmaBoss::stayAway() {
    constexpr float unseen = 0.5f;
    // A throw that was asked for but not yet played would otherwise stay set and could start after
    // her return.
    anim->clearTrigger("throw");
    co_await glide(unseen);
    setBool("teleport", false);
    trigger("teleportin");
    SetState(AIState::TeleportEnd);
}

Move GrandmaBoss::comeBack() {
    constexpr float atOnce = 100;
    constexpr int throwsUntilPot = 5;  // when fire has kept her from a dash
    object().setPosition(randomRingPoint());
    if (grannyCam) grannyCam->SetFocus(&object());
    co_await clip("Anim_TeleportFinish", [&] { turnToward(playerPosition(), atOnce); });
    stiffenSkirt(false);
    // In phase 0 she only throws. Later, a throwCounter of 1 or 3 makes her shoot and 0, 2 or 4
    // throw. From 5 on she goes to the centre in any phase.
    const bool shootsNow = currentPhase != 0 && (throwCounter == 1 || throwCounter == 3);
    SetState(throwCounter >= throwsUntilPot ? GoToCentre : shootsNow ? AIState::Shoot : ThrowPots);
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
    // The colliders go along with the meshes, so she can't be hit while unseen. Showing her
    // switches on every collider in the list, even one that had been off before.
    for (Collider& one : living(colliderList)) one.setEnabled(value != 0);
    for (Drawable& one : living(meshList)) one.setEnabled(value != 0);
}

void GrandmaBoss::Anim_HitboxBody(int value) { bodyCollider->setEnabled(value != 0); }

void GrandmaBoss::Anim_HitboxPot(int value) { potCollider->setEnabled(value != 0); }

// --- Fire

void GrandmaBoss::SetOnFire() {
    if (state == AIState::Dead) return;
    // The Move that set these is cut off before its end, so they have to be cleared here.
    cannonMode = false;
    setBool("hop", false);
    setBool("faceout", false);  // else she would skip becoming a pot the next time
    trigger("setonfire");
    sound("GrandmaBoss_FireWeakness");
    AchievementControl::UnlockAchievement("ach_hotpot");
    // SetState refuses when she is burning already; beginning the Move by hand lets a second fire
    // start the burn over.
    if (!SetState(Burn)) moves.begin(burn());  // from the start
}

Move GrandmaBoss::burn() {
    constexpr float yaw = 135, turning = 5;
    co_await clip("Anim_Pot_FullTransform", [&] {
        // Turns her to a fixed 135 degrees without the sway of turnToward, for as long as the clip
        // runs.
        angle = blendAngle(angle, yaw, turning * Clock::stepTime);
        showYaw(angle);
    });
    leavePot();
}

void GrandmaBoss::Anim_FireExplode() {
    // The fire passes from the detector to her hair. Anim_StopHairFire normally puts it out, but
    // OnDeath has to do so itself if she dies in between.
    detector->FireOff();
    hairFire->play();
}

void GrandmaBoss::Anim_StopHairFire() { hairFire->stop(); }

// --- Her end

void GrandmaBoss::AddChaser(ChaserBullet& shot) {
    // References to shots that are gone have become empty; dropping them at each new shot keeps
    // the list from growing all through the fight.
    std::erase_if(chaserList, [](const Ref<ChaserBullet>& one) { return !one; });
    chaserList.push_back(&shot);
}

void GrandmaBoss::OnDeath() {
    constexpr float flashTime = 0.5f;
    ikControl->SetMasterWeight(0);
    // Has to be asked before SetState below overwrites the state.
    if (state == Burn) {  // the clip that puts them out is cut short
        detector->FireOff();
        hairFire->stop();
    }
    SetState(AIState::Dead);
    // All flags and waiting triggers are cleared before "dead" is set, so no older request
    // competes with it; the other way round, this loop would clear "dead" as well.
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
    // She may die while a teleport has her hidden, and her end has to be seen.
    Anim_Visible(1);
    GrandmaPot::DestroyAll();
    for (SceneObject& one : living(potList)) one.destroy();
    potList.clear();
    hideBossHealth();
    ScreenFade::Flash(Colour::white, flashTime);
    sound("GrandmaBoss_Death");
    // Comes before the test of the player, so the victory counts even if both die together.
    if (auto* beaten = object().get<BaseKey>()) beaten->Unlock();
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player || !player->IsAlive()) return;
    // Lasts until onDisable takes it back, once her object is switched off.
    player->SetGodMode(true);
    player->PauseInput(*this);
    player->ClearSpeed();
}

Move GrandmaBoss::die() {
    // Shared by both loops, so the decay runs on without a jump. With a decayTime of 5 and a clip
    // of 2 seconds, the cutscene starts at 0.4 and the rest takes 3 more seconds; after a clip
    // longer than decayTime the second loop is skipped.
    float gone = 0;
    const auto decay = [&] {
        gone = std::min(gone + Clock::stepTime / decayTime, 1.0f);
        dissolve(gone);
    };
    co_await clip("Anim_DeadPotDropped", [&] {
        decay();
        driftInDeath();
    });
    soul->StartCutscene();
    while (gone < 1) {
        co_await nextStep;
        decay();
    }
}

void GrandmaBoss::dissolve(float share) {
    static const ValueName amount = "_Decay";
    for (Drawable& one : living(dmgChar->mesh)) one.properties.set(amount, share);
    // Only at the full share are the drawables in disableOnDead switched off, so they stay visible
    // through the whole decay.
    if (share < 1) return;
    for (Drawable& one : living(disableOnDead)) one.setEnabled(false);
}

/// What falls there is to be seen.
void GrandmaBoss::driftInDeath() {
    constexpr float farthest = 12;
    if (!roomCentre) return;
    const Vec3 here = object().position(), centre = roomCentre->position();
    if (distance(here, centre) <= farthest) return;
    // Moves her toward the nearest point 12 units from the centre, by a share of the rest each
    // step. From 20 units out she is at about 15 after a second, so she slows down as she gets
    // there.
    object().setPosition(blend(here, centre + unit(here - centre) * farthest, Clock::stepTime));
}

/// Once her soul has left, she is gone, and the player has his hands back.
void GrandmaBoss::onDisable() {
    AI_Brain::onDisable();
    // If only this component is switched off while its object stays on, the health bar and the
    // player are left as they are.
    if (object().isOnInScene()) return;
    hideBossHealth();
    // Only OnDeath takes the player's input away, so there is nothing to give back in another
    // state.
    if (state != AIState::Dead || !PlayerGlobal::instance) return;
    PlayerGlobal::instance->SetGodMode(false);
    PlayerGlobal::instance->UnPauseInput(*this);
}
