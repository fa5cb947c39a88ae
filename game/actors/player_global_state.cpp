// What PlayerGlobal does from step to step: who keeps the player from acting, an arrival by a fall,
// drowning, and the way back to safe ground.

#include "engine/animation/animator.h"
#include "engine/animation/timeline.h"
#include "engine/physics/body.h"
#include "engine/render/camera.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/player/damageable_player.h"
#include "game/actors/player/dash_power.h"
#include "game/actors/player/input_lock.h"
#include "game/actors/player/player_input_control.h"
#include "game/actors/player/player_movement_control.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/core/ui_control.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/input_camera/camera/player_camera_focus.h"
#include "game/input_camera/screen_shake.h"
#include "game/weapons/melee/weapon_control.h"

namespace {

// Also how long he lies on the ground after an injured landing, where a groundTimer of exactly
// this value means that he hasn't touched down yet.
constexpr float recently = 2;  // seconds

const char* asText(bool flag) { return flag ? "True" : "False"; }

}  // namespace

// The static injuredFall is taken over before handleInjuredFall is looked at, so a player who
// already stands on the ground can land in the same frame.
void PlayerGlobal::onFrame() {
    const float frame = Clock::frameTime();
    hideInterfaceInCutscenes();
    countDown(isGettingUpTimer, frame);
    placeEars();
    blendFear();
    countDown(justTookDamageTimer, frame);
    countDown(justTookDamageTimerHole, frame);
    countDown(justRespawnedTimer, frame);
    countDown(justArrivedTimer, frame);
    if (injuredFall) setInjuredFlag();
    if (handleInjuredFall) updateInjuredFall();
    // ResetToSafePosition sets this flag. Holes and floors count again only once the input lock
    // has run out, not at the moment he is put back.
    if (resetAfterFallDamage && !inputLock->IsLocked()) {
        resetAfterFallDamage = false;
        SetCanCollide(true);
    }
}

void PlayerGlobal::onStep() {
    constexpr float afterAttack = 0.5f;
    // Counts the steps that ResetAnimator asked for: from 10, the tenth step switches the animator
    // on again.
    if (resetAnimCount > 0 && --resetAnimCount == 0) anim->setEnabled(true);
    if (IsDrowning()) updateDrowning();
    // While the attack lasts the timer is filled up again in every step, so the half second starts
    // at its end.
    if (weaponControl->IsHeavyAttackActive())
        didHeavyTimer = afterAttack;
    else
        countDown(didHeavyTimer, Clock::stepTime);
    if (weaponControl->IsRollingAttackActive())
        didRollTimer = afterAttack;
    else
        countDown(didRollTimer, Clock::stepTime);
    updateLookAt();
}

void PlayerGlobal::onDisable() {
    // Without this a player switched off in the water would keep his pause, his kinematic body and
    // his disabled movement, since the steps that end the drowning no longer come.
    if (IsDrowning()) endDrowning();
}

// The listener sits at the player but faces where the camera looks, levelled, so that left and
// right in the sound agree with the picture and not with his own turning.
void PlayerGlobal::placeEars() {
    const Camera* camera = GetCamera();
    if (camera && SoundEngine::IsInitialised())
        SoundEngine::SetPosition(object(), object().position(),
                                 unit(flat(camera->object().forward())));
}

// Fear takes about a second to rise from 0 to 1, and as long to fade. The animator is written to
// only in frames in which the value moved.
void PlayerGlobal::blendFear() {
    const float before = fearValue;
    if (isFeared && fearValue < 1) fearValue += Clock::frameTime();
    if (!isFeared && fearValue > 0) fearValue -= Clock::frameTime();
    if (fearValue != before) SetAnimFloat("fear", fearValue);
}

void PlayerGlobal::SetJustTookDamage() { justTookDamageTimer = recently; }

void PlayerGlobal::SetJustTookDamageHole() {
    logInfo("Dmg hole: ", justTookDamageTimerHole);
    justTookDamageTimerHole = recently;
}

void PlayerGlobal::SetJustRespawned() { justRespawnedTimer = recently; }
void PlayerGlobal::SetJustArrived() {
    // The arrival also counts as a respawn, so DidJustRespawn holds for the same two seconds.
    justArrivedTimer = justRespawnedTimer = recently;
    SetSafePos(object().position());  // what was safe lies in another place
}

void PlayerGlobal::ResetAnimator() {
    constexpr int stepsOff = 10;
    logInfo("Reset Animator");
    resetAnimCount = stepsOff;
    anim->play("Idle_Blend");  // once it is on again; until then he keeps his pose
    anim->setEnabled(false);
}

// --- Drowning, and back to safe ground

void PlayerGlobal::StartDrowning() {
    constexpr float drownTime = 1.5f;
    // A second call while he sinks must not start the time anew.
    if (IsDrowning()) return;
    logInfo("START DROWN: ", drownTimer);
    CancelRoll();
    drownTimer = drownTime;
    SetAnimBool("drown", true);
    // He holds the pause himself, which IsSeized doesn't count as held from outside; that is why
    // it asks IsDrowning separately.
    PauseInput(*this);
    moveControl->setEnabled(false);
    SetKinematic(true);
}

void PlayerGlobal::updateDrowning() {
    constexpr float sinking = 1;  // a second
    object().setPosition(object().position() - axis::up * sinking * Clock::stepTime);
    // In 1.5 seconds he sinks 1.5 units. If he is dead the timer stands still, so he goes on
    // sinking and isn't brought back from here.
    if (IsAlive() && countDown(drownTimer, Clock::stepTime)) endDrowning();
}

void PlayerGlobal::endDrowning() {
    // Cleared by hand because onDisable may come before the time is up; IsDrowning must be false
    // from here on. The rest undoes StartDrowning, and only then is he moved.
    drownTimer = 0;
    UnPauseInput(*this);
    SetKinematic(false);
    moveControl->setEnabled(true);
    SetAnimBool("drown", false);
    ResetToSafePosition();
}

void PlayerGlobal::ResetToSafePosition() {
    constexpr float lockTime = 0.5f;
    resetAfterFallDamage = true;
    logInfo("RESET TO SAFE POSITION: ", GetSafePos());
    SetPosition(GetSafePos());
    SoundEngine::Event("PlayerQuickRespawn", &object());
    // A cutscene already keeps him from acting, so it gets no timed lock on top.
    if (!IsInputPausedCutscene()) PauseInput(lockTime);
    // What he pressed while falling or drowning must not be carried out at the safe place, and the
    // speed of his fall must not go on there.
    input->ClearBuffers();
    SetVelocity(Vec3(0));
    ForceOnGround(true);
    logInfo("BUFFER didRespawn");
    SetJustRespawned();
}

// --- An arrival by a fall

void PlayerGlobal::SpawnInjuredFalling(Vec3, Timeline* atLanding) {
    // A player who came along is still in some pose and perhaps grounded; both are reset so that
    // the fall can begin. Without one, the static flag waits for the next player's first frame.
    if (instance) {
        instance->ResetAnimator();
        instance->anim->setEnabled(true);  // at once, in its first state
        instance->ForceOnGround(false);
    }
    injuredFall = true;
    timeline = atLanding;
    // Forgets the sound of an earlier arrival, so SetInjuredLandingSound has to be called after
    // this, not before.
    landSoundId.clear();
}

void PlayerGlobal::setInjuredFlag() {
    handleInjuredFall = true;
    groundTimer = recently;
    // Taken back at once, as the flag is static and would otherwise start the fall again in the
    // next frame.
    injuredFall = false;
    logInfo("Spawn Injured falling");
    logInfo("Set fall trigger");
    anim->setTrigger("fallinjured");
    if (CameraMovementControl::instance)
        CameraMovementControl::instance->ClearAllFocusPoints(false);
    // updateInjuredFall doesn't let go of this pause. It ends with a release for this component or
    // with the UnPauseInput_Cutscene that names no holder.
    PauseInput(*this);
}

void PlayerGlobal::updateInjuredFall() {
    constexpr float gettingUpTime = 3.2f;
    // The time on the ground runs only while he touches it; if he loses contact it waits.
    if (!IsOnGround()) return;
    // Exact comparison works because the timer was set from this same constant and is changed only
    // by the countdown below. So the landing effects belong to the first frame on the ground.
    if (groundTimer == recently) {
        logInfo("LANDED play timeline");
        if (timeline) timeline->play();
        timeline = nullptr;
        ScreenShake::ShakeXY(4, 8, 8, 0);
        SoundEngine::Event(landSoundId);
    }
    if (!countDown(groundTimer, Clock::frameTime())) return;
    handleInjuredFall = false;
    // Landing at 0 seconds, he starts to get up at about 2 and IsGettingUp ends at about 5.2.
    isGettingUpTimer = gettingUpTime;
    // Holds for one arrival only; the next one uses the ordinary trigger unless it is asked for
    // again.
    const bool withoutCode = std::exchange(getupNoCode, false);
    logInfo(withoutCode ? "GETUP NOCODE" : "GETUP CODE");
    anim->setTrigger(withoutCode ? "getup_nocode" : "getup");
    if (PlayerCameraFocus::instance) PlayerCameraFocus::instance->locked = false;
}

// --- Who keeps him from acting

void PlayerGlobal::PauseInput(Component& by) {
    logInfo("INPUT PAUSE: pause");
    // Each kind of pause has its own holders, so letting go of one kind leaves the others in
    // force.
    input->inputPaused.hold(by);
}

void PlayerGlobal::UnPauseInput(const Component& by) {
    logInfo("INPUT PAUSE: unpause + ", asText(IsInputPausedCutscene()));
    input->inputPaused.release(by);
}

void PlayerGlobal::PauseInput_Cutscene(Component& by) { input->cutscenePauses.hold(by); }

void PlayerGlobal::UnPauseInput_Cutscene(const Component& by) {
    logInfo("LOCKINPUT: Unpause input cutscene");
    input->cutscenePauses.release(by);
}

void PlayerGlobal::UnPauseInput_Cutscene() {
    logInfo("LOCKINPUT: Unpause input cutscene");
    // Menu pauses are left out on purpose: an open menu goes on pausing him when a clip gives
    // control back.
    input->inputPaused.releaseAll();
    input->cutscenePauses.releaseAll();
    input->talkPauses.releaseAll();
}

void PlayerGlobal::PauseInput_Talk(Component& by) {
    logInfo("LOCKINPUT: Pause input talk");
    input->talkPauses.hold(by);
    // A new talk within the 0.3 seconds after the last one drops that countdown, so it can't run
    // out in the middle of the new talk.
    input->unpauseTalkTimer = 0;
}

void PlayerGlobal::UnPauseInput_Talk(const Component& by) {
    logInfo("LOCKINPUT: Unpause input talk");
    // Who talks while the player goes on doesn't stop him at the end, either.
    if (input->talkPauses.release(by)) input->unpauseTalkTimer = 0.3f;
}

void PlayerGlobal::PauseInput_PauseMenu(Component& by) {
    const bool before = IsInputPausedMenu();
    if (input->menuPauses.hold(by)) logInfo("INPUT PAUSE pause pause menu: ", asText(before));
}

void PlayerGlobal::UnPauseInput_PauseMenu(const Component& by) {
    logInfo("INPUT PAUSE unpause pause menu: ", asText(IsInputPausedMenu()));
    input->menuPauses.release(by);
}

void PlayerGlobal::PauseInput(float seconds) {
    // Asks the object instead of the inputLock field; without a lock on it the call does nothing.
    if (InputLock* lock = object().get<InputLock>()) lock->Lock(seconds);
}

bool PlayerGlobal::InputPaused() const { return input->IsPaused() || !IsAlive(); }
bool PlayerGlobal::IsInputPausedCutscene() const { return bool(input->cutscenePauses); }
bool PlayerGlobal::IsInputPausedTalk() const { return input->IsPausedForTalk(); }
bool PlayerGlobal::IsInputPausedMenu() const { return input->IsInMenu(); }
bool PlayerGlobal::IsSeized() const {
    return IsDrowning() || input->inputPaused.isHeldFromOutside(object());
}

void PlayerGlobal::hideInterfaceInCutscenes() {
    const bool isOn = IsInputPausedCutscene();
    // didHideUI is set only if the interface was still visible, so one that somebody else had
    // hidden stays hidden after the cutscene.
    if (isOn && !UI_Control::IsHidden()) {
        UI_Control::HideUI();
        didHideUI = true;
    } else if (!isOn && std::exchange(didHideUI, false)) {
        UI_Control::ShowUI();
    }
}
