/*
 * Hands the next object of the list to PostprocessingControl on each call; past the end, a null
 * focus lets the picture ease back to its default distance.
 */
#include "game/input_camera/picture/dof_focus_list.h"

#include "game/input_camera/picture/postprocessing_control.h"

COMPONENT(DofFocusList, Component, FIELDS(dofFocus, speed) CALLS(NextDofFocus))

void DofFocusList::NextDofFocus() {
    if (!PostprocessingControl::instance) return;
    const Ref<SceneObject> focus = index < dofFocus.size() ? dofFocus[index++] : nullptr;
    PostprocessingControl::instance->SetFocusPoint(focus, speed);
}
