#pragma once
#include "engine/engine.h"

class KnightBoss;

/// The cross that carries the giant knight to one end of his arena.
class CrossTeleporter : public Component {
public:
    Ref<SceneObject> northPosition, southPosition;
    Curve movementTween;  // of the way over its time

    void SetKnight(KnightBoss* owner);
    /// To the end that is farther away.
    void TeleportAway(Vec3 from);
    void MoveNorth();
    void MoveSouth();

    void onStart() override;
    void onFrame() override;

private:
    void moveTo(const Ref<SceneObject>& end, float yaw);

    Ref<KnightBoss> knight;
    Vec3 startPos{0}, targetPos{0};
    Quat startRotation = noTurn, targetRotation = noTurn;
    float timer = 1;  // 1: it has arrived
};
