/*
 * Holds the player in ringing circles until he breaks them or Unlock() is called from outside.
 * Each step turns button presses into breakValue, which calms down by itself; each frame moves the
 * rings to the player and lets tween run towards 1, and the rings, their spin and the loss of
 * colour all follow it. Unlock() does little more than clear locked: the same tween then runs
 * backwards, and onFrame() destroys the object two seconds later. onDisable() gives the room its
 * light and the picture its colours back.
 */
#include "game/bosses/silent_servant/silence_effect.h"

#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/input_camera/rumble_shake.h"
#include "game/rooms/game_room.h"

COMPONENT(SilenceEffect, Component, FIELDS(rings, color, timeToLock))

void SilenceEffect::onStart() {
    if (rings.size() > std::size(scales)) {
        logError(path(), ": has more than ", int(std::size(scales)), " rings");
        rings.resize(std::size(scales));
    }
    showRings();
    dimRoom(0.45f);
}

void SilenceEffect::Unlock() {
    dimRoom(1);
    logInfo("Silent release");
    rumble(1, 0.1f, RumbleShake::RumbleCurve::Fast);
    locked = false;
    SoundEngine::Event("ServantTuningForkRelease", &object());
}

// --- What is seen

void SilenceEffect::onFrame() {
    constexpr float spin = 90, spinWhileForming = 5, release = 0.25f, untilGone = 2;
    if (!PlayerGlobal::instance) return;
    const float time = Clock::frameTime();
    object().setPosition(PlayerGlobal::instance->object().position());
    // At tween 0 they spin at 90 * (5 + 1) = 540 degrees a second, and at 90 once they have
    // formed.
    angle += time * spin * ((1 - tween[0]) * spinWhileForming + 1);
    ring(time);
    for (float& one : tween)
        one = clamp01(one + (locked ? time / timeToLock : -time / (release * timeToLock)));
    // With timeToLock at 0.8 the rings need 0.8 seconds to form but only 0.2 to fade; the rest of
    // the two seconds passes unseen.
    if (!locked) {
        if (chromaticValue > 0) chromaticValue -= time / (release * timeToLock);
        killTimer += time;
        if (killTimer >= untilGone) return object().destroy();
    }
    showRings();
}

void SilenceEffect::onDisable() {
    if (room) room->resetLightDimming();
    if (PostprocessingControl::instance) PostprocessingControl::instance->SetGrayscale(0);
}

void SilenceEffect::dimRoom(float share) {
    constexpr float speed = 3;  // share of the way a second
    if (!room) room = GameRoom::currentRoom;
    if (room) room->DimLights(share, speed);
}

/// The picture loses its colours; what is left of them parts, in time with the fork.
void SilenceEffect::ring(float time) {
    constexpr float most = 0.8f, least = 0.03f, colourless = 0.85f;
    if (PostprocessingControl::instance)
        PostprocessingControl::instance->SetGrayscale(colourless * tween[0]);
    chromaticSine += time * chromaticSineSpeed;
    const float wave = (std::sin(chromaticSine) + 1) / 2;
    // With chromaticValue 1 and chromaticIntensity 0.5 the strength swings between 0.4 and 0.8. As
    // the intensity falls the swing narrows, and as the value falls the whole sinks, though not
    // below 0.03.
    if (PostprocessingControl::instance)
        PostprocessingControl::instance->SetChromaticValue(std::max(
            least, most * chromaticValue * (1 - chromaticIntensity + chromaticIntensity * wave)));
    if (chromaticSineSpeed > 0) chromaticSineSpeed -= 5 * time;
    if (chromaticValue > 0) chromaticValue -= time / (8 * timeToLock);
    if (chromaticIntensity > 0.05f) chromaticIntensity -= 0.025f * time;
}

void SilenceEffect::showRings() const {
    static const ValueName colour = "_Color", emission = "_EmissionColor";
    constexpr float unformed = 2.5f;
    const float swell = useScalePulse + 2 * breakValue + 1;
    for (std::size_t i = 0; i < std::min(rings.size(), std::size(scales)); ++i) {
        if (!rings[i]) continue;
        rings[i]->setEnabled(tween[i] > 0);
        rings[i]->properties.set(colour, color.withAlpha(tween[i]));
        rings[i]->properties.set(emission, color.withAlpha(tween[i]));
        SceneObject& one = rings[i]->object();
        // The first tween sizes all the rings: one of scale 0.45 begins at 1.125 and closes in to
        // 0.45, then widens again when released.
        one.setLocalScale(Vec3(swell * blend(unformed * scales[i], scales[i], tween[0])));
        one.setLocalRotation(turnAbout(axis::up, angle));
    }
}

// --- The player struggles

void SilenceEffect::onStep() {
    constexpr float calming = 0.5f, pulseFades = 2, ease = 25;  // a second
    if (!locked) return;
    if (Buttons::Tapped("Dodge") || Buttons::Tapped("Attack") || Buttons::Tapped("MouseSlash"))
        pulse();
    // Half a unit is lost each second and a press gives 0.2, so fewer than 2.5 presses a second
    // lead nowhere.
    breakValue = std::max(breakValue - calming * Clock::stepTime, 0.0f);
    rumble(breakValue * 0.7f + 0.1f, 0.15f, RumbleShake::RumbleCurve::Linear);
    scalePulse = std::max(scalePulse - pulseFades * Clock::stepTime, 0.0f);
    useScalePulse = blend(useScalePulse, scalePulse, ease * Clock::stepTime);
}

void SilenceEffect::pulse() {
    constexpr float eachPress = 0.2f;
    scalePulse = 0.5f;
    breakValue += eachPress;
    rumble(breakValue * 0.8f, 0.15f, RumbleShake::RumbleCurve::Linear);
    // At ten presses a second the sixth brings 0.95 and the seventh 1.1, which breaks the rings.
    if (breakValue > 1)
        Unlock();
    else
        SoundEngine::Event("ServantTuningForkStruggle", &object());
}
