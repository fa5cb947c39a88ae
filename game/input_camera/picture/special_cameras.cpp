#include "game/input_camera/picture/special_cameras.h"

#include "engine/render/camera.h"
#include "engine/render/screen_effects.h"
#include "game/actors/player_global.h"
#include "game/input_camera/picture/picture_effects.h"
#include "game/input_camera/picture/postprocessing_control.h"

COMPONENT(CameraMirror, Component)
COMPONENT(DepthScan, Component, FIELDS(texture, size) CALLS(Scan))
COMPONENT(PostProcessingCommands, Component,
          CALLS(Toggle_Bloom, Toggle_ColorGrading, Toggle_Depth, SetGrainState, SetAAState))

void CameraMirror::onLateFrame() {
    if (!masterCamera) masterCamera = PlayerGlobal::GetCamera();
    if (!masterCamera) return;
    const Vec3 place = masterCamera->object().position();
    const Vec3 angles = masterCamera->object().eulerAngles();
    object().setPose({place.x, -place.y, place.z}, fromEuler({-angles.x, angles.y, angles.z}));
}

void DepthScan::Scan() {
    Camera* camera = object().getInChildren<Camera>(true);
    if (!camera) return logError(object().path(), ": no camera below it to scan with");
    if (!texture) texture = Texture::makeTarget(size, size);
    camera->target = texture;
    camera->render();
    camera->target = nullptr;
}

// --- PostProcessingCommands

namespace {
template <class Effect>
void toggle(const Component& by) {
    if (auto* effect = by.object().get<Effect>())
        effect->inUse = !effect->inUse;
    else
        logInfo(by.object().path(), ": has no such effect");
}
}  // namespace

void PostProcessingCommands::Toggle_Bloom() { toggle<Bloom>(*this); }
void PostProcessingCommands::Toggle_ColorGrading() { toggle<ColourGrading>(*this); }

void PostProcessingCommands::Toggle_Depth() {
    if (object().get<RenderDepth>())
        toggle<RenderDepth>(*this);
    else
        object().add<RenderDepth>();
}

void PostProcessingCommands::SetGrainState(bool on) {
    if (on != GetGrainState()) toggle<Grain>(*this);
}

bool PostProcessingCommands::GetGrainState() const {
    const auto* grain = object().get<Grain>();
    return grain && grain->inUse;
}

void PostProcessingCommands::SetAAState(bool on) {
    if (auto* control = object().get<PostprocessingControl>()) control->SetAAState(on);
}

bool PostProcessingCommands::GetAAState() const {
    const auto* control = object().get<PostprocessingControl>();
    return control && control->GetAAState();
}

bool PostProcessingCommands::GetAOState() const {
    const auto* control = object().get<PostprocessingControl>();
    return control && control->GetAOState();
}

bool PostProcessingCommands::GetDofState() const {
    const auto* control = object().get<PostprocessingControl>();
    return control && control->GetDofState();
}
