#pragma once
#include "engine/engine.h"

class PotChess;

/// One shard of a pot. Its place in the smashed form is its place in the whole pot.
class PotShard : public Component {
public:
    /// Tells it where the whole pot stood.
    void Init(Vec3 realStartPos, Quat realStartRot);
    /// From where it lies to just outside of its place: 0 to 1.
    void Recover(float t);
    /// And into it.
    void Glue(float t);

private:
    Vec3 approachPoint() const { return startPos + normalVector * glueTween; }

    Vec3 startPos{0}, endPos{0};  // its place in the pot, and where it lay
    Quat startRot = noTurn, endRot = noTurn;
    bool startedRecover = false;
    Vec3 normalVector = axis::up;  // out of the pot
    float glueTween = 1;           // how far out it still is
};

/// On the smashed form of a pot: after a while the shards fly back into place, and a new pot
/// stands where the old one was.
class BrokenHealPot : public Component {
public:
    // --- Set by the template.
    float deadTime = 3;     // seconds until they rise
    float recoverTime = 1;  // of the flight
    float glueTime = 1;     // of the last bit
    Curve tweenCurve, glueCurve;
    Ref<SceneObject> fullPotTemplate;
    bool canHeal = true;  // the waiting time runs

    Vec3 startPos{0};  // where the pot stood
    Quat startRot = noTurn;
    std::string keyId;  // its group

    void Init(std::string id, Vec3 position, Quat rotation);
    void SetChessBoard(PotChess* board);
    /// Rises after so many seconds.
    void ManualHeal(float seconds) { deadTime = seconds; }
    Vec3 GetStartPos() const { return startPos; }

    void onFrame() override;

private:
    void flyBack();
    void glue();
    void putPotBack();

    struct Shard {
        Ref<PotShard> part;
        float speed;
    };
    std::vector<Shard> shards;
    Ref<PotChess> chessBoardMaster;
    bool doHeal = false;
    float tween = 0, glueTween = 0;
};
