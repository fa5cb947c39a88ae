#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/maths.h"
#include "engine/scene/world.h"

/// The answer to a request.
struct NavPath {
    bool failed = true;
    std::vector<Vec3> points;  // from the start to the end, on the ground
    float length = 0;
};

namespace navigation {

using Answer = std::function<void(const NavPath&)>;

/// Asks for a way between the walkable places nearest to the two points. It leads as close to the
/// goal as one can walk. The answer comes on the main thread, after the step hooks of this step
/// or, when very many ask at once, of one of the next. An asker that is off by then gets a failed
/// path; one that is gone gets nothing.
void findPath(Component& asker, Vec3 from, Vec3 to, Answer answer);

/// The nearest walkable place, none when there is none within the distance.
std::optional<Vec3> nearestPoint(Vec3 to, float within);
/// Whether one can walk straight from one place to the other.
bool isWalkable(Vec3 from, Vec3 to);

/// Forgets the walkable ground until the next scene loads: every request fails.
void clear();

}  // namespace navigation

/// A part of the ground that can't be walked while this component is active: a block that may
/// break, a door. Colliders on its object and below don't count as ground or walls themselves.
class NavMeshCut : public Component {
public:
    Vec3 centre{0};  // a box in the space of the object
    Vec3 size{1};

    void onEnable() override;
    void onDisable() override;

protected:
    void joinWorld() override;
    void leaveWorld() override;
};

/// Finds ways over the still colliders of the open scenes. Belongs behind the physics.
class Navigation final : public WorldPart {
public:
    Navigation();
    ~Navigation() override;

    void takeEvents() override;
    void simulate(float stepTime) override;
    void sceneJoined(Scene& scene) override;

private:
    std::unique_ptr<class NavMesh> mesh;
};
