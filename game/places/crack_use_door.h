#pragma once
#include "game/core/button_target.h"
#include "game/places/arrival_place.h"

class BoxCollider;
class DoorTrigger;
class MeshRenderer;

/// A crack in a wall that serves as a door: worked by the player, it lets him slip in. Who arrives
/// through it steps out.
class CrackUseDoor : public ButtonTarget, public ArrivalPlace {
public:
    // --- Set by the scene.
    std::string doorId;      // its spawn id
    Ref<BoxCollider> solid;  // fills the crack
    Ref<DoorTrigger> doorTrigger;
    Ref<SceneObject> walkIn, walkOut;

    // The edge of the crack shimmers between these cutoffs.
    float minValue = 0.01f, maxValue = 0.08f;
    Ref<SceneObject> cookieGen;  // has a CookieGenerator that shimmers with it; may be none
    float wobbleFreq = 0.1f;     // seconds between two jumps at most; 0: it swings evenly

    void Trigger() override;

    Claim claim(const Arrival& arrival) const override;
    void takeIn(const Arrival& arrival) override;

    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    void letOut();
    void walk();
    void shut();
    void shimmer();

    Ref<MeshRenderer> mRend;
    bool entering = false;
    float wayIn = 0;      // seconds of it so far
    float walkTimer = 0;  // seconds of the way out left
    float crackShakeTimer = 0, sineValue = 0;
    float crackLerp = 0;
};
