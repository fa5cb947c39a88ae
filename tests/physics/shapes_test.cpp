/*
 * Checks collider shapes in two ways. One test asks each shape directly for its bounds, closest
 * point, inside and surface triangles under a turned and stretched object. The others put triangle
 * meshes into a physics world and let rays, sweeps and moving bodies meet them. The meshes are
 * built by pyramid() and grid(), which wind their triangles so that the normals face outwards or
 * up.
 */
#include <gtest/gtest.h>

#include "tests/physics/physics_world.h"

namespace {

/// A square pyramid: base of 2 by 2 at height 0, tip at height 1.
SharedTriangles pyramid() {
    auto mesh = std::make_shared<Triangles>();
    mesh->points = {{-1, 0, -1}, {1, 0, -1}, {1, 0, 1}, {-1, 0, 1}, {0, 1, 0}};
    // Three indices make a triangle: two for the base, then four sides that meet at point 4, the
    // tip. Reversing an order would turn that face inwards.
    mesh->corners = {0, 1, 2, 0, 2, 3, 0, 4, 1, 1, 4, 2, 2, 4, 3, 3, 4, 0};
    return mesh;
}

/// A level floor of many small triangles around the middle.
SharedTriangles grid(int cells, float cell) {
    auto mesh = std::make_shared<Triangles>();
    // A side of n cells needs n + 1 points: grid(8, 0.5f) has 81 points and spans -2 to 2 on x and
    // z.
    const auto row = std::uint32_t(cells + 1);
    for (int z = 0; z <= cells; ++z)
        for (int x = 0; x <= cells; ++x)
            mesh->points.push_back(
                Vec3(float(x) - float(cells) / 2, 0, float(z) - float(cells) / 2) * cell);
    for (std::uint32_t z = 0; z + 1 < row; ++z)
        for (std::uint32_t x = 0; x + 1 < row; ++x) {
            // The lower corner of the cell; the next row starts row points further on. The two
            // triangles share the diagonal from a to a + row + 1, and both face up.
            const std::uint32_t a = z * row + x;
            for (const std::uint32_t corner : {a, a + row, a + row + 1, a, a + row + 1, a + 1})
                mesh->corners.push_back(corner);
        }
    return mesh;
}

void expectNear(Vec3 is, Vec3 wanted) {
    EXPECT_LT(distance(is, wanted), 1e-3f) << text::join(is, " instead of ", wanted);
}

TEST(Shapes, AnswerForTheirPlaceInTheWorld) {
    TestWorld world;
    SceneObject& object = createObject("Thing");
    object.setPose({10, 0, 0}, turnAbout(axis::up, 90));
    // The stretch runs along the object's x axis, which the turn lays along -z. A local x of 1
    // therefore ends up at z -2.
    object.setLocalScale({2, 1, 1});
    auto& box = object.add<BoxCollider>([](BoxCollider& b) { b.centre = {1, 0, 0}; });
    // A sphere stays round and grows with the largest scale: radius 0.5 becomes 1, so its bounds
    // run from -3 to -1 along z.
    auto& ball = object.add<SphereCollider>([](SphereCollider& s) { s.centre = {1, 0, 0}; });
    // Lying along x, the capsule is stretched in length to z -2 and 2, while its radius of 0.25 is
    // untouched by the scale of 1 across it.
    auto& capsule = object.add<CapsuleCollider>([](CapsuleCollider& c) {
        c.axis = CapsuleAxis::x;
        c.radius = 0.25f;
    });
    auto& mesh = object.add<MeshCollider>([](MeshCollider& m) { m.mesh = pyramid(); });
    auto& skin = object.add<MeshCollider>([](MeshCollider& m) {
        m.mesh = pyramid();
        m.convex = true;
    });
    struct Case {
        Collider& collider;
        Bounds bounds;
        Vec3 outside, closest, inside;
    };
    // The object's x axis points along -z.
    const Case cases[] = {
        {box, {{9.5f, -0.5f, -3}, {10.5f, 0.5f, -1}}, {10, 2, 0}, {10, 0.5f, -1}, {10, 0, -2.9f}},
        {ball, {{9, -1, -3}, {11, 1, -1}}, {10, 0, 5}, {10, 0, -1}, {10, 0.9f, -2}},
        {capsule, {{9.75f, -0.25f, -2}, {10.25f, 0.25f, 2}}, {10, 0, 5}, {10, 0, 2}, {10, 0, 1.9f}},
        {mesh, {{9, 0, -2}, {11, 1, 2}}, {10, 3, 0}, {10, 1, 0}, {10, 0.5f, 0}},
        {skin, {{9, 0, -2}, {11, 1, 2}}, {10, -2, 1}, {10, 0, 1}, {10, 0.5f, 0}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.collider.type().name);
        expectNear(one.collider.bounds().min, one.bounds.min);
        expectNear(one.collider.bounds().max, one.bounds.max);
        expectNear(one.collider.closestPoint(one.outside), one.closest);
        EXPECT_FALSE(one.collider.contains(one.outside));
        // Triangles have no inside.
        EXPECT_EQ(one.collider.contains(one.inside), &one.collider != &mesh);

        Triangles surface;
        one.collider.addTriangles(surface);
        // Without triangles the loop below would check nothing and pass.
        ASSERT_FALSE(surface.corners.empty());
        Vec3 middle(0);
        // The mean of the points lies inside each of these convex shapes, so an outward normal
        // must point away from it.
        for (const Vec3& point : surface.points) middle += point / float(surface.points.size());
        for (std::size_t i = 0; i < surface.corners.size(); i += 3) {
            const auto corner = [&](std::size_t n) {
                return surface.points[surface.corners[i + n]];
            };
            const Vec3 normal = glm::cross(corner(1) - corner(0), corner(2) - corner(0));
            // Triangles squeezed to almost no area have no usable normal.
            if (glm::length(normal) < 1e-5f) continue;
            EXPECT_GT(glm::dot(normal, corner(0) - middle), 0);  // faces outwards
            EXPECT_LT(distance(one.collider.closestPoint(corner(0)), corner(0)), 0.01f);
        }
    }
}

TEST(Shapes, MeshesAreSolid) {
    PhysicsWorld world;
    SceneObject& tower = createObject("Tower");
    tower.setLocalScale({3, 3, 3});
    tower.add<MeshCollider>([](MeshCollider& m) { m.mesh = pyramid(); });
    // Scaled by 3, the tip is at 3 and the sides fall by 1 for each unit outwards. At x 0.5 the
    // surface is at 2.5, and 9 - 2.5 = 6.5.
    EXPECT_NEAR(physics::ray({0.5f, 9, 0}, {0, -1, 0})->distance, 6.5, 0.01);
    physics::Hit hit;
    // The sphere reaches down to 2.9 and so just touches the tip at 3, even with a sweep of length
    // 0.
    EXPECT_EQ(physics::sphereSweep({0, 3.5f, 0}, 0.6f, {0, 1, 0}, 0, std::span(&hit, 1)), 1u);
    expectNear(hit.point, {0, 3, 0});
    SceneObject& stone = createObject("Stone");
    stone.setPosition({20, 2, 0});
    stone.add<MeshCollider>([](MeshCollider& m) { m.mesh = pyramid(); });
    giveBody(stone);
    world.box("Ground", {20, -0.5f, 0}, {9, 1, 9});
    world.steps(150);
    // The ground's top is at 0, as is the base of the pyramid in its own space, so a stone at rest
    // stands at height 0.
    EXPECT_NEAR(stone.position().y, 0, 0.02);
    EXPECT_NEAR(stone.up().y, 1, 0.01);
}

/// Remembers what it hit first.
class Lander : public Component {
public:
    Ref<Collider> ground;
    void onCollisionEnter(const Collision& hit) override { ground = &hit.other; }
};
COMPONENT(Lander, Component)

TEST(Shapes, MeshesOfOneBodyAreToldApart) {
    PhysicsWorld world;
    SceneObject& ship = createObject("Ship");
    giveBody(ship, true);
    for (const float x : {0.0f, 5.0f, 10.0f})
        createObject("Deck", &ship).add<MeshCollider>([&](MeshCollider& m) {
            // Each deck is 4 wide, so the three span -2 to 2, 3 to 7 and 8 to 12 without touching.
            // Their triangles are numbered alike and all belong to the ship's body, so the contact
            // has to find the right collider.
            m.mesh = grid(8, 0.5f);
            m.object().setPosition({x, 0, 0});
        });
    SceneObject& ball = world.ball("Ball", {10, 1, 0});
    giveBody(ball);
    Lander& lander = ball.add<Lander>();
    world.steps(50);
    // The ball drops at x 10, onto the third deck, which is child 2.
    EXPECT_EQ(lander.ground, ship.child(2)->get<Collider>());
}

TEST(Shapes, NothingStumblesOverTheSeamsOfAMesh) {
    PhysicsWorld world;
    createObject("Floor").add<MeshCollider>([](MeshCollider& m) {
        // The floor spans -10 to 10. In 150 steps of 0.02 s the runner goes from x -8 to about 7
        // and drifts sideways by 0.9, so it crosses seams in both directions without leaving the
        // mesh.
        m.mesh = grid(40, 0.5f);
        m.friction = 0;
    });
    SceneObject& runner = createObject("Runner");
    runner.setPosition({-8, 1, 0.13f});
    runner.add<CapsuleCollider>([](CapsuleCollider& c) { c.friction = 0; });
    Body& body = giveBody(runner);
    // Keeps the capsule upright, so that its height stays 1 and any change comes from the floor.
    body.frozen = Frozen::rotation;
    body.setVelocity({5, 0, 0.3f});
    for (int i = 0; i < 150; ++i) {
        world.steps(1);
        ASSERT_NEAR(runner.position().y, 1, 0.01) << i;
        // With no friction on either side nothing may slow the runner, so a loss of speed means it
        // caught on an edge.
        ASSERT_NEAR(body.velocity().x, 5, 0.01) << i;
    }
}

}  // namespace
