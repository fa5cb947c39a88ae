/*
 * Queues requests for paths and answers up to fifty a call from one walkable mesh. Ground
 * triangles are kept for each scene, and a change to them only raises a flag; the mesh is built
 * when it is next needed. Cuts are worked into it at that moment and afterwards opened and closed
 * without building anew. The functions in `navigation` reach the queue through a global pointer,
 * which is set while a Navigation part lives.
 */
#include "engine/navigation/navigation.h"

#include <deque>

#include "engine/navigation/nav_mesh.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"

COMPONENT(NavMeshCut, Component, FIELDS(centre, size))

/// The mesh with the questions that wait for it.
class Pathfinding {
public:
    void ask(Component& asker, Vec3 from, Vec3 to, navigation::Answer answer) {
        requests.push_back({&asker, from, to, std::move(answer)});
    }
    void answerSome();
    void takeGround(const std::vector<Collider*>& colliders);
    void clear();
    const NavMesh* mesh();

private:
    // Requests wait across steps, so the asker is held by a Ref that can be tested when its turn
    // comes.
    struct Request {
        Ref<Component> asker;
        Vec3 from, to;
        navigation::Answer answer;
    };
    // Kept apart by scene, so that the triangles of one that is gone can be dropped while the
    // others stay.
    struct Ground {
        Ref<Scene> scene;
        Triangles triangles;
    };

    std::deque<Request> requests;
    std::vector<Ground> grounds;
    // May be older than `grounds` while `groundChanged` is set; `mesh()` brings it up to date.
    std::unique_ptr<NavMesh> built;
    bool groundChanged = false;
    std::vector<NavMesh::Cut> closed;  // in the mesh as it is
};

namespace {

/// As many as find their time in one step.
constexpr std::size_t answersAtOnce = 50;

Pathfinding* pathfinding = nullptr;  // of the world's Navigation part

// What lies under a NavMeshCut is left out, because ground can't be taken back without a new
// build. Such colliders act through the shape of their cut instead, which can open again.
bool isGround(const Collider& collider) {
    return collider.isEnabled() && !collider.isTrigger && !collider.body() &&
           layers::seen().has(collider.object().layer()) &&
           !collider.object().getInParents<NavMeshCut>();
}

NavMesh::Cut shapeOf(const NavMeshCut& cut) {
    Bounds box{cut.centre - cut.size * 0.5f, cut.centre + cut.size * 0.5f};
    Mat4 place = cut.object().toWorld();
    // The margin below is divided by this scale, so no part of it may come near zero.
    Vec3 scale = glm::max(cut.object().worldScale(), Vec3(0.01f));
    // Bounds of colliders are already in the world. Matrix and scale therefore become neutral, or
    // the place of the object would count twice.
    if (cut.size == Vec3(0)) {
        const auto colliders = cut.object().getAllInChildren<Collider>(true);
        if (!colliders.empty()) box = colliders.front()->bounds();
        for (const Collider* one : colliders) box.include(one->bounds());
        place = Mat4(1);
        scale = Vec3(1);
    }
    // Who walks keeps clear of it, and stands at its foot.
    const Vec3 margin = Vec3(NavMesh::walkerRadius) / scale;
    // The box still lies in its own space, so the radius was divided by the scale: at scale 2 the
    // margin is 0.2, which `place` turns back into 0.4 in the world.
    box = {box.min - margin, box.max + margin};

    NavMesh::Cut shape;
    shape.bottom = shape.top = (place * Vec4(box.min, 1)).y;
    const Vec2 corners[] = {{box.min.x, box.min.z},
                            {box.min.x, box.max.z},
                            {box.max.x, box.max.z},
                            {box.max.x, box.min.z}};
    // The lower height comes second and overwrites the upper one, so the corners that remain are
    // those at the foot, while bottom and top take in all eight.
    for (int i = 0; i < 4; ++i)
        for (float y : {box.max.y, box.min.y}) {
            shape.corners[i] = Vec3(place * Vec4(corners[i].x, y, corners[i].y, 1));
            shape.bottom = std::min(shape.bottom, shape.corners[i].y);
            shape.top = std::max(shape.top, shape.corners[i].y);
        }
    return shape;
}

std::vector<Ref<NavMeshCut>>& activeCuts() {
    static std::vector<Ref<NavMeshCut>> cuts;
    return cuts;
}

// Colliders that are off are fetched too. Otherwise a cut whose colliders are all off would look
// like one without colliders, and that one counts as closed.
bool isInTheWay(const NavMeshCut& cut) {
    const auto colliders = cut.object().getAllInChildren<Collider>(true);
    return colliders.empty() ||
           std::any_of(colliders.begin(), colliders.end(), [](const Collider* collider) {
               return collider->isActive() && !collider->isTrigger;
           });
}

std::vector<NavMesh::Cut> closedCuts() {
    std::vector<NavMesh::Cut> cuts;
    for (const Ref<NavMeshCut>& cut : activeCuts())
        if (cut && isInTheWay(*cut)) cuts.push_back(shapeOf(*cut));
    return cuts;
}

// Takes in cuts that are off or open as well, since their borders must be in the mesh before they
// can be closed later.
std::vector<NavMesh::Cut> allCuts() {
    std::vector<NavMesh::Cut> cuts;
    for (const NavMeshCut* cut : world().all<NavMeshCut>(true)) cuts.push_back(shapeOf(*cut));
    return cuts;
}

}  // namespace

// Adds to what is known of a scene and doesn't look for duplicates, so whoever takes a scene again
// has to clear first, as `rebuild` does.
void Pathfinding::takeGround(const std::vector<Collider*>& colliders) {
    std::erase_if(grounds, [](const Ground& ground) { return !ground.scene; });
    for (const Collider* collider : colliders) {
        if (!isGround(*collider)) continue;
        Scene* scene = collider->object().scene();
        const auto known = std::find_if(grounds.begin(), grounds.end(),
                                        [&](const Ground& one) { return one.scene == scene; });
        Ground& ground = known != grounds.end() ? *known : grounds.emplace_back(Ground{scene, {}});
        collider->addTriangles(ground.triangles);
    }
    // Set even when no collider was ground, since the ground of a lost scene may have been dropped
    // above.
    groundChanged = true;
}

void Pathfinding::clear() {
    grounds.clear();
    groundChanged = true;
}

// Each caller gets a mesh that fits the ground and the cuts of this moment. A new build starts
// with an empty `closed`, so that any cut in the way differs from it and is closed again.
const NavMesh* Pathfinding::mesh() {
    if (groundChanged) {
        Triangles all;
        for (const Ground& ground : grounds) all.add(ground.triangles);
        built = std::make_unique<NavMesh>(all, allCuts());
        groundChanged = false;
        closed.clear();
    }
    if (!built) return nullptr;
    std::vector<NavMesh::Cut> now = closedCuts();
    // Shapes are compared exactly: a door at rest costs only the comparison, one that moves is
    // closed anew at each call.
    if (now != closed) built->close(closed = std::move(now));
    return built.get();
}

void Pathfinding::answerSome() {
    // The number is fixed before the loop: of 120 that wait, three calls answer 50, 50 and 20.
    if (groundChanged || !requests.empty()) mesh();  // a new one is ready before anybody asks
    // Who asks again from an answer waits for the next turn.
    for (std::size_t left = std::min(answersAtOnce, requests.size()); left > 0; --left) {
        // Taken out of the queue before it is answered, because the answer may call `findPath` and
        // so change the queue.
        const Request request = std::move(requests.front());
        requests.pop_front();
        if (!request.asker) continue;
        NavPath path;
        if (request.asker->isActive() && built) path = built->findPath(request.from, request.to);
        guarded(*request.asker, [&](Component&) { request.answer(path); });
    }
}

namespace navigation {

void findPath(Component& asker, Vec3 from, Vec3 to, Answer answer) {
    pathfinding ? pathfinding->ask(asker, from, to, std::move(answer)) : answer({});
}

// May build the mesh on the spot when the ground has changed.
std::optional<Vec3> nearestPoint(Vec3 to, float within) {
    const NavMesh* mesh = pathfinding ? pathfinding->mesh() : nullptr;
    return mesh ? mesh->nearestPoint(to, within) : std::nullopt;
}

// Clearing comes first, or every triangle would be in the ground twice.
void rebuild() {
    if (!pathfinding) return;
    pathfinding->clear();
    pathfinding->takeGround(world().all<Collider>());
}

void clear() {
    if (pathfinding) pathfinding->clear();
}

}  // namespace navigation

void NavMeshCut::onEnable() { activeCuts().push_back(this); }
void NavMeshCut::onDisable() {
    // Uses the occasion to drop entries whose cut is gone.
    std::erase_if(activeCuts(), [&](const Ref<NavMeshCut>& cut) { return !cut || cut == this; });
}

Navigation::Navigation() : own(std::make_unique<Pathfinding>()) { pathfinding = own.get(); }
// Runs before `own` is destroyed, so the global pointer never outlasts the queue it points to.
Navigation::~Navigation() { pathfinding = nullptr; }

void Navigation::takeEvents() { own->answerSome(); }
void Navigation::simulate(float) { own->answerSome(); }
void Navigation::sceneJoined(Scene& scene) {
    std::vector<Collider*> colliders;
    for (SceneObject& root : scene.roots())
        for (Collider* one : root.getAllInChildren<Collider>()) colliders.push_back(one);
    own->takeGround(colliders);
}
