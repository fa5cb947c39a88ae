#pragma once
#include "engine/render/drawable.h"

/// How an enemy of a battle appears: for a moment he wears another material that closes over him.
class SpawnableObject : public Component {
public:
    std::vector<Ref<Drawable>> mesh;
    Material spawnMaterial;
    float spawnTime = 0.5f;  // seconds
    Curve spawnCurve;        // how much of him is missing, from the start to the end

    void Spawn();

    void onFrame() override;

private:
    void flash(float time);
    void end();

    std::vector<MaterialList> baseMaterial;  // as `mesh`
    float flashTimer = 0, maxFlashTime = 0;
};
