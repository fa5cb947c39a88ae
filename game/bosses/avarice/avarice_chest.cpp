/*
 * Leads the player from opening a chest to the next scene, by the flags open, eat and zoom, which
 * are never taken back. onStep catches the press; onFrame then draws him to the standing place,
 * pins him to the bone once eat is set, and counts the zoom until FadeOut loads the scene. Eat and
 * StartZoom are called from outside, Eat also by AvariceCam when its animation is over. onDestroy
 * undoes what being eaten changed on the player. AvariceGlow works apart from this and only drives
 * one value of its mesh.
 */
#include "game/bosses/avarice/avarice_chest.h"

#include "engine/animation/animator.h"
#include "engine/render/drawable.h"
#include "game/actors/player/player_input_control.h"
#include "game/actors/player/player_movement_control.h"
#include "game/actors/player_global.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"
#include "game/places/button_prompt_area.h"
#include "game/places/game_scene_manager.h"

COMPONENT(AvariceChest, Component,
          FIELDS(cameraAnimator, playerBone, playerStandPos) CALLS(Eat, StartZoom, Chomp, FadeOut))
COMPONENT(AvariceCam, Component, FIELDS(chest) CALLS(FinishedAnim))
COMPONENT(AvariceGlow, Component, FIELDS(speed) CALLS(Begin, Stop, ForceOn))

void AvariceChest::onStart() {
    need(*this, playerBone, playerStandPos);
    anim = object().get<Animator>();
}

void AvariceChest::onStep() {
    if (PlayerGlobal::instance && !open && isOpened()) openUp();  // a tap lasts one step
}

void AvariceChest::onFrame() {
    constexpr float zoomTime = 1.5f;
    if (!PlayerGlobal::instance) return;
    if (open && !eat) seatPlayer();
    if (eat) carryPlayer();
    if (!zoom) return;
    // Once the time is over this is called in each frame; startLoadNextScene lets only the first
    // call load.
    if (timer > zoomTime) return FadeOut();
    timer += Clock::frameTime();
}

// --- It is opened

/// A press that reads on is none for the chest, nor is that of a dead man.
bool AvariceChest::isOpened() const {
    constexpr float reach = 2;
    // Not checked here: onStep asks for the instance before it calls this.
    const PlayerGlobal& player = *PlayerGlobal::instance;
    const ButtonPromptArea* prompt = ButtonPromptArea::Nearest();  // may lead to something else
    return playerStandPos && !player.InputPaused() &&
           distance(player.object().position(), playerStandPos->position()) < reach &&
           player.PressedAction() && (!prompt || prompt->object().isBelow(object()));
}

void AvariceChest::openUp() {
    // Set first of all, so that onStep does not ask for the press again.
    open = true;
    SoundEngine::Event("AvariceStartOpen", &object());
    PlayerGlobal::instance->PauseInput(*this);
    if (cameraAnimator) cameraAnimator->setTrigger("open_chest");
    if (anim) anim->setTrigger("open_chest");
}

void AvariceChest::seatPlayer() {
    constexpr float walking = 2, turning = 5;
    const float time = Clock::frameTime();
    SceneObject& player = PlayerGlobal::instance->object();
    // Each frame covers a share of what is left: at 0.02 seconds 4% of the way and 10% of the
    // turn. He slows down as he gets closer.
    player.setPose(blend(player.position(), playerStandPos->position(), walking * time),
                   blend(player.rotation(), playerStandPos->rotation(), turning * time));
}

// --- It eats

void AvariceCam::FinishedAnim() {
    if (chest) chest->Eat();
}

void AvariceChest::Eat() {
    // A second call must not trigger the clip and the sound again.
    if (std::exchange(eat, true)) return;
    SoundEngine::Event("AvariceStartEat", &object());
    if (anim) anim->setTrigger("eat");
    // With movement and input off, nothing of those two works against the pose that carryPlayer
    // sets in each frame.
    switchPlayer(false);
}

/// He lies in its mouth.
void AvariceChest::carryPlayer() {
    static const Quat lying = fromEuler({90, 0, 90});
    SceneObject& player = PlayerGlobal::instance->object();
    // The turn stands on the right, so it is applied in the bone's own space and follows the bone
    // as it moves.
    player.setPose(playerBone->position(), playerBone->rotation() * lying);
    // The bone's scale can change his size on the way; onDestroy sets it back to 1.
    player.setLocalScale(playerBone->localScale());
}

void AvariceChest::Chomp() { ScreenShake::ShakeXY(2, 5, 8, 0); }

void AvariceChest::switchPlayer(bool on) {
    SceneObject& player = PlayerGlobal::instance->object();
    if (auto* movement = player.get<PlayerMovementControl>()) movement->setEnabled(on);
    if (auto* input = player.get<PlayerInputControl>()) input->setEnabled(on);
}

void AvariceChest::StartZoom() {
    constexpr float atOnce = 0.01f;
    if (std::exchange(zoom, true)) return;
    SoundEngine::Event("AvariceStartZoom", &object());
    // The picture goes dark almost at once, which hides that the player is switched off below.
    if (ScreenFade::instance) ScreenFade::instance->FadeOut(atOnce, true);
    if (cameraAnimator) cameraAnimator->setTrigger("zoom");
    if (PlayerGlobal::instance) PlayerGlobal::instance->object().setOn(false);
}

void AvariceChest::FadeOut() {
    constexpr float fadeTime = 0.01f;
    if (std::exchange(startLoadNextScene, true)) return;
    logInfo("LOAD NEXT SCENE");
    GameSceneManager::LoadSceneFadeOut("_AVARICE", fadeTime, true);
}

/// The player goes on to the arena as he was before; the level there wakes him.
void AvariceChest::onDestroy() {
    // If he was never eaten, his scale and controls were not touched and there is nothing to undo.
    if (!eat || !PlayerGlobal::instance) return;
    PlayerGlobal::instance->object().setLocalScale(Vec3(1));
    switchPlayer(true);
}

// --- AvariceGlow

void AvariceGlow::onStart() {
    need(*this, mesh);
    show(tween);
}

void AvariceGlow::show(float power) {
    static const ValueName value = "_Power";
    mesh->properties.set(value, power);
}

void AvariceGlow::onFrame() {
    // Begin only sets the flag; the rise happens here and rests once it has reached 1.
    if (!active || tween >= 1) return;
    tween = std::min(tween + Clock::frameTime() * speed, 1.0f);
    show(tween);
}

void AvariceGlow::Stop() {
    active = false;
    // Only the picture goes dark. Stopped at 0.6, the glow goes on from 0.6 after the next Begin.
    show(0);
}

void AvariceGlow::ForceOn() {
    active = true;
    tween = 1;
    show(1);
}
