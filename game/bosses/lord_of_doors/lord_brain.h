#pragma once
#include "engine/render/drawable.h"
#include "game/ai/ai_brain.h"

class AILookAtIK;
class Bullknocker;
class CharacterMovementControl;
class ChromaticPulse;
class DamageableLordOfDoors;
class ShortcutDoor;

/// How brightly he, or a form of his, glows: 0 to 1.
void showLordsGlow(const std::vector<Ref<Drawable>>& renderers, float glow);

/// What the brains of the lord of doors share: how he looks at the player, leaps at him and slams the
/// ground, the doors that a snap of his fingers opens, and the bulls that he calls.
class LodBrain : public AI_Brain {
public:
    // --- Set by the scene
    std::vector<Ref<ShortcutDoor>> doorList;  // a snap opens the next one
    Ref<SceneObject> lodSpaghetti;            // the form in which he leaves; off until then
    std::vector<Ref<SceneObject>> bullKnockerSpawns;
    float timeBetweenBulls = 1;  // seconds

    // --- Set by his template
    Ref<SceneObject> leftHand, rightHand;
    Ref<SceneObject> slamImpactPrefab;
    Ref<Bullknocker> bullKnockerPrefab;
    Ref<ChromaticPulse> chromaPulse;

    // --- How the fight goes
    int doorIndex = 0;
    bool inAir = false;  // leaps at the player

    /// His health has come to its floor.
    virtual void NextPhase() {}

    void onStart() override;
    void onFrame() override;
    void onLateFrame() override;
    void onDisable() override;

protected:
    /// Which hand a clip means.
    enum Hand { left, right, both };

    float healthShare() const;

    /// How much he looks at the player from now on, and how fast he comes to that.
    void look(float speed, float target);
    /// The clips swing to the side where the player is.
    /// -1: the left one, 0: neither.
    float showSide();
    /// His face turns along the direction from the player to him.
    void faceAgainst(Vec3 away, float speed);
    void startLeap(Vec3 target);
    void leap(float pace);
    void slam(int hand);
    void strikeGround(Vec3 place, float scale) const;

    void openNextDoor();
    /// What a snap looks like.
    void flashSnap();

    /// He hands over to the form that flies away.
    void becomeSpaghetti();

    void shuffleBulls();
    /// At the next place in their order; none once all have come.
    Bullknocker* callBull();
    /// He is beaten: nobody is left to release the bulls that still wait, his doors shut, whoever came
    /// through them falls, and nothing that flies hurts the player any more.
    void callOff();

    Ref<CharacterMovementControl> movement;
    Ref<AILookAtIK> lookIk;
    Ref<DamageableLordOfDoors> health;
    std::vector<Ref<Drawable>> renderers;

    float ikLerpSpeed = 2, ikTarget = 0;
    Vec3 leftHandPos{0}, rightHandPos{0};
    Vec3 slamPos{0};  // of the last slam
    Vec3 airAimPos{0}, airAimPosNormal{0};

    std::vector<Ref<Bullknocker>> bullList;  // of this volley
    std::vector<Ref<SceneObject>> randBullPosList;
    int bullIndex = 0, fireBullIndex = 0;  // the next to come, and the next to run
    bool fireBulls = false;
};
