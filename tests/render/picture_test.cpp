/*
 * Draws small scenes and reads colours back at points in the world, from plain boxes to lights,
 * bones, lines, canvases, several cameras, screen effects and broken assets. A test sets things up
 * on a Stage, calls draw or frames, and then asks at() for the colour seen at a point, so a change
 * shows only after the next draw. Where nothing stands the picture is Stage::grey, which is how a
 * vanished thing is recognised. Mistakes in assets are looked for in the log.
 */
#include "engine/render/canvas_drawing.h"
#include "engine/render/decal.h"
#include "engine/render/line_renderer.h"
#include "engine/render/particle_system.h"
#include "engine/render/screen_effects.h"
#include "tests/render/stage.h"

namespace {

constexpr Colour orange{1, 0.5f, 0.1f}, blue{0.1f, 0.3f, 0.9f};

TEST(Picture, ShowsColoursInTheirPlacesAndTheNearerInFront) {
    Stage stage;
    stage.thing({-2, 0, 0}, Stage::shining(orange));
    stage.thing({2, 0, 0}, Stage::shining(blue));
    stage.thing({2, 0, 3}, Stage::shining(orange), shapes::box(Vec3(2)));
    stage.draw();
    EXPECT_COLOUR(stage.at({-2, 0, 0}), orange);
    EXPECT_COLOUR(stage.at({2, 0, -0.5f}), blue);
    // The box behind covers x from 1 to 3 and y from -1 to 1 with its front at z = 2, so here it
    // is seen past the edge of the blue one.
    EXPECT_COLOUR(stage.at({2.6f, 0.9f, 2}), orange);
    EXPECT_COLOUR(stage.at({0, 2, 0}), Stage::grey);
    EXPECT_EQ(stage.log.errors(), std::vector<std::string>{});
}

TEST(Picture, SunLampAndShadow) {
    Stage stage;
    // Ten up, ten back and pitched by 45 degrees, the camera looks straight at the origin and sees
    // the floor under the floating box.
    stage.camera.object().setPose({0, 10, -10}, fromEuler({45, 0, 0}));
    stage.thing({0, 0, 0}, Material::make("standard"), shapes::plane(Vec2(12)));
    stage.thing({0, 2, 0}, Material::make("standard"));
    auto& sun = stage.make<Light>("Sun");
    sun.kind = Light::Kind::sun;
    sun.intensity = 0.5f;
    sun.object().setRotation(fromEuler({90, 0, 0}));
    stage.draw();
    // The sun shines straight down, so the shadow lies right under the box: the first point falls
    // into it, the second doesn't.
    const Vec3 below{0, 0, -0.3f}, beside{2, 0, 0};
    EXPECT_GT(Stage::brightness(stage.at(beside)), 0.5f);
    EXPECT_LT(Stage::brightness(stage.at(below)), 0.1f);

    sun.shadows = false;
    stage.draw();
    EXPECT_COLOUR(stage.at(below), stage.at(beside));
    // The cookie masks the sun's light. A black one lets none through, and no other lamp is there
    // yet, so the floor must be fully black.
    sun.cookie = Texture::find("black");
    stage.draw();
    EXPECT_COLOUR(stage.at(beside), Colour::black);

    sun.setEnabled(false);
    auto& lamp = stage.make<Light>("Lamp");
    // From (-3, 1, 0) a reach of 3 misses the point (1, 0, -1), whose distance is the root of 16 +
    // 1 + 1, about 4.2.
    lamp.range = 3;
    lamp.colour = blue;
    lamp.object().setPosition({-3, 1, 0});
    stage.draw();
    EXPECT_GT(stage.at({-3, 0, 0}).b, 0.3f);
    EXPECT_LT(stage.at({-3, 0, 0}).r, 0.1f);
    EXPECT_COLOUR(stage.at({1, 0, -1}), Colour::black);

    lamp.kind = Light::Kind::spot;
    // The angle is that of the whole cone, 30 degrees to each side. From one unit up it lights a
    // circle with a radius of tan 30 = 0.58, so the point one unit away is dark, though it is
    // within the lamp's range.
    lamp.angle = 60;
    lamp.object().setRotation(fromEuler({90, 0, 0}));
    stage.draw();
    EXPECT_GT(stage.at({-3, 0, 0}).b, 0.3f);
    EXPECT_COLOUR(stage.at({-2, 0, 0}), Colour::black);
}

TEST(Picture, OneCallDrawsManyThingsEachWithItsOwnValues) {
    Stage stage;
    // The five boxes share this mesh, so that those with the same material can go into one call.
    const Mesh box = Mesh::make(shapes::box(Vec3(1)));
    const Material material = Stage::shining(orange), other = Stage::shining(Colour::white);
    for (int i = -2; i <= 2; ++i) {
        auto& thing = stage.thing({float(i) * 1.5f, 0, 0}, i == 1 ? other : material);
        thing.mesh = box;
        if (i == -1) thing.properties.set("_EmissionColor", blue);
    }
    stage.draw();
    const int callsForFive = stage.renderer.counts().drawCalls;
    EXPECT_COLOUR(stage.at({-3, 0, 0}), orange);
    EXPECT_COLOUR(stage.at({-1.5f, 0, 0}), blue);
    EXPECT_COLOUR(stage.at({1.5f, 0, 0}), Colour::white);
    // With the boxes switched off, the next draw gives the calls that an empty picture takes. The
    // two more that are allowed don't grow with the number of boxes: if the empty picture takes 3,
    // then 5 pass, and 8, one for each box, fail.
    for (MeshRenderer* thing : stage.all<MeshRenderer>()) thing->setEnabled(false);
    stage.draw();
    // Without a graphics card there is one more, for the depth.
    EXPECT_LE(callsForFive, stage.renderer.counts().drawCalls + 2);
}

TEST(Picture, OneOfEqualThingsMayDissolve) {
    Stage stage;
    const Material material = Stage::shining(orange);
    auto &whole = stage.thing({-1, 0, 0}, material), &gone = stage.thing({1, 0, 0}, material);
    // With mesh and material the same, both may be drawn in one call, where the value set for one
    // mustn't reach the other.
    gone.mesh = whole.mesh;
    gone.properties.set("_DissolveAmount", 1.5f);
    stage.draw();
    EXPECT_COLOUR(stage.at({-1, 0, 0}), orange);
    EXPECT_COLOUR(stage.at({1, 0, 0}), Stage::grey);
}

TEST(Picture, SurfaceValuesChangeHowAThingLooks) {
    Stage stage;
    // White light from all sides, so that the case's value alone decides how the box looks and not
    // the way a side faces.
    surroundings().ambient = surroundings().ground = Colour::white;
    Material red = Material::make("standard");
    red.set("_Color", Colour(0.6f, 0.2f, 0.2f));
    red.set("_Shine", 0);
    auto& thing = stage.thing({0, 0, 0}, red);
    stage.draw();
    const Colour before = stage.at({0.1f, 0.1f, -0.5f});

    enum class Becomes { gone, grey, brighter, darker };
    struct {
        const char* value;
        float number;
        Becomes what;
    } const cases[] = {
        {"_DissolveAmount", 1, Becomes::gone}, {"_Decay", 1, Becomes::gone},
        {"_SliceAmount", 1, Becomes::gone},    {"_Alpha", 0, Becomes::gone},
        {"_Cutoff", 1.1f, Becomes::gone},      {"_Reveal", 1, Becomes::gone},
        {"_Saturation", 0, Becomes::grey},     {"_FinalSaturation", 0, Becomes::grey},
        {"_Glow", 1, Becomes::brighter},       {"_MainGlow", 0.5f, Becomes::brighter},
        {"_Blend", 1, Becomes::brighter},      {"_ShineOffset", 0.5f, Becomes::brighter},
        {"_Radius", 0.5f, Becomes::brighter},  {"_PlayerY", 9, Becomes::darker},
    };
    for (const auto& [value, number, what] : cases) {
        SCOPED_TRACE(value);
        // The value of the case before would otherwise stay and mix with this one.
        thing.properties.clear();
        thing.properties.set(value, number);
        stage.draw();
        const Colour now = stage.at({0.1f, 0.1f, -0.5f});
        switch (what) {
            case Becomes::gone: EXPECT_COLOUR(now, Stage::grey); break;
            // Any brightness will do as long as the three parts are equal, so the expected colour
            // is built from the green that was seen.
            case Becomes::grey: EXPECT_COLOUR(now, Colour(now.g, now.g, now.g)); break;
            case Becomes::brighter: EXPECT_GT(now.g, before.g + 0.05f); break;
            case Becomes::darker: EXPECT_LT(now.r, before.r - 0.05f); break;
        }
    }
}

TEST(Picture, AMeshFollowsItsBones) {
    Stage stage;
    MeshData shape = shapes::box(Vec3(1));
    // The bone is tied by its name to the object Hand below. As its matrix is the identity, the
    // box appears just where the hand is.
    shape.bones = {{"Hand", Mat4(1)}};
    shape.boneWeights.resize(shape.points.size());
    SceneObject& body = createObject("Body");
    SceneObject& hand = createObject("Hand", &body);
    auto& skin = body.add<SkinnedMeshRenderer>();
    skin.mesh = Mesh::make(std::move(shape));
    skin.materials = Stage::shining(orange);
    hand.setPosition({2, 1, 0});
    stage.draw();
    EXPECT_COLOUR(stage.at({2, 1, 0}), orange);
    EXPECT_COLOUR(stage.at({0, 0, 0}), Stage::grey);
    // bake() gives the shape as the bones hold it now, so its centre is at the hand's x of 2 and
    // not at the body's 0.
    EXPECT_NEAR(skin.bake().bounds().centre().x, 2, 1e-4f);

    // A bone that has left the body is still followed.
    hand.setParent(nullptr);
    hand.setPosition({-2, 0, 0});
    stage.draw();
    EXPECT_COLOUR(stage.at({-2, 0, 0}), orange);
}

TEST(Picture, FlatAndMirroredThingsKeepTheirLight) {
    Stage stage;
    // With the same light from above and below, a side shows orange whichever way it faces;
    // another colour means that its normal was spoilt.
    surroundings().ambient = surroundings().ground = orange;
    stage.camera.object().add<Bloom>();  // spreads a broken colour over the whole picture
    stage.camera.object().setPose({0, 10, 0}, fromEuler({90, 0, 0}));
    Material dull = Material::make("standard");
    dull.set("_Shine", 0);
    // A scale of 0 leaves the matrix without an inverse, which is what normals are usually turned
    // with.
    stage.thing({-2, 0, 0}, dull).object().setLocalScale({1, 0, 1});
    MeshData flattened = shapes::box(Vec3(1));
    // As flat as the one before, but in the points themselves: the matrix stays whole, and the
    // upright sides shrink to faces without area.
    flattened.transform(glm::scale(Mat4(1), {1, 0, 1}));
    stage.thing({0, 0, 0}, dull, flattened);
    // A negative scale reverses the order of each face's corners, so front sides would be taken
    // for back sides if the renderer didn't allow for it.
    stage.thing({0, 0, 2}, dull).object().setLocalScale({1, 1, -1});

    MeshData shape = shapes::box(Vec3(1));
    shape.bones = {{"Hand", Mat4(1)}};
    shape.boneWeights.resize(shape.points.size());
    // The object bears the bone's name and so serves as its own bone; its negative scale then
    // reaches the points by way of the bone.
    auto& skin = stage.make<SkinnedMeshRenderer>("Hand");
    skin.mesh = Mesh::make(std::move(shape));
    skin.materials = dull;
    skin.object().setPosition({2, 0, 0});
    skin.object().setLocalScale({-1, 1, 1});
    stage.draw();
    EXPECT_COLOUR(stage.at({-2, 0, 0}), orange);
    EXPECT_COLOUR(stage.at({0, 0, 0}), orange);
    EXPECT_COLOUR(stage.at({0, 0.5f, 2}), orange);
    EXPECT_COLOUR(stage.at({2, 0.5f, 0}), orange);
    // Nothing stands here, so a colour other than grey would have been spread by Bloom.
    EXPECT_COLOUR(stage.at({0, 0, -2}), Stage::grey);
}

TEST(Picture, LinesTrailsParticlesAndDecals) {
    Stage stage;
    Material plain = Material::make("particle");
    plain.set("_MainTex", Texture::find("white"));

    auto& line = stage.make<LineRenderer>("Line");
    line.points = {{-4, 2, 0}, {4, 2, 0}};
    line.band.width = 0.5f;
    line.band.startColour = line.band.endColour = orange;
    line.materials = plain;

    auto& trail = stage.make<TrailRenderer>("Trail");
    trail.band.width = 0.5f;
    trail.materials = plain;
    stage.frames(1, 0.1);
    trail.object().setPosition({-4, -2, 0});
    stage.frames(1, 0.1);
    // Drops what the jump to the start left behind; otherwise a band from the origin to (-4, -2)
    // would be drawn as well.
    trail.clear();
    // Nine short frames, one for each x from -4 to 4, since a trail gets its points only by moving
    // from frame to frame.
    for (float x = -4; x <= 4; x += 1) {
        trail.object().setPosition({x, -2, 0});
        stage.frames(1, 0.01);
    }

    // At a rate of 0 the system makes no particles by itself, so the one emitted by hand is the
    // only one.
    auto& dust = stage.make<ParticleSystem>("Dust", [](ParticleSystem& p) { p.rate = 0; });
    dust.materials = plain;
    ParticleSystem::Particle one;
    one.colour = blue;
    one.lifetime = 10;
    dust.emit(one);
    auto& bright = stage.make<ParticleSystem>("Bright", [](ParticleSystem& p) { p.rate = 0; });
    bright.materials = plain.copy();
    // Half in the material times 2 in the particle gives 1. If the particle's colour were cut off
    // at 1 on its way, only 0.5 would arrive.
    bright.ownMaterial().set("_Color", Colour(0.5f, 0.5f, 0.5f));
    one.colour = {2, 2, 2};
    one.place = {-3, 0, 0};
    bright.emit(one);

    stage.thing({3, 0, 1}, Stage::shining(Colour::white));
    auto& figure = stage.thing({3, -0.2f, 0.3f}, Stage::shining(blue), shapes::box(Vec3(0.2f)));
    figure.takesDecals = false;
    auto& mark = stage.make<Decal>("Mark");
    Material ink = Material::make("decal");
    ink.set("_MainTex", Texture::find("white"));
    ink.set("_Color", Colour::black);
    ink.set("_EmissionColor", orange);
    mark.materials = ink;
    // Being 0.4 wide around x = 3, the mark ends at 3.2, so the last point below, at 3.35, must
    // show the bare white box.
    mark.size = {0.4f, 2, 2};
    mark.object().setPosition({3, 0, 0.5f});

    stage.draw();
    EXPECT_COLOUR(stage.at({1, 2, 0}), orange);
    EXPECT_COLOUR(stage.at({0, -2, 0}), Colour::white);
    EXPECT_COLOUR(stage.at({0, 0, 0}), blue);
    EXPECT_COLOUR(stage.at({-3, 0, 0}), Colour::white);  // twice as bright as half of it
    EXPECT_COLOUR(stage.at({3, 0.1f, 0.5f}), orange);
    EXPECT_COLOUR(stage.at({3, -0.2f, 0.2f}), blue);  // stands in the mark
    EXPECT_COLOUR(stage.at({3.35f, 0, 0.5f}), Colour::white);
}

TEST(Picture, AHiddenFigureShowsItsSilhouette) {
    Stage stage;
    // The wall covers x from 0 to 2, the figure behind it x from -1.5 to 1.5 and y from -0.5 to
    // 0.5. The three points below therefore meet the open part of the figure, its hidden part, and
    // wall with no figure behind it.
    stage.thing({1, 0, 0}, Stage::shining(orange), shapes::box({2, 4, 0.2f}));
    auto& figure = stage.thing({0, 0, 3}, Stage::shining(blue), shapes::box({3, 1, 1}));
    figure.properties.set("_ShowSilhouette", 1.0f);
    stage.draw();
    EXPECT_COLOUR(stage.at({-1, 0, 2.5f}), blue);
    EXPECT_COLOUR(stage.at({1, 0, -0.1f}), Material::find("silhouette").colour("_Color"));
    EXPECT_COLOUR(stage.at({1, 1, -0.1f}), orange);
}

TEST(Picture, AMaterialSaysWhenItIsDrawn) {
    Stage stage;
    Material glass = Material::make("particle"), behind = glass.copy();
    for (Material* one : {&glass, &behind}) one->set("_MainTex", Texture::find("white"));
    glass.set("_Color", blue);
    behind.set("_Color", orange);
    // Both panes have the same order at first, so the farther one is drawn before the nearer,
    // although the nearer was made first.
    stage.thing({0, 0, 0}, glass, shapes::square(Vec2(1)));
    stage.thing({0, 0, 1}, behind, shapes::square(Vec2(1)));
    stage.draw();
    EXPECT_COLOUR(stage.at({0, 0, 0}), blue);
    // 2900 comes before the order that behind has kept, so the farther pane is now painted last
    // and covers the nearer.
    glass.setOrder(2900);  // and it hides nothing
    stage.draw();
    EXPECT_COLOUR(stage.at({0, 0, 0}), orange);
}

TEST(Picture, CamerasDrawIntoTexturesAndOverEachOther) {
    Stage stage;
    stage.thing({0, 0, 0}, Stage::shining(orange)).object().setLayer(3);
    stage.thing({2, 0, 0}, Stage::shining(blue));
    // Layers are bits of the mask: layer 3 is 1u << 3, that is 8.
    stage.camera.layers = LayerMask::all().without(LayerMask(1u << 3));
    stage.draw();
    EXPECT_COLOUR(stage.at({0, 0, 0}), Stage::grey);

    auto& second = stage.make<Camera>("Second");
    second.object().setPosition({0, 0, -10});
    second.fieldOfView = 40;
    second.layers = LayerMask(1u << 3);
    second.order = 1;
    // Clearing nothing but the depth keeps what the stage's camera has drawn, so the blue box
    // stays while the orange one is added on top.
    second.clear = Camera::Clear::depth;
    stage.draw();
    EXPECT_COLOUR(stage.at({0, 0, 0}), orange);
    EXPECT_COLOUR(stage.at({2, 0, 0}), blue);

    // As a picture on a screen in the world.
    second.clear = Camera::Clear::colour;
    second.target = Texture::makeTarget(64, 64);
    Material monitor = Material::make("particle");
    monitor.set("_MainTex", second.target);
    stage.thing({-2.5f, 0, 0}, monitor, shapes::square(Vec2(3)));
    stage.draw();
    EXPECT_COLOUR(stage.at({-2.5f, 0, 0}), orange);
    // The pane covers x from -4 to -1, so this is near its edge, where the second camera saw
    // nothing but its background. It shows that the whole texture is on the pane.
    EXPECT_COLOUR(stage.at({-3.6f, 1, 0}), second.background);
}

/// As menus show an object: through a camera with a see-through background, on a canvas.
struct Showcase : CanvasPainter {
    Texture picture = Texture::makeTarget(200, 100);
    void paintOnScreen(CanvasDrawing& to) override { to.quad(picture, {{0, 0}, {200, 100}}); }
};

TEST(Picture, ASeeThroughOneKeepsTheGlowAndNothingElse) {
    Stage stage;
    const LayerMask shown(1u << 3);
    stage.thing({0, 0, 0}, Stage::shining(orange)).object().setLayer(3);
    auto& beam = stage.make<LineRenderer>("Beam");
    beam.object().setLayer(3);
    beam.points = {{-3, 2, 0}, {3, 2, 0}};
    beam.band.width = 0.5f;
    beam.materials = Material::make("glow");
    beam.ownMaterial().set("_MainTex", Texture::find("white"));
    // The stage's camera leaves out box and beam, so they can reach the screen only through the
    // showcase's picture.
    stage.camera.layers = LayerMask::all().without(shown);

    Showcase showcase;
    auto& second = stage.make<Camera>("Second");
    // What this camera sees has to land where the stage's camera would show the same points, or
    // the checks below would miss it.
    second.object().setPosition({0, 0, -10});
    second.fieldOfView = 40;
    second.layers = shown;
    second.background = Colour::clear;
    second.target = showcase.picture;
    stage.draw();
    EXPECT_COLOUR(stage.at({0, 0, 0}), orange);
    EXPECT_COLOUR(stage.at({2, 0, 0}), Stage::grey);
    EXPECT_GT(Stage::brightness(stage.at({0, 2, 0})), 2 * Stage::brightness(Stage::grey));
}

TEST(Picture, AMirrorShowsWhatStandsOnIt) {
    Stage stage;
    stage.camera.object().setPose({0, 3, -10}, fromEuler({15, 0, 0}));
    stage.thing({0, 1, 0}, Stage::shining(orange));
    Material polished = Material::make("mirror");
    auto& ground = stage.thing({}, polished, shapes::plane(Vec2(20)));
    ground.object().setLayer(4);

    auto& below = stage.make<Camera>("Below");
    below.target = Texture::makeTarget(200, 100);
    below.fieldOfView = stage.camera.fieldOfView;
    below.background = Colour::black;
    // The ground, on layer 4, is left out because it would cover the mirrored box, which appears
    // beneath it.
    below.layers = LayerMask::all().without(LayerMask(1u << 4));
    // Flips the world at the ground before the camera looks at it: the box at (0, 1, 0) is seen at
    // (0, -1, 0).
    below.ownView = stage.camera.view() * glm::scale(Mat4(1), {1, -1, 1});
    // Flipping one axis reverses the corners of each face, so the camera has to be told which side
    // is now the front.
    below.mirrored = true;

    // Clip space runs from -1 to 1, a texture from 0 to 1. The scale works first, then the shift:
    // -1 becomes 0, 0 becomes 0.5, and 1 stays 1.
    const Mat4 toTexture = glm::translate(Mat4(1), Vec3(0.5f)) * glm::scale(Mat4(1), Vec3(0.5f));
    polished.set("_ReflectionTex", below.target);
    polished.set("_ProjMatrix", toTexture * stage.camera.projection() * stage.camera.view() *
                                    ground.object().toWorld());
    polished.set("_ReflectTween", 1.0f);
    polished.set("_WobbleStrength", 0.0f);
    stage.draw();
    // The line from the eye at (0, 3, -10) to the mirrored box at (0, -1, 0) meets the ground
    // after 3 of its 4 units of height, at z = -10 + 0.75 * 10 = -2.5.
    const Vec3 whereItShows{0, 0, -2.5f}, besideIt{2, 0, -2.5f};
    EXPECT_GT(stage.at(whereItShows).r, 0.6f);
    EXPECT_GT(stage.at(whereItShows).r, stage.at(whereItShows).b * 3);
    EXPECT_LT(Stage::brightness(stage.at(besideIt)), 0.1f);
}

struct Painter : CanvasPainter {
    void paintOnScreen(CanvasDrawing& to) override {
        // Cuts the square of 20 down to its left 10. The clip holds until it is set anew, so it is
        // lifted before the next square.
        to.setClip(CanvasArea{{0, 0}, {10, 100}});
        to.quad(nullptr, {{0, 0}, {20, 20}}, orange);
        to.setClip({});
        to.setMatrix(glm::translate(Mat4(1), {100, 0, 0}));
        to.quad(nullptr, {{0, 0}, {20, 20}}, blue.withAlpha(0.5f));
    }
    void paintInWorld(CanvasDrawing& to, Camera&) override {
        to.setMatrix(glm::translate(Mat4(1), {0, 0, 2}));
        to.quad(nullptr, {{-1, -1}, {1, 1}}, orange);
    }
};

TEST(Picture, CanvasesOnTheScreenAndInTheWorld) {
    Stage stage;
    Painter painter;
    stage.thing({0, 0, 0}, Stage::shining(blue), shapes::box({0.5f, 5, 0.5f}));
    stage.draw();
    // at() takes places in the world, so the pixel is turned into the point that the camera shows
    // there, 5 units away. The halves below aim at the middle of a pixel.
    auto pixel = [&](float x, float y) { return stage.at(stage.camera.screenToWorld({x, y, 5})); };
    EXPECT_COLOUR(pixel(5.5f, 15.5f), orange);
    EXPECT_COLOUR(pixel(15.5f, 15.5f), Stage::grey);
    EXPECT_COLOUR(pixel(110.5f, 2.5f), blend(Stage::grey, blue, 0.5f));
    EXPECT_COLOUR(stage.at({0.8f, 0, 2}), orange);
    EXPECT_COLOUR(stage.at({0, 0, -0.25f}), blue);  // stands before the canvas
}

TEST(Picture, MaterialsOfAnotherKindAreSaidOnceAndShown) {
    Stage stage;
    struct : CanvasPainter {
        Material material;
        void paintOnScreen(CanvasDrawing& to) override {
            to.setMaterial(material);
            to.quad(nullptr, {{90, 40}, {110, 60}}, blue);
        }
    } painter;
    for (const auto& [shader, line] :
         {std::pair("no_such_canvas", "There is no shader shaders/no_such_canvas.glsl"),
          std::pair("copy",
                    "Material copy is worn by canvases, but its shader copy is made for "
                    "the whole screen")}) {
        // Emptied for each case, so that after two draws the log must hold this case's line
        // exactly once.
        stage.log.forget();
        painter.material = Material::make(shader);
        stage.draw();
        stage.draw();
        EXPECT_COLOUR(stage.at({0, 0, 0}), Colour(1, 0, 1));
        EXPECT_COLOUR(stage.at({4, 0, 0}), Stage::grey);
        EXPECT_EQ(stage.log.errors(), std::vector<std::string>{line});
    }
}

class Negative : public ImageEffect {
public:
    int drawn = 0;
    void draw(Camera&, const Texture& from, const Texture& to) override {
        ++drawn;
        drawThrough(Material::make("test_negative"), from, to);
    }
};
COMPONENT(Negative, ImageEffect)

TEST(Picture, EffectsChangeIt) {
    Stage stage;
    stage.thing({0, 0, 0}, Stage::shining(orange));
    auto& vignette = stage.camera.object().add<Vignette>();
    vignette.intensity = 0.5f;
    stage.draw();
    const Vec3 corner{-5.5f, 2.7f, 0};
    EXPECT_LT(Stage::brightness(stage.at(corner)), 0.1f);
    vignette.inUse = false;
    stage.draw();
    EXPECT_COLOUR(stage.at(corner), Stage::grey);

    auto& negative = stage.camera.object().add<Negative>();
    stage.draw();
    // Orange taken from white: 1 - 1, 1 - 0.5 and 1 - 0.1.
    EXPECT_COLOUR(stage.at({0, 0, 0}), Colour(0, 0.5f, 0.9f));

    // A shader's slip is seen in its place only, however far bright things shine.
    auto& broken = stage.thing({3, 0, 0}, Stage::shining(orange));
    // Any sum with a NaN in it is NaN, so the blurring in Bloom would carry this one box's fault
    // to its neighbours if it got that far.
    broken.ownMaterial().set("_Glow", std::nanf(""));
    negative.setEnabled(false);
    stage.camera.object().add<Bloom>();
    stage.draw();
    EXPECT_COLOUR(stage.at({1.5f, 0, 0}), Stage::grey);
    broken.setEnabled(false);

    // Every other effect at once: the machine must accept their programs.
    SceneObject& eye = stage.camera.object();
    eye.add<AmbientOcclusion>();
    eye.add<DepthOfField>();
    eye.add<ChromaticAberration>();
    eye.add<ColourGrading>();
    eye.add<Grain>();
    eye.add<AntiAliasing>();
    stage.draw();
    EXPECT_GT(stage.at({0, 0, 0}).r, 0.5f);
    EXPECT_EQ(stage.log.errors(), std::vector<std::string>{});
}

/// Ends things while a picture goes through the effects.
class Meddler : public ImageEffect {
public:
    std::function<void()> meddle;
    void draw(Camera& camera, const Texture& from, const Texture& to) override {
        ImageEffect::draw(camera, from, to);
        if (meddle) meddle();
    }
};
COMPONENT(Meddler, ImageEffect)

TEST(Picture, EffectsMayComeAndGoWhileTheyDraw) {
    for (const auto mode : {Renderer::Mode::pictures, Renderer::Mode::headless}) {
        Stage stage(mode);
        SceneObject& eye = stage.camera.object();
        auto& first = eye.add<Meddler>();
        auto& second = eye.add<Negative>();
        // Switches off the effect that is next in line and adds twenty to the same camera, so a
        // list that the renderer is going through may change and move. It clears itself so that
        // this happens in one picture only.
        first.meddle = [&] {
            second.setEnabled(false);
            for (int i = 0; i < 20; ++i) eye.add<Negative>();
            first.meddle = nullptr;
        };
        stage.draw();
        // Neither the effect that was switched off nor those that came during the picture take
        // part in it; the newcomers begin with the next one.
        EXPECT_EQ(second.drawn, 0);
        EXPECT_EQ(eye.getAll<Negative>().back()->drawn, 0);
        stage.draw();
        EXPECT_EQ(eye.getAll<Negative>().back()->drawn, 1);

        // Asked for within its own picture, a camera would never end.
        int asked = 0;
        // If the inner render went through the effects again, it would run meddle anew, so a count
        // of 1 shows that it was turned away.
        first.meddle = [&] { stage.camera.render(), ++asked; };
        stage.draw();
        EXPECT_EQ(asked, 1);

        // Takes the camera and its effects away, the running one included, so neither eye, first
        // nor second may be used after this.
        first.meddle = [&] { eye.destroyNow(); };
        stage.draw();
        EXPECT_EQ(stage.log.errors(), std::vector<std::string>{});
    }
}

TEST(Picture, HeadlessRunsCallTheSameHooks) {
    Stage stage(Renderer::Mode::headless);
    auto& negative = stage.camera.object().add<Negative>();
    stage.frames(3);
    // One draw for each frame, the same as with pictures, although no pixels come of it.
    EXPECT_EQ(negative.drawn, 3);
    EXPECT_TRUE(stage.renderer.picture().pixels.empty());
    EXPECT_FALSE(stage.renderer.savePicture("nowhere.png"));
    EXPECT_TRUE(stage.log.has("No picture for nowhere.png"));
}

TEST(Picture, WhatIsMissingOrBrokenIsSaidOnceAndShown) {
    Stage stage;
    surroundings().ambient = surroundings().ground = Colour::white;
    auto& thing = stage.thing({0, 0, 0}, Stage::shining(orange));
    // The cases build on each other: "broken texture" changes the standard material that the case
    // before it put on, so their order has to stay.
    struct {
        const char* what;
        std::function<void()> use;
        std::string line;
    } cases[] = {
        {"mesh", [&] { thing.mesh = Mesh::find("no_such"); },
         "There is no model models/no_such.json (or .gltf, .glb, .obj)"},
        {"broken mesh", [&] { thing.mesh = Mesh::find("test_broken"); },
         "models/test_broken.obj: line 3: a face names a point that isn't there"},
        {"endless mesh", [&] { thing.mesh = Mesh::find("test_endless"); },
         "The model test_endless is a part of itself"},
        {"texture",
         [&] {
             thing.materials = Material::make("standard");
             thing.ownMaterial().set("_MainTex", Texture::find("no_such"));
         },
         "There is no texture textures/no_such.png"},
        {"broken texture",
         [&] { thing.ownMaterial().set("_MainTex", Texture::find("test_broken")); },
         "textures/test_broken.png: no picture that can be read (unknown image type)"},
        {"material", [&] { thing.materials = Material::find("no_such"); },
         "There is no material materials/no_such.json"},
        {"material value", [&] { thing.materials = Material::find("test_wrong"); },
         "materials/test_wrong.json: _Colour: expected a value that the shader standard has, found "
         "\"#ff0000\""},
        {"shader", [&] { thing.materials = Material::make("no_such"); },
         "There is no shader shaders/no_such.glsl"},
        {"shader head", [&] { thing.materials = Material::make("test_head"); },
         "shaders/test_head.glsl: line 2: expected one of none, alpha, add, multiply, found most"},
        {"shader text", [&] { thing.materials = Material::make("test_text"); },
         "shaders/test_text.glsl: line 6: `nonsense' undeclared"},
        {"use", [&] { thing.materials = Material::make("canvas"); },
         "Material canvas is worn by things, but its shader canvas is made for canvases"},
    };
    for (auto& [what, use, line] : cases) {
        SCOPED_TRACE(what);
        stage.log.forget();
        use();
        stage.draw();
        // The second draw meets the same fault again, and the log must still hold one line.
        stage.draw();
        EXPECT_EQ(stage.log.errors(), std::vector{line});
        EXPECT_GT(Stage::brightness(stage.at({0, 0, 0})), 0.01f);
    }
    // The last ones wear the loud stand-in.
    const Colour seen = stage.at({0, 0, 0});
    // Orange would show a green of about 0.5, so a value this low means that the thing no longer
    // wears it.
    EXPECT_LT(seen.g, 0.2f);
}

}  // namespace
