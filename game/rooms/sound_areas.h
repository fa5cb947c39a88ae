#pragma once
#include "engine/audio/sound_name.h"
#include "engine/engine.h"

/// Sounds of a place: small components that a level's scene sets beside its colliders, animators
/// and characters.

/// Sounds from the point of its colliders that is nearest to the player: a river, a wood.
class SoundArea : public Component {
public:
    SoundName id;

    void onStart() override;
    void onFrame() override;

private:
    Ref<SceneObject> target;
    bool isSounding = false;
    std::vector<Ref<Collider>> colliders;
};

/// Sets a parameter by the player's way from the first point, 0, to the second, 1.
class SoundFadeBox : public Component {
public:
    std::string parameterId;
    Ref<SceneObject> point1, point2;

    void onStart() override;
    void onTriggerStay(Collider& other) override;
};

class SoundEnterExit : public Component {
public:
    SoundName enterId, exitId;

    void onStep() override;
    void onTriggerStay(Collider& other) override;

private:
    int pCount = 0;  // steps for which the player still counts as inside
};

/// As SoundEnterExit, for everybody and each collider.
class SoundBox : public Component {
public:
    SoundName eventOnEnter, eventOnExit;

    void onTriggerEnter(Collider& other) override;
    void onTriggerExit(Collider& other) override;
};

/// Lets clips sound, without saying the same twice in a row.
class AnimPlaySound : public Component {
public:
    std::vector<SoundName> repeatable;  // these may

    void PlaySound(std::string_view id);

private:
    std::string lastId;
};

/// Sets an audio state when the character on its object dies.
class AudioChangeStateOnDeath : public Component {
public:
    std::string stateId, newState;

    void OnDeath();
};
