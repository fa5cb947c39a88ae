#pragma once
#include "engine/engine.h"

class Pot;
class WitchBoss;

/// The ring of pots in one of which the witch hides. It turns faster and faster, until that one is
/// broken: then all of them break.
class WitchPotParty : public Component {
public:
    // --- Set by the scene
    Ref<SceneObject> roomCenter;

    // --- Set by the template
    Ref<SceneObject> potPrefab;   // a Pot
    Ref<SceneObject> poofPrefab;  // where one appears; may be none
    int maxPots = 8;              // places in the ring; one stays empty
    float radius = 6;
    float rotateSpeed = 12;  // degrees a second; up to 20 times that with her inside

    std::vector<Ref<Pot>> potList;  // by place; a broken one leaves it empty

    void StartParty();
    /// Chooses one that still stands.
    SceneObject* GetTargetPot();
    /// The witch has reached her pot.
    void InsidePot() { partyActive = true; }
    void EndParty();

    void onStart() override;
    void onStep() override;

private:
    void addPots();
    void addPot();
    void turn();
    Vec3 place(int slot) const;
    bool isFull() const { return int(potList.size()) >= maxPots - 1; }

    Ref<WitchBoss> boss;
    Ref<SceneObject> rotator;  // the middle of the ring
    Ref<Pot> targetPot;
    bool spawning = false;
    bool partyActive = false;
    float timer = 0;  // seconds until the next pot
    float angle = 0;
    float currentSpeed = 0;
    float speedMultiplier = 1;
};
