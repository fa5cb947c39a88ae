#pragma once
#include "game/enemies/plants/crumbling.h"

/// What a plant leaves that was torn out: crumbles and is gone.
class RagdollPlant : public Component {
public:
    void onStart() override;
    void onFrame() override;

private:
    Crumbling crumbling;
};
