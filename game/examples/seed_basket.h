#pragma once
#include "game/world/objects/button_target.h"

/// The player can take a seed from it, as often as he likes.
class SeedBasket : public ButtonTarget {
public:
    void Trigger() override;
};
