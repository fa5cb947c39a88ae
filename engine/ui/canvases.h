#pragma once
#include <vector>

#include "engine/ui/canvas.h"

// Shared by the .cpp files of this folder.
namespace canvases {

/// All active canvases, unordered.
std::vector<Canvas*>& all();
/// Updates the layout for the current size of the screen and of all parents.
void arrange();
/// Visible screen canvases, back to front.
const std::vector<Canvas*>& onScreen();

/// Visits a tree in the order in which it is drawn: visit(object, alpha, takesPointer), with what
/// the groups above and on the object say.
template <class Visit>
void walk(SceneObject& object, Visit& visit, float alpha = 1, bool takesPointer = true) {
    if (!object.isOn()) return;
    for (Component* part : object.components()) {
        if (!part->isActive()) {
            // A part of a canvas that is switched off takes all below with it.
            if (part->type().isA(typeOf<Canvas>())) return;
            continue;
        }
        if (!part->type().isA(typeOf<CanvasGroup>())) continue;
        const auto& group = static_cast<const CanvasGroup&>(*part);
        alpha *= clamp01(group.alpha);
        takesPointer = takesPointer && group.takesPointer;
    }
    visit(object, alpha, takesPointer);
    for (SceneObject& child : object.children()) walk(child, visit, alpha, takesPointer);
}

}  // namespace canvases
