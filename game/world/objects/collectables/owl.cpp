/*
 * Leads the owl from its greeting to its flight and holds the player still meanwhile. The trigger
 * pauses him, starts the dance and brings in the camera; an event in the clip then unlocks the key
 * and starts the flight. The fixed step handles speed, arrival and the release of the player, the
 * frame moves the body, and the late frame blends head and animation.
 */
#include "game/world/objects/collectables/owl.h"

#include "engine/animation/animator.h"
#include "engine/animation/ik.h"
#include "engine/render/virtual_camera.h"
#include "game/actors/player_global.h"
#include "game/core/base_key.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/picture/postprocessing_control.h"

COMPONENT(Owl, ButtonTarget,
          FIELDS(headBone, perch, pStand, targetPoint, speed, maxSpeed, accel, vCam, dofFocus,
                 moving) CALLS(Anim_StartFlight, unfocusCamera, unfocusDof))

static constexpr float arrival = 1;  // so near it has arrived

void Owl::onStart() {
    need(*this, theKey, perch, targetPoint);
    // The perch leaves the owl before the key is checked, so it stays in the level even if the owl
    // is destroyed at once.
    perch->setParent(object().parent());
    anim = object().getInChildren<Animator>();
    ikLook = object().getInChildren<LookAtSolver>();
    // Read once, so the goal stays put even if the point moves later.
    owlTargetPos = targetPoint->position();
    realSpeed = speed;
    if (theKey->IsUnlocked()) object().destroy();
}

// --- It is greeted

void Owl::Trigger() {
    constexpr int aboveAll = 100;
    constexpr float focalLength = 75;
    ButtonTarget::Trigger();
    if (PlayerGlobal::instance) PlayerGlobal::instance->PauseInput_Cutscene(*this);
    if (anim) anim->setTrigger("dance");
    started = true;
    if (vCam) vCam->priority = aboveAll;
    if (vCam && dofFocus && PostprocessingControl::instance) {
        PostprocessingControl::instance->SetFocusPoint(dofFocus, 1);
        PostprocessingControl::instance->SetFocalLength(focalLength);
    }
    SoundEngine::Event("OwlInteract", &object());
}

void Owl::Anim_StartFlight() {
    moving = true;
    // Unlocked at take-off, so the owl counts as greeted even if the player leaves during the
    // flight.
    theKey->Unlock();
    unfocusCamera();
}

void Owl::unfocusCamera() {
    if (vCam) vCam->priority = 0;
}

void Owl::unfocusDof() {
    PostprocessingControl* control = PostprocessingControl::instance.get();
    // The focus is cleared only while it is still this owl's; another one's is left alone.
    if (control && vCam && dofFocus && control->GetFocusPoint() == dofFocus.get())
        control->SetFocusPoint({}, 1);
}

// --- It flies

void Owl::onStep() {
    constexpr float walkSpeed = 0.5f;
    // Repeated every step of the dance, until the flight begins.
    if (started && !moving && PlayerGlobal::instance && pStand)
        PlayerGlobal::instance->Cutscene_MoveTo(pStand->position(), object().position(), walkSpeed);
    if (!moving) return;
    if (distance(object().position(), owlTargetPos) > arrival) {
        // By default it goes from 1 to 10 in 1.8 seconds.
        if (realSpeed < maxSpeed) realSpeed += accel * Clock::stepTime;
    } else {
        finish();
        object().destroy();
    }
    // The player is released after 3 seconds of flight or on arrival, whichever comes first.
    if (countDown(spawnTimer, Clock::stepTime)) finish();
}

void Owl::finish() {
    spawnTimer = 0;
    unfocusDof();
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput_Cutscene(*this);
}

void Owl::onFrame() {
    // The loop starts once, on the fifth frame.
    if (soundWaitFrames > 0 && --soundWaitFrames == 0)
        SoundEngine::Event("OwlProximityLoop", &object());
    if (moving) fly(Clock::frameTime());
}

void Owl::fly(float time) {
    const Vec3 way = owlTargetPos - object().position();
    if (glm::length(way) <= arrival) return;
    SceneObject* view = vCam ? &vCam->object() : nullptr;
    // The camera's pose is kept and put back after the move, as the camera may hang below the owl
    // and would be carried away.
    const Vec3 seenFrom = view ? view->position() : Vec3(0);
    const Quat seenAlong = view ? view->rotation() : noTurn;
    object().setPosition(moveTowards(object().position(), owlTargetPos, realSpeed * time));
    object().setRotation(blend(object().rotation(), turnAbout(axis::up, heading(way)), time));
    if (view) view->setPose(seenFrom, seenAlong);  // it doesn't fly along
}

// --- It looks at the player

void Owl::onLateFrame() {
    constexpr float lookAway = 2, forget = 1, flapFaster = 0.5f;  // a second
    const float time = Clock::frameTime();
    // Half a second after the greeting the head no longer follows the player.
    if (started && !moving) countDown(startTween, lookAway * time);
    if (moving) {
        countDown(moveTween, forget * time);
        if (ikLook) ikLook->weight = moveTween;
        animSpeed = std::min(animSpeed + flapFaster * time, 1.0f);
        if (anim) anim->setFloat("speed", animSpeed);
    }
    if (startTween > 0) watchPlayer();
}

void Owl::watchPlayer() const {
    if (!headBone || !PlayerGlobal::instance) return;
    Vec3 angles = headBone->eulerAngles();
    const Vec3 way = PlayerGlobal::instance->object().position() - headBone->position();
    // Only the heading changes, pitch and roll stay; at a tween of 0.5 the head turns half the way
    // to the player.
    angles.y = blendAngle(angles.y, heading(way), startTween);
    headBone->setRotation(fromEuler(angles));
}
