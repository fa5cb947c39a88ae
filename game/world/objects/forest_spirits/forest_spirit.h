#pragma once
#include "engine/engine.h"

class Drawable;
class AILookAtIK;
class Animator;
class Body;
class CharacterMovementControl;

/// A small flower spirit of the forest. It joins the line of those who dance after the player, and
/// runs away when he swings his weapon.
class ForestSpirit : public Component {
public:
    enum class SpiritState { Idle, Feared, Conga };

    // --- Set by the scene
    bool peer = false, sleep = false;  // what it does by itself
    bool randomFace = false;
    bool interactable = false;  // takes notice of the player
    SpiritState state = SpiritState::Idle;
    float cullRange = 70;          // switched off when the camera is farther away; 0: as usual
    float interactChaseRange = 6;  // joins in when the player is so near

    // --- Set by the template
    Ref<Drawable> mainPetal, otherPetal;          // one of them is seen
    std::vector<Ref<Drawable>> heads;             // one of them is seen
    float happyWaitMin = 2.5f, happyWaitMax = 4;  // seconds of rest that make it excited

    void GetFeared();
    void GetFearedInstant();
    /// Walks there, or slows down when it has arrived.
    void MoveTo(Vec3 point, bool facePlayer);
    void PlaySound(std::string_view name);

    // --- Told by its clips
    void Anim_SetPetalState(int v);
    void Anim_Head(int i);
    void Anim_ShowRandomHead();

    void onStart() override;
    void onEnable() override;
    void onStep() override;
    void onDestroy() override;

private:
    void setState(SpiritState newState);
    void joinForest();
    void climbOut();
    bool sees(Vec3 point) const;
    Vec3 toPlayer() const;
    void rest();
    void dance();
    void beExcited(bool on);
    void runAway();
    void calmDown();
    void startle();
    void look(float weight);
    void turnTo(Vec3 way);

    Vec3 home{0};
    Ref<Animator> anim;
    Ref<CharacterMovementControl> movement;
    Ref<Body> body;
    Ref<AILookAtIK> lookIk;

    bool isInitialised = false;
    bool didAddToList = false;  // the forest knows it
    int lastHeadState = -1;

    Vec3 fearVector{0};       // it runs the other way
    float fearDelay = 0;      // seconds until it takes fright
    float fearTimer = 0;      // seconds for which it runs
    float fearAnimTween = 0;  // the fright that remains, 1 to 0

    bool excited = false;
    float superHappyTimer = 0;  // seconds that it has stood still in the line
    float maxHappyWait = 5;
    float cantSeeTimer = 0;  // seconds without the player
    Vec3 movingPoint{0};
    float speed = 0;
};
ENUM_NAMES(ForestSpirit::SpiritState, "Idle", "Feared", "Conga")
