#pragma once
#include "game/world/objects/drop_item.h"

class InventoryItem;
class MeshRenderer;

/// An enchantment that lies in a level, in its own colour. Who finds it wears it at once, unless he
/// wears as many as he can.
class Charm : public DropItem {
public:
    // Set by the template.
    Ref<MeshRenderer> gem, halo;

    void onFrame() override;

protected:
    void getPickedUp() override;

private:
    bool isReady = false;
};

/// Where an enchantment hangs that the player has found: he puts it on here, or takes it off.
class CharmStand : public ButtonTarget {
public:
    // Set by the scene.
    std::string itemId;
    bool onlyFound = false;  // empty until the player has found it
    // Set by the template.
    Ref<MeshRenderer> gem, halo;
    Ref<SceneObject> worn;  // on while he wears it

    void Trigger() override;

    void onFrame() override;

private:
    void show(const InventoryItem& item);
    bool isReady = false;
};
