/*
 * Holds the renderer to budgets on a Stage, by counting instead of timing. One test crowds the
 * view with small things and limits draw calls and memory allocations, then turns the camera away
 * to see what remains. The other checks that a huge mesh is drawn only in part without leaving
 * holes.
 */
#include "engine/render/particle_system.h"
#include "engine/render/screen_effects.h"
#include "tests/render/stage.h"
#include "tests/support/allocations.h"

namespace {

TEST(Speed, ManyThingsTakeFewCallsAndAWarmFrameNoMemory) {
    Stage stage;
    std::vector<Mesh> meshes;
    for (int i = 0; i < 20; ++i)
        meshes.push_back(Mesh::make(shapes::box(Vec3(0.1f + 0.01f * float(i)))));
    std::vector<Material> materials;
    for (int i = 0; i < 50; ++i)
        materials.push_back(Stage::shining({float(i % 7) / 7, float(i % 5) / 5, 0.5f}));
    // Mesh and material both repeat with i % 100, so the 2000 things use just 100 different pairs,
    // and that is what lets 150 draw calls suffice.
    for (int i = 0; i < 2000; ++i) {
        auto& thing = stage.make<MeshRenderer>("Thing");
        thing.mesh = meshes[std::size_t(i % 20)];
        thing.materials = materials[std::size_t(i * 7 % 50)];
        thing.object().setPosition({float(i % 50) * 0.2f - 5, float(i / 50) * 0.15f - 3, 0});
        if (i % 100 == 0) thing.properties.set("_Glow", 1.0f);
    }
    auto& sun = stage.make<Light>("Sun");
    sun.kind = Light::Kind::sun;
    auto& sparks = stage.make<ParticleSystem>("Sparks", [](auto& p) { p.lifetime = {0.2f, 0.2f}; });
    sparks.materials = Material::make("glow");
    SceneObject& eye = stage.camera.object();
    eye.add<AmbientOcclusion>();
    eye.add<Bloom>();
    eye.add<AntiAliasing>();

    stage.frames(40);
    const Renderer::Counts seen = stage.renderer.counts();
    EXPECT_GT(seen.objects, 1900);
    EXPECT_LE(seen.drawCalls, 150);  // the promise: at most 1000

    // Counted only after 40 frames, because buffers and caches may still grow in the first ones.
    const long before = allocationCount();
    stage.frames(10);
    EXPECT_EQ(allocationCount(), before);

    // Half a turn puts all the things behind the camera.
    eye.setRotation(fromEuler({0, 180, 0}));
    stage.frames(1);
    const Renderer::Counts unseen = stage.renderer.counts();
    EXPECT_EQ(unseen.objects, 0);
    EXPECT_LE(unseen.drawCalls, 30);  // the effects alone
    EXPECT_EQ(unseen.triangles, 0);
}

TEST(Speed, OfALargeMeshOnlyWhatIsInViewIsDrawn) {
    Stage stage;
    const Colour orange(1, 0.5f, 0);
    constexpr float size = 400, scale = 2;
    constexpr int cells = 200;
    // Each half is 400 * 2 = 800 wide and centred 400 from the middle, so the two meet at x = 0.
    auto& left = stage.thing({-size * scale / 2, 0, 0}, Stage::shining(orange),
                             shapes::plane(Vec2(size), cells));
    auto& right = stage.thing({size * scale / 2, 3, 0}, left.materials[0]);
    right.mesh = left.mesh;
    for (MeshRenderer* half : {&left, &right}) {
        half->object().setRotation(fromEuler({-90, 0, 0}));  // upright, towards the camera
        half->object().setLocalScale(Vec3(scale));
    }
    stage.draw();
    for (float x : {-6.0f, -1.0f, 1.0f, 6.0f})
        for (float y : {-3.0f, 0.0f, 3.0f}) EXPECT_COLOUR(stage.at({x, y, 0}), orange);
    // Three corners make a triangle, so both halves together must stay under a tenth of one half's
    // triangles.
    EXPECT_LT(stage.renderer.counts().triangles, left.mesh.data().corners.size() / 3 / 10);
}

}  // namespace
