/*
 * Takes the lord's rolling form through one roll, from the moment its object is turned on until it
 * turns itself off. onStep picks the stage by two flags and a timer: he turns in place until the
 * clip calls Anim_Land, spins briefly on the spot, rolls straight on until hitWall, and falls back
 * until handBack puts the lord in his place. Beside that, brokeFree watches the effect that slows
 * the player.
 */
#include "game/bosses/lord_of_doors/lord_roller.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/render/particle_system.h"
#include "game/actors/player/damageable_player.h"
#include "game/actors/player_global.h"
#include "game/bosses/boss.h"
#include "game/bosses/lord_of_doors/damageable_lord_of_doors.h"
#include "game/bosses/lord_of_doors/lord_boss2.h"
#include "game/bosses/lord_of_doors/lord_camera.h"
#include "game/bosses/silent_servant/silence_effect.h"
#include "game/core/solids.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(LodRoller, Component,
          FIELDS(master, dmg, soundObject, dustParticles, sparkParticles, glowCurve, maxRollSpeed,
                 rollAccel, dmgRadius, bounceUp, bounceBack) CALLS(Anim_Land, Anim_EndedRoll))

bool brokeFree(Ref<SilenceEffect>& effect, std::string_view of) {
    constexpr float nearlyFast = 0.8f;
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!effect || !player) return false;
    const bool isFree = !effect->IsLocked();
    if (isFree) {
        logInfo("Silent release ", of);
        player->speedMultiplier = 1;
    } else if (player->speedMultiplier >= nearlyFast) {
        // The effect is let go early here, yet the answer stays false, because isFree was taken
        // before the unlocking.
        effect->Unlock();
    } else {
        return false;
    }
    effect = nullptr;
    return isFree;
}

void LodRoller::onStart() { need(*this, body, anim, dustParticles, sparkParticles); }

// onEnable needs anim and renderList by way of showRoll, so both are gathered here and do not wait
// for onStart.
void LodRoller::onCreate() {
    body = object().get<Body>();
    anim = object().get<Animator>();
    for (Drawable* one : object().getAllInChildren<Drawable>(true)) renderList.push_back(one);
}

// The same object serves roll after roll, so the flags and timers of the last one are cleared
// here.
void LodRoller::onEnable() {
    startRot = object().rotation();
    rotTween = endRollTimer = 0;
    onGround = didDamageThisRoll = false;
    isRolling = true;
    showRoll(0);
}

void LodRoller::TrackSilence(SilenceEffect* effect) { silenceEffect = effect; }

void LodRoller::onFrame() {
    // The lord's own object is off during the roll, so his health is kept going from here.
    if (dmg) dmg->ExternalUpdate();
}

void LodRoller::onStep() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return;
    brokeFree(silenceEffect, "LODRoller");
    showBossHealth(dmg.get());
    pDistN = unit(flat(player->object().position() - object().position()));
    if (!isRolling)
        fallBack();
    else if (!onGround)
        turn();
    else if (rollOnTheSpotTimer > 0)
        spinOnTheSpot();
    else
        roll();
}

void LodRoller::turn() {
    object().setRotation(blend(startRot, lookAlong(pDistN), rotTween));
    rotTween = std::min(rotTween + Clock::stepTime, 1.0f);
    body->setVelocity(Vec3(0));
}

void LodRoller::Anim_Land() {
    logInfo("Land Roll");
    emit(2, 10);
    onGround = true;
    ScreenShake::ShakeXY(4, 8, 12, 0);
    // The way is fixed on landing: pDistN goes on following the player, but the roll does not.
    velocity = pDistN;
    rollOnTheSpotTimer = 0.1f;
    speed = 0;
    sound("Lord_BettyRollingLand");
}

void LodRoller::spinOnTheSpot() {
    countDown(rollOnTheSpotTimer, Clock::stepTime);
    ScreenShake::Shake(2, 5, 0);
    emit(2, 10);
    rumble(0.7f, 0.1f);
}

void LodRoller::roll() {
    constexpr float turning = 10, ahead = 2, heldUp = 0.3f;
    const float time = Clock::stepTime;
    ScreenShake::Shake(5, 5, 0);
    rumble(0.25f, 0.1f);
    emit(1, 5);
    // With steps of 0.02 seconds, half of what is missing is gained each step: 37.5, 56.25, then
    // about 65.6 on the way to 75.
    speed = blend(speed, maxRollSpeed, time * rollAccel);
    body->setVelocity(velocity * speed);
    object().setRotation(blend(object().rotation(), lookAlong(velocity), time * turning));

    const Vec3 front = object().position() + axis::up + object().forward();
    if (!didDamageThisRoll) hurtPlayer(front);
    // Not every wall is as high as he looks: whatever holds him up ends the roll, too.
    const Vec3 here = object().position();
    // At 75 units a second a step of 0.02 seconds should cover 1.5 units, and less than 0.45 means
    // that he is stuck. Up to a speed of 22.5 he is not judged, as he has hardly set out.
    const bool isHeldUp =
        speed > maxRollSpeed * heldUp && length(flat(here - lastPlace)) < speed * heldUp * time;
    lastPlace = here;
    if (isHeldUp || findSolid(front, object().forward(), ahead)) hitWall();
}

void LodRoller::hurtPlayer(Vec3 from) {
    constexpr float ahead = 2;
    physics::Hit hits[50];
    const std::size_t count =
        physics::sphereSweep(from, dmgRadius, object().forward(), ahead, hits);
    for (const physics::Hit& hit : std::span(hits, count)) {
        const SceneObject& touched = hit.collider->object();
        auto* player = touched.tag == "Player" ? touched.get<DamageablePlayer>() : nullptr;
        if (!player) continue;
        didDamageThisRoll = true;
        player->ReceiveDamage({.from = hit.point});
        return;
    }
}

void LodRoller::hitWall() {
    constexpr float steady = -1;
    ScreenShake::ShakeVector(Vec2(velocity), 15, 12, steady);
    rumble(0.8f, 0.25f);
    isRolling = false;
    // velocity is 1 long, so he leaves the wall at 15 units a second, and goes up at 100, of which
    // fallBack takes 2 a step: about 50 steps to the top.
    body->setVelocity(axis::up * bounceUp - velocity * bounceBack);
    endRollTimer = 1;
    sound("Lord_BettyRollingHit");
}

void LodRoller::fallBack() {
    constexpr float gravity = 2;  // speed gained a step
    countDown(endRollTimer, Clock::stepTime);
    showRoll(glowCurve(1 - endRollTimer));
    body->setVelocity(body->velocity() - axis::up * gravity);
    // Just after the bounce the ground may still be right below him, so it counts only once he
    // falls; otherwise the roll could end at once.
    if (body->velocity().y < 0 && LodBoss2::GroundBelow(object().position())) handBack();
}

void LodRoller::handBack() {
    // Both the clip and fallBack can end the roll, and whichever comes second finds the object
    // off.
    if (!object().isOn()) return;
    logInfo("ROLL: End");
    body->setVelocity(Vec3(0));
    object().setOn(false);
    if (!master) return logError(path(), ": there is no lord");
    // The lord gets his place before he is turned on, so that he does not show up where the roll
    // began.
    master->object().setPose(object().position(), object().rotation());
    master->object().setOn(true);
    master->EndRoll();
}

// --- What is seen, felt and heard

void LodRoller::showRoll(float amount) {
    showLordsGlow(renderList, amount);
    anim->setFloat("roll_speed", amount);
}

void LodRoller::emit(int dust, int sparks) const {
    dustParticles->emit(dust);
    sparkParticles->emit(sparks);
}

void LodRoller::rumble(float strength, float time) const {
    constexpr float falloff = 50;
    rumbleFrom(object().position(), strength, time, falloff);
}

void LodRoller::sound(std::string_view name) const {
    SoundEngine::Event(name, soundObject ? &soundObject->object() : &object());
}
