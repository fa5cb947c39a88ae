/*
 * Runs the basin example twice, once to count what has fallen in and once to look at it. The
 * second test draws a picture without a window, turns places in the world into pixels and compares
 * their colour channels. Systems are added to the world before the scene is opened, and the
 * picture is taken after the last frame.
 */
#include "game/examples/basin.h"

#include <gtest/gtest.h>

#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "tests/support/test_world.h"

TEST(Basin, CountsWhatFallsIn) {
    TestWorld world;
    world.add<Physics>();
    world.open("examples/basin");
    world.steps(140);
    EXPECT_EQ(world.find("Basin")->get<Basin>()->caught, 4);
}

TEST(Basin, IsSeenInAPicture) {
    TestWorld world;
    world.add<Physics>();
    Renderer& renderer = world.add<Renderer>(
        Renderer::Start{.mode = Renderer::Mode::pictures, .width = 640, .height = 360});
    ASSERT_EQ(renderer.mode(), Renderer::Mode::pictures);
    world.open("examples/basin");
    // Drawing is off while the scene moves on, so that only the single frame that is looked at
    // gets drawn.
    renderer.drawsFrames = false;
    world.steps(90);
    renderer.drawsFrames = true;
    world.frames(1);
    const Renderer::Picture picture = renderer.picture();
    const auto colourAt = [&](Vec3 place) {
        const Vec3 pixel = Camera::main()->worldToScreen(place);
        // Screen heights count from the bottom, rows of the picture from the top: height 0 is row
        // 359 of 360.
        const auto row = std::size_t(picture.height - 1 - int(pixel.y));
        const std::uint8_t* p = &picture.pixels[(row * 640 + std::size_t(pixel.x)) * 4];
        return Vec3(p[0], p[1], p[2]) / 255.0f;
    };
    const Vec3 box = colourAt(world.find("Box")->position() + axis::up * 0.5f);
    const Vec3 drop = colourAt(world.find("Drop")->position());
    const Vec3 slab = colourAt({3.7f, 0, -3.7f}), water = colourAt({-10, 0, 0});
    EXPECT_GT(box.r, box.b * 2);
    EXPECT_GT(drop.b, drop.r * 1.2f);
    EXPECT_GT(slab.r, slab.b);
    EXPECT_GT(slab.r, 0.3f);
    EXPECT_GT(water.b, water.r);
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}
