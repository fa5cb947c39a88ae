#pragma once
#include "engine/engine.h"

class BrokenHealPot;
class Drawable;
class GameRoom;
class Pot;

/// A spirit that goes from pot to pot and hurls them at the player. Where all are broken, it lets one
/// put itself together again.
class PotGhost : public Component {
public:
    // --- Set by the scene
    Ref<GameRoom> currentRoom;  // with its pots
    float speed = 60;           // units a second, from pot to pot
    float throwPower = 1;       // speed of a pot

    Ref<Pot> targetPot;
    Ref<BrokenHealPot> targetBrokenPot;
    bool inPot = false;

    void onStep() override;

private:
    void findPot();
    bool findWholePot();
    void findBrokenPot();
    void fly();
    void haunt();

    Vec3 targetPos{0};  // where the pot stood when it was chosen
    float throwTimer = 2;
};

/// A puff that rises and fades.
class PotGhostPoof : public Component {
public:
    // --- Set by the template; the curves go over its life
    float maxDist = 3;  // units up
    float maxTime = 1;  // seconds
    Curve curve, alphaCurve, scaleCurve;

    void onStart() override;
    void onFrame() override;

private:
    Ref<Drawable> mesh;
    Vec3 startPos{0};
    float tween = 0;
};
