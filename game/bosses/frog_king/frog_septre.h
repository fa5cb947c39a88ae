#pragma once
#include "game/actors/damageable_character.h"

class BaseKey;
class FrogFloorHinge;
class FrogTile;
class MeshRenderer;

/// The sceptre in the frogs' floor. While tiles are missing it glows, and a blow on it sends out a
/// ring in which they grow again; by itself it does so for the last few. It takes no harm.
class FrogSeptre : public DamageableCharacter {
public:
    // --- Set by the scene
    Ref<FrogFloorHinge> floor;
    std::vector<Ref<FrogTile>> tileList;  // come back with the level once it has pulsed; none: all
    Ref<MeshRenderer> pulse;              // the ring, a level square
    float speed = 30;                     // of the ring, units a second
    float maxRadius = 100;
    std::vector<Ref<MeshRenderer>> glowMesh;
    float onGlow = 4, offGlow = 0.5f;  // while tiles are missing, and while none is

    /// Without a blow, a flash and a sound.
    void ForceQuietPulse();
    /// On one of the tiles that are there; else its own place.
    Vec3 GetValidTilePos() const;

    bool ReceiveDamage(const Hit& hit) override;
    bool FeelsElements() const override { return false; }
    void onStart() override;
    void onFrame() override;

private:
    void findTiles();
    void bringBackTiles();
    void sendPulse();
    void saveLastTiles();
    void startPulse();
    void growPulse();
    void showRing();
    void updateGlow(bool force);
    bool isPulsing() const { return radius < maxRadius; }

    Ref<BaseKey> key;  // it has pulsed before; may be none
    float startHeight = 0;
    Vec3 pulseOrigin{0};
    float radius = 100;
    bool emit = false;         // the ring still finds missing tiles
    bool isOnAlready = false;  // tiles are missing
};
