#pragma once
#include <array>

#include "engine/engine.h"
#include "engine/scene/call_list.h"
#include "game/actors/player_global.h"

class Drawable;
class NPCCharacter;

/// The companion that rides on the player's back at night, and has something to say to much. The
/// ride outlives the levels, but is no part of the save record.
class DevirivirUzivoroz : public Component {
public:
    static inline Ref<DevirivirUzivoroz> instance;
    static inline bool& backpackOn = PlayerGlobal::carriesCompanion;
    /// Daylight has ended the ride.
    static inline Event<> sentHome;

    // --- Set by the scene
    Ref<SceneObject> playerTentacles;  // there with him
    Ref<NPCCharacter> npc;             // says his remarks
    Ref<NPCCharacter> interactText;    // says why something can't be done
    Ref<SceneObject> heavyTransform;   // how he sits beside a heavy weapon

    void TurnOn();
    void TurnOff();
    /// As soon as he may speak again.
    void ShowText(std::string_view id);
    /// Somebody else speaks now: he says no more of his remark.
    void ClearText();
    void PlaySound(std::string_view id);

    void onCreate() override;
    void onStart() override;
    void onFrame() override;

private:
    void hear(PlayerDeed deed);
    void takeDamage();
    void drown();
    void enterSewer();
    bool canShowText() const;
    void showText(std::string_view id);
    void remark(const char* id);
    void updateSlam(float time);
    void sit();
    void shade();
    void show(bool on);

    // All of them outlive the levels.
    static inline float cooldown = 0;  // seconds without a new remark
    static inline std::array<int, 5> damageTextIndex{1, 2, 3, 4, 5};
    static inline std::size_t dmgIndex = 0;

    // Each of these is remarked upon once in three times.
    int drownCount = 0, slamCount = 0, sewerCount = 0;
    bool doneRoll = false;
    bool sewerOverride = false;
    float slamTimer = 0, startTimer = 0;  // seconds
    std::string bufferText;               // waits for its turn
    Pose normalPose, heavyPose;
    std::vector<Ref<Drawable>> squidRenderers;
};

/// Has him say something in a place, once.
class DevirivirUzivorozTrigger : public Component {
public:
    std::string jeffText;  // text id; may be none
    CallList eventToCall;

    void onTriggerEnter(Collider& other) override;

private:
    bool didTrigger = false;
};
