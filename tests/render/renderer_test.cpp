/*
 * Renders one small lit scene from set-up to a saved PNG and passes if nothing was logged as an
 * error; the picture itself is not compared.
 */
#include "engine/render/renderer.h"

#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/shapes.h"
#include "tests/support/test_world.h"

namespace {

TEST(Renderer, First) {
    TestWorld world;
    auto& renderer = world.add<Renderer>(Renderer::Start{Renderer::Mode::pictures, 320, 180});
    auto& camera = world.make<Camera>("Camera");
    // Pitched 30 degrees down from height 3 and 5 back, the view line meets z = 0 at about y =
    // 0.11, inside the unit box.
    camera.object().setPose({0, 3, -5}, fromEuler({30, 0, 0}));
    auto& box = world.make<MeshRenderer>("Box");
    box.mesh = Mesh::make(shapes::box(Vec3(1), 0.1f));
    box.ownMaterial();
    auto& floor = world.make<MeshRenderer>("Floor");
    floor.mesh = Mesh::make(shapes::plane(Vec2(10)));
    floor.object().setPosition({0, -0.5f, 0});
    auto& sun = world.make<Light>("Sun");
    sun.kind = Light::Kind::sun;
    sun.object().setRotation(fromEuler({50, 30, 0}));
    world.frames(2);
    renderer.savePicture("/tmp/first.png");
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}

}  // namespace
