#pragma once
#include "engine/audio/sound_name.h"
#include "game/core/button_target.h"
#include "game/core/save_key.h"

class ButtonPromptArea;
class ParticleSystem;
class PlayerGlobal;
class PointOfInterest;

/// Something that lies in a level for the player's inventory. What comes with a speech is held up
/// to the camera and explained; of seeds and soul bundles only the first.
class DropItem : public ButtonTarget {
public:
    static inline std::vector<Ref<DropItem>> activeSeedList;  // those that nobody has taken yet

    // Set by the scene.
    std::string itemId;  // of the inventory
    int quantity = 1;
    SaveKey uniqueId;          // empty: it comes back with the level
    SoundName soundId;         // posted beside the jingle
    Ref<ButtonTarget> speech;  // on an object below
    float heightOffset = 2;    // how far above the hand it is held
    Curve zoomCurve;
    Vec3 itemRotationAxis = axis::up;
    float spinDelayTimer = 0;  // seconds
    SoundName pickUpJingleEvent{"PickUpJingle"};

    void Trigger() override;

    void onCreate() override;
    void onStart() override;
    void onFrame() override;
    void onDestroy() override;

protected:
    virtual void getPickedUp() { pickedUp = true; }
    virtual void updateZoom();
    virtual void endSpeech();
    virtual void endDestroy() { object().destroy(); }

    bool pickedUp = false;

private:
    std::string flag() const { return "drop_" + uniqueId; }
    bool wasTaken() const;
    bool isFirst(const char* counter) const;
    void countFinds() const;
    void startPose();
    void pose(float time);
    void placeInHand(const PlayerGlobal& player);
    void turnPlayer(float time);
    void leave(float time);

    Ref<ButtonPromptArea> prompt;
    Ref<ParticleSystem> particles;
    Ref<PointOfInterest> poi;
    Vec3 size{1};
    bool doSpeech = false;  // the pose
    bool showSouls = false, shrink = false, playerSpin = false;
    float timer = 1;          // its size while it shrinks
    float finalTimer = 1.5f;  // seconds after the speech
    float zoomValue = 0, itemAngle = 0, angleTween = 0;
    float waited = 0;  // seconds
    Quat startPlayerRotation = noTurn;
};
