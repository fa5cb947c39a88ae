#pragma once
#include "engine/engine.h"

/// The game's road to the sound: everything is asked for by name. Without an object the player
/// sounds, and without a player the game manager.
class SoundEngine {
public:
    static inline Ref<SceneObject> player;

    static void Event(std::string_view name, SceneObject* on = nullptr);
    static void Switch(std::string_view name, std::string_view state, SceneObject* on = nullptr);
    static void Trigger(std::string_view name, SceneObject* on = nullptr);
    static void SetState(std::string_view name, std::string_view state, bool force = false);
    /// For all objects, or for one only.
    static void SetFloat(std::string_view name, float value, SceneObject* on = nullptr);
    static void SetPosition(SceneObject& object, Vec3 position, Vec3 forward = axis::forward);

    /// A level with the player has come up at least once in this run.
    static void SetInitialised() { initialised = true; }
    static bool IsInitialised() { return initialised; }
    static bool IsAudioEngineInitialised();

private:
    static inline bool initialised = false;
};
