#pragma once
#include "game/core/button_target.h"

/// Opens a shop of its own whenever it is used.
class Shopkeeper : public ButtonTarget {
public:
    Ref<SceneObject> shopMenuTemplate;  // of a UIShopMenu
    Ref<SceneObject> shopMenuInstance;

    void Trigger() override;

    void onStep() override;
};
