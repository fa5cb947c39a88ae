#pragma once
#include "engine/engine.h"

class Body;
class CharacterMovementControl;
class Ladder;
class PlayerAnimation;

/// Lets the player climb ladders and vines. Meanwhile he can be neither hurt nor pushed, and
/// doesn't walk.
class LadderClimber : public Component {
public:
    float climbSpeed = 6;  // set by the scene

    bool isClimbing = false;

    /// The ladder tells of itself while the player stands before it.
    void SetLadder(Ladder* ladderObj);
    void LeftLadderArea(Ladder* ladderObj);
    Ladder* GetCurrentLadder() const { return currentLadder.get(); }
    bool IsClimbing() const { return isClimbing; }
    bool IsClimbingOff() const { return climbingOffTop; }
    /// After a spawn: whether it was on a ladder.
    bool CheckSpawnOnLadder();
    /// The top is reached: on over the edge.
    void StartClimbOffTop();

    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    enum class Way { down = -1, still, up };

    bool mayGrab() const;
    static float phaseAt(float height);
    void startClimb();
    void climb();
    void followLadder();
    void go(Way way);
    void soundStep(float phase);
    void letGo();
    void endClimb();

    Ref<Ladder> currentLadder;
    int enterLadderCount = 0;
    bool climbingOffTop = false;
    float startClimbTimer =
        0;  // seconds after the grab in which he goes up, whatever the stick says
    Ref<Body> body;
    Ref<CharacterMovementControl> control;
    Ref<PlayerAnimation> anim;
    float directionTween = 0.5f;  // of the pose: 0 down, 1 up
    Way climbingDir = Way::still;
    float lastPhase = 0;  // of the climbing pose, 0 to 1
    Vec3 exitVector{0};   // into the ladder: the way he faces
};
