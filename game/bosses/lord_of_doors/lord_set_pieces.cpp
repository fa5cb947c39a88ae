/*
 * Four separate components stage moments around the lord of doors: a door that drops while it
 * draws the camera, a ghost who speaks and dissolves, a body pulled along in fits, and a room
 * whose light fades. Calls from clips or from a button mostly just set state, and onFrame or
 * onStep turns that state into movement, shader values and light. They call none of each other's
 * methods, but LodCorpseDrag and LodFightRoomControl both write the ambient colour of
 * surroundings(), so the later write wins.
 */
#include "game/bosses/lord_of_doors/lord_set_pieces.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/particle_system.h"
#include "game/actors/player_global.h"
#include "game/core/base_key.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/input_camera/screen_shake.h"
#include "game/places/shortcut_door.h"
#include "game/story/dialogue/npc_character.h"

COMPONENT(LodDoorDropper, Component,
          FIELDS(maxShake, curve, doorTrigger, didDrop) CALLS(Anim_Slam, Anim_DidAbsorb))
COMPONENT(LodGhost, ButtonTarget,
          FIELDS(speech, triggerBox, mesh, dissolveMax, dissolveSpeed, pSys, spawnKey, active))
COMPONENT(LodCorpseDrag, Component,
          FIELDS(start, end, mover, stepPower, friction, tween) CALLS(StartStep))
COMPONENT(LodFightRoomControl, Component,
          FIELDS(floors, keyholeMesh, transitionKeyhole, transCurve, blackColor)
              CALLS(CanDarken, Darken, Reset))

// --- LodDoorDropper

void LodDoorDropper::onStart() { need(*this, internalDoor, anim, camFocus); }

void LodDoorDropper::onFrame() {
    // didDrop is a latch: the inner door stays open for many frames, and without it the clip would
    // be triggered in each of them.
    if (!didDrop && internalDoor->IsOpen()) {
        didDrop = isDropping = focus = true;
        anim->setTrigger("drop");
    }
    pullCamera(Clock::frameTime());
    // Each axis gets its own random offset around zero, never added to the last one, so the door
    // cannot wander off. At rest the position is written as zero every frame, which overrides
    // anything else that moves it locally.
    const auto some = [this] { return chance().range(-maxShake, maxShake); };
    internalDoor->object().setLocalPosition(isDropping ? Vec3(some(), some(), some()) : Vec3(0));
}

void LodDoorDropper::pullCamera(float time) {
    // While focus holds, the strength is the curve's value halved. Afterwards it falls in a
    // straight line: from 0.5 at 2 a second it reaches zero in a quarter of a second.
    constexpr float most = 0.5f, lettingGo = 2;  // a second
    if (focus) {
        if (tween < 1) tween += time;
        camFocus->strength = curve(tween) * most;
    } else {
        camFocus->strength = std::max(camFocus->strength - lettingGo * time, 0.0f);
    }
}

void LodDoorDropper::Anim_Slam() {
    SoundEngine::Event("Lord_TravelDoorLand", &object());
    logInfo("Drop Slam");
    ScreenShake::ShakeXY(4, 14, 20, 0);
    ScreenFade::Flash({1, 1, 1, 0.5f}, 0.5f);
    if (doorTrigger) doorTrigger->setOn(true);
    // Only the camera is released here. isDropping stays set, so the trembling goes on until
    // Anim_DidAbsorb.
    focus = false;
}

// --- LodGhost

void LodGhost::onStart() {
    need(*this, triggerBox, mesh, speech, pSys);
    dissolveIn = dissolveMax;
    show(dissolveIn);
    // With a dissolveMax above zero he starts hidden and cannot be spoken to; takeShape switches
    // the box on later.
    triggerBox->setOn(dissolveIn <= 0);
    if (spawnKey && spawnKey->IsUnlocked(true)) object().setOn(false);
}

void LodGhost::onEnable() {
    // The key is asked only when the object is enabled. If it is unlocked later, he stays inactive
    // until the next enabling, unless active is set from elsewhere.
    if (spawnKey && spawnKey->IsUnlocked()) active = true;
}

void LodGhost::show(float dissolved) const {
    static const ValueName amount = "_Dissolve", source = "_SourcePoint";
    mesh->properties.set(amount, dissolved);
    mesh->properties.set(source, object().position());
}

void LodGhost::Trigger() {
    ButtonTarget::Trigger();
    speech->Trigger();
}

void LodGhost::onFrame() {
    if (!active) return;
    const float time = Clock::frameTime();
    if (dissolveIn > 0) takeShape(time);
    // Runs in every frame after the speech has ended, so the dissolving goes on until endTimer
    // switches the object off.
    if (triggered && speech->IsCompleted()) vanish(time);
    if (!countDown(endTimer, time)) return;
    pSys->stop();
    object().setOn(false);
}

void LodGhost::takeShape(float time) {
    // He appears at twice the speed at which he vanishes: with dissolveMax 1 and dissolveSpeed 1
    // it takes half a second.
    dissolveIn -= 2 * dissolveSpeed * time;
    show(dissolveIn);
    if (dissolveIn <= 0) triggerBox->setOn(true);
}

void LodGhost::vanish(float time) {
    constexpr float lastSparks = 5;  // seconds
    dissolve += dissolveSpeed * time;
    show(dissolve);
    // What follows happens once. Without the latch endTimer would be refilled in each frame and he
    // would never be switched off.
    if (std::exchange(didEnd, true)) return;
    triggerBox->setOn(false);
    endTimer = lastSparks;
    pSys->play();
    SoundEngine::Event("LordGhostDissolve", &object());
}

// --- LodCorpseDrag

void LodCorpseDrag::onStep() {
    constexpr float hasMoved = 0.05f;
    constexpr Colour dim{0.4f, 0.4f, 0.4f}, night{0.15f, 0.15f, 0.15f};
    // The room darkens only after a twentieth of the way. The order of the test matters: didInit
    // is not touched until tween is large enough.
    if (tween > hasMoved && !std::exchange(didInit, true)) {
        surroundings().ambient = dim;
        if (Camera* camera = PlayerGlobal::GetCamera()) camera->background = night;
    }
    if (accel <= 0) return;
    // accel acts as a speed that friction wears down. With both values at 0.2 a pull lasts one
    // second at an average of 0.1, so it covers a tenth of the way. A new StartStep refills the
    // pull and does not add to it.
    tween += accel * Clock::stepTime;
    accel -= friction * Clock::stepTime;
}

void LodCorpseDrag::onFrame() {
    // The shortest list sets the count, and a triple with an empty reference is skipped. Local
    // poses are blended, so a mover meets its markers only if all three have matching parent
    // frames.
    for (std::size_t i = 0; i < std::min({start.size(), end.size(), mover.size()}); ++i) {
        if (!start[i] || !end[i] || !mover[i]) continue;
        mover[i]->setLocalPosition(
            blend(start[i]->localPosition(), end[i]->localPosition(), tween));
        mover[i]->setLocalRotation(
            blend(start[i]->localRotation(), end[i]->localRotation(), tween));
    }
}

// --- LodFightRoomControl

namespace {

constexpr float darkFloor = 0.15f;

}  // namespace

void LodFightRoomControl::onStart() {
    need(*this, keyholeMesh);
    startAmbience = surroundings().ambient;
}

void LodFightRoomControl::show(Colour ambience, float floorAlpha) const {
    static const ValueName alpha = "_MainAlpha";
    surroundings().ambient = ambience;
    for (Drawable& floor : living(floors)) floor.properties.set(alpha, floorAlpha);
}

void LodFightRoomControl::CanDarken() {
    canDarken = true;
    // Taken again because the ambience may have changed since onStart; this is the colour from
    // which onFrame fades.
    startAmbience = surroundings().ambient;
}

/// Until Reset.
void LodFightRoomControl::Darken() {
    // Only the first call stores the ambience. A second one would store blackColor, and Reset
    // would then bring back the dark.
    if (!std::exchange(isDark, true)) startAmbience = surroundings().ambient;
    show(blackColor, darkFloor);
}

void LodFightRoomControl::Reset() {
    isDark = false;
    show(startAmbience, startFloorAlpha);
}

void LodFightRoomControl::onFrame() {
    if (!keyholeMesh->object().isOnInScene()) return;
    keyholeMesh->properties.set("_Dissolve", transCurve(transitionKeyhole));
    // While the keyhole mesh is on, this overwrites in each frame what Darken or Reset has set. At
    // a transition of 0.5 the floor's alpha is 0.325, midway between 0.5 and 0.15.
    if (canDarken)
        show(blend(startAmbience, blackColor, transitionKeyhole),
             blend(startFloorAlpha, darkFloor, transitionKeyhole));
}
