#pragma once
#include "game/core/game_save.h"

class GameRoom;
class Light;
class MeshRenderer;

/// The world is in day or in night. The state outlives the scenes and is part of the save record;
/// anybody may change it. This component shows it in its level: light, air, water, wind, sound, and
/// what is there only by day or only by night.
class LightNight : public Component {
public:
    static inline bool& nightTime = GameSave::nightTime;
    static inline Ref<LightNight> instance;

    // --- Set by the scene.
    Ref<Light> daytimeLight, nightLight;
    Colour nightAmbience;  // by day the level's own
    Colour camClearColorNight;
    Colour nightFog;  // none: the level's own, by night, too
    std::vector<Ref<MeshRenderer>> waterMeshes;
    float dayWaterAlpha = 1, nightWaterAlpha = 1;
    float nightWindStrength = 0.05f;
    Ref<GameRoom> outsideRoom;  // has the sky behind it, and no colour of its own
    std::vector<Ref<SceneObject>> dayTimeObject, dayTimeNPCs, weatherParticles;
    std::vector<Ref<SceneObject>> nightTimeObject, nightTimeNPCs, weatherParticlesNight;

    static void SetNightState(bool value);
    /// Of the haze in a room: its own before the level's, but night falls on all under the open sky.
    Colour FogIn(const GameRoom* room) const;
    static void Reset() { nightTime = false; }

    void onCreate() override;
    void onStart() override;
    void onFrame() override;
    void onDestroy() override;

private:
    void apply();
    void switchObjects() const;
    void setAmbience() const;
    void setSky() const;

    // As the level has them.
    Colour dayAmbience, dayFog, camClearColorDay;
    bool oldNightMode = false;  // what is shown now
};
