#pragma once
#include "engine/engine.h"
#include "engine/render/virtual_camera.h"

/// Shakes the game's camera: sideways and upright, along a direction, and as a recoil. Powers fade
/// from step to step. A weaker shake doesn't disturb the one that runs.
///
/// Whoever shakes gives a power, for how many steps, and the power at the end (below 0: it stays as
/// strong). A shake with a source is weaker the farther that is from what the camera looks at.
class ScreenShake : public Component {
public:
    static inline Ref<ScreenShake> instance;
    /// How strongly, by the player's settings: 0 to 1.
    static inline float MasterShake = 1;

    float ShakeUnits = 0.1f;         // units in the world for a power of 1
    float offsetX = 0, offsetY = 0;  // shakes by so much all the time

    static void SetMasterShake(float value);
    static void Shake(float p, int numFrames, float finalPower,
                      const SceneObject* source = nullptr);
    static void ShakeXY(float xp, float yp, int numFrames, float finalPower,
                        const SceneObject* source = nullptr);
    static void ShakeX(float power, int numFrames, float finalPower,
                       const SceneObject* source = nullptr);
    static void ShakeY(float power, int numFrames, float finalPower,
                       const SceneObject* source = nullptr);
    static void ShakeVector(Vec2 dir, float power, int numFrames, float finalPower,
                            const SceneObject* source = nullptr);
    /// Always replaces the one that runs.
    static void Recoil(Vec3 dir, float power, int numFrames, const SceneObject* source = nullptr);
    /// Directions and recoils run on.
    static void StopShake();
    /// 1 within 30 units, 0 from 60.
    static float CalculateFalloffMultiplier(Vec3 sourcePoint);
    Vec3 GetOffset() const { return finalOffset; }

    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    struct Channel {
        float power = 0, damp = 0;
        int frames = 0;
        bool start(float newPower, int numFrames, float finalPower);
        void step();
    };
    Channel x, y, vector, recoil;
    Vec2 shakeVector{0};
    Vec3 recoilVector{0};
    Vec3 basePos{0};
    Vec3 finalOffset{0};
};

/// The same shake for a virtual camera.
class VirtualScreenShake : public VirtualCameraExtension {
public:
    void afterAim(CameraState& state) override;
};
