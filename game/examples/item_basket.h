#pragma once
#include "game/core/button_target.h"

/// The player can take what is in it, as often as he likes.
class ItemBasket : public ButtonTarget {
public:
    std::vector<std::string> items{"seed"};
    int quantity = 1;  // of each

    void Trigger() override;
};
