#pragma once
#include "engine/render/drawable.h"
#include "game/actors/damageable.h"

class BaseKey;
class MeshRenderer;

/// Unlocks the key on its object when it is hit, if nothing stands between it and the player.
class BlobSwitch : public Damageable {
public:
    Ref<BaseKey> key;  // on the same object

    bool ReceiveDamage(const Hit& hit) override;
    void onStart() override;
    void onFrame() override;

protected:
    /// At the start, when it has been hit before.
    virtual void visualUnlock() {}

private:
    bool isSeen() const;
    void flash(float time, int flashes);
    void showFlash(Colour colour);
    void updateFlash();

    Ref<MeshRenderer> mesh;
    MaterialList baseMaterial;
    Material flashInstance;
    Vec3 startPos{0};
    float flashTimer = 0, maxFlashTime = 0;
    bool flashState = false;  // which colour comes next
    int flashCount = 0;       // flashes still to come
};
