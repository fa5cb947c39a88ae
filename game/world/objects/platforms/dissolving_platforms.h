#pragma once
#include "game/world/signals/base_lock.h"

class Collider;
class MeshRenderer;

/// The base of platforms that come and go with their lock, eaten away bit by bit.
class DissolvingPlatform : public BaseLock {
public:
    float fadeTime = 1;  // seconds; set by the scene

    float dissolve = 0;  // 0 solid, 1 gone

    /// Opens it for good, whatever its keys say.
    void activateUnlock();

    void onStart() override;

protected:
    /// One step closer to solid or to gone.
    void fade(bool toSolid);
    /// Turns solid only when nobody is inside: until then he falls through.
    static void makeSolid(Collider& col, bool solid);
    std::vector<Ref<MeshRenderer>> meshes;

private:
    void showDissolve() const;
};

/// Solid while it is locked.
class ActivationPlatform : public DissolvingPlatform {
public:
    float dissappearDelay = 0, appearDelay = 0;  // seconds; set by the scene

    float timer = 0;
    bool localUnlocked = true;  // as it last heard

    void doUnlock() override;
    void doLock() override;

    void onStart() override;
    void onFrame() override;

private:
    Ref<Collider> col;
};

/// Solid while it is open, or, without `fadeOutOnLock`, while it is locked. Another key opens it for
/// good.
class PlatformLock : public DissolvingPlatform {
public:
    // Set by the scene.
    Ref<BaseKey> unlockKey;
    float unlockDelay = 0;  // seconds from that key on
    bool fadeOutOnLock = true;

    float timer = 0;

    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    std::vector<Ref<Collider>> col;
};
