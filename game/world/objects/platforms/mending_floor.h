#pragma once
#include "engine/engine.h"

class Damageable;

/// A floor of blocks that can be smashed, and put back: new ones fall into the gaps. Until then the
/// player comes back from a fall to the block nearest to its middle. Its blocks are the Damageables
/// below it; a smashed one must vanish as a whole.
class MendingFloor : public Component {
public:
    Ref<SceneObject> floorTileTemplate;  // set by the scene

    void replaceAll();

    void onStart() override;
    void onStep() override;

private:
    struct Slot {
        Ref<SceneObject> point;  // marks its place
        Ref<Damageable> block;
        bool falls = false;
        float speed = 0;  // units a step; below 0 downwards
    };
    void fall(Slot& slot) const;
    void keepPlayerSafe() const;

    std::vector<Slot> slots;
};
