#pragma once
#include "engine/render/drawable.h"
#include "game/actors/damageable.h"

class BaseKey;
class MeshRenderer;
class Rotator;

/// One of a row of switches, of which each raises the next one when it is struck. Whoever is hurt
/// meanwhile has to begin again; after the last one they all sink for good. Each unlocks the key on
/// its object; that of the last one remembers that the row is done.
class LinkedSwitch : public Damageable {
public:
    static inline bool puzzleState = false;  // the music knows that somebody is at it

    // --- Set by the scene.
    Ref<LinkedSwitch> nextSwitch;  // none for the last one
    Curve popUpTween;              // of its rise, which takes a second
    bool startPopped = false;      // the first one stands from the start
    Ref<SceneObject> glower;       // seen while it waits for its blow; may be none
    Material glowMaterial;         // worn meanwhile

    // --- State
    bool poppedUp = false;
    bool hit = false;      // in this round
    bool allDone = false;  // the whole row

    bool ReceiveDamage(const Hit& blow) override;
    void PopUp();
    /// This one and all after it.
    void Reset();
    /// The last one has been struck.
    bool IsFinished() const;
    /// Whether the row was done in an earlier visit; then it stands so.
    bool checkDone();
    void forceDone();

    void onStart() override;
    void onFrame() override;
    void onDestroy() override { endPuzzleState(); }

protected:
    virtual void onHit() {}
    virtual void onFinished() {}

private:
    void init();
    static void startPuzzleState();
    static void endPuzzleState();
    void startNextSwitch();
    void lower();
    void glow(bool on);
    void flash();
    void endFlash(float time);
    void place(float height);
    void watchRow();
    void endTuneOfWhoLeft();

    Ref<BaseKey> key;
    Ref<MeshRenderer> mesh;
    MaterialList baseMaterial;
    Vec3 startPos{0};  // in the floor
    bool didInit = false;
    bool wasLeft = false;  // the player has gone elsewhere since he struck it
    static constexpr int notStruck = -1;
    int pHealthOnHit = notStruck;  // the player's health at the blow
    float tween = 0;               // 0 in the floor, 1 raised
    float endTween = 0;            // 1 to 0 when it sinks for good
    float flashTimer = 0;          // seconds
};

/// Drives turning lasers: faster for a moment with each blow, and off with the last one.
class LinkedSwitchRotator : public LinkedSwitch {
public:
    // Set by the scene.
    Ref<Rotator> rotator;  // is sent "End"
    float speedInc = 10;   // degrees a second

protected:
    void onHit() override;
    void onFinished() override;
};
