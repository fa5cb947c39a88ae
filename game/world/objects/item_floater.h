#pragma once
#include "engine/engine.h"

/// Lets an item that waits for the player bob and turn around its parent's place.
class ItemFloater : public Component {
public:
    float yDistance = 0;
    float ySpeed = 0;         // radians in a sixtieth of a second
    float rotationSpeed = 0;  // degrees in a sixtieth of a second

    void onStart() override;
    void onFrame() override;

private:
    float angle = 0, ySine = 0;
};
