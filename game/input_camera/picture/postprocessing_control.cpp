/*
 * Sets the camera's picture effects from the player's settings and from calls by the game, and
 * moves the focus each frame. The effects are looked up on the same object, and one that isn't
 * there is passed over. SetFocusPoint only stores a goal; onFrame eases distance and focal length
 * towards it and hands them to DepthOfField, unless OverrideDofValues has claimed the frame. The
 * control enabled last is the instance and takes over the fog of the one before it.
 */
#include "game/input_camera/picture/postprocessing_control.h"

#include "engine/render/camera.h"
#include "engine/render/screen_effects.h"
#include "game/actors/player_global.h"
#include "game/core/game_config.h"
#include "game/input_camera/picture/fog.h"
#include "game/input_camera/picture/picture_effects.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(PostprocessingControl, Component,
          FIELDS(defaultDofFocusDistance, turnOnThisToo)
              CALLS(Toggle_AA, Toggle_AO, Toggle_DoF, SetFogRotationValue, staticEffect))

void PostprocessingControl::onCreate() {
    focusDistance = defaultDofFocusDistance;
    GameConfig::applied.join(this, [this] {
        TakeSettings();
        SetChromatic(false);
        ScreenShake::SetMasterShake(GameConfig::GetShakePower());
    });
}

/// Another camera takes over: the same fog lies before it.
void PostprocessingControl::onEnable() {
    // Swapped before the fog is looked at, so a camera without fog takes over, too.
    const Ref<PostprocessingControl> before = std::exchange(instance, this);
    // Who has drawn its focus to himself lets go of this one by now, and it would keep that for ever.
    if (before && before != this) before->focusObject = nullptr;
    const auto* there = before ? before->object().get<Fog>() : nullptr;
    auto* fog = object().get<Fog>();
    // There is nothing to copy for the first camera, where either has no fog, or when the same one
    // is enabled again.
    if (!there || !fog || fog == there) return;
    fog->setEnabled(there->isEnabled());
    fog->inUse = there->inUse;
    fog->color = there->color;
    fog->voidColor = there->voidColor;
    fog->startDist = there->startDist;
    fog->maxDist = there->maxDist;
    fog->rotationValue = there->rotationValue;
}

void PostprocessingControl::TakeSettings() {
    // Until the settings are loaded the effects keep the state they have.
    if (!GameConfig::didLoad) return;
    SetAAState(GameConfig::gameConfig.aa);
    SetAOState(GameConfig::gameConfig.ao);
    SetDofState(GameConfig::gameConfig.dof);
}

void PostprocessingControl::SetAAState(bool on) {
    // Switched by its mode, not by enabling it, and GetAAState reads the mode as well; the two
    // must stay in step.
    if (auto* effect = object().get<AntiAliasing>())
        effect->mode = on ? AntiAliasing::Mode::fast : AntiAliasing::Mode::none;
}

bool PostprocessingControl::GetAAState() const {
    const auto* effect = object().get<AntiAliasing>();
    return effect && effect->mode != AntiAliasing::Mode::none;
}

void PostprocessingControl::SetAOState(bool on) {
    if (auto* effect = object().get<AmbientOcclusion>()) effect->setEnabled(on);
}

bool PostprocessingControl::GetAOState() const {
    const auto* effect = object().get<AmbientOcclusion>();
    return effect && effect->isEnabled();
}

bool PostprocessingControl::GetDofState() const {
    const auto* effect = object().get<DepthOfField>();
    return effect && effect->inUse;
}

void PostprocessingControl::SetChromatic(bool on) {
    if (auto* effect = object().get<ChromaticAberration>()) effect->inUse = on;
}

void PostprocessingControl::ShakeChromatic(float, float time) { chromaShakeTimer = time; }

void PostprocessingControl::SetGrayscale(float share) {
    auto* effect = object().get<Grayscale>();
    if (!effect) return;
    effect->blend = share;
    effect->inUse = share > 0;
}

void PostprocessingControl::staticEffect(bool turnOn) {
    constexpr float power = 0.5f, closer = 7, usual = 9;
    constexpr int steps = 3000;
    if (turnOn)
        ScreenShake::ShakeXY(power, power, steps, -1);
    else
        ScreenShake::StopShake();
    if (turnOnThisToo) turnOnThisToo->setOn(turnOn);
    // A smaller orthographic size shows less of the level, so 7 looks closer than 9.
    if (Camera* camera = PlayerGlobal::GetCamera())
        camera->orthographicSize = turnOn ? closer : usual;
}

// --- Fog

void PostprocessingControl::SetFogColor(Colour color, float fadeTime) {
    auto* fog = object().get<Fog>();
    if (!fog) return;
    // fadeFog divides by the time, so only a positive one may go there.
    if (fadeTime > 0)
        startRoutine(fadeFog(color, fadeTime));
    else
        fog->color = color;
    // A visible colour switches the fog on at once, so that its fade can be seen. In a fade to
    // alpha 0 the fog stays on until fadeFog has finished.
    if (color.a > 0) SetFogState(true);
}

Routine PostprocessingControl::fadeFog(Colour color, float fadeTime) {
    const Ref<Fog> fog = object().get<Fog>();
    const Colour before = fog->color;
    for (float tween = 0; tween < 1; co_await nextFrame()) {
        // With a fadeTime of 2, a frame of 0.02 s adds 0.01. The limit makes the last step land
        // exactly on the colour and ends the loop.
        tween = std::min(tween + Clock::frameTime() / fadeTime, 1.0f);
        fog->color = blend(before, color, tween);
    }
    if (color.a <= 0) SetFogState(false);
}

void PostprocessingControl::SetFogState(bool on) {
    if (auto* fog = object().get<Fog>()) fog->setEnabled(on);
}

void PostprocessingControl::SetFogVoidColor(Colour color) {
    if (auto* fog = object().get<Fog>()) fog->voidColor = color;
}

void PostprocessingControl::SetFogStartDistance(float distance) {
    auto* fog = object().get<Fog>();
    if (!fog) return;
    fog->startDist = distance;
    // Fog starts out of use, and being enabled is a separate switch, so a room has to give a start
    // distance before its fog shows.
    fog->inUse = true;
}

void PostprocessingControl::SetFogMaxDistance(float distance) {
    if (auto* fog = object().get<Fog>()) fog->maxDist = distance;
}

void PostprocessingControl::SetFogRotationValue(float value) {
    if (auto* fog = object().get<Fog>()) fog->rotationValue = value;
}

// --- Focus

void PostprocessingControl::SetFocusPoint(const Ref<SceneObject>& focus, float speed) {
    // Null is allowed: onFrame then eases back to the default distance and farFocalLength.
    focusObject = focus;
    dofSpeed = speed;
    logInfo("Set Dof: ", focus ? focus->name : "none", " speed: ", speed);
}

void PostprocessingControl::SetDofActive(bool active) {
    if (auto* effect = object().get<DepthOfField>()) effect->setEnabled(active);
}

void PostprocessingControl::ResetDof() {
    // Only the goals change here; distance and focal length ease back over the next frames.
    // ForceResetDof sets them at once.
    shortFocalLength = nearFocalLength;
    focusObject = nullptr;
    SetDofActive(true);
}

void PostprocessingControl::ForceResetDof() {
    // focusObject is kept, so with one set onFrame starts moving towards it again.
    focusDistance = defaultDofFocusDistance;
    focalLength = farFocalLength;
    shortFocalLength = nearFocalLength;
}

void PostprocessingControl::OverrideDofValues(float distance, float length) {
    showFocus(distance, length);
    // Holds off the next onFrame only, so a lasting override has to be repeated every frame.
    overrideThisFrame = true;
}

void PostprocessingControl::showFocus(float distance, float length) {
    auto* effect = object().get<DepthOfField>();
    if (!effect || !effect->inUse) return;
    effect->focusDistance = distance;
    effect->focalLength = length;
}

void PostprocessingControl::onFrame() {
    // At speed 1, a frame of 0.02 s gives 0.08: the focus covers 8 % of what is left, fast at
    // first and then ever slower.
    const float share = Clock::frameTime() * 4 * dofSpeed;
    const float goal = focusObject ? distance(object().position(), focusObject->position())
                                   : defaultDofFocusDistance;
    focusDistance = blend(focusDistance, goal, share);
    focalLength = blend(focalLength, focusObject ? shortFocalLength : farFocalLength, share);
    // Left alone while an object has the focus, so the length in use for it doesn't drift; it
    // returns to nearFocalLength only afterwards.
    if (!focusObject) shortFocalLength = blend(shortFocalLength, nearFocalLength, share);
    // Reading the flag clears it. The values above are eased even under an override, so the usual
    // focus comes back where it would have been by then.
    if (!std::exchange(overrideThisFrame, false)) showFocus(focusDistance, focalLength);
    if (chromaShakeTimer <= 0) return;
    countDown(chromaShakeTimer, Clock::frameTime());
    SetChromatic(false);
}
