#include "game/input_camera/touch_control_editor.h"

#include "engine/input/input.h"
#include "engine/input/touch_controls.h"
#include "engine/render/screen.h"
#include "engine/ui/rectangle.h"
#include "game/core/game_time.h"
#include "game/input_camera/swap_control_scheme.h"

COMPONENT(TouchControlEditor, Component,
          FIELDS(moveableControls, rearrangeTouchOverlay, isInEditMode)
              CALLS(StartEditMode, CloseEditMode, RestoreDefaultOffsets))

namespace {

template <class Run>
void forEachControl(const std::vector<Ref<SceneObject>>& objects, Run run) {
    for (const Ref<SceneObject>& object : objects)
        if (object)
            for (TouchControl* control : object->getAll<TouchControl>()) run(*control);
}

void setControlsVisible(bool controls, bool proxies) {
    if (!SwapControlScheme::instance) return;
    SwapControlScheme::instance->SetNonMenuControlsVisible(controls);
    SwapControlScheme::instance->SetProxySpritesVisible(proxies);
}

}  // namespace

void TouchControlEditor::onCreate() {
    instance = this;
    forEachControl(moveableControls, [&](const TouchControl& control) {
        defaultOffsets.try_emplace(control.object().name, control.offset);
    });
}

void TouchControlEditor::onStart() {
    TouchControlConfig::LoadBinary();
    std::string names;
    for (const auto& [name, offset] : TouchControlConfig::touchConfig.offsetDictionary)
        names += name + "\n";
    logInfo("[BRQX] TouchConfig dictionary keys: ", names);
    RestoreSavedOffsets();
}

// --- Beginning and end

void TouchControlEditor::StartEditMode() {
    if (std::exchange(isInEditMode, true)) return;
    offsetsBefore = TouchControlConfig::touchConfig.offsetDictionary;
    setControlsVisible(false, true);
    if (rearrangeTouchOverlay) rearrangeTouchOverlay->setOn(true);
    GameTime::Hold(*this);
}

void TouchControlEditor::CloseEditMode(bool save) {
    if (!std::exchange(isInEditMode, false)) return;
    setControlsVisible(true, false);
    if (rearrangeTouchOverlay) rearrangeTouchOverlay->setOn(false);
    if (save) {
        TouchControlConfig::SaveBinary();
    } else {
        TouchControlConfig::touchConfig.offsetDictionary = offsetsBefore;
        RestoreSavedOffsets();
    }
    GameTime::Release(*this);
}

// --- Dragging

void TouchControlEditor::onFrame() {
    const auto& touches = input::touches();
    if (isInEditMode && !touches.empty())
        drag(touches.front().place);
    else if (draggedButton)
        drop();
}

void TouchControlEditor::drag(Vec2 finger) {
    const Vec3 place(finger, 0);
    if (draggedButton) return draggedButton->setPosition(place + offsetFromCenter);
    draggedButton = controlUnder(finger);
    if (draggedButton) offsetFromCenter = draggedButton->position() - place;
}

SceneObject* TouchControlEditor::controlUnder(Vec2 finger) const {
    for (const Ref<SceneObject>& control : moveableControls) {
        const Rectangle* area = control ? control->get<Rectangle>() : nullptr;
        if (area &&
            area->contains(Vec2(control->pointToLocal(Vec3(finger, control->position().z)))))
            return control.get();
    }
    return nullptr;
}

void TouchControlEditor::drop() {
    const Vec2 place(draggedButton->position());
    const Vec2 size = screen::size();
    const bool onScreen = place.x >= 0 && place.y >= 0 && place.x <= size.x && place.y <= size.y;
    forEachControl({draggedButton}, [&](TouchControl& control) {
        if (onScreen) {
            control.offset = control.offsetAt(place);
            TouchControlConfig::SetOffset(control.object().name, control.offset);
        } else {
            restore(control);
            placeProxy(control);
        }
    });
    draggedButton = nullptr;
}

// --- Places

void TouchControlEditor::restore(TouchControl& control) const {
    const std::string& name = control.object().name;
    const auto inScene = defaultOffsets.find(name);
    if (TouchControlConfig::OffsetExists(name))
        control.offset = TouchControlConfig::GetOffset(name);
    else if (inScene != defaultOffsets.end())
        control.offset = inScene->second;
}

void TouchControlEditor::RestoreSavedOffsets() {
    logInfo("[BRQX] RestoreSavedOffsets()");
    TouchControlConfig::LoadBinary();
    forEachControl(moveableControls, [&](TouchControl& control) { restore(control); });
}

void TouchControlEditor::RestoreDefaultOffsets() {
    TouchControlConfig::PopulateDefaultValues(defaultOffsets);
    TouchControlConfig::SaveBinary();
    forEachControl(moveableControls, [&](TouchControl& control) {
        restore(control);
        if (isInEditMode) placeProxy(control);
    });
}

void TouchControlEditor::placeProxy(TouchControl& control) {
    logInfo("RefreshEditModePosition control name ", control.object().name, " offset ",
            control.offset);
    control.object().setPosition(Vec3(control.place(), control.object().position().z));
}
