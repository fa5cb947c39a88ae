#pragma once
#include <array>

#include "engine/engine.h"

class BaseKey;
class BrokenHealPot;
class ParticleSystem;
class Pot;

/// A board of pots that must be smashed in a secret order of squares; then the tomb opens. After as
/// many pots as the order is long, a wrong attempt is over, and its pots put themselves together.
///
/// Its pots are its children, and their smashed forms wait with `canHeal` false.
class PotChess : public Component {
public:
    static constexpr int squareCount = 25;

    // --- Set by the scene.
    std::vector<Ref<SceneObject>> potPositions;  // the squares
    std::vector<int> secretIdList;               // numbers of squares, in the order
    Ref<SceneObject> graveDoor, graveDoorFinalPos;
    float maxTime = 5;  // seconds of its opening
    Curve openCurve;

    int currentSecretId = 0;  // right ones in a row in this attempt
    int currentSmashId = 0;   // all of this attempt
    bool open_ = false;
    std::array<Ref<Pot>, squareCount> potList;
    std::array<Ref<BrokenHealPot>, squareCount> smashedList;  // of this attempt
    Ref<BaseKey> chessBoardKey;                               // on the same object; may be none

    void AddFullPot(Pot& pot);
    /// One more of the attempt.
    void AddSmashed(BrokenHealPot& pot);

    void onStart() override;
    void onFrame() override;

private:
    int findId(Vec3 place) const;
    void doOpen();
    void reset();
    std::vector<Ref<ParticleSystem>> pSys;  // below the door
    Vec3 graveDoorStartPos{0};
    float tween = 0;
};
