#pragma once
#include "engine/engine.h"

class Text;

/// Buttons for trying how levels come and go.
class DebugButton : public Component {
public:
    /// Names in the log all that is in the world.
    void Release();
    void loadlevel();
    void PressedButton1();  // the empty scene
    void PressedButton2();  // what nobody uses any more
};

/// A text that whatever is being tried can write to.
class DataOutput : public Component {
public:
    void Show(const std::string& data);
};

/// Takes a point of health from the player.
class DebugDamageTest : public Component {
public:
    void Hit();
};

/// Goes through the states of a sound bank's group.
class DebugSoundTest : public Component {
public:
    std::string stateId;
    std::vector<std::string> states;
    int index = -1;

    void NextState();
};

/// Makes a copy of its template where it stands.
class DebugSpawner : public Component {
public:
    Ref<SceneObject> original;

    void Spawn();
};
