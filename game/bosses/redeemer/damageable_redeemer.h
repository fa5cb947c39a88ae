#pragma once
#include "engine/render/drawable.h"
#include "game/actors/damageable.h"

/// Lets the redeemer's surfaces flash when he is hit. His health is another component's.
class DamageableRedeemer : public Component {
public:
    // --- Set by the scene
    std::vector<Ref<Drawable>> mesh;
    Damageable::DamageType currentDamageType = Damageable::DamageType::Standard;
    Colour flashColor;  // alpha 0: the usual one
    int maxFlashes = 5;
    float flashIntensity = 1;

    void GetHit();

    void onStart() override;
    void onFrame() override;

private:
    bool burns() const;
    void flash(float time, int flashes);
    void nextLook();

    std::vector<MaterialList> baseMaterial;  // as `mesh`
    Material flashInstance, electricInstance;
    float flashTimer = 0, maxFlashTime = 0;
    int flashCount = 0;  // looks still to come
    bool flashState = false;
    bool doneOneFlash = false;  // the first look has been seen
};
