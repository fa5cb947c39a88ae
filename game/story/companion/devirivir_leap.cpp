/*
 * Moves the companion through a leap from where he stands to target(), along curves for distance,
 * height and size, and then calls land(). The starter leaps to the player and turns the ride on;
 * the jumper turns the ride off and leaps from the player to a place in the scene. Both are driven
 * by the start and end of a talk, and meet the riding companion through DevirivirUzivoroz: its
 * instance, backpackOn and sentHome.
 */
#include "game/story/companion/devirivir_leap.h"

#include "engine/animation/animator.h"
#include "engine/animation/spring_bone.h"
#include "engine/core/living.h"
#include "engine/render/drawable.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"
#include "game/story/companion/devirivir_uzivoroz.h"

COMPONENT(DevirivirUzivorozLeap, Component,
          FIELDS(npcText, distCurve, heightCurve, scaleCurve, maxTransitionTime)
              CALLS(SpeechStarted, SpeechComplete))
COMPONENT(DevirivirUzivorozStarter, DevirivirUzivorozLeap, FIELDS(dropOff))
COMPONENT(DevirivirUzivorozJumper, DevirivirUzivorozLeap,
          FIELDS(targetJumpTransform, splash, splashPrefab, activateObject, deactivateObject))

// --- The leap

void DevirivirUzivorozLeap::onStart() {
    need(*this, anim);
    dBone = object().get<SpringBone>();
    if (dBone) dBone->setEnabled(false);
    // Kept because fly() overwrites the scale outright; the starter's land() puts this one back.
    startScale = object().localScale();
}

void DevirivirUzivorozLeap::offerTalk(bool on) const {
    if (npcText) npcText->setOn(on);
}

// The way begins wherever the object stands now, so a caller that wants another start has to move
// it beforehand, as the jumper does.
void DevirivirUzivorozLeap::leap() {
    offerTalk(false);
    transitionTimer = 0;
    isFlying = true;
    startPos = object().position();
    anim->setTrigger("jump");
    SoundEngine::Event("ZezeduvudJump", &object());
    if (dBone) dBone->setEnabled(true);
}

void DevirivirUzivorozLeap::onFrame() {
    if (isFlying) fly();
    if (isAwake) turnToPlayer();
}

void DevirivirUzivorozLeap::fly() {
    constexpr float highest = 8;
    transitionTimer += Clock::frameTime() / maxTransitionTime;
    // The last step lands instead of placing him, so he isn't set exactly on the target. The flag
    // is cleared first, which keeps land() to one call for a leap.
    if (transitionTimer >= 1) {
        isFlying = false;
        return land();
    }
    // The target is asked for anew in each frame, so a walking player is still met. With both
    // curves in their range, distance 0.5 and height 1 put him halfway there and 8 units up.
    object().setPosition(blend(startPos, target(), clamp01(distCurve(transitionTimer))) +
                         axis::up * highest * clamp01(heightCurve(transitionTimer)));
    object().setLocalScale(Vec3(scaleCurve(transitionTimer)));
}

void DevirivirUzivorozLeap::turnToPlayer() {
    constexpr float turnSpeed = 2;
    if (!PlayerGlobal::instance) return;
    const Vec3 away = flat(object().position() - PlayerGlobal::instance->object().position());
    // Straight above or below the player there is no direction to turn to, so he keeps the one he
    // has.
    if (away == Vec3(0)) return;
    const Quat goal = lookAlong(away) * fromEuler({0, sideways, 0});
    // Takes a share of the turn that is left, so he slows down towards the goal: a frame of 0.02
    // seconds covers 4 percent of it.
    object().setRotation(blend(object().rotation(), goal, turnSpeed * Clock::frameTime()));
}

// --- DevirivirUzivorozStarter

void DevirivirUzivorozStarter::onStart() {
    DevirivirUzivorozLeap::onStart();
    sideways = 90;
    startPose = {object().position(), object().rotation()};
    // Joined before the early return below: if he is riding when the level starts, he must still
    // hear that the ride is over, to appear here again.
    DevirivirUzivoroz::sentHome.join(this, [this] { waitAgain(); });
    if (!DevirivirUzivoroz::backpackOn) return;
    offerTalk(false);
    if (dropOff) dropOff->setOn(true);
    object().setOn(false);
}

/// Until the next night he sleeps where he slept before.
void DevirivirUzivorozStarter::waitAgain() {
    isAwake = false;
    anim->play("Sleep");
    object().setOn(true);
    offerTalk(true);
    if (dropOff) dropOff->setOn(false);
}

// Asked both when the talk starts and when it ends, so a talk without the key neither wakes him
// nor makes him leap.
bool DevirivirUzivorozStarter::canUse() {
    return GameSave::GetSaveData()->IsKeyUnlocked("drop_trinket_teddy");
}

void DevirivirUzivorozStarter::SpeechStarted() {
    if (!canUse()) return;
    isAwake = true;
    anim->setTrigger("wake");
}

void DevirivirUzivorozStarter::SpeechComplete() {
    logInfo("BACKPACK: ", canUse());
    if (canUse()) leap();
}

Vec3 DevirivirUzivorozStarter::target() const {
    return PlayerGlobal::instance ? PlayerGlobal::instance->object().position()
                                  : startPose.position;
}

void DevirivirUzivorozStarter::land() {
    object().setOn(false);
    if (dropOff) dropOff->setOn(true);
    if (PlayerGlobal* player = PlayerGlobal::instance.get(); player && player->IsAlive())
        player->KnockDown();
    if (DevirivirUzivoroz::instance) DevirivirUzivoroz::instance->TurnOn();
    ScreenShake::Shake(5, 5, 12);
    // He goes back to his place and size while switched off; waitAgain() relies on that, as it
    // restores neither.
    object().setPose(startPose.position, startPose.rotation);
    object().setLocalScale(startScale);
}

// --- DevirivirUzivorozJumper

/// There is nobody to talk to unless he rides: daylight may have sent him away.
void DevirivirUzivorozJumper::onFrame() {
    DevirivirUzivorozLeap::onFrame();
    // Set in each frame and thus stronger than the leap's own offerTalk(false); SpeechComplete has
    // TurnOff clear backpackOn before the leap, which keeps the prompt away in flight.
    offerTalk(DevirivirUzivoroz::backpackOn);
}

void DevirivirUzivorozJumper::onStart() {
    DevirivirUzivorozLeap::onStart();
    show(false);
}

void DevirivirUzivorozJumper::onEnable() { show(false); }

// Hides him without switching the object off, so that onFrame goes on and can offer the talk.
void DevirivirUzivorozJumper::show(bool on) {
    if (anim) anim->setEnabled(on);
    if (dBone) dBone->setEnabled(on);
    for (Drawable* one : object().getAllInChildren<Drawable>(true)) one->setEnabled(on);
}

void DevirivirUzivorozJumper::SpeechStarted() {
    isAwake = true;
    if (DevirivirUzivoroz::instance) DevirivirUzivoroz::instance->ClearText();
}

void DevirivirUzivorozJumper::SpeechComplete() {
    show(true);
    // Has to come before leap(), which takes the object's position as the start of the way.
    if (PlayerGlobal::instance) object().setPosition(PlayerGlobal::instance->object().position());
    if (DevirivirUzivoroz::instance) DevirivirUzivoroz::instance->TurnOff();
    leap();
}

Vec3 DevirivirUzivorozJumper::target() const {
    return targetJumpTransform ? targetJumpTransform->position() : object().position();
}

void DevirivirUzivorozJumper::land() {
    SoundEngine::Event("GeneralSplash", &object());
    if (splash)
        splash->setOn(true);
    else
        spawn(splashPrefab, target());
    for (SceneObject& one : living(activateObject)) one.setOn(true);
    (deactivateObject ? *deactivateObject : object()).setOn(false);
}
