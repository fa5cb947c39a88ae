#pragma once
#include "engine/engine.h"
#include "game/core/save_key.h"

class BaseKey;

/// What clips, cutscenes and buttons call by name to make a plain thing happen elsewhere.

class SignalActivator : public Component {
public:
    Ref<SceneObject> obj;

    void ActivateObject();
};

class SignalSpawner : public Component {
public:
    Ref<SceneObject> templateToSpawn;

    void Spawn();
};

/// Sends a message on to another object.
class MessageDiverter : public Component {
public:
    std::string message;
    Ref<SceneObject> target;

    void DivertMessage();
};

/// Switches objects on some frames after its start.
class ObjectActivator : public Component {
public:
    std::vector<Ref<SceneObject>> objects;
    int framesToWait = 0;  // 0: only ForceOn does it

    void ForceOn();

    void onFrame() override;
};

/// Shows what became wet or dry, as soon as one of its keys says so.
class WetDryTester : public Component {
public:
    SaveKey unlockKeyId;  // it doesn't look before this is set
    Ref<BaseKey> wetKey, dryKey;
    Ref<SceneObject> wetObject, dryObject;

    void onStep() override;
};
