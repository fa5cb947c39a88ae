#pragma once
#include <limits>
#include <memory>
#include <optional>
#include <span>

#include "engine/physics/collider.h"
#include "engine/scene/layers.h"
#include "engine/scene/world.h"

/// Questions to the world of colliders. They see what was moved, switched or made before them, also
/// within the same step; only a changed shape counts from the next step on. They allocate nothing.
/// Without physics in the world they find nothing.
///
/// Directions may have any length; one shorter than 1e-5 is none. Layers left out of the mask are
/// not seen; by default those are the ones that assets/layers.json calls volumes. Answers come
/// nearest first, one for each collider; a buffer that is too small keeps the nearest.
namespace physics {

enum class Triggers { hit, ignore };

inline constexpr float endless = std::numeric_limits<float>::infinity();

struct Hit {
    Ref<Collider> collider;
    Vec3 point{0};
    Vec3 normal{0};  // of the surface that was hit
    float distance = 0;
};

// Rays don't see a collider that holds their start.
std::optional<Hit> ray(Vec3 from, Vec3 direction, float length = endless,
                       LayerMask mask = layers::seen(), Triggers triggers = Triggers::hit);
std::size_t rayAll(Vec3 from, Vec3 direction, float length, std::span<Hit> hits,
                   LayerMask mask = layers::seen(), Triggers triggers = Triggers::hit);
/// Whether anything stands between two points.
bool lineBlocked(Vec3 from, Vec3 to, LayerMask mask = layers::seen(),
                 Triggers triggers = Triggers::hit);

// Sweeps also report what the shape touches at its start: with distance 0, the collider's closest
// point to the shape's centre, and the normal against the sweep. Also at length 0.
std::size_t sphereSweep(Vec3 from, float radius, Vec3 direction, float length, std::span<Hit> hits,
                        LayerMask mask = layers::seen(), Triggers triggers = Triggers::hit);
std::size_t boxSweep(Vec3 centre, Vec3 size, Quat rotation, Vec3 direction, float length,
                     std::span<Hit> hits, LayerMask mask = layers::seen(),
                     Triggers triggers = Triggers::hit);

/// What the sphere touches, as `sphereSweep` of length 0, but nearest to the centre first and with
/// that distance.
std::size_t sphereOverlap(Vec3 centre, float radius, std::span<Hit> hits,
                          LayerMask mask = layers::seen(), Triggers triggers = Triggers::hit);

/// Where the picture shows an object between two steps, while its own place is that of the latest
/// one. For late hooks that follow somebody: cameras, trails.
Pose drawnPose(const SceneObject& object);

/// Units a second, each second. (0, -9.81, 0) unless set.
Vec3 gravity();
void setGravity(Vec3 gravity);

}  // namespace physics

class Simulation;

/// The physics of the world: add it before the first object. In each step it moves the bodies,
/// then raises the trigger and collision hooks.
class Physics final : public WorldPart {
public:
    Physics();
    ~Physics() override;
    void beginStep() override;
    void simulate(float stepTime) override;
    // Between two steps bodies are drawn between their last two places.
    void present() override;
    void finishFrame() override;

private:
    std::unique_ptr<Simulation> simulation;
};
