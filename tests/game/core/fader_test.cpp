/*
 * Checks how a screen fade covers and uncovers the picture, and when it has to wait, refuse or
 * stay unseen. A test makes a fader with one image above the interface and one below it, starts a
 * fade and looks at colours and flags after a number of steps of 0.02 s. The second argument of
 * FadeOut and FadeIn picks the image: true for the upper one, false for the lower. Colour to carry
 * over, lock and settings are static and outlive a fader, so they have to be put back between
 * tests.
 */
#include <gtest/gtest.h>

#include "engine/ui/image.h"
#include "game/core/game_config.h"
#include "game/core/screen_fade.h"
#include "game/core/touch_control_config.h"
#include "game/places/loading_icon.h"
#include "tests/support/test_world.h"

namespace {

class Fader : public testing::Test {
protected:
    // These are static, so an earlier test could leave a lock or a colour behind that changes the
    // next one.
    Fader() {
        TouchControlConfig::isInitialized = true;
        ScreenFade::storedFadeColor = {};
        ScreenFade::fadeLocked = false;
    }
    ScreenFade& make() {
        SceneObject& over = createObject("Fader");
        Image& under = createObject("Under", &over).add<Image>();
        // Both images start switched off, so one that shows was switched on by the fader.
        under.setEnabled(false);
        over.add<Image>().setEnabled(false);
        return over.add<ScreenFade>([&](ScreenFade& fade) { fade.underUI = &under; });
    }
    /// With its first frames behind it.
    ScreenFade& makeReady() {
        ScreenFade& fade = make();
        world.steps(1);
        // A new fader lets its first two frames pass before its timer runs. Setting the count to 0
        // skips that, so that the tests can reckon with whole steps from here.
        fade.firstFrame = 0;
        return fade;
    }

    TestWorld world;
};

}  // namespace

TEST_F(Fader, HasItsColourFromTheFirstFrameOn) {
    const ScreenFade& fade = makeReady();
    // No step is made in this test: the colours must be right as soon as the call returns, or one
    // frame would show the old one.
    ScreenFade::Flash(Colour(1, 0, 0, 0.25f), 0.1f);
    EXPECT_EQ(fade.img->colour, Colour(1, 0, 0, 0.25f));
    ScreenFade& other = makeReady();
    other.FadeOutBlack(1);
    EXPECT_EQ(other.img->colour.a, 0);
    ScreenFade& third = makeReady();
    third.img->colour = Colour::black;
    third.FadeOut(0, true);
    EXPECT_EQ(third.img->colour, Colour::black) << "at once";
}

TEST_F(Fader, DoesNotFlashForWhoHasForbiddenIt) {
    GameConfig::gameConfig.flashingfx = false;
    ScreenFade& fade = makeReady();
    ScreenFade::Flash(Colour::white, 0.5f);
    world.steps(1);
    // A forbidden flash still runs its time unseen. If it ended at once, or didn't count as
    // fading, whoever waits for it would be thrown out of step.
    EXPECT_TRUE(fade.IsFading()) << "others wait for its end";
    EXPECT_FALSE(fade.IsFaderVisible());

    fade.FadeOut(0.1f, false);
    world.steps(10);
    EXPECT_EQ(fade.underUI->colour, Colour::white);
    fade.FadeIn(0.5f, false);
    world.steps(1);
    EXPECT_EQ(fade.underUI->colour, Colour::white) << "what it covers comes back slowly";
    GameConfig::gameConfig = {};
}

TEST_F(Fader, GoesToItsColourAndBack) {
    ScreenFade& fade = makeReady();
    fade.FadeOutBlack(0.2f);
    // 0.2 s are ten steps, so five of them give an alpha of 0.5. The six that follow go one past
    // the end.
    world.steps(5);
    EXPECT_TRUE(fade.IsFadingOut());
    EXPECT_NEAR(fade.img->colour.a, 0.5f, 0.01f);
    EXPECT_FALSE(fade.underUI->isEnabled());
    world.steps(6);
    EXPECT_FALSE(fade.IsFading());
    EXPECT_TRUE(fade.IsFaded()) << "stays covered";
    EXPECT_EQ(fade.img->colour, Colour::black);

    ScreenFade::storedFadeColor = Colour::white;
    fade.FadeIn(0.2f, true);
    world.steps(2);
    EXPECT_EQ(fade.img->colour.a, 1) << "the full colour stands for a moment";
    world.steps(11);
    EXPECT_FALSE(fade.IsFaded());
    EXPECT_EQ(ScreenFade::storedFadeColor.a, 0);
}

TEST_F(Fader, ACurveOutlivesWhoeverGaveIt) {
    ScreenFade& fade = makeReady();
    fade.SetColor(Colour::black, false);
    {
        const Curve late = Curve::through({{0, 0}, {0.5f, 0}, {1, 1}});
        // The curve is gone before the first step, so the fade mustn't lean on the caller's
        // object. It stays at 0 for the first half: after 25 of 50 steps the image is still clear,
        // and after 51 it is full.
        fade.FadeOut(1, false, late);
    }
    world.steps(25);
    EXPECT_NEAR(fade.underUI->colour.a, 0, 0.05f);
    world.steps(26);
    EXPECT_EQ(fade.underUI->colour.a, 1);
}

TEST_F(Fader, ALockedOneOnlyFadesIn) {
    ScreenFade& fade = makeReady();
    fade.SetColor(Colour::white, false);
    fade.LockFade();
    fade.SetColor(Colour::black, false);
    EXPECT_EQ(fade.fadeColor, Colour::white);
    EXPECT_TRUE(world.log.has("Fade Locked"));
    fade.FadeOut(1, true);
    EXPECT_FALSE(fade.IsFading());
    fade.FadeIn(0, true);
    // A time of 0 is raised to 0.1 s. After six steps, 0.12 s, it still fades in; by the eighth it
    // is over and has taken the lock off with it.
    world.steps(6);
    EXPECT_TRUE(fade.IsFadingIn()) << "0.1 s is the shortest";
    EXPECT_TRUE(fade.IsFadeLocked());
    world.steps(2);
    EXPECT_FALSE(fade.IsFading());
    EXPECT_FALSE(fade.IsFadeLocked());
}

TEST_F(Fader, WaitsForTheFirstPictures) {
    ScreenFade& fade = make();
    // Three causes hold the timer, one after the other. Each is lifted before the next is set, so
    // that an unchanged timer can be put down to a single cause.
    fade.FadeIn(1, true);
    const float whole = fade.timer;
    world.steps(2);
    EXPECT_EQ(fade.timer, whole) << "its first two frames";
    TouchControlConfig::isInitialized = false;
    world.steps(5);
    EXPECT_EQ(fade.timer, whole) << "the resolution isn't settled";
    TouchControlConfig::isInitialized = true;
    Clock::setTimeScale(0);
    world.steps(5);
    EXPECT_EQ(fade.timer, whole) << "time stands still";
    Clock::setTimeScale(1);
    world.steps(5);
    EXPECT_LT(fade.timer, whole);
}

TEST_F(Fader, ANewOneStartsInTheColourThatWasCarriedOver) {
    ScreenFade::storedFadeColor = Colour::white;
    // No step is made, so the new fader must cover the screen from the moment it is made;
    // otherwise the new scene would flash up for a frame.
    const ScreenFade& fade = make();
    EXPECT_TRUE(fade.IsFaded());
    EXPECT_EQ(fade.img->colour, Colour::white);
}

TEST_F(Fader, TheLoadingIconShowsWhileTimeStandsStill) {
    makeReady().fadeColor = Colour::white;
    SceneObject& object = createObject("Icon");
    Image& image = createObject("Picture", &object).add<Image>();
    // A constant curve keeps the icon from pulsing, so its colour can be compared exactly.
    object.add<LoadingIcon>([](LoadingIcon& icon) { icon.sineCurve = Curve::constant(1); });
    world.steps(1);
    EXPECT_FALSE(image.isEnabled());

    Clock::setTimeScale(0);
    LoadingIcon::StartLoading();
    world.steps(20);
    EXPECT_EQ(image.colour, Colour::black) << "over a white fade";
    LoadingIcon::EndLoading();
    world.steps(20);
    EXPECT_TRUE(image.isEnabled()) << "leaves only when the world moves again";
    Clock::setTimeScale(1);
    world.steps(60);
    EXPECT_FALSE(image.isEnabled());
}
