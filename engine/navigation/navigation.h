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
/// path; one that is gone gets nothing. In a world without a Navigation part it fails at once.
void findPath(Component& asker, Vec3 from, Vec3 to, Answer answer);

/// The nearest walkable place, none when there is none within the distance.
std::optional<Vec3> nearestPoint(Vec3 to, float within);
/// Looks at the ground and walls as they are now. For a scene that loads this happens by itself.
void rebuild();
/// Forgets the walkable ground until the next scene loads: every request fails.
void clear();

}  // namespace navigation

/// For still colliders that come, go or move while the game runs: a door, a block that may break.
/// Paths lead around the colliders on its object and below exactly while one of them is solid,
/// wherever it is by then; without colliders, around the box. All of it only while this component is
/// active. One that comes into an open scene counts from the next `rebuild` on.
class NavMeshCut : public Component {
public:
    // A box in the space of the object; without a size as large as these colliders.
    Vec3 centre{0};
    Vec3 size{0};

    void onEnable() override;
    void onDisable() override;
};

/// Finds ways over the solid colliders that no body carries. Belongs behind the physics.
class Navigation final : public WorldPart {
public:
    Navigation();
    ~Navigation() override;

    void takeEvents() override;
    void simulate(float stepTime) override;
    void sceneJoined(Scene& scene) override;

private:
    std::unique_ptr<class Pathfinding> own;
};
