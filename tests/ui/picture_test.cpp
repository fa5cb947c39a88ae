/*
 * Draws interfaces into pictures and judges them by their pixels. Most tests count the pixels of
 * an element that are nearer to its colour than to the ground, or read single ones at known
 * places. Those that need real pictures from their own renderer skip themselves where there are no
 * graphics. The last two look at sizes and memory and do without pixels.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/interface.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "tests/render/stage.h"
#include "tests/support/allocations.h"
#include "tests/support/test_world.h"

namespace {

/// How many pixels around an element are closer to one colour than to another.
int countLike(const Renderer::Picture& picture, const SceneObject& element, Colour wanted,
              Colour other) {
    const CanvasArea area = Rectangle::areaOf(element);
    // The corners in the world serve directly as pixels, so this fits canvases that lie on the
    // screen, not those in the level.
    const Vec2 lower(element.pointToWorld(Vec3(area.min, 0)));
    const Vec2 upper(element.pointToWorld(Vec3(area.max, 0)));
    int count = 0;
    // The upper ends are left out, so an area 20 high from a whole pixel gives exactly 20 rows.
    for (int y = int(lower.y); y < int(upper.y); ++y)
        for (int x = int(lower.x); x < int(upper.x); ++x) {
            // Rows are stored from the top while y counts from the bottom: y = 0 reads the row
            // height - 1. Each pixel takes four bytes.
            const auto* pixel =
                &picture.pixels[std::size_t((picture.height - 1 - y) * picture.width + x) * 4];
            const Vec3 seen = Vec3(pixel[0], pixel[1], pixel[2]) / 255.0f;
            // Adds 1 or 0. A pixel just as far from both colours doesn't count.
            count += distance(seen, {wanted.r, wanted.g, wanted.b}) <
                     distance(seen, {other.r, other.g, other.b});
        }
    return count;
}

TEST(InterfacePicture, LettersAndButtonsAreSeenWhereTheyStand) {
    TestWorld world;
    Renderer& renderer = world.add<Renderer>(
        Renderer::Start{.mode = Renderer::Mode::pictures, .width = 960, .height = 540});
    if (renderer.mode() == Renderer::Mode::headless) GTEST_SKIP() << "no graphics here";
    world.add<Interface>();
    world.open("languages");
    Button& button = *world.find("New journey")->get<Button>();
    // Without this the button could still be on its way to the lit colour when the picture is
    // taken.
    button.tintTime = 0;
    button.setChosen(true);
    world.frames(2);

    const Renderer::Picture picture = renderer.picture();
    const Colour ground{0.05f, 0.06f, 0.08f};
    for (const Text* text : world.find("Languages")->getAllInChildren<Text>()) {
        const int ink = countLike(picture, text->object(), text->colour, ground);
        // Enough pixels to show that letters are there, and below too few for a filled block in
        // their place.
        EXPECT_GT(ink, 100) << text->path();
        EXPECT_LT(ink, 1500) << text->path();
    }
    const int whole = 210 * 44;
    // Of 9240 pixels at least nine tenths must be lit, which leaves room for the label. The button
    // that isn't chosen must stay below 924.
    EXPECT_GT(countLike(picture, button.object(), button.lit, ground), whole * 9 / 10);
    EXPECT_LT(countLike(picture, *world.find("Options"), button.lit, ground), whole / 10);
    // Held low so that texts and buttons have to share their draw calls.
    EXPECT_LT(renderer.counts().drawCalls, 10);
}

TEST(InterfacePicture, ABarWithAFrameFillsToo) {
    TestWorld world;
    world.add<Interface>();
    Renderer& renderer = world.add<Renderer>(
        Renderer::Start{.mode = Renderer::Mode::pictures, .width = 200, .height = 100});
    if (renderer.mode() == Renderer::Mode::headless) GTEST_SKIP() << "no graphics here";
    // With no reference size one unit is one pixel here, which the exact count below relies on.
    Canvas& canvas = world.make<Canvas>("Canvas", [](Canvas& c) { c.reference = {0, 0}; });
    SceneObject& bar = createObject("Bar", &canvas.object());
    bar.add<Rectangle>().size = {100, 20};
    Image& image = bar.add<Image>();
    image.texture = Texture::find("white");
    image.frame = Vec4(4);
    image.fill = Image::Fill::rightwards;
    for (float amount : {1.0f, 0.5f, 0.02f}) {
        image.amount = amount;
        world.frames(1);
        const int lit = countLike(renderer.picture(), bar, Colour::white, Colour::black);
        // 1 gives 2000 pixels, 0.5 gives 1000 and 0.02 gives 40. The last bar is 2 wide, narrower
        // than the 4 of its frame.
        EXPECT_EQ(lit, int(amount * 100) * 20);
    }
}

TEST(InterfacePicture, WhatIsWrittenInTheLevelGoesBehindAMenu) {
    Stage stage;
    stage.add<Interface>();
    // Puts a white area at x in the level, either on a canvas there, 2 units wide, or on a screen
    // canvas, 30 pixels wide.
    const auto paint = [&](const char* name, float x, int order, bool inWorld) {
        Canvas& canvas = stage.make<Canvas>(name, [&](Canvas& c) {
            c.order = order;
            c.inWorld = inWorld;
            c.reference = {0, 0};
        });
        SceneObject& area = createObject("Area", &canvas.object());
        area.add<Rectangle>().size = inWorld ? Vec2(2) : Vec2(30);
        area.add<Image>();
        stage.frame(0);
        // A screen canvas counts in pixels, so the point in the level is first turned into its
        // place on the screen.
        area.setPosition(inWorld ? Vec3(x, 0, 0)
                                 : Vec3(Vec2(stage.camera.worldToScreen({x, 0, 0})), 0));
    };
    paint("Sign", -3, 0, true);
    paint("Call", 0, 1, false);
    paint("Menu", 3, 10, false);
    // Draws anew and gives one sign for each area from left to right, '#' for bright and '.' for
    // dark.
    const auto seen = [&] {
        stage.draw();
        std::string all;
        for (const float x : {-3.0f, 0.0f, 3.0f})
            all += Stage::brightness(stage.at({x, 0, 0})) > 0.5f ? '#' : '.';
        return all;
    };
    EXPECT_EQ(seen(), "###");
    Canvas::behindMenu = {10, 0};
    // The sign in the level and the canvas of order 1 make way, while the menu, whose order is the
    // 10 set above, stays.
    EXPECT_EQ(seen(), "..#");
}

TEST(InterfacePicture, ACanvasBeforeACameraFillsItsPictureAndThingsReachIt) {
    Stage stage;
    stage.add<Interface>();
    screen::setMostLines(25);  // the camera's, not the canvas's
    const LayerMask above(1u << 3);
    // The stage's camera leaves out the one layer that the second camera draws, so whatever shows
    // of it comes from the second.
    stage.camera.layers = LayerMask::all().without(above);
    auto& camera = stage.make<Camera>("Above", [&](Camera& c) {
        // Keeps the colours drawn before, which is why the grey of the stage can be expected
        // around the bar.
        c.clear = Camera::Clear::depth;
        c.layers = above;
        c.order = 1;
        c.effects = false;
        // Moved and turned, so the canvas fills the picture only if it follows its camera.
        c.object().setPose({3, 2, -7}, fromEuler({20, 30, 0}));
    });
    Canvas& canvas = createObject("Canvas", &camera.object()).add<Canvas>([](Canvas& c) {
        c.reference = {200, 100};
        c.distance = 10;
    });
    canvas.object().setLayer(3);
    SceneObject& bar = createObject("Bar", &canvas.object());
    bar.add<Rectangle>([](Rectangle& r) {
        // The upper left corner, where the rows of the picture begin as well. That is why pixel()
        // needs no turning over.
        r.anchorMin = r.anchorMax = r.pivot = {0, 1};
        r.size = {20, 9};
    });
    bar.add<Image>().colour = Colour::red;
    stage.frame(0);
    stage.draw();
    const auto pixel = [&](int x, int y) {
        const std::uint8_t* p = &stage.picture.pixels[std::size_t(y * 200 + x) * 4];
        return Colour{float(p[0]) / 255, float(p[1]) / 255, float(p[2]) / 255};
    };
    EXPECT_COLOUR(pixel(0, 0), Colour::red);
    // A bar of 20 by 9 ends at column 19 and row 8. The next two checks are the first pixels
    // beyond it.
    EXPECT_COLOUR(pixel(19, 8), Colour::red);
    EXPECT_COLOUR(pixel(19, 9), Stage::grey);
    EXPECT_COLOUR(pixel(20, 8), Stage::grey);

    // A hand of the level, in the level's light.
    auto& sun = stage.make<Light>("Sun");
    sun.kind = Light::Kind::sun;
    // Shines the way the camera looks, so the side of the hand that is seen is lit.
    sun.object().setRotation(camera.object().rotation());
    const Vec3 eye = camera.object().position();
    // At nine tenths of the way to the bar the hand stands before the canvas and covers it.
    auto& hand = stage.thing(blend(eye, bar.position(), 0.9f), Material::make("standard"));
    hand.object().setLayer(3);
    stage.draw();
    // The red bar has no blue, so blue here can only come from the hand.
    EXPECT_GT(pixel(2, 2).b, 0.5f);
    // Now a tenth beyond the bar: the canvas has to hide the hand by depth.
    hand.object().setPosition(eye + (bar.position() - eye) * 1.1f);
    stage.draw();
    EXPECT_COLOUR(pixel(2, 2), Colour::red);
    // The limit belongs to the screen and not to this test's world, so it is taken back.
    screen::setMostLines(0);
}

TEST(InterfacePicture, AnEdgeThatIsNoNumberHarmsNoOther) {
    TestWorld world;
    Renderer& renderer = world.add<Renderer>(
        Renderer::Start{.mode = Renderer::Mode::pictures, .width = 200, .height = 100});
    if (renderer.mode() == Renderer::Mode::headless) GTEST_SKIP() << "no graphics here";
    world.add<Interface>();
    SceneObject& canvas = world.make<Canvas>("Canvas").object();
    SceneObject& bar = createObject("Bar", &canvas);
    bar.add<Rectangle>();
    // Not a number, and any comparison with it is false, so limits that rely on comparing may let
    // it through. The words share the canvas with it.
    bar.add<Image>().rounding = std::nanf("");
    createObject("Words", &canvas).add<Text>().text = "Health";
    world.frames(2);
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}

// Renders in the middle of the frame and changes the text only afterwards. Sizes worked out for
// that picture are then out of date.
class Portrait : public Component {
public:
    Ref<Text> caption;
    void onFrame() override {
        object().get<Camera>()->render();
        caption->text = "Longer than before";
    }
};
COMPONENT(Portrait, Component)

TEST(InterfacePicture, APictureByHandDoesNotKeepOldSizes) {
    TestWorld world;
    world.add<Interface>();
    world.add<Renderer>(Renderer::Start{.mode = Renderer::Mode::pictures});
    SceneObject& words = createObject("Words", &world.make<Canvas>("Canvas").object());
    words.add<Rectangle>();
    // The rectangle takes its width from a single line of text, so an old size shows as a wrong
    // width.
    Text& text = words.add<Text>([](Text& t) { t.fits = true, t.wraps = false; });
    Camera& camera = world.make<Camera>("Camera");
    camera.target = Texture::makeTarget(8, 8);
    camera.object().add<Portrait>().caption = &text;
    world.frames(1);
    // Both must belong to the longer text, in the very frame that changed it.
    EXPECT_EQ(words.get<Rectangle>()->width(), text.measuredWidth());
}

TEST(InterfacePicture, AWarmFrameTakesNoMemory) {
    TestWorld world;
    world.add<Interface>();
    world.open("languages");
    // The first frames may take memory for things that are kept and used again. Counting starts
    // after them.
    world.frames(3);
    const long before = allocationCount();
    world.frames(3);
    // The count covers every use of the replaced operator new in the program, so a single one
    // anywhere in these frames fails the test.
    EXPECT_EQ(allocationCount(), before);
}

}  // namespace
