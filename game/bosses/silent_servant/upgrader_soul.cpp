/*
 * Plays the sequence in which a soul flies to the player, vanishes into him and brings an upgrade
 * before the next scene loads. onFrame runs two strands side by side: the soul's wait, flight and
 * flash, which end in showEnd, and the player's lift in liftPlayer, which has its own delay and
 * does not wait for the soul. They meet in endTimer, which showEnd sets and liftPlayer counts down
 * once the speech is finished. Then finalTimer leads to leave, and onDestroy gives the controls
 * back.
 */
#include "game/bosses/silent_servant/upgrader_soul.h"

#include "engine/render/particle_system.h"
#include "engine/render/virtual_camera.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/input_camera/camera/fov_zoom.h"
#include "game/places/game_scene_manager.h"
#include "game/platform/achievement_control.h"
#include "game/story/dialogue/npc_character.h"
#include "game/weapons/powers/power_list.h"
#include "game/weapons/weapon_switcher.h"

COMPONENT(UpgraderSoul, Component,
          FIELDS(upgradeKey, targetScene, targetDoor, silentServant, speech, vCam, height, moveTime,
                 maxHeight, flashColor, visuals, endSoul, delay, fadeOut, playerDelay,
                 playerMaxHeight))

void UpgraderSoul::SetCam(CameraFocusObject* c) { camFocus = c; }

void UpgraderSoul::onStart() {
    need(*this, particles, endSoul, visuals, speech, silentServant);
    startPos = object().position();
    object().setLocalScale(Vec3(scale));
    if (!PlayerGlobal::instance) return;
    startPlayerPos = PlayerGlobal::instance->object().position();
    PlayerGlobal::instance->SetTempHolsterWeapon(true);
}

void UpgraderSoul::onFrame() {
    constexpr float growth = 10;  // share a second
    const float time = Clock::frameTime();
    if (!PlayerGlobal::instance || !PlayerGlobal::instance->IsAlive()) return;
    if (camFocus) {
        SceneObject& focus = camFocus->object();
        focus.setPosition(blend(focus.position(), object().position(), time));
    }
    // Grows by a share of what is missing: at 60 frames a second a sixth each time, so 0, 0.17,
    // 0.31 and so on.
    if (scale < 1) {
        scale = blend(scale, 1, growth * time);
        object().setLocalScale(Vec3(scale));
    }
    if (delay > 0)
        countDown(delay, time);
    else if (timer < 1)
        fly(time);
    if (absorbed) {
        PlayerGlobal::instance->PauseInput_Cutscene(*this);
        didPauseInputCutscene = true;
        if (countDown(fadeOut, time)) showEnd();
    }
    liftPlayer(time);
}

// --- It flies to him

void UpgraderSoul::fly(float time) {
    constexpr float ease = 10, isThere = 0.95f;
    timer += time / moveTime;
    const Vec3 player = PlayerGlobal::instance->object().position();
    // The goal follows the player's present position, as he may be rising already.
    const Vec3 pos = blend(startPos, player, timer) + axis::up * height(timer) * maxHeight;
    object().setPosition(blend(object().position(), pos, ease * time));
    // With a moveTime of 2 this is after 1.9 seconds. Setting timer to 1 keeps onFrame from
    // calling fly again.
    if (timer < isThere) return;
    timer = 1;
    absorb();
}

void UpgraderSoul::absorb() {
    if (std::exchange(absorbed, true)) return;
    if (ScreenFade::instance) {
        ScreenFade::instance->SetColor(flashColor, false);
        ScreenFade::instance->FadeOut(0.1f, true);
    }
    particles->stop();
}

void UpgraderSoul::showEnd() {
    if (ScreenFade::instance) ScreenFade::instance->FadeIn(1, true);
    endSoul->setOn(true);
    visuals->setOn(false);
    endTimer = 1.5f;
    if (vCam) vCam->priority = 100;
    speech->Trigger();
    // Only x and z change, so the height from which he is lifted stays. placePlayer then adds what
    // he has risen: by default this comes at about 3.9 seconds, when the lift that began at 1 is
    // at 0.58, or 5.8 up.
    if (midPoint) {
        startPlayerPos.x = midPoint->position().x;
        startPlayerPos.z = midPoint->position().z;
    }
    placePlayer();
    // The soul leaves first, or it would go with the servant if it hung below him.
    object().setParent(silentServant->parent());
    silentServant->destroy();
}

// --- He is lifted up

void UpgraderSoul::placePlayer() const {
    PlayerGlobal::instance->object().setPosition(startPlayerPos +
                                                 axis::up * playerTween * playerMaxHeight);
}

void UpgraderSoul::liftPlayer(float time) {
    constexpr float seconds = 5, zoom = 0.3f;
    PlayerGlobal& player = *PlayerGlobal::instance;
    if (playerDelay > 0) {
        // Nothing further down runs before this delay is over. His position is then taken afresh,
        // since he may have moved since onStart.
        if (!countDown(playerDelay, time)) return;
        player.PauseInput(*this);
        startPlayerPos = player.object().position();
        startPlayerRot = player.object().rotation();
        player.PlayAnimTrigger("fall_up");
        player.SetKinematic(true);
    } else if (playerTween < 1) {
        playerTween = std::min(playerTween + time / seconds, 1.0f);
        placePlayer();
        // The turn takes half the time of the lift: 2 * playerTween is 1 after 2.5 of the 5
        // seconds.
        player.SetRotation(blend(startPlayerRot, endPlayerRot, 2 * playerTween));
        if (FovZoom::instance) FovZoom::instance->Zoom(playerTween * zoom, 1);
    }
    if (endTimer > 0 && speech->IsFinished()) {
        // Called in each frame of the wait; didUpgrade lets only the first call through.
        giveUpgrade();
        if (countDown(endTimer, time)) {
            finalTimer = 1.9f;
            if (ScreenFade::instance) {
                ScreenFade::instance->SetColor(Colour::white, false);
                ScreenFade::instance->FadeOut(2, true);
            }
        }
    }
    // Reached long before finalTimer is set, so countDown must not report a timer that already
    // stood at 0.
    if (countDown(finalTimer, time)) leave();
}

// Writes to the save alone; the weapon itself changes in giveUpgrade. A key that matches no power
// changes nothing.
void UpgraderSoul::Promise() const {
    const std::shared_ptr<GameSave> save = GameSave::GetSaveData();
    for (const Power& power : powers) {
        if (power.name != upgradeKey) continue;
        save->SetKeyState(power.upgradeKey, true);
        if (power.upgradeAchievement) save->SetKeyState(power.upgradeAchievement, true);
    }
}

void UpgraderSoul::giveUpgrade() {
    if (std::exchange(didUpgrade, true)) return;
    if (WeaponSwitcher::instance) WeaponSwitcher::instance->Upgrade(upgradeKey);
    for (const Power& power : powers)
        if (power.name == upgradeKey && power.upgradeAchievement)
            AchievementControl::UnlockAchievement(power.upgradeAchievement);
}

void UpgraderSoul::leave() {
    PlayerGlobal& player = *PlayerGlobal::instance;
    if (vCam) vCam->priority = 0;
    player.SetKinematic(false);
    player.SetVelocity(Vec3(0));
    player.PlayAnimTrigger("endanim");
    GameSceneManager::LoadSceneFadeOut({.scene = targetScene, .door = targetDoor});
    object().destroy();
}

// Takes back what onStart, onFrame and liftPlayer asked of the player, also if the soul goes
// before its end.
void UpgraderSoul::onDestroy() {
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return;
    if (didPauseInputCutscene) player->UnPauseInput_Cutscene(*this);
    player->UnPauseInput(*this);
    player->SetTempHolsterWeapon(false);
}
