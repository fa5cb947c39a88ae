/*
 * Checks cameras, materials, particles, trails, shapes, meshes and screen settings by their
 * numbers, without reading a picture. Tests of cameras, materials and the screen build a headless
 * Stage; those of particles, trails and mesh loading build a bare TestWorld and add Physics where
 * bodies or colliders take part. They set up objects, step frames by hand where time matters, and
 * compare the state left behind. Small components defined here record or provoke the callbacks
 * under test.
 */
#include <cmath>

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/line_renderer.h"
#include "engine/render/particle_system.h"
#include "engine/render/screen.h"
#include "tests/render/stage.h"

// What the game relies on in every run, with pictures or without.

namespace {

TEST(Camera, PlacesGoToTheScreenAndBack) {
    Stage stage(Renderer::Mode::headless);
    Camera& camera = stage.camera;
    for (bool orthographic : {false, true}) {
        SCOPED_TRACE(orthographic);
        camera.orthographic = orthographic;
        camera.object().setPose({3, 8, -6}, fromEuler({40, 25, 0}));
        // A point 7 ahead on the camera's axis lands in the middle of the 200 by 100 picture, with
        // its depth of 7 as z. This holds in both projections.
        const Vec3 ahead = camera.object().position() + camera.object().forward() * 7.0f;
        const Vec3 middle = camera.worldToScreen(ahead);
        EXPECT_LT(distance(middle, {100, 50, 7}), 1e-3f);
        // Right and up on the screen are right and up of the camera.
        EXPECT_GT(camera.worldToScreen(ahead + camera.object().right()).x, 101);
        EXPECT_GT(camera.worldToScreen(ahead + camera.object().up()).y, 51);

        const Vec3 place{2, 1, 3};
        EXPECT_LT(distance(camera.screenToWorld(camera.worldToScreen(place)), place), 1e-3f);
        // Taking from the way to the place its part along the ray leaves the distance between
        // place and ray, which must be near zero. The sum needs a direction of length one.
        const Camera::Ray ray = camera.rayThrough(Vec2(camera.worldToScreen(place)));
        const Vec3 way = place - ray.start;
        EXPECT_LT(glm::length(way - ray.direction * glm::dot(way, ray.direction)), 1e-2f);
    }
    camera.orthographic = false;
    camera.object().setPose({0, 0, -10}, noTurn);
    EXPECT_TRUE(camera.sees({Vec3(-1), Vec3(1)}));
    // This box ends at z = -12, two units behind the camera at -10.
    EXPECT_FALSE(camera.sees({Vec3(-1, -1, -13), Vec3(1, 1, -12)}));
    EXPECT_LT(camera.worldToScreen({0, 0, -12}).z, 0);  // behind
}

TEST(Camera, TheMainOneIsTheLevelsWhateverDrawsOverIt) {
    Stage stage(Renderer::Mode::headless);
    // Neither a camera that draws into a texture nor one that clears only depth becomes the main
    // one, however high its order.
    stage.make<Camera>("Map", [](Camera& c) {
        c.target = Texture::makeTarget(8, 8);
        c.order = 9;
    });
    stage.make<Camera>("Hud", [](Camera& c) {
        c.clear = Camera::Clear::depth;
        c.order = 10;
    });
    EXPECT_EQ(Camera::main(), &stage.camera);
    // Between two cameras of equal standing the one made later wins, until its object is switched
    // off.
    auto& door = stage.make<Camera>("Door");  // as late as the level's
    EXPECT_EQ(Camera::main(), &door);
    door.object().setOn(false);
    EXPECT_EQ(Camera::main(), &stage.camera);
}

TEST(Material, IsSharedUntilSomebodyWantsItsOwn) {
    Stage stage(Renderer::Mode::headless);
    Material shared = Material::make("standard");
    auto& a = stage.thing({}, shared);
    auto& b = stage.thing({}, shared);
    // Set after both things got the material, yet b sees it: copies of a Material refer to the
    // same values.
    shared.set("_Glow", 2.0f);
    EXPECT_EQ(b.materials[0].number("_Glow"), 2);
    // The first call parts a from the shared material. The second must go on with a's own, so both
    // values are there afterwards and b keeps its 2.
    a.ownMaterial().set("_Glow", 5.0f);
    a.ownMaterial().set("_Shine", 1.0f);
    EXPECT_EQ(a.materials[0].number("_Glow"), 5);
    EXPECT_EQ(a.materials[0].number("_Shine"), 1);
    EXPECT_EQ(b.materials[0].number("_Glow"), 2);

    // A copy of the object shares what its original wears now, and can part from it.
    auto* copy = spawn(Ref<SceneObject>(&a.object()))->get<MeshRenderer>();
    EXPECT_EQ(copy->materials[0], a.materials[0]);
    // The copy starts with the very material a owns, so it has to part again before writing, or
    // a's 5 would become 7.
    copy->ownMaterial().set("_Glow", 7.0f);
    EXPECT_EQ(a.materials[0].number("_Glow"), 5);

    // Being given a shared material ends the earlier ownership. Without that, the 9 would be
    // written into the shared one.
    a.setMaterial(shared);
    a.ownMaterial().set("_Glow", 9.0f);
    EXPECT_EQ(shared.number("_Glow"), 2);

    EXPECT_EQ(shared.colour("_Color"), Colour::white);  // the shader's own
    // Only names the shader declares are known, so the other spelling of colour is not.
    EXPECT_TRUE(shared.knows("_DissolveAmount"));
    EXPECT_FALSE(shared.knows("_Colour"));
    // An empty material takes a value without failing but keeps nothing, and numbers read from it
    // are 0.
    Material none;
    none.set("_Glow", 1.0f);
    EXPECT_EQ(none.number("_Glow"), 0);
}

TEST(Material, WhatHasNoEffectIsSaidOnce) {
    Stage stage(Renderer::Mode::headless);
    auto& thing = stage.thing({}, Material::make("water"));
    // The value changes each time round but the name doesn't, and the message is still logged
    // once. A value set on the thing's own properties is reported with the object's name, one set
    // on the material with the shader alone.
    for (int i = 0; i < 3; ++i) {
        thing.properties.set("_Typo", float(i));
        thing.ownMaterial().set("_Type", float(i));
        stage.frames(1);
    }
    EXPECT_EQ(stage.log.count("The shader water has no value _Typo, which is set on Thing"), 1);
    EXPECT_EQ(stage.log.count("The shader water has no value _Type"), 1);

    auto& bare = stage.make<MeshRenderer>("Bare");
    for (int i = 0; i < 3; ++i) bare.ownMaterial().set("_Glow", 1.0f);
    // The whole list is compared, so this also shows that the unknown names above were not logged
    // as errors.
    EXPECT_EQ(
        stage.log.errors(),
        std::vector<std::string>{"Bare (MeshRenderer): has no material to make its own one from"});
}

TEST(Material, BlocksMergeByName) {
    PropertyBlock hit, dissolve;
    hit.set("_Glow", 3.0f);
    hit.set("_Color", Colour::red);
    dissolve.set("_DissolveAmount", 0.5f);
    dissolve.set("_Glow", 1.0f);
    // Where both blocks hold a name, the one merged in wins: _Glow goes from 3 to 1. Names it
    // lacks, such as _Color, stay as they were.
    hit.merge(dissolve);
    EXPECT_EQ(hit.number("_Glow"), 1);
    EXPECT_EQ(hit.number("_DissolveAmount"), 0.5f);
    EXPECT_EQ(hit.colour("_Color"), Colour::red);
    EXPECT_FALSE(hit.has("_Shine"));
}

// Notes how often it was told of a collision and who was last on the other side. On an object with
// a particle system it also keeps the number of contacts reported by that call; elsewhere contacts
// stays 0.
class Hurt : public Component {
public:
    int count = 0;
    std::size_t contacts = 0;
    Ref<SceneObject> by;
    void onParticleCollision(SceneObject& other) override {
        ++count;
        by = &other;
        if (auto* system = object().get<ParticleSystem>()) contacts = system->contacts().size();
    }
};
COMPONENT(Hurt, Component)

TEST(Particles, FallOnPlanesAndCollidersAndTellBothSides) {
    TestWorld world;  // no renderer: they live all the same
    world.add<Physics>();
    // Centred on the origin, the floor reaches 5 to each side and its top is at y = 0.5. The drops
    // at x = 0 and 1 land on it, the one at 20 falls past.
    auto& floor = world.make<BoxCollider>("Floor", [](BoxCollider& b) { b.size = {10, 1, 10}; });
    auto& floorHurt = floor.object().add<Hurt>();
    auto& rain = world.make<ParticleSystem>("Rain", [](ParticleSystem& p) {
        // With no rate of its own, the system holds just the three drops emitted below.
        p.rate = 0;
        p.gravity = 1;
        p.lifetime = {5, 5};
        p.size = {0.1f, 0.1f};
        p.diesOnCollision = true;
        p.collidesWith = LayerMask(1);
    });
    auto& rainHurt = rain.object().add<Hurt>();
    rain.emitAt({0, 2, 0}, {});
    rain.emitAt({1, 2, 0}, {});
    rain.emitAt({20, 2, 0}, {});  // beside the floor
    world.frames(60);
    EXPECT_EQ(rain.count(), 1);
    // Both drops land in the same step, and that makes one call for the floor with two contacts,
    // not one call for each drop.
    EXPECT_EQ(rainHurt.count, 1);
    EXPECT_EQ(rainHurt.contacts, 2u);
    EXPECT_EQ(rainHurt.by, &floor.object());
    EXPECT_EQ(floorHurt.by, &rain.object());

    SceneObject& plane = createObject("Plane");
    plane.setPosition({0, -20, 0});
    rain.collisionPlanes = {&plane};
    // The remaining drop must now survive its landing, so that its resting place can be measured.
    rain.diesOnCollision = false;
    rain.bounce = 0;
    world.frames(180);
    // Stops here if the drop is gone, since the next line reads the first particle. It rests half
    // its size above the plane: -20 + 0.05 = -19.95.
    ASSERT_EQ(rain.count(), 1);
    EXPECT_NEAR(rain.particles[0].place.y, -19.95f, 0.01f);
    EXPECT_EQ(rainHurt.by, &plane);
}

TEST(Particles, PlayStopAndRepeat) {
    // Plays the whole life of a system in a fresh world and returns where one particle was. Two
    // runs with the same seed must give exactly the same place, turbulence included.
    auto run = [] {
        TestWorld world;
        auto& sparks = world.make<ParticleSystem>("Sparks", [](ParticleSystem& p) {
            p.seed = 4;
            p.rate = 50;
            p.loops = false;
            p.duration = 0.5f;
            p.bursts = {{0.25f, 10}};
            p.lifetime = {1, 1};
            p.turbulence = 1;
            p.maxParticles = 30;
        });
        // 31 frames are about 0.52 seconds, just past the duration of 0.5.
        world.frames(31, 1.0 / 60);
        EXPECT_FALSE(sparks.isPlaying());
        EXPECT_EQ(sparks.count(), 30);  // 25 by rate and 10 at once, but no more than allowed
        const Vec3 place = sparks.particles[7].place;
        // Another 1.17 seconds outlast the lifetime of 1, so even the particles born last are
        // gone. Not playing and not alive are therefore separate states: the first came while 30
        // particles were still there.
        world.frames(70, 1.0 / 60);
        EXPECT_FALSE(sparks.isAlive());
        sparks.emit(3);
        EXPECT_TRUE(sparks.isAlive());
        // Passing true removes the living particles at once as well.
        sparks.stop(true);
        EXPECT_EQ(sparks.count(), 0);
        return place;
    };
    const Vec3 first = run();
    EXPECT_EQ(run(), first);
}

TEST(Particles, ArePartOfThePictureAsLargeAsTheyGrow) {
    TestWorld world;
    auto& smoke = world.make<ParticleSystem>("Smoke", [](ParticleSystem& p) {
        p.rate = 0;
        p.sizeOverLife = Curve::constant(3);
    });
    smoke.object().setLocalScale(Vec3(2));
    ParticleSystem::Particle puff;
    puff.size = 1;
    smoke.emit(puff);
    // Size 1, grown 3 times over its life and scaled by 2, is 6 across. Bounds that left out
    // either factor would be too small.
    EXPECT_GE(smoke.bounds().size().x, 6);
}

TEST(Trails, KeepNoPointsWhileTheyStandStill) {
    TestWorld world;
    auto& trail = world.make<TrailRenderer>("Trail", [](auto& t) { t.minDistance = 0; });
    // Time stands still and the least distance is 0, so nothing but the trail's own check keeps
    // equal points from piling up.
    world.frames(20, 0);
    EXPECT_EQ(trail.points().size(), 1u);
}

TEST(TrailsAndParticles, StartWhereTheirBodyIsDrawn) {
    // Records where the object is at the moment of presenting, which may differ from its place
    // between frames when a body moves it.
    struct Eye : WorldPart {
        Vec3 seen{0};
        const SceneObject* object = nullptr;
        void present() override { seen = object->position(); }
    };
    TestWorld world;
    world.add<Physics>();
    Eye& eye = world.add<Eye>();
    auto& trail = world.make<TrailRenderer>("Trail", [](auto& t) { t.minDistance = 0; });
    auto& sparks = trail.object().add<ParticleSystem>([](auto& p) {
        p.rate = 0;
        // Without speed or a spread-out shape the spark stays where it was born, so the centre of
        // the bounds is its starting place.
        p.speed = {0, 0};
        p.shape = ParticleSystem::Shape::point;
    });
    eye.object = &trail.object();
    Body& body = trail.object().add<CharacterBody>();
    body.setVelocity({36, 0, 0});
    // At 36 units a second a frame of 1/144 moves the body by 0.25, far more than the 0.001
    // allowed below.
    world.frames(20, 1.0 / 144);
    sparks.emit(1);
    const Vec3 spark = sparks.bounds().centre();
    // A frame of no time lets the eye see the object once more without moving it on.
    world.frames(1, 0);
    EXPECT_NEAR(trail.points().front().place.x, eye.seen.x, 0.001);
    EXPECT_NEAR(spark.x, eye.seen.x, 0.001);
}

TEST(Particles, BurstsComeInEveryRound) {
    TestWorld world;
    auto& sparks = world.make<ParticleSystem>("Sparks", [](ParticleSystem& p) {
        p.rate = 0;
        p.duration = 0.5f;
        p.bursts = {{0, 1}, {0.25f, 1}};
        p.lifetime = {9, 9};
    });
    // Rounds of 0.5 seconds with bursts at 0 and 0.25 give one every quarter second: from 0 to 2.0
    // that makes nine, and the next would come at 2.25. With a lifetime of 9 none has died by
    // then.
    world.frames(44, 0.05);  // 2.2 seconds
    EXPECT_EQ(sparks.count(), 9);
}

// Destroys its own object from inside the collision callback, while the particle system is still
// at work.
class Bubble : public Component {
public:
    void onParticleCollision(SceneObject&) override { object().destroyNow(); }
};
COMPONENT(Bubble, Component)

TEST(Particles, AContactMayEndThemAtOnce) {
    TestWorld world;
    auto& drops = world.make<ParticleSystem>("Drops", [](ParticleSystem& p) { p.rate = 0; });
    // The reference turns false once the object is destroyed; drops itself must not be used after
    // that.
    const Ref<SceneObject> object = &drops.object();
    object->add<Bubble>();
    for (float x : {0.0f, 5.0f}) {
        SceneObject& wall = createObject("Wall");
        // Turned by -90 about z, the plane faces along +x. Each drop starts 0.1 in front of its
        // wall at speed 20 and arrives after 0.005 seconds, so a second contact is waiting when
        // the first one ends the object.
        wall.setPose({x, 0, 0}, fromEuler({0, 0, -90}));
        drops.collisionPlanes.push_back(&wall);
        drops.emitAt({x + 0.1f, 0, 0}, {-20, 0, 0});
    }
    world.frames(2);
    EXPECT_FALSE(object);
}

/// Every triangle's front and every normal look away from the middle.
void expectOutward(const MeshData& mesh) {
    ASSERT_FALSE(mesh.corners.empty());
    // The average of the points serves as the middle. This suits shapes whose faces can all be
    // seen from there, not deeply hollow ones.
    Vec3 middle{0};
    for (Vec3 point : mesh.points) middle += point / float(mesh.points.size());
    int wrong = 0;
    for (std::size_t i = 0; i < mesh.corners.size(); i += 3) {
        const Vec3 a = mesh.points[mesh.corners[i]], b = mesh.points[mesh.corners[i + 1]],
                   c = mesh.points[mesh.corners[i + 2]];
        // The order of the corners decides which way the cross product points, and so which side
        // is the front.
        const Vec3 front = glm::cross(b - a, c - a), out = (a + b + c) / 3.0f - middle;
        // A triangle without area has a zero cross product and counts as wrong too.
        wrong += glm::dot(front, out) <= 0;
        // Normals need only lean to the front side, as smooth shapes share them between faces; the
        // small tolerance is for rounding.
        for (int k = 0; k < 3; ++k)
            wrong += glm::dot(mesh.normals[mesh.corners[i + std::size_t(k)]], front) < -1e-6f;
    }
    EXPECT_EQ(wrong, 0);
}

TEST(Shapes, AreClosedAndOfTheirSize) {
    MeshData mirrored = shapes::box({1, 2, 3}, 0.1f);
    // Mirroring turns the order of corners round, so transform has to turn it back for the fronts
    // to look outward still.
    mirrored.transform(glm::scale(Mat4(1), {-1, 1, 1}));
    // The sizes are whole extents: a sphere of radius 2 is 4 across, and a capsule of height 3
    // includes its round ends. For the limb the larger radius of 0.5 sets the width.
    struct {
        const char* name;
        MeshData mesh;
        Vec3 size;
    } cases[] = {
        {"box", shapes::box({1, 2, 3}), {1, 2, 3}},
        {"bevelled box", shapes::box({1, 2, 3}, 0.2f), {1, 2, 3}},
        {"mirrored box", mirrored, {1, 2, 3}},
        {"sphere", shapes::sphere(2, 16), Vec3(4)},
        {"capsule", shapes::capsule(0.5f, 3, 0.5f, 16), {1, 3, 1}},
        {"limb", shapes::capsule(0.5f, 3, 0.2f, 16), {1, 3, 1}},
        {"cylinder", shapes::cylinder(1, 2, 1, 0.1f, 16), {2, 2, 2}},
        {"cone", shapes::cylinder(1, 2, 0, 0, 16), {2, 2, 2}},
    };
    for (const auto& [name, mesh, size] : cases) {
        SCOPED_TRACE(name);
        expectOutward(mesh);
        EXPECT_LT(distance(mesh.bounds().size(), size), 1e-4f) << text::join(mesh.bounds().size());
    }
}

TEST(Meshes, FromFilesLookTheSame) {
    TestWorld world;
    // The same wedge, written by two programs that count x the other way round.
    for (const char* name : {"test_wedge_obj", "test_wedge_gltf"}) {
        SCOPED_TRACE(name);
        const MeshData& wedge = Mesh::find(name).data();
        ASSERT_EQ(wedge.corners.size(), 12u);
        expectOutward(wedge);
        // The wedge lies on the negative side of x. A file read without regard to its direction of
        // x would give 0 to 2 here instead.
        EXPECT_LT(distance(wedge.bounds().min, {-2, 0, 0}), 1e-5f);
        EXPECT_LT(distance(wedge.bounds().max, {0, 1, 1}), 1e-5f);
    }
    const MeshData& limb = Mesh::find("test_wedge_gltf").data();
    ASSERT_EQ(limb.bones.size(), 1u);
    EXPECT_EQ(limb.bones[0].name, "Arm");
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}

TEST(Meshes, SlipsOfThePenDontFillTheMemory) {
    TestWorld world;
    const std::size_t points = Mesh::find("test_wild").data().points.size();
    // The lower bound shows that the mesh is still built, the upper one that its size is held in
    // check.
    EXPECT_GT(points, 1000u);
    EXPECT_LT(points, 2'000'000u);
}

TEST(Meshes, EqualShapesInScenesShareOne) {
    TestWorld world;
    std::string problem;
    const Json json = Json::parse(R"({"shape": "box", "size": [1, 2, 1]})", problem);
    SceneObject& object = createObject("Thing");
    // Reads the mesh through the field's description, as plain data at an address, so the reading
    // code learns the type only from the field.
    const Field& field = *typeOf<MeshRenderer>().field("mesh");
    // A box described by its shape refers to no other object, so find has nothing to offer and a
    // complaint fails the test.
    struct : FieldSource {
        void wrong(std::string_view, const Json&) override { ADD_FAILURE(); }
        Tracked* find(std::string_view, const Type&) override { return nullptr; }
        void enter(std::string) override {}
        void leave() override {}
    } source;
    auto &a = object.add<MeshRenderer>(), &b = object.add<MeshRenderer>();
    field.kind->read(&a.mesh, json, source);
    field.kind->read(&b.mesh, json, source);
    EXPECT_TRUE(a.mesh);
    // Equal descriptions must yield the same mesh, not two with equal contents.
    EXPECT_EQ(a.mesh, b.mesh);
}

TEST(Screen, KeepsWhatWasSetWithoutAWindow) {
    Stage stage(Renderer::Mode::headless);
    EXPECT_FALSE(screen::isPointerShown());  // there is nothing to click
    // With no window to change, the settings are still remembered, and the camera's picture takes
    // the new size.
    screen::setResolution(640, 360, true, 75);
    EXPECT_EQ(screen::resolution(), (screen::Resolution{640, 360, 75}));
    EXPECT_TRUE(screen::isFullScreen());
    EXPECT_EQ(stage.camera.pictureSize(), Vec2(640, 360));
    EXPECT_FALSE(screen::resolutions().empty());
    // Window y counts down from the top and screen y up from the bottom: 360 - 20 = 340.
    EXPECT_EQ(screen::fromWindow({10, 20}), Vec2(10, 340));
}

}  // namespace
