#pragma once
#include "engine/engine.h"
#include "engine/render/material.h"
#include "game/core/key_type.h"

class ShortcutDoor;

/// What a level says of itself: how its floors sound, its light, its default door.
class EnvironmentMeshControl : public Component {
public:
    static inline Ref<EnvironmentMeshControl> instance;

    struct MaterialDefinition {
        Material material;
        std::string soundId;     // of the switch "GroundMaterial"
        std::string particleId;  // of the dust that a step raises
    };

    // Set by the scene.
    std::vector<MaterialDefinition> materials;
    Colour defaultSceneAmbientLight;
    Colour defaultSceneFadeColor;
    KeyType sceneKeyType = KeyType::None;  // the keys that the HUD counts
    Ref<ShortcutDoor> defaultSceneDoor;
    Colour rippleColor;  // counts while its alpha is above 0

    /// "Stone" for a floor that no entry's name is part of.
    static std::string GetSoundID(std::string_view materialName);
    /// "dust" for a floor without an entry of exactly its name.
    static std::string GetParticleID(std::string_view materialName);
    /// The level's still meshes become one collider for each kind of floor, named by it. Happens
    /// when the level is activated.
    void GenerateMeshColliders();

    void onCreate() override;
    void onStep() override;
    void onDestroy() override;

private:
    bool generated = false;
};
