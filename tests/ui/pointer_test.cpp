/*
 * Feeds pointer events by hand into the menu of a real scene and checks which buttons light up,
 * are held and click. The fixture joins a listener to each button that adds its name to one
 * string, so a test can compare all clicks and their order at once. Later tests remove, hide or
 * cover targets between two events, or from within one, since the pointer remembers what it was
 * over and what it pressed.
 */
#include "engine/ui/pointer.h"

#include <gtest/gtest.h>

#include "engine/render/screen.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/interface.h"
#include "engine/ui/rectangle.h"
#include "tests/support/test_world.h"

namespace {

using Kind = PointerEvent::Kind;

/// The menu of three buttons, with time standing still, as it does in a paused game.
class Menu : public testing::Test {
protected:
    Menu() {
        screen::setResolution(1920, 1080, false);
        world.add<Interface>();
        world.open("languages");
        // The buttons are kept in the order of the children, and the tests rely on it: Continue,
        // New journey, Options.
        for (SceneObject& child : world.find("Menu")->children())
            if (Button* button = child.get<Button>()) {
                buttons.push_back(button);
                button->clicked.join(button,
                                     [this, button] { clicks += button->object().name + ' '; });
            }
        Clock::setTimeScale(0);
        world.frames(2);
    }
    // Runs before the members are destroyed, so the clock goes again while the world still stands.
    ~Menu() override { Clock::setTimeScale(1); }

    static Vec2 middle(const Component& of) { return Vec2(of.object().position()); }
    // The mouse is pointer 0 and leaves the last field at its default; a finger sets it and brings
    // an id of its own.
    static bool mouse(Kind kind, Vec2 at) { return pointer::handle({kind, 0, at}); }
    static bool finger(int id, Kind kind, Vec2 at) { return pointer::handle({kind, id, at, true}); }

    TestWorld world;
    std::vector<Button*> buttons;
    std::string clicks;
};

TEST_F(Menu, IsWorkedByPointerTouchAndKeys) {
    // Stops here if the scene has changed, as the lines below reach for the third button.
    ASSERT_EQ(buttons.size(), 3u);
    const Vec2 second = middle(*buttons[1]);
    mouse(Kind::moved, second);
    EXPECT_TRUE(buttons[1]->isLit());
    EXPECT_TRUE(mouse(Kind::pressed, second));
    EXPECT_TRUE(mouse(Kind::released, second));
    EXPECT_EQ(clicks, "New journey ");

    finger(7, Kind::pressed, middle(*buttons[2]));
    finger(7, Kind::released, middle(*buttons[2]));
    // A lifted finger is nowhere, so unlike the mouse it leaves no light behind.
    EXPECT_FALSE(buttons[2]->isLit());

    // What the game's menu does when keys or a pad reach an entry and confirm it.
    buttons[0]->setChosen(true);
    // Game time stands still, so the tint can only arrive if it follows unscaled time.
    world.frames(30);
    EXPECT_EQ(buttons[0]->face->colour, buttons[0]->lit);
    buttons[0]->Click();
    EXPECT_EQ(clicks, "New journey Options Continue ");
}

TEST_F(Menu, ClicksNothingWhenThePointerSlipsAwayOrTheButtonDoesNotWork) {
    const Vec2 first = middle(*buttons[0]), second = middle(*buttons[1]);
    mouse(Kind::pressed, first);
    mouse(Kind::moved, second);
    // While the first button is pressed, another one under the pointer doesn't light up.
    EXPECT_FALSE(buttons[1]->isLit());
    mouse(Kind::released, second);

    finger(1, Kind::pressed, first);
    finger(1, Kind::cancelled, first);
    mouse(Kind::pressed, first);
    pointer::cancelAll();
    // The press was cancelled, so this release belongs to nothing.
    mouse(Kind::released, first);

    mouse(Kind::pressed, second);
    // Turned off between press and release; the release must not reach it, and the hold must end
    // too.
    buttons[1]->object().setOn(false);
    mouse(Kind::released, second);

    buttons[2]->works = false;
    mouse(Kind::pressed, middle(*buttons[2]));
    mouse(Kind::released, middle(*buttons[2]));
    // Covers all five attempts: slipped away, finger cancelled, all cancelled, turned off and not
    // working.
    EXPECT_EQ(clicks, "");
    EXPECT_FALSE(buttons[1]->isHeld());
}

TEST_F(Menu, TwoFingersWorkTwoButtons) {
    finger(1, Kind::pressed, middle(*buttons[0]));
    finger(2, Kind::pressed, middle(*buttons[1]));
    // Each finger has its own press; the second must not take the hold from the first.
    EXPECT_TRUE(buttons[0]->isHeld() && buttons[1]->isHeld());
    finger(1, Kind::released, middle(*buttons[0]));
    finger(2, Kind::released, middle(*buttons[1]));
    EXPECT_EQ(clicks, "Continue New journey ");
}

TEST_F(Menu, AButtonMayEndItsSceneWhenClicked) {
    SceneObject& canvas = buttons[0]->object().root();
    // The canvas is turned off by a call kept as data and destroyed by a listener, both while its
    // button is still busy with the click.
    buttons[0]->click.calls.push_back({&canvas, "setOn", false});
    buttons[0]->clicked.join(buttons[0], [&] { canvas.destroy(); });
    mouse(Kind::pressed, middle(*buttons[0]));
    mouse(Kind::released, middle(*buttons[0]));
    EXPECT_EQ(clicks, "Continue ");
    // Gives the destruction a frame to be carried out before the pointer looks again.
    world.frames(1);
    EXPECT_FALSE(mouse(Kind::moved, {960, 540}));
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}

TEST_F(Menu, ComesBackAliveUnderAPointerThatStoodStill) {
    const Vec2 second = middle(*buttons[1]);
    SceneObject& menu = *buttons[1]->object().parent();
    mouse(Kind::moved, second);
    menu.setOn(false);
    // Off and on without a frame between, so the pointer has no other moment to notice.
    menu.setOn(true);
    // Still over the same button. If the pointer took it for its old target, nothing would be
    // entered and the button would stay dark.
    mouse(Kind::moved, second + Vec2(1, 0));
    EXPECT_TRUE(buttons[1]->isLit());
}

// Destroys its rival at once when the pointer leaves, which is in the middle of handling another
// event.
class Jealous : public PointerTarget {
public:
    Ref<SceneObject> rival;
    void onPointerLeave(const PointerEvent&) override { rival->destroyNow(); }
};
COMPONENT(Jealous, PointerTarget)

TEST_F(Menu, WhoIsLeftMayEndWhatIsPressedNext) {
    const Vec2 first = middle(*buttons[0]), second = middle(*buttons[1]);
    // Ends the button alone; its object stays and gets the jealous target in its place.
    buttons[0]->destroy();
    SceneObject& object = buttons[0]->object();
    world.frames(1);
    object.add<Jealous>().rival = &buttons[1]->object();
    mouse(Kind::moved, first);
    // No move comes before, so this press first leaves the jealous one, and that destroys the
    // button it was meant for.
    mouse(Kind::pressed, second);
    mouse(Kind::released, second);
    EXPECT_EQ(clicks, "");
    EXPECT_EQ(pointer::targetAt(second), nullptr);
}

/// As the controls on a touch screen are.
class ForFingers : public PointerTarget {
public:
    bool takesMouse() const override { return false; }
};
COMPONENT(ForFingers, PointerTarget)

TEST_F(Menu, TheMouseReachesWhatLiesBehindAControlForFingers) {
    const Vec2 first = middle(*buttons[0]);
    SceneObject& anywhere = createObject("Anywhere");
    // Order 10 puts it above the menu, so it gets the finger first.
    anywhere.add<Canvas>([](Canvas& canvas) { canvas.order = 10; });
    anywhere.add<ForFingers>();
    finger(3, Kind::pressed, first);
    finger(3, Kind::released, first);
    EXPECT_EQ(clicks, "");
    mouse(Kind::pressed, first);
    mouse(Kind::released, first);
    EXPECT_NE(clicks, "");
}

TEST_F(Menu, WhatLiesAboveStopsThePointerUnlessItsGroupLetsItThrough) {
    const Vec2 first = middle(*buttons[0]);
    SceneObject& curtain = createObject("Curtain");
    curtain.add<Canvas>([](Canvas& canvas) { canvas.order = 10; });
    Image& image = curtain.add<Image>();
    // An image alone doesn't stop the pointer; it has to be told to.
    EXPECT_EQ(pointer::targetAt(first), buttons[0]);
    EXPECT_FALSE(pointer::isCovered({5, 5}));
    image.blocksPointer = true;
    // Nothing is hit, not even the button below: the image blocks without being a target itself.
    EXPECT_EQ(pointer::targetAt(first), nullptr);
    EXPECT_TRUE(pointer::isCovered({5, 5}));
    curtain.add<CanvasGroup>().takesPointer = false;
    EXPECT_EQ(pointer::targetAt(first), buttons[0]);
    curtain.get<CanvasGroup>()->takesPointer = true;
    // Still blocking, but now below the menu, so the button is reached first.
    curtain.get<Canvas>()->order = -1;
    EXPECT_EQ(pointer::targetAt(first), buttons[0]);
}

}  // namespace
