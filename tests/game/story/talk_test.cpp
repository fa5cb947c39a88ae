/*
 * Plays conversations through in a small level and checks what is shown, who may act meanwhile and
 * what follows. Speech markup is tested alone; the other tests share a fixture that loads a small
 * dialogue table, builds speakers with a bubble of their own and presses keys for the player. A
 * typical test triggers a speaker, lets the world step so that bubbles open and letters appear,
 * presses on, and then looks at the text, the player's input pause and the keys in the save. World
 * steps stand for time, 50 to the second, so the step counts are chosen around the delays under
 * test. Later tests add questions, remarks in passing and cutscenes that wait for a speaker.
 */
#include "engine/animation/timeline.h"
#include "engine/audio/audio.h"
#include "engine/render/virtual_camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "game/core/base_key.h"
#include "game/core/dialogue_manager.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/places/button_prompt_area.h"
#include "game/story/cutscenes/cutscene.h"
#include "game/story/dialogue/npc_body_language.h"
#include "game/story/dialogue/npc_character.h"
#include "game/story/dialogue/npc_speech_bubble.h"
#include "game/story/dialogue/npc_trigger.h"
#include "game/story/dialogue/player_response_bubble.h"
#include "game/story/dialogue/speech_bubble.h"
#include "game/story/dialogue/speech_markup.h"
#include "game/ui/menu/ui_prompt.h"
#include "game/world/objects/doors/keyed_doors.h"
#include "tests/game/actors/player_level.h"

// Each row gives a raw line, the text left after parsing, one speed per shown character, and the
// indexes of characters that shake or wobble. Characters without a tag of their own get speed 60.
TEST(SpeechMarkup, SaysWhatIsShownAndHow) {
    LogWatch log;
    const struct {
        const char* line;
        const char* text;
        std::vector<float> speeds;
        std::vector<int> shakes, wobbles;
    } cases[] = {
        {"[speed20]Hé", "Hé", {20, 20}, {}, {}},
        {"[speed=2.5]A", "A", {5}, {}, {}},
        {"A[pause]BC", "ABC", {60, 1 / 0.3f, 60}, {}, {}},
        {"[beat]<b>A</b>", "<b>A</b>", {60, 60, 60, 1 / 0.15f, 60, 60, 60, 60}, {}, {}},
        {"a[Shake]bc[/]d", "abcd", {60, 60, 60, 60}, {1, 2}, {}},
        {"[number][wobble]x[/]", "42x", {60, 60, 60}, {}, {2}},
        {"[shake]a[/shake]", "a", {60}, {}, {}},
    };
    for (const auto& one : cases) {
        const SpeechMarkup speech = SpeechMarkup::parse(one.line, 42);
        EXPECT_EQ(speech.text, one.text);
        EXPECT_EQ(speech.charSpeedList, one.speeds) << one.line;
        EXPECT_EQ(speech.charShakeList, one.shakes) << one.line;
        EXPECT_EQ(speech.charWobbleList, one.wobbles) << one.line;
    }
    std::string acts;
    // Tags that stand for an act leave through the callback, by bare name and in the order of the
    // line.
    SpeechMarkup::parse("[anim]a[camera]b[sound]", 0, [&](std::string_view what) { acts += what; });
    EXPECT_EQ(acts, "animcamerasound");
}

namespace {

class Talks : public PlayerLevel {
protected:
    // The table alternates between a key with an @ and its quoted text. A newline inside a text
    // divides it into lines shown one after the other, so "hello" is read as "One" and then "Two".
    // The "slow" text has 71 letters at 30 a second, long enough to be caught unfinished after one
    // second.
    Talks() {
        world.make<DialogueManager>().SplitCSV(
            "@hello,\"One\nTwo\",@again,\"Still here\",@yes,\"Good\",@slow,\"[speed30]"
            "So many words that nobody hears the end of them before he has grown old\",@"
            "key_door_locked,\"Locked\",@");
    }

    // Builds a speaker with a canvas, bubble and text beneath him. The fields of a speech are, in
    // order, the line's key, the save key it needs, the save key it unlocks at its end, the
    // answers to choose from and who speaks after each answer. The member text is replaced on each
    // call, so it belongs to the speaker made last; make the one whose words are checked after the
    // others.
    NPCCharacter& speaker(std::vector<NPCCharacter::SpeechKey> speeches) {
        SceneObject& object = createObject("Speaker");
        SceneObject& canvas = createObject("Canvas", &object);
        canvas.add<Canvas>([](Canvas& made) { made.inWorld = true; });
        SceneObject& bubble = createObject("Bubble", &canvas);
        text = &createObject("Text", &bubble).add<Text>();
        bubble.add<NPCSpeechBubble>([&](NPCSpeechBubble& made) { made.text = text; });
        auto& made = object.add<NPCCharacter>([&](NPCCharacter& who) { who.speech_id = speeches; });
        world.steps(1);
        return made;
    }
    // The two steps after the tap give the talk time to take the press before a test looks at the
    // result.
    void press() {
        hands.tap("Action");
        world.steps(2);
    }
    /// Reads until he is silent, and answers what he said.
    std::string readAll(const NPCCharacter& who) {
        std::string said;
        // The bound of 20 rounds ends the loop even if a talk never closes, so a failure shows up
        // in the expectations and not as a hang.
        for (int i = 0; i < 20 && who.activeForInput; ++i) {
            world.steps(60);
            // A line still on show in the next round is not added twice. The search is for a
            // substring, so a line contained in an earlier one would be dropped as well.
            if (said.find(text->text) == std::string::npos) said += text->text + '|';
            press();
        }
        return said;
    }
    Ref<Text> text;
};

}  // namespace

TEST_F(Talks, EachTalkGoesOnFromTheLastAndHoldsThePlayerMeanwhile) {
    // The first speech unlocks "met" at its end and the second one needs it, so the second trigger
    // has to choose "again".
    NPCCharacter& who = speaker({{"hello", "", "met"}, {"again", "met", ""}});
    who.Trigger();
    world.steps(5);
    EXPECT_TRUE(player->InputPaused());
    // This press comes five steps after the trigger and must neither complete nor skip the first
    // line.
    press();
    EXPECT_EQ(text->text, "One") << "the bubble isn't open yet";
    EXPECT_EQ(readAll(who), "One|Two|");
    world.steps(30);
    EXPECT_FALSE(player->InputPaused());
    EXPECT_TRUE(who.IsCompleted());
    // The flag has to fall again by itself, or the second trigger below would find him still busy.
    EXPECT_FALSE(who.triggered);

    who.Trigger();
    EXPECT_EQ(readAll(who), "Still here|");
}

// The first press completes a line that is still being written, and the next one turns to the
// following line. If one press did both, a player in a hurry would miss words.
TEST_F(Talks, APressFirstShowsTheWholeLine) {
    NPCCharacter& who = speaker({{"hello"}});
    auto& bubble = *who.object().getInChildren<NPCSpeechBubble>();
    bubble.overrideLocalSpeed = true;  // slow
    who.Trigger();
    world.steps(20);
    EXPECT_FALSE(bubble.IsFinished());
    press();
    EXPECT_TRUE(bubble.IsFinished());
    EXPECT_EQ(text->text, "One");
    press();
    EXPECT_EQ(text->text, "Two");
}

// Scale 1 means that a call is visible and 0 that it is hidden. Two calls are watched, because one
// that exists when the talk begins and one made in the middle of it must both be hidden, and both
// must return afterwards.
TEST_F(Talks, WhoCallsInPassingIsSilentMeanwhile) {
    NPCCharacter& who = speaker({{"hello"}});
    const auto call = [&]() -> SceneObject& {
        return createObject("Call")
            .add<SpeechBubble>([&](SpeechBubble& made) { made.npc = &who.object(); })
            .object();
    };
    SceneObject& before = call();
    world.steps(30);
    EXPECT_EQ(before.localScale().x, 1);
    who.Trigger();
    world.steps(30);
    SceneObject& during = call();
    // A single step is all the new call gets, so it can't be seen for a while before it hides.
    world.steps(1);
    EXPECT_EQ(before.localScale().x, 0);
    EXPECT_EQ(during.localScale().x, 0);
    readAll(who);
    world.steps(60);
    EXPECT_EQ(before.localScale().x, 1);
    EXPECT_EQ(during.localScale().x, 1);
}

TEST_F(Talks, AClickGoesOnWhereItIsNoBlow) {
    for (bool mayFight : {false, true}) {
        NPCCharacter& who = speaker({{"hello"}});
        // A speaker who doesn't pause input leaves the player free to strike, so the same click
        // has to count as a blow and the line stays at "One". With input paused the click turns to
        // "Two".
        who.pauseInput = !mayFight;
        who.Trigger();
        world.steps(60);
        ASSERT_EQ(text->text, "One");
        hands.tap("MouseSlash");
        world.steps(2);
        EXPECT_EQ(text->text, mayFight ? "One" : "Two");
    }
}

TEST_F(Talks, AClickEndsWhatALockedDoorSays) {
    // The key beneath the door has not been unlocked, so triggering the door makes it speak and
    // hold the player.
    auto& door = world.make<Lock_Collectable>(
        "Door", [](Lock_Collectable& made) { createObject("Key", &made.object()).add<BaseKey>(); });
    world.steps(1);
    door.Trigger();
    world.steps(5);
    EXPECT_TRUE(player->InputPaused());
    // One click only five steps after the trigger is enough to end it and give input back two
    // steps later.
    hands.tap("MouseSlash");
    world.steps(2);
    EXPECT_FALSE(player->InputPaused());
}

TEST_F(Talks, ASignAppearsOnceALineIsComplete) {
    NPCCharacter& who = speaker({{"slow"}});
    auto& bubble = *who.object().getInChildren<NPCSpeechBubble>();
    SceneObject& sign = createObject("Sign", &bubble.object());
    bubble.next = &sign;
    who.Trigger();
    // 60 steps are 1.2 seconds, in which at most 36 of the 71 letters can have come. The press
    // then completes the line, and the sign has to be on without waiting for the next line.
    world.steps(60);
    EXPECT_FALSE(sign.isOn()) << "he still speaks";
    press();
    EXPECT_TRUE(sign.isOn());
}

TEST_F(Talks, AWordShowsTheNextOfTheCamerasThatAreOn) {
    auto& control = createObject("Bubble").add<NPCCameraControl>();
    // Three cameras are listed, and the middle one is switched off.
    for (const bool isOn : {true, false, true}) {
        SceneObject& shot = createObject("Shot");
        control.camList.push_back(&shot.add<VirtualCamera>());
        shot.setOn(isOn);
    }
    // Gives the cameras in use as bits, the first camera being the lowest one, so that a single
    // number also shows when two have priority at once. Priority 100 marks a camera as chosen.
    const auto live = [&] {
        int sum = 0;
        for (int i = 0; i < 3; ++i)
            if (control.camList[std::size_t(i)]->priority == 100) sum += 1 << i;
        return sum;
    };
    // The first word chooses camera 0, the second passes over the one that is off to camera 2, and
    // the third finds no further camera and stays there.
    for (const int expected : {0b001, 0b100, 0b100}) {
        control.NextCamera();
        EXPECT_EQ(live(), expected);
    }
    control.Reset();
    EXPECT_EQ(live(), 0);
}

// At 30 letters a second about 30 must have come after one second, whatever the length of a frame.
// At 20 frames a second that is 1.5 letters a frame, so the count has to follow the time and not
// the frames.
TEST_F(Talks, LettersComeAtTheSamePaceAtAnyFrameRate) {
    for (const int rate : {20, 60, 144}) {
        NPCCharacter& who = speaker({{"slow"}});
        auto& bubble = *who.object().getInChildren<NPCSpeechBubble>();
        who.Trigger();
        // Waits for the bubble first, for a second at most, so that the time it takes to open
        // isn't counted as writing time.
        for (int i = 0; i < rate && !bubble.FullyOpen(); ++i) world.frames(1, 1.0 / rate);
        world.frames(rate, 1.0 / rate);
        EXPECT_NEAR(bubble.charId, 30, 2) << rate;
        // He is still in the middle of his line, so he is removed before the next rate gets a
        // speaker of its own.
        who.object().destroy();
        world.steps(1);
    }
}

TEST_F(Talks, WhoIsMetSpeaksOnceAndMayGoOnByHimself) {
    NPCCharacter& who = speaker({{"hello"}});
    SceneObject& after = createObject("After");
    after.setOn(false);
    who.object().add<NPCAutoTalk>([&](NPCAutoTalk& made) {
        // Lets the talk turn its lines without a press: after 70 steps "Two" is there, and after
        // 140 the talk is over. The listed object must stay off between the lines and come on at
        // the end.
        made.fromEndOfText = true;
        made.activateObjects = {&after};
    });
    auto& threshold =
        createObject("Threshold").add<NPCTrigger>([&](NPCTrigger& made) { made.target = &who; });
    Collider& feet = *player->object().getInChildren<Collider>(true);
    // The player's collider is handed to the trigger directly, so he needn't walk there. The same
    // call further down must not start the talk again.
    threshold.onTriggerEnter(feet);
    EXPECT_TRUE(who.activeForInput);
    world.steps(70);
    EXPECT_EQ(text->text, "Two");
    EXPECT_FALSE(after.isOn());
    world.steps(70);
    EXPECT_FALSE(who.activeForInput);
    EXPECT_TRUE(after.isOn());
    threshold.onTriggerEnter(feet);
    EXPECT_FALSE(who.activeForInput);
}

// The delay of 0.5 seconds is 25 steps. The helper stops after 20, so the speaker is met but still
// silent; a direct trigger has to cut the wait short, and without one he speaks within the next 10
// steps.
TEST_F(Talks, WhoIsAboutToSpeakAnswersAtOnce) {
    const auto meet = [&]() -> NPCCharacter& {
        NPCCharacter& who = speaker({{"hello"}});
        auto& threshold = createObject("Threshold").add<NPCTrigger>([&](NPCTrigger& made) {
            made.target = &who;
            made.delay = 0.5f;
        });
        threshold.onTriggerEnter(*player->object().getInChildren<Collider>(true));
        world.steps(20);
        return who;
    };
    NPCCharacter& asked = meet();
    EXPECT_FALSE(asked.activeForInput);
    asked.Trigger();
    EXPECT_TRUE(asked.activeForInput);
    // Ends the first talk, so that it can't get in the way of the second meeting.
    asked.object().setOn(false);

    const NPCCharacter& speaks = meet();
    EXPECT_FALSE(speaks.activeForInput);
    world.steps(10);
    EXPECT_TRUE(speaks.activeForInput);
}

TEST_F(Talks, NobodyWaitsForWhatIsNeverSaid) {
    // The table has no such key. The talk must let the player go although there is no line to
    // close.
    NPCCharacter& silent = speaker({{"missing"}});
    silent.Trigger();
    world.steps(30);
    EXPECT_FALSE(player->InputPaused());

    NPCCharacter& who = speaker({{"hello"}});
    who.Trigger();
    world.steps(10);
    // Switching a speaker off in mid-talk has to end it as if he had finished: input returns, and
    // whoever waits on IsFinished can go on.
    who.object().setOn(false);
    world.steps(30);
    EXPECT_FALSE(player->InputPaused()) << "he was sent away in the middle of a word";
    EXPECT_TRUE(who.IsFinished()) << "doors and things wait for the end of his words";
}

TEST_F(Talks, WhoGoesWithHisLastWordIsNoLongerInFocus) {
    const auto& picture = world.make<PostprocessingControl>("Picture");
    NPCCharacter& who = speaker({{"again"}});
    who.dofFocus = &who.object();
    who.Trigger();
    EXPECT_EQ(picture.focusObject, who.dofFocus);
    readAll(who);
    // No step passes between switching him off and the check, so the focus has to be given up as
    // he goes and not in some later update.
    who.object().setOn(false);
    EXPECT_FALSE(picture.focusObject);
}

TEST_F(Talks, AQuestionDecidesWhoSpeaksNext) {
    const Ref<SceneObject> ask = spawn(templates::find("menu_prompt"));
    auto& prompt = *ask->get<UIPrompt>();
    // Presses through the lines until the prompt takes over. The loop looks at the prompt before
    // each new press, so no press answers it by mistake. A failed ASSERT leaves only this lambda,
    // and the test itself runs on.
    const auto readUntilAsked = [&] {
        for (int i = 0; i < 20 && !prompt.HasControl(); ++i) {
            press();
            world.steps(60);
        }
        ASSERT_TRUE(prompt.HasControl());
    };
    for (const bool yes : {true, false}) {
        NPCCharacter& glad = speaker({{"yes"}});
        NPCCharacter& sorry = speaker({{"again"}});
        // The two speakers stand in the same order as the answers: glad follows "ui_yes" and sorry
        // follows "ui_no".
        NPCCharacter& who = speaker({{"hello", "", "asked", {"ui_yes", "ui_no"}, {&glad, &sorry}}});
        who.responsePrompt = &prompt;
        // The first round unlocks this key, so it is locked again to let the second round check
        // the same change.
        GameSave::currentSave->SetKeyState("asked", false);
        who.Trigger();
        readUntilAsked();
        EXPECT_TRUE(who.activeForInput) << "he waits for the answer";
        EXPECT_FALSE(GameSave::currentSave->IsKeyUnlocked("asked"));
        // Left chooses yes and right chooses no, and the click confirms. The save key changes only
        // with the answer, so a talk left open at its question doesn't count as held.
        yes ? prompt.onLeftEvent() : prompt.onRightEvent();
        prompt.onClickEvent();
        EXPECT_FALSE(who.activeForInput);
        EXPECT_TRUE(GameSave::currentSave->IsKeyUnlocked("asked"));
        // The next speaker begins between 20 and 30 steps after the answer, that is after 0.4 to
        // 0.6 seconds.
        world.steps(20);
        EXPECT_FALSE(glad.activeForInput || sorry.activeForInput) << "a moment later";
        world.steps(10);
        EXPECT_EQ(glad.activeForInput, yes);
        EXPECT_EQ(sorry.activeForInput, !yes);
        // Reads the second talk to its end, so that the next round starts with nobody speaking.
        readAll(yes ? glad : sorry);
    }

    NPCCharacter& gone = speaker({{"hello", "", "", {"ui_yes", "ui_no"}}});
    gone.responsePrompt = &prompt;
    gone.Trigger();
    readUntilAsked();
    gone.object().setOn(false);
    EXPECT_FALSE(prompt.HasControl()) << "nobody hears the answer any more";
}

// With looping on, the third trigger starts again at the first speech although "met" is already
// unlocked. Each talk ends without being pressed on: after 62 steps he still speaks in spite of
// the press, and after 117, or 2.34 seconds, he is silent.
TEST_F(Talks, ALoopBeginsAnewAndATalkMayGoOnByItself) {
    NPCCharacter& who = speaker({{"again", "", "met"}, {"yes", "met", "known"}});
    who.loop = true;
    who.autoWaitTime = 2;
    for (const char* words : {"Still here", "Good", "Still here"}) {
        who.Trigger();
        world.steps(60);
        press();
        EXPECT_EQ(text->text, words);
        EXPECT_TRUE(who.activeForInput) << "he isn't to be hurried";
        world.steps(55);
        EXPECT_FALSE(who.activeForInput);
    }
}

TEST_F(Talks, AQuestionHasAsManyAnswersAsItLists) {
    NPCCharacter& third = speaker({{"yes"}});
    // No response prompt is set here, so the answers go to the shared list, which opens by itself
    // once the line has been said. An answer with a null speaker is simply one after which nobody
    // speaks.
    NPCCharacter& who =
        speaker({{"again", "", "", {"hello", "yes", "slow"}, {nullptr, nullptr, &third}}});
    const PlayerResponseBubble& list = *PlayerResponseBubble::instance;
    // The stick is up before the list opens. That old push must not move the choice, or a player
    // who is walking would start on the wrong answer.
    hands.setStick(Stick::left, {0, 1});
    who.Trigger();
    world.steps(100);
    ASSERT_TRUE(list.FullyOpen());
    EXPECT_EQ(list.selectedIndex, 0) << "he was still walking";
    hands.setStick(Stick::left, {0, 0});
    world.steps(2);
    hands.tap("MenuDPad Down");
    world.steps(5);
    EXPECT_EQ(list.selectedIndex, 1);
    hands.tap("MenuDPad Up");
    world.steps(5);
    // The choice is back at 0, and one push up wraps round to index 2. The stick is held for 20
    // steps to show that it doesn't run on through the list.
    hands.setStick(Stick::left, {0, 1});
    world.steps(20);
    EXPECT_EQ(list.selectedIndex, 2) << "up from the first is the last, once a push";
    press();  // with the stick still held
    EXPECT_FALSE(who.activeForInput);
    world.steps(40);
    EXPECT_TRUE(third.activeForInput);
    EXPECT_FALSE(list.open);
}

TEST_F(Talks, AnAnswerCountsThatIsHeldUntilTheListIsReady) {
    NPCCharacter& other = speaker({{"yes"}});
    NPCCharacter& who = speaker({{"again", "", "", {"yes"}, {&other}}});
    who.Trigger();
    // Stops at the first step in which the list begins to open, which is before it takes answers.
    // The button then stays down, and the press must count once the list is ready and not be lost.
    for (int i = 0; i < 100 && !PlayerResponseBubble::instance->open; ++i) world.steps(1);
    hands.press("Action");
    world.steps(100);
    EXPECT_TRUE(other.activeForInput);
    hands.release("Action");
}

TEST_F(Talks, AnAnswerIsListedOnceSomebodyHasSomethingToSayToIt) {
    // His only speech needs "far", so the answer that leads to him is left out while that key is
    // locked. The first answer leads to nobody and is listed all the same.
    NPCCharacter& early = speaker({{"hello", "far"}});
    NPCCharacter& other = speaker({{"yes"}});
    NPCCharacter& who =
        speaker({{"again", "", "", {"slow", "hello", "yes"}, {nullptr, &early, &other}}});
    const PlayerResponseBubble& list = *PlayerResponseBubble::instance;
    for (const std::size_t answers : {2u, 3u}) {
        GameSave::currentSave->SetKeyState("far", answers == 3);
        who.Trigger();
        world.steps(100);
        EXPECT_EQ(list.responseIdList.size(), answers);
        // One push up from the first answer reaches the last, which is index 1 of two or index 2
        // of three. Both must lead to the same speaker, so an index in the shortened list can't be
        // used directly on the speakers in the speech.
        hands.setStick(Stick::left, {0, 1});
        world.steps(2);
        hands.setStick(Stick::left, {0, 0});
        world.steps(2);
        press();
        world.steps(40);
        EXPECT_TRUE(other.activeForInput) << "the last one, whatever its place";
        readAll(other);
    }
}

TEST_F(Talks, AQuestionThatNothingCanAnswerLetsThePlayerGo) {
    LogWatch log;
    // With neither a prompt nor the list there is no way to answer. The talk has to report this
    // and end, or the player would stay held for good.
    PlayerResponseBubble::instance->object().destroy();
    NPCCharacter& who = speaker({{"again", "", "", {"yes"}}});
    who.Trigger();
    world.steps(120);
    EXPECT_FALSE(player->InputPaused());
    EXPECT_TRUE(log.has("nothing can take the answer"));
}

// Ends a remark while the player is in the middle of a dash. As the remark never took his input,
// its end must not pause him or break off the move.
TEST_F(Talks, ARemarkInPassingStopsNobody) {
    NPCCharacter& who = speaker({{"again"}});
    who.pauseInput = false;
    who.Trigger();
    world.steps(60);
    hands.tap("Dodge");
    world.steps(3);
    ASSERT_TRUE(player->IsDashing());
    who.ClearAutoInteract();
    who.ClearAutoInteract();
    world.steps(1);
    EXPECT_FALSE(who.activeForInput);
    EXPECT_FALSE(player->InputPaused());
    EXPECT_TRUE(player->IsDashing());
}

TEST_F(Talks, ARemarkInPassingWaitsWhileSomebodyElseTalks) {
    NPCCharacter& remark = speaker({{"again"}});
    const auto& bubble = *remark.object().getInChildren<NPCSpeechBubble>();
    // Two seconds are 100 steps, while reading the other speaker takes at least two rounds of 62
    // steps. The remark could not be active afterwards if its time had run on behind the talk.
    remark.object().add<NPCAutoTalk>([](NPCAutoTalk& song) { song.holdTime = 2; });
    remark.pauseInput = false;
    remark.Trigger();
    world.steps(30);
    EXPECT_TRUE(bubble.FullyOpen());
    NPCCharacter& who = speaker({{"hello"}});
    who.Trigger();
    world.steps(30);
    // The remark's bubble is folded up but its talk isn't over; it opens again when the other one
    // has finished.
    EXPECT_EQ(bubble.tween, 0);
    EXPECT_EQ(readAll(who), "One|Two|");
    world.steps(60);
    EXPECT_TRUE(remark.activeForInput) << "neither time nor keys were meant for him";
    EXPECT_TRUE(bubble.FullyOpen());
}

TEST_F(Talks, ACutsceneWaitsForItsSpeakerAndIsSeenOnce) {
    NPCCharacter& who = speaker({{"hello"}});
    SceneObject& object = createObject("Scene");
    // The key's id is what the scene unlocks in the save at its end, and the last trigger in this
    // test is refused because of it.
    object.add<BaseKey>([](BaseKey& key) { key.uniqueId = "cts_handler"; });
    object.add<Timeline>([](Timeline& made) { made.data = "sparring_yard"; });
    auto& scene = object.add<Cutscene>();
    who.cutscene = &scene;
    SceneObject& next = createObject("Next");
    scene.activateObjectList = {&next};
    world.steps(1);

    scene.Trigger();
    world.steps(3);
    EXPECT_TRUE(player->IsInputPausedCutscene());
    EXPECT_TRUE(ButtonPromptArea::cutscene);
    // Asking for control while the scene plays must have no effect; the player gets it back at the
    // end.
    scene.PlayerControl(true);
    world.steps(2);
    EXPECT_TRUE(player->IsInputPausedCutscene()) << "until its end";
    // The scene is held here, and the end of the speaker's talk has to set it going again. The
    // time is noted while it stands still, so a later time proves that it moved.
    scene.PauseTimeline();
    who.Trigger();
    world.steps(5);
    const float heldAt = scene.GetTimeline()->time();
    readAll(who);
    EXPECT_GT(scene.GetTimeline()->time(), heldAt);

    // Jumps to the end, so that the test needn't play the whole timeline; the steps after it let
    // the scene wind up.
    scene.GetTimeline()->setTime(scene.GetTimeline()->duration());
    world.steps(30);
    EXPECT_FALSE(scene.playing);
    EXPECT_FALSE(next.isOn());
    EXPECT_FALSE(ButtonPromptArea::cutscene);
    EXPECT_FALSE(player->InputPaused());
    EXPECT_TRUE(GameSave::currentSave->IsKeyUnlocked("cts_handler"));
    scene.Trigger();
    EXPECT_FALSE(scene.playing);
}

TEST_F(Talks, ACutsceneGoesOnWhenNobodySpeaksAfterAQuestion) {
    SceneObject& object = createObject("Scene");
    object.add<Timeline>([](Timeline& made) { made.data = "sparring_yard"; });
    auto& scene = object.add<Cutscene>();
    world.steps(1);
    scene.Trigger();
    // Tried with a line that exists and with one the table lacks. In both cases nobody is named to
    // speak after the answer, so the end of this talk is what must restart the timeline.
    for (const char* question : {"again", "missing"}) {
        NPCCharacter& who = speaker({{question, "", "", {"yes"}}});
        who.cutscene = &scene;
        scene.PauseTimeline();
        who.Trigger();
        for (int i = 0; i < 5; ++i) {
            world.steps(60);
            press();
        }
        EXPECT_FALSE(who.activeForInput) << question;
        EXPECT_TRUE(scene.timelinePlaying) << question;
    }
}

TEST_F(Talks, WhatIsSkippedStillCountsButIsNotHeard) {
    int heard = 0;
    audio::posted.join(&player->object(), [&](std::string_view name, SceneObject*) {
        // Adds one for each sound of this name. It has to stay at 0, while the save key that
        // belongs to the same scene is unlocked even though the scene was skipped.
        heard += name == "ShortCutDoorActivate";
    });
    SceneObject& object = createObject("Scene");
    object.add<Timeline>([](Timeline& made) { made.data = "last_gate_appears"; });
    auto& scene = object.add<Cutscene>([](Cutscene& made) { made.skippable = true; });
    world.steps(1);
    scene.Trigger();
    hands.press("Action");
    world.steps(60);
    hands.release("Action");
    EXPECT_FALSE(scene.playing);
    EXPECT_TRUE(GameSave::currentSave->IsKeyUnlocked("deathfreed_cutscene_watched"));
    EXPECT_EQ(heard, 0);
}

TEST_F(Talks, AHeldButtonSkipsACutscene) {
    SceneObject& object = createObject("Scene");
    object.add<Timeline>([](Timeline& made) { made.data = "sparring_yard"; });
    auto& scene = object.add<Cutscene>([](Cutscene& made) { made.skippable = true; });
    world.steps(1);
    scene.Trigger();
    // A held stick is not a wish to skip, even for longer than the button would need.
    hands.setStick(Stick::left, {0, 1});
    world.steps(60);
    EXPECT_TRUE(scene.playing) << "who still runs as it begins wants to see it";
    hands.press("Action");
    // The button needs more than 30 steps, or 0.6 seconds, and no more than 60. Releasing it
    // before that leaves the scene playing.
    world.steps(30);
    hands.release("Action");
    world.steps(2);
    EXPECT_TRUE(scene.playing) << "not held for long enough";
    hands.press("Action");
    world.steps(60);
    hands.release("Action");
    EXPECT_FALSE(scene.playing);
}
