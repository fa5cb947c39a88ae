#pragma once
#include "engine/engine.h"

class Animator;
class Drawable;
class SpringBone;

/// The companion as he leaps: onto the player's back, or off it. He is the watcher of whoever talks
/// for him, wakes when the talk begins and leaps when it is over.
class DevirivirUzivorozLeap : public Component {
public:
    // --- Set by the scene
    Ref<SceneObject> npcText;  // the prompt to talk to him
    // Over the way from 0 to 1: how far he has got, how high he flies, how large he is.
    Curve distCurve, heightCurve, scaleCurve;
    float maxTransitionTime = 1;  // seconds of it

    virtual void SpeechStarted() = 0;
    virtual void SpeechComplete() = 0;

    void onStart() override;
    void onFrame() override;

protected:
    void leap();
    void offerTalk(bool on) const;
    virtual Vec3 target() const = 0;
    virtual void land() = 0;

    Ref<Animator> anim;
    Ref<SpringBone> dBone;
    bool isAwake = false;  // turns to the player
    float sideways = 0;    // degrees to which his model looks when it faces him
    Vec3 startScale{1};

private:
    void fly();
    void turnToPlayer();
    bool isFlying = false;
    float transitionTimer = 0;
    Vec3 startPos{0};
};

/// Waits in the world for whoever brings him his teddy, and goes with him.
class DevirivirUzivorozStarter : public DevirivirUzivorozLeap {
public:
    Ref<SceneObject> dropOff;  // shown once he has left

    void SpeechStarted() override;
    void SpeechComplete() override;

    void onStart() override;

protected:
    Vec3 target() const override;
    void land() override;

private:
    static bool canUse();
    void waitAgain();
    Pose startPose;
};

/// Where he leaves: unseen until he leaps down from the player's back.
class DevirivirUzivorozJumper : public DevirivirUzivorozLeap {
public:
    Ref<SceneObject> targetJumpTransform;
    Ref<SceneObject> splash;        // switched on where he lands; else a copy of the template
    Ref<SceneObject> splashPrefab;  // is made there
    std::vector<Ref<SceneObject>> activateObject;
    Ref<SceneObject> deactivateObject;  // none: his own

    void SpeechStarted() override;
    void SpeechComplete() override;

    void onStart() override;
    void onEnable() override;
    void onFrame() override;

protected:
    Vec3 target() const override;
    void land() override;

private:
    void show(bool on);
};
