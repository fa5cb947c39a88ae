#pragma once
#include "engine/engine.h"

class ParticleSystem;
class ShortcutDoor;

/// The lord of doors on his throne, where the player meets him first: claps, puts down his mug and his
/// plate, snaps a door open, and sends the player back to the hall of doors. The clip of the scene
/// calls it.
class LodClap : public Component {
public:
    // --- Set by the scene
    Ref<ParticleSystem> particles;      // of a clap
    Ref<ParticleSystem> suckParticles;  // half a second after the snap
    Ref<ShortcutDoor> door;
    Ref<SceneObject> mugTransform, plateTransform;  // in his hand
    Ref<SceneObject> mugTarget, plateTarget;        // where he puts them down

    // --- Set by the scene's clip
    bool end = false;     // the player leaves, once no fade runs
    float fadeTimer = 0;  // seconds until the picture goes white

    bool canGo = true;  // he claps

    void Clap();
    void LastClap();
    void StopClap() { canGo = false; }
    void PlaySound(std::string_view id);
    void Anim_Snap();
    void Anim_Putdown();
    /// Also the next start of the game is in the hall.
    void FinishCutscene();

    void onStart() override;
    void onFrame() override;

private:
    struct PutDown {
        Ref<SceneObject> thing, target;
        Pose from;
    };
    void putDown(float time);
    void leave();

    float suckTimer = 0;
    std::vector<PutDown> things;
    float putDownTween = 0;  // from 0 to 1
    bool isLeaving = false;
};

/// Mends a save in which the lord's end has been seen and the last door never opened.
class HodLodDoorBackup : public Component {
public:
    void onCreate() override;
};
