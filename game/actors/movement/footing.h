#pragma once
#include "engine/engine.h"

class Body;
class CharacterMovementControl;

/// Whether somebody can stand there: a low step leads down to it at most.
bool isFooting(Vec3 feet);
/// Whether a step that way leads from the ground into a hole or water.
bool leadsOverEdge(Vec3 feet, Vec3 way);

/// Neither his clips nor his own steps carry a character over an edge: he goes along it, or stops.
/// Blows may throw him over. Stands after the movement.
class Footing : public Component {
public:
    void onStart() override;
    void onStep() override;

private:
    Ref<Body> body;
    Ref<CharacterMovementControl> control;
};
