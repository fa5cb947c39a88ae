/*
 * Takes the player into the sewers through one grate and out through the same or another.
 * EnterSewer and ExitSewer only set states and starting values; onFrame then moves the grate, the
 * player and the glow from them, a little each frame. The grates share sewerList, so an entry at
 * one marks all as inside and shows the passages of each. Input is paused in ExitSewer and given
 * back by liftPlayer when its tween reaches 1, so that tween has to run to its end.
 */
#include "game/rooms/sewer_control.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/camera/camera_rotation_control.h"

COMPONENT(SewerControl, ButtonTarget,
          FIELDS(spanId, grate, sewerRoot, maxVisualRadius, pulseSpeed, pulseStrength, moveCamera,
                 cameraRotation, rotateMax, exitRotateMax, spin, playerExit)
              CALLS(EnterSewer, ExitSewer))

// --- Life

void SewerControl::onCreate() { sewerList.push_back(this); }

void SewerControl::onDestroy() {
    std::erase(sewerList, this);
    if (currentSewerControl != this) return;
    currentSewerControl = nullptr;
    // The shader value is shared and would outlast this grate.
    lightPlayer(false);
}

void SewerControl::onStart() {
    need(*this, enterCollider);
    if (sewerRoot)
        for (MeshRenderer* mesh : sewerRoot->getAllInChildren<MeshRenderer>(true))
            mRend.push_back(mesh);
    showPassages(false);
}

/// His outline through the ground has his own colours.
void SewerControl::lightPlayer(bool on) { shaderWide::set("_Underground", on ? 1.0f : 0.0f); }

void SewerControl::showPassages(bool on) {
    for (MeshRenderer& mesh : living(mRend)) mesh.setEnabled(on);
}

// --- In and out

void SewerControl::EnterSewer() {
    constexpr float cameraTime = 2, revealDelay = 0.1f;
    logInfo("ENTER SEWER");
    SoundEngine::Event("SewerGrateEnter", &object());
    rotateTween = 0;
    enterCollider->isTrigger = true;
    if (moveCamera && CameraRotationControl::instance)
        CameraRotationControl::instance->RotateTo(cameraRotation, cameraTime);
    delay = revealDelay;
    if (!spanId.empty()) GameSave::GetSaveData()->SetKeyState(spanId, true);
    currentSewerControl = this;
    lightPlayer(true);
    // No entry needs a check, since onDestroy takes each grate out of the list.
    for (const Ref<SewerControl>& one : sewerList) {
        one->inside = true;
        one->showPassages(true);
    }
    PlayerGlobal::did(PlayerDeed::wentIntoSewer);
}

void SewerControl::Trigger() {
    ButtonTarget::Trigger();
    Reset();
    ExitSewer();
}

void SewerControl::ExitSewer() {
    constexpr float cameraTime = 1;
    exitRotateTween = 0;
    SoundEngine::Event("SewerGrateExit", &object());
    if (moveCamera && CameraRotationControl::instance)
        CameraRotationControl::instance->Reset(cameraTime);
    currentSewerControl = this;
    lightPlayer(false);
    showPassages(false);
    // The others now fade by fadeAway, which needs their renderers on, so only this grate's
    // passages are hidden at once.
    for (const Ref<SewerControl>& one : sewerList)
        if (one != this) one->resetFromOutside();
    if (!PlayerGlobal::instance) return;
    startExitPos = PlayerGlobal::instance->object().position();
    PlayerGlobal::instance->PauseInput(*this);
}

void SewerControl::resetFromOutside() {
    rotateTween = exitRotateTween = 1;
    enterCollider->isTrigger = false;
    inside = false;
}

// --- Every frame

void SewerControl::onFrame() {
    const float time = Clock::frameTime();
    if (inside)
        glowAroundPlayer(time);
    else
        fadeAway(time);
    if (rotateTween < 1) spinOpen(time);
    if (exitRotateTween < 1) liftPlayer(time);
}

void SewerControl::fadeAway(float time) {
    constexpr float end = -0.5f;  // below 0, so that it gets there
    if (radius <= 0) return;
    // A blend towards 0 would only come nearer and nearer. With the end at -0.5 a radius of 9
    // becomes 8.05 in a frame of 0.1 s, and in time falls to 0 or below, which stops the fade.
    radius = blend(radius, end, time);
    lightPassages(radius);
}

void SewerControl::glowAroundPlayer(float time) {
    constexpr float growth = 3;  // share of the way a second
    if (delay > 0) {
        countDown(delay, time);
    } else {
        sine += time * pulseSpeed;
        // A frame of 0.02 s covers 6% of the way left: from 0 towards 9 that is 0.54 at first,
        // then less each time.
        radius = blend(radius, maxVisualRadius, growth * time);
    }
    // The pulse is added only to what is drawn; kept in radius, it would build up.
    lightPassages(radius + pulseStrength * std::sin(sine));
}

void SewerControl::lightPassages(float radiusNow) {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    for (MeshRenderer& mesh : living(mRend)) {
        // Not set while fading, so the glow closes around the point where he was last.
        if (player && inside) mesh.properties.set("_SourcePoint", player->object().position());
        mesh.properties.set("_Radius", radiusNow);
    }
}

void SewerControl::spinOpen(float time) {
    constexpr float spinTime = 1.5f;
    rotateTween = std::min(rotateTween + time / spinTime, 1.0f);
    if (grate) grate->setLocalRotation(fromEuler({spin(rotateTween) * rotateMax, 0, 0}));
}

void SewerControl::liftPlayer(float time) {
    constexpr float spinTime = 0.5f;
    constexpr float aboveGrate = 0.1f;
    // The cap makes the end exactly 1, so the comparisons with 1 below hold, and they do so once,
    // as onFrame stops calling then. A frame of 0.05 s adds 0.1.
    exitRotateTween = std::min(exitRotateTween + time / spinTime, 1.0f);
    if (grate) grate->setLocalRotation(fromEuler({spin(exitRotateTween) * exitRotateMax, 0, 0}));
    // Solid again only now, or it could block him on his way up.
    if (exitRotateTween == 1) enterCollider->isTrigger = false;
    if (!PlayerGlobal::instance) return;
    const Vec3 goal = object().position() + axis::up * aboveGrate;
    const float way = playerExit(exitRotateTween);
    logTrace("Sewer: ", startExitPos, " ", object().position(), " tween: ", way);
    PlayerGlobal::instance->SetPosition(blend(startExitPos, goal, way), true);
    if (exitRotateTween < 1) return;
    PlayerGlobal::instance->UnPauseInput(*this);
    PlayerGlobal::instance->SetSafePos(goal);  // the last one lies in the passages
}
