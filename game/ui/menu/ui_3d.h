#pragma once
#include "engine/engine.h"

/// Things that are shown in front of a menu page.
class Ui3D : public Component {
public:
    static inline Ref<Ui3D> instance;

    Ref<SceneObject> content;

    static void Show(bool show);

    void onCreate() override { instance = this; }
};
