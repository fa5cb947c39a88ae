#pragma once
#include "game/core/button_target.h"
#include "game/core/key_type.h"
#include "game/core/save_key.h"

class Drawable;
class ItemFloater;
class ParticleSystem;

/// A key that lies in a level. Taken, it jumps up, bursts and counts: each lock of its kind takes
/// one. The save record counts them under the name of their kind.
class CollectableKey : public ButtonTarget {
public:
    // Set by the scene.
    SaveKey keyId;  // set once it has been taken: it doesn't come back
    KeyType keyType = KeyType::None;
    Curve jumpCurve;  // its height on the way up
    Ref<Drawable> glowMesh;
    float glow = 30, maxExtraGlow = 30;  // before, and what the jump adds
    Ref<ParticleSystem> explosionParticles, trailParticles;

    static void GainKey(KeyType type);
    static bool CanUnlock(KeyType type) { return KeyCount(type) > 0; }
    /// Takes one; false when there is none.
    static bool UseKey(KeyType type);
    static int KeyCount(KeyType type);

    void Trigger() override;

    void onStart() override;
    void onFrame() override;

private:
    void jump(float time);
    void burst();
    void leaveSparks() const;

    Ref<ItemFloater> itemFloat;
    Vec3 startPos{0};
    bool collected = false;
    float destroyTimer = 0;  // 1 to 0 during the jump
};
