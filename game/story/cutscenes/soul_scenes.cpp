/*
 * Plays two scenes that follow each other. SoulEmerge makes a body glow, spawns a soul, lets it
 * rise into a white fade, and in handOver switches on the object of the SoulAbsorbCutscene. That
 * one hides player, level and UI in its StartCutscene and keeps the room and ambient light to
 * restore later. Its Finish calls fade out; its EndCutscene calls fade back in, switch its own
 * object off, which leads to onDisable, and pass on to the next cutscene.
 */
#include "game/story/cutscenes/soul_scenes.h"

#include "engine/core/living.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/player_global.h"
#include "game/core/screen_fade.h"
#include "game/core/ui_control.h"
#include "game/effects/lights/light_control.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/input_camera/swap_control_scheme.h"
#include "game/rooms/game_room.h"
#include "game/story/cutscenes/cutscene.h"

COMPONENT(SoulEmerge, Component,
          FIELDS(rendererParent, soulPrefab, soulOrigin, raiseCurve, raiseTime, maxHeight,
                 cutSceneReference, started) CALLS(StartCutscene))
COMPONENT(SoulAbsorbCutscene, Component,
          FIELDS(keyholeRenderer, keyholeAppearTime, dofTarget, graveDiggerCutscene, deactivateList,
                 soulColor)
              CALLS(StartCutscene, Finish, EndCutscene, FinishFinal, EndCutsceneFinal, HideUi))

namespace {

void fade(Colour colour, float seconds, bool isIn) {
    const Ref<ScreenFade>& fader = ScreenFade::instance;
    if (!fader) return;
    fader->SetColor(colour, false);
    isIn ? fader->FadeIn(seconds, true) : fader->FadeOut(seconds, true);
}

template <class Kind>
std::vector<Ref<Drawable>> allBelow(const SceneObject& object) {
    // Whatever Kind narrows the search to, the result is kept as Drawable, so setAll serves the
    // body and the soul alike.
    std::vector<Ref<Drawable>> found;
    for (Kind* one : object.getAllInChildren<Kind>()) found.push_back(one);
    return found;
}

void setAll(const std::vector<Ref<Drawable>>& drawables, const ValueName& name, float value) {
    for (Drawable& one : living(drawables)) one.properties.set(name, value);
}

}  // namespace

// --- SoulEmerge

void SoulEmerge::onStart() {
    need(*this, rendererParent);
    renderers = allBelow<Drawable>(*rendererParent);
}

void SoulEmerge::StartCutscene() {
    started = true;
    logInfo("START DEATH/SOUL CUTSCENE");
}

void SoulEmerge::onFrame() {
    const float time = Clock::frameTime();
    if (!started) return;
    // The missing soul marks the first phase: until spawnSoul has made one, only the glow grows.
    if (!soulObject) return glowUp(time);
    constexpr float fading = 200, full = 3;
    if (deathGlow > 0) {
        deathGlow = std::max(deathGlow - fading * time, 0.0f);
        showGlow();
    }
    // Covers a share of the remaining way in each frame, so the size nears 3 ever more slowly:
    // after a first frame of 0.1 seconds it is 0.3.
    soulScale = blend(soulScale, 1, time);
    soulObject->setLocalScale(Vec3(full * soulScale));
    timer < 1 ? rise(time) : hold(time);
}

void SoulEmerge::showGlow() {
    static const ValueName glow = "_Glow";
    setAll(renderers, glow, deathGlow / 4);
}

void SoulEmerge::glowUp(float time) {
    constexpr float growth = 150, brightest = 200;
    // From 5 to 200 at 150 a second takes 1.3 seconds. onFrame then takes the glow back at 200 a
    // second, within one more second.
    deathGlow += growth * time;
    showGlow();
    if (deathGlow >= brightest) spawnSoul();
}

void SoulEmerge::spawnSoul() {
    spawnPoint = soulOrigin ? soulOrigin->position() : object().position();
    soulObject = spawn(soulPrefab, spawnPoint);
    // With no soul to show, the story goes straight on instead of waiting here.
    if (!soulObject) return handOver();
    // Starts at nothing, in keeping with soulScale, which onFrame then lets grow.
    soulObject->setLocalScale(Vec3(0));
    soulFocus = soulObject->getInChildren<CameraFocusObject>();
    soulRenderers = allBelow<MeshRenderer>(*soulObject);
}

void SoulEmerge::rise(float time) {
    constexpr float fadeFrom = 0.8f, fadeTime = 1.5f, pull = 0.7f;
    // The exchange lets the fade start just once. With a raiseTime of 4 it starts after 3.2
    // seconds; the remaining 0.8 and the second in hold leave 1.8 for a fade of 1.5, so all is
    // white before handOver.
    if (timer > fadeFrom && !std::exchange(startFade, true)) fade(Colour::white, fadeTime, false);
    brighten(time / 2);
    timer += time / raiseTime;
    soulObject->setPosition(spawnPoint + axis::up * raiseCurve(timer) * maxHeight);
    if (soulFocus) soulFocus->strength = timer * pull;
}

void SoulEmerge::hold(float time) {
    // 200 times as fast as in rise: soulGlow gains 10000 a second here and 50 there.
    brighten(time * 100);
    cutsceneTimer += time;
    if (cutsceneTimer >= 1) handOver();
}

void SoulEmerge::brighten(float amount) {
    static const ValueName glow = "_MainGlow";
    soulGlow += amount * 100;
    setAll(soulRenderers, glow, soulGlow / 4);
}

void SoulEmerge::handOver() {
    // Stops onFrame first, since the soul it works on is destroyed below.
    started = false;
    if (cutSceneReference) cutSceneReference->object().setOn(true);
    fade(Colour::white, 1, true);
    if (soulObject) soulObject->destroy();
    // The object above is switched off as a whole; if there is none, just this one's own.
    SceneObject* boss = object().parent();
    (boss ? *boss : object()).setOn(false);
}

// --- SoulAbsorbCutscene

void SoulAbsorbCutscene::onStart() { showKeyhole(); }

void SoulAbsorbCutscene::showKeyhole() {
    static const ValueName amount = "_DissolveAmount";
    if (keyholeRenderer) keyholeRenderer->properties.set(amount, 1 - keyholeTween);
}

void SoulAbsorbCutscene::StartCutscene() {
    // A second call while it plays is dropped, since it would replace the remembered room and
    // ambient light.
    if (std::exchange(isPlaying, true)) return;
    if (PlayerGlobal::instance) PlayerGlobal::instance->HealToFull();
    // Has to be set before showLevel, which works on this room, and kept so that the same one is
    // switched on again.
    room = GameRoom::currentRoom;
    showLevel(false);
    HideUi();
    if (SwapControlScheme::instance) SwapControlScheme::instance->SetNonMenuControlsVisible(false);
    if (dofTarget && PostprocessingControl::instance)
        PostprocessingControl::instance->SetFocusPoint(dofTarget, 50);
    // Remembered before black takes its place; onFrame or onDisable puts it back.
    oldAmbience = LightControl::steadyAmbient();
    surroundings().ambient = Colour::black;
}

void SoulAbsorbCutscene::HideUi() { UI_Control::HideUI(); }

void SoulAbsorbCutscene::showLevel(bool on) {
    if (PlayerGlobal::instance) PlayerGlobal::instance->object().setOn(on);
    if (room) room->object().setOn(on);
}

void SoulAbsorbCutscene::onFrame() {
    const float time = Clock::frameTime();
    if (!isPlaying) return;
    // Who taps on it gets them back: the player isn't paused, he isn't there.
    if (SwapControlScheme::instance) SwapControlScheme::instance->SetNonMenuControlsVisible(false);
    if (keyholeTween < 1) {
        keyholeTween = std::min(keyholeTween + time / keyholeAppearTime, 1.0f);
        showKeyhole();
    }
    if (countDown(fadeTimer, time)) surroundings().ambient = oldAmbience;
}

/// Sent away before its end: nothing stays hidden.
void SoulAbsorbCutscene::onDisable() {
    // The normal end comes through here too, as comeBack switches the object off. One that isn't
    // playing changes nothing, so it can't show a level or UI that others have hidden.
    if (!std::exchange(isPlaying, false)) return;
    surroundings().ambient = oldAmbience;
    showLevel(true);
    UI_Control::ShowUI();
    if (SwapControlScheme::instance) SwapControlScheme::instance->SetNonMenuControlsVisible(true);
}

void SoulAbsorbCutscene::fadeTo(Colour colour, float seconds) { fade(colour, seconds, false); }

void SoulAbsorbCutscene::Finish() {
    fadeTo(Colour::white, 3);
    // The ambient light returns 0.1 seconds before the fade ends, when white covers nearly
    // everything.
    fadeTimer = 2.9f;
}

// The assignment gives the fade and the countdown to the old ambient light the same 0.05 seconds.
void SoulAbsorbCutscene::FinishFinal() { fadeTo(soulColor, fadeTimer = 0.05f); }

void SoulAbsorbCutscene::EndCutscene() { comeBack(Colour::white, 1, true); }

void SoulAbsorbCutscene::EndCutsceneFinal() { comeBack(soulColor, 1.5f, false); }

void SoulAbsorbCutscene::comeBack(Colour colour, float seconds, bool triggerNext) {
    fade(colour, seconds, true);
    object().setOn(false);
    for (SceneObject& one : living(deactivateList)) one.setOn(false);
    logInfo(triggerNext ? "Play gravedigger cutscene" : "Play ending cutscene");
    if (!graveDiggerCutscene) return;
    // Switched on before Trigger is called on it. After the final soul it is only switched on, and
    // this class doesn't trigger it.
    graveDiggerCutscene->setOn(true);
    auto* next = graveDiggerCutscene->get<Cutscene>();
    if (triggerNext && next) next->Trigger();
}
