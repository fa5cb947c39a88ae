/*
 * Checks the people who talk and the scenes around them: who says what, how often, and what an
 * interruption leaves behind. Most of it hangs on keys in the current save, which tests set before
 * an object starts or between two triggers. The companion depends on the night flag too, so his
 * tests begin by setting it. Speech is checked by the id of the line, not by its text.
 */
#include "game/core/base_key.h"
#include "game/core/ui_control.h"
#include "game/rooms/light_night.h"
#include "game/story/companion/devirivir_leap.h"
#include "game/story/companion/devirivir_uzivoroz.h"
#include "game/story/cutscenes/cut_scene_camera.h"
#include "game/story/cutscenes/story_stages.h"
#include "game/story/dialogue/npc_secrets.h"
#include "game/story/dialogue/npc_zezeduvud.h"
#include "tests/game/actors/player_level.h"

using People = PlayerLevel;

TEST_F(People, AHintLeadsToAShrineThatIsMissingAndCanBeReached) {
    GameSave& save = *GameSave::currentSave;
    auto& crow = createObject("Crow").add<NPCSecrets>([](NPCSecrets& made) {
        made.speech_id = {{"secret_done"}};
        made.secretIds = {"shrine_hall", "shrine_swamp", "shrine_forest_edge"};
    });
    // The rounds share one save, so what was found adds up. Two askings in a row name different
    // shrines, and the swamp is left out while its door is shut. Once the hall and the forest edge
    // are found, only the swamp is missing, so there is no hint to give until swamp_door is set.
    // When all three are found, the line he started with returns.
    const struct {
        const char* found;  // before he asks
        const char* said;
    } cases[] = {
        {"", "secret_shrine_hall"},
        {"", "secret_shrine_forest_edge"},
        {"shrine_hall", "secret_shrine_forest_edge"},
        {"shrine_forest_edge", "jeff_secret_none_available"},
        {"swamp_door", "secret_shrine_swamp"},
        {"shrine_swamp", "secret_done"},
    };
    for (const auto& one : cases) {
        if (*one.found) save.SetKeyState(one.found, true);
        crow.Trigger();
        EXPECT_EQ(crow.speech_id[0].id, one.said) << one.found;
    }
}

TEST_F(People, EachVisitHasASpeechAndAShorterOne) {
    // Each round is a new visit with a new object, so the count must live outside it, under
    // speechCounterId. When both speeches have been heard he goes back to the first and stays
    // there, rather than taking turns.
    for (const char* words : {"first", "second", "first", "first"}) {
        auto& who = createObject("Guest").add<NPCZezeduvud>([](NPCZezeduvud& made) {
            made.speechCounterId = "guest";
            made.speechPerSceneReload = {{"first"}, {"second"}};
        });
        world.steps(1);
        EXPECT_EQ(who.GetCurrentTextId(), words);
        who.Trigger();
        // Only the plain ids were listed. The shorter speech is found by adding the ending to the
        // one just heard.
        EXPECT_EQ(who.GetCurrentTextId(), std::string(words) + "_re");
        who.Trigger();
        who.object().destroy();
        world.steps(1);
    }
}

TEST_F(People, TheCompanionSpeaksUpNowAndThenUntilDaybreak) {
    LightNight::nightTime = true;
    DevirivirUzivoroz& companion = *DevirivirUzivoroz::instance;
    const auto said = [&] { return companion.npc->speech_id[0].id; };
    companion.TurnOn();
    world.steps(55);
    EXPECT_EQ(said(), "jeff_quest_start");
    // A roll is worth a remark, but not so soon after the last words. It isn't used up by this, as
    // the same deed gets its remark 250 steps later.
    PlayerGlobal::did(PlayerDeed::rolled);
    EXPECT_EQ(said(), "jeff_quest_start") << "he has just spoken";
    PlayerGlobal::did(PlayerDeed::keptFromDoor);
    EXPECT_TRUE(companion.npc->IsFinished()) << "the door's words are alone";

    world.steps(250);
    PlayerGlobal::did(PlayerDeed::rolled);
    EXPECT_EQ(said(), "jeff_quip_roll");
    // Unlike a remark on a deed, this one is kept while he rests and comes when the pause is over.
    companion.ShowText("jeff_shore");
    EXPECT_EQ(said(), "jeff_quip_roll");
    world.steps(255);
    EXPECT_EQ(said(), "jeff_shore") << "what belongs to a place waits for its turn";

    PlayerGlobal::did(PlayerDeed::rolled);
    EXPECT_EQ(said(), "jeff_shore") << "once is enough";
    // Of three deeds in a row, only the one in the middle gets its words.
    PlayerGlobal::did(PlayerDeed::slammed);
    PlayerGlobal::did(PlayerDeed::wentIntoSewer);
    PlayerGlobal::did(PlayerDeed::fell);
    world.steps(55);
    EXPECT_EQ(said(), "jeff_quip_sewer");
    // The first drowning gets a remark and the second none, being a repeat. The second still
    // starts a new pause, which is why the fall right after it goes without a word.
    for (int i = 0; i < 2; ++i) {
        world.steps(260);
        PlayerGlobal::did(PlayerDeed::drowned);
    }
    PlayerGlobal::did(PlayerDeed::fell);
    EXPECT_EQ(said(), "jeff_quip_drown") << "he rests, though he said nothing to the second";

    LightNight::nightTime = false;
    world.steps(1);
    EXPECT_FALSE(DevirivirUzivoroz::backpackOn);
    EXPECT_FALSE(companion.object().isOn());
}

TEST_F(People, TheCompanionWaitsAgainAfterDaylightHasEndedTheRide) {
    LightNight::nightTime = true;
    // Set before the place is spawned, so that the waiting companion finds it when he starts.
    GameSave::currentSave->SetKeyState("drop_trinket_teddy", true);
    const Ref<SceneObject> place = spawn(templates::find("companion/waiting"));
    const Ref<DevirivirUzivorozStarter> he = place->getInChildren<DevirivirUzivorozStarter>();
    world.steps(1);
    he->SpeechComplete();
    // Long enough for the whole leap. He then rides along, and the one who waited is switched off.
    world.steps(120);
    EXPECT_TRUE(DevirivirUzivoroz::backpackOn);
    EXPECT_FALSE(he->object().isOn());
    const NPCCharacter& remarks = *DevirivirUzivoroz::instance->npc;
    EXPECT_FALSE(remarks.IsFinished());

    LightNight::nightTime = false;
    // A single step of daylight has to undo all of it: the ride, the remark he is in the middle
    // of, and the absence of the one who waits.
    world.steps(1);
    EXPECT_TRUE(remarks.IsFinished()) << "nobody is there to say it";
    EXPECT_TRUE(he->object().isOn());
    EXPECT_TRUE(he->npcText->isOn());
}

TEST_F(People, TheCompanionRidesOnWithWhoDiesAsHeLeaps) {
    LightNight::nightTime = true;
    GameSave::currentSave->SetKeyState("drop_trinket_teddy", true);
    const Ref<SceneObject> place = spawn(templates::find("companion/waiting"));
    world.steps(1);
    place->getInChildren<DevirivirUzivorozStarter>()->SpeechComplete();
    auto& health = *player->object().get<Damageable>();
    // With one point left, the plain blow below is enough to kill him while the leap has only
    // begun.
    health.SetHealth(1);
    health.ReceiveDamage({});
    // If he lived, the checks below would say nothing about dying.
    ASSERT_FALSE(player->IsAlive());
    world.steps(60);
    EXPECT_TRUE(DevirivirUzivoroz::backpackOn);
    // His death takes the weapon from him, and a leap that still reached for it would leave this
    // line in the log.
    EXPECT_FALSE(world.log.has("followed a reference")) << "his weapon lies somewhere";
}

TEST_F(People, TheLastStageThatIsReachedIsShown) {
    GameSave& save = *GameSave::currentSave;
    SceneObject* on[3];
    SceneObject* off[3];
    auto& stages = createObject("Story").add<CutsceneControl>([&](CutsceneControl& made) {
        for (int i = 0; i < 3; ++i) {
            on[i] = &createObject("On");
            on[i]->setOn(false);
            off[i] = &createObject("Off");
            CutsceneControl::CutsceneStage& stage = made.stages.emplace_back();
            stage.turnOn = on[i];
            stage.turnOff = off[i];
            stage.keyId = text::join("stage", i);
        }
        // Two stages are reached before the story starts, so it has to pick the later one by
        // itself.
        save.SetKeyState("stage0", true);
        save.SetKeyState("stage1", true);
    });
    // Gives one pair for each stage, first its turnOn and then its turnOff object.
    const auto shown = [&] {
        std::string result;
        for (int i = 0; i < 3; ++i) result += text::join(on[i]->isOn(), off[i]->isOn(), ' ');
        return result;
    };
    world.steps(2);
    // Stage 0 is over, so both of its objects are off. Stage 1 is shown, and stage 2 still has
    // only what it will turn off.
    EXPECT_EQ(shown(), "FalseFalse TrueFalse FalseTrue ");
    save.SetKeyState("stage2", true);
    world.steps(2);
    // A stage that is reached during play is added to the one before, which stays as it was.
    EXPECT_EQ(shown(), "FalseFalse TrueFalse TrueFalse ");
    EXPECT_TRUE(stages.stages[2].used);
}

TEST_F(People, AnyButtonEndsTheLookAtABossThatHasBegun) {
    SceneObject& intro = createObject("Look");
    auto& begins = intro.add<BaseKey>();
    auto& look = intro.add<CutSceneCamera>();
    // The only press in this test. It comes before the scene begins, is ignored for its first five
    // steps, and has ended it ten steps later.
    hands.press("Attack");
    world.steps(30);
    EXPECT_FALSE(player->IsInputPausedCutscene()) << "the player isn't in the room yet";
    look.StartCutscene();
    world.steps(5);
    EXPECT_TRUE(player->IsInputPausedCutscene()) << "the blow that he came in with";
    EXPECT_FALSE(begins.IsUnlocked());
    world.steps(10);
    EXPECT_FALSE(player->IsInputPausedCutscene());
    EXPECT_TRUE(begins.IsUnlocked()) << "who waits for the fight";
}

TEST_F(People, WhoIsTakenAwayFromTheLookAtABossHasHisDisplay) {
    SceneObject& intro = createObject("Look");
    auto& look = intro.add<CutSceneCamera>();
    look.StartCutscene();
    look.HideUI();  // its clip begins with that
    world.steps(5);
    // Switching the object off cuts the scene short, so the end it would have reached can't give
    // back the controls and the display. Both have to return all the same.
    intro.setOn(false);
    world.steps(5);
    EXPECT_FALSE(player->IsInputPausedCutscene());
    EXPECT_FALSE(UI_Control::IsHidden());
}
