#pragma once
#include "engine/engine.h"
#include "game/core/touch_control_config.h"

class TouchControl;

/// Lets the player drag the on-screen controls to new places.
class TouchControlEditor : public Component {
public:
    static inline Ref<TouchControlEditor> instance;

    std::vector<Ref<SceneObject>> moveableControls;
    Ref<SceneObject> rearrangeTouchOverlay;  // shown while editing

    std::map<std::string, Vec2> defaultOffsets;  // by the control object's name
    Ref<SceneObject> draggedButton;
    Vec3 offsetFromCenter{0};  // from the finger to the control
    bool isInEditMode = false;

    void StartEditMode();
    /// Without `save` the controls go back to where they were.
    void CloseEditMode(bool save);
    void RestoreSavedOffsets();
    void RestoreDefaultOffsets();
    const std::map<std::string, Vec2>& GetDefaultOffsets() const { return defaultOffsets; }

    void onCreate() override;
    void onStart() override;
    void onFrame() override;

private:
    void drag(Vec2 finger);
    void drop();
    SceneObject* controlUnder(Vec2 finger) const;
    /// Back to its place in the file, or in the scene when it has none there.
    void restore(TouchControl& control) const;
    static void placeProxy(TouchControl& control);

    decltype(TouchControlConfig::TouchConfig::offsetDictionary) offsetsBefore;  // editing
};
