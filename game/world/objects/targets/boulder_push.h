#pragma once
#include "game/core/button_target.h"

class Body;

/// A boulder that rolls off once the player has pushed it.
class BoulderPush : public ButtonTarget {
public:
    bool hasBeenPushed = false;

    void Trigger() override;

    void onStart() override;

private:
    Ref<Body> body;
};
