/*
 * Checks where rectangles end up on a screen of 1920 by 1080 when the screen, their parent or
 * their content changes. A helper hangs each element by one point that serves as anchor and pivot,
 * so the expected pixels can be worked out by hand. Changes to fields are read after a frame,
 * which gives the layout its turn, while a place set through setPlace is expected to hold at once.
 */
#include "engine/ui/rectangle.h"

#include <gtest/gtest.h>

#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/interface.h"
#include "engine/ui/layout_box.h"
#include "engine/ui/text.h"
#include "tests/support/test_world.h"

namespace {

class OnScreen : public testing::Test {
protected:
    OnScreen() {
        screen::setResolution(1920, 1080, false);
        world.add<Interface>();
        canvas = &world.make<Canvas>("Canvas").object();
    }

    /// Hangs in a corner, an edge or the middle of its parent.
    Rectangle& hang(SceneObject& parent, Vec2 anchor, Vec2 place = {0, 0}, Vec2 size = {100, 50}) {
        SceneObject& object = createObject("Element", &parent);
        object.setLocalPosition(Vec3(place, 0));
        return object.add<Rectangle>([&](Rectangle& r) {
            r.anchorMin = r.anchorMax = r.pivot = anchor;
            r.size = size;
        });
    }
    static Vec2 pixels(const Rectangle& of) { return Vec2(of.object().position()); }

    TestWorld world;
    SceneObject* canvas;
};

TEST_F(OnScreen, APlaceIsAPixelPlaceAndAnchorsFollowTheScreen) {
    Rectangle& corner = hang(*canvas, {1, 0}, {-20, 30});
    // The corner lies at 1920, so 20 to the left is 1900.
    EXPECT_EQ(pixels(corner), Vec2(1900, 30));
    EXPECT_EQ(corner.place(), Vec2(-20, 30));

    // A long phone shows more at its ends, a small screen all of it smaller.
    screen::setResolution(2400, 1080, false);
    world.frames(1);
    EXPECT_EQ(pixels(corner), Vec2(2380, 30));
    screen::setResolution(960, 540, false);
    world.frames(1);
    // Half the size means half the distances: 960 - 10 = 950 and 30 / 2 = 15. The place itself
    // stays in units of the canvas.
    EXPECT_EQ(pixels(corner), Vec2(950, 15));
    EXPECT_EQ(corner.place(), Vec2(-20, 30));

    // A position set from outside must outlast the layout, depth included, and not be pulled back
    // to the old place.
    corner.object().setPosition({480, 270, 7.5f});
    world.frames(1);
    EXPECT_EQ(corner.object().position(), Vec3(480, 270, 7.5f));
    corner.setPlace({-40, 0});
    // 40 units are 20 pixels here, so 960 - 20 = 940. The depth stays.
    EXPECT_EQ(corner.object().position(), Vec3(940, 0, 7.5f));
}

TEST_F(OnScreen, StretchesWithItsParent) {
    Rectangle& panel = hang(*canvas, {0.5f, 0.5f}, {100, 0}, {400, 200});
    Rectangle& inner = hang(panel.object(), {0.5f, 0.5f});
    inner.anchorMin = {0, 0};
    inner.anchorMax = {1, 0.5f};
    inner.size = {-20, 0};
    world.frames(1);
    // The anchors span the whole width and the lower half, and size is added to that: 400 - 20 =
    // 380 and 100 + 0 = 100.
    EXPECT_EQ(inner.extent(), Vec2(380, 100));
    // The panel's middle is at 1060, 540 and its lower edge at 440, so the middle of the lower
    // half is 490.
    EXPECT_EQ(pixels(inner), Vec2(1060, 490));
    panel.size.y = 400;
    world.frames(1);
    EXPECT_EQ(inner.height(), 200);
    // Now the panel reaches down to 340 and its lower half is 200 high, which puts the middle at
    // 440.
    EXPECT_EQ(pixels(inner), Vec2(1060, 440));
}

TEST_F(OnScreen, KeepsItsPoseUnderANewParentAndItsPlaceInACopy) {
    Rectangle& first = hang(*canvas, {0, 0}, {0, 0}, {400, 400});
    Rectangle& element = hang(first.object(), {1, 1}, {-10, -10});
    EXPECT_EQ(pixels(element), Vec2(390, 390));
    Rectangle& other = hang(*canvas, {1, 1}, {0, 0}, {200, 200});
    element.object().setParent(&other.object());
    world.frames(2);
    EXPECT_EQ(pixels(element), Vec2(390, 390));
    // The pose stayed, so the place had to change: it now counts from the new parent's corner at
    // 1920, 1080.
    EXPECT_EQ(element.place(), Vec2(390 - 1920, 390 - 1080));

    element.setPlace({-30, 0});
    const Ref<SceneObject> copy = spawn(Ref(&element.object()), &first.object());
    world.frames(1);
    EXPECT_EQ(copy->get<Rectangle>()->place(), Vec2(-30, 0));
    // The copy keeps its place and not its pose: 30 to the left of its new parent's corner at 400,
    // 400.
    EXPECT_EQ(Vec2(copy->position()), Vec2(370, 400));
}

TEST_F(OnScreen, BoxesPlaceTheirChildren) {
    Rectangle& frame = hang(*canvas, {0, 0}, {0, 0}, {500, 300});
    LayoutBox& box = frame.object().add<LayoutBox>();
    box.spacing = {10, 20};
    box.padding = {5, 5, 5, 5};
    // Left and top, so the rows begin under the upper edge.
    box.align = {0, 1};
    std::vector<Rectangle*> children;
    for (int i = 0; i < 4; ++i) children.push_back(&hang(frame.object(), {0, 0}));
    // What is off takes no room, so three children of 100 by 50 are left to place.
    children[1]->object().setOn(false);
    struct Case {
        LayoutBox::Kind kind;
        Vec2 places[3];
        Vec2 wanted;
    };
    for (const Case& one :
         {Case{LayoutBox::Kind::row, {{5, 245}, {115, 245}, {225, 245}}, {330, 60}},
          Case{LayoutBox::Kind::column, {{5, 245}, {5, 175}, {5, 105}}, {110, 200}},
          Case{LayoutBox::Kind::grid, {{5, 245}, {115, 245}, {5, 175}}, {220, 130}}}) {
        box.kind = one.kind;
        world.frames(1);
        EXPECT_EQ(pixels(*children[0]), one.places[0]);
        EXPECT_EQ(pixels(*children[2]), one.places[1]);
        EXPECT_EQ(pixels(*children[3]), one.places[2]);
        EXPECT_EQ(box.wantedSize(), one.wanted);
    }
}

TEST_F(OnScreen, ABoxGrowsWithTheTextInIt) {
    Rectangle& bubble = hang(*canvas, {0.5f, 0.5f}, {0, 0}, {300, 0});
    LayoutBox& box = bubble.object().add<LayoutBox>();
    box.padding = {20, 20, 20, 20};
    box.fits = box.stretches = true;
    Rectangle& inside = hang(bubble.object(), {0, 0}, {0, 0}, {260, 0});
    Text& text = inside.object().add<Text>([](Text& t) { t.fits = true; });
    text.text = "Short";
    world.frames(1);
    const float low = bubble.height();
    text.text = "A longer line that needs a second and perhaps a third one";
    world.frames(1);
    EXPECT_GT(text.lineCount(), 1);
    // The 40 is the padding above and below. The width stays 300, which is 260 for the text and 20
    // on each side.
    EXPECT_NEAR(bubble.height(), text.measured().y + 40, 0.1f);
    EXPECT_GT(bubble.height(), low);
    EXPECT_EQ(bubble.width(), 300);
}

TEST_F(OnScreen, AnAspectFitterKeepsTheShape) {
    Rectangle& view = hang(*canvas, {0.5f, 0.5f});
    AspectFitter& fitter = view.object().add<AspectFitter>();
    fitter.aspect = 2;
    screen::setResolution(2400, 1080, false);
    world.frames(1);
    // The full height allows 1080 * 2 = 2160, which fits into 2400. The full width would need a
    // height of 1200.
    EXPECT_EQ(view.extent(), Vec2(2160, 1080));
}

}  // namespace
