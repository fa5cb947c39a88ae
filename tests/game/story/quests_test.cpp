/*
 * Checks the helpers behind several quests: what is still missing, where the journey goes next,
 * and two small habits of the people on the way. The quest parts take their state from keys and
 * counts in the save and pass it on by changing the first speech id of an NPCCharacter or by
 * switching objects on. The others are checked against the number of steps that have passed.
 */
#include "game/ai/ai_look_at_ik.h"
#include "game/core/base_key.h"
#include "game/story/characters/manners.h"
#include "game/story/dialogue/npc_character.h"
#include "game/story/dialogue/npc_speech_bubble.h"
#include "game/story/quests/key_decider.h"
#include "game/story/quests/quest_counters.h"
#include "tests/game/actors/player_level.h"

using Quests = PlayerLevel;

TEST_F(Quests, ThePotsThatAreMissingAreCountedAndFound) {
    GameSave& save = *GameSave::currentSave;
    save.SetKeyState("pothead_nightgarden1", true);
    save.SetCountKey("plant_count", 1);
    save.SetKeyState("forest_edge_plant", true);
    NPCCharacter& hint = createObject("Hint").add<NPCCharacter>(
        [](NPCCharacter& who) { who.speech_id = {{"pothead_pots"}}; });
    NPCSpeechBubble& bubble = createObject("Bubble").add<NPCSpeechBubble>();
    auto& pots = createObject("Pots").add<PotCounter>([&](PotCounter& made) {
        made.speechBubble = &bubble;
        made.lastLocationLine = &hint;
        made.maxPlants = 3;
        made.finalId = "pothead_last";
        made.ids_forest = {"forest_edge_plant"};
        made.ids_gardens = {"gardens_plant"};
    });
    world.steps(1);
    // maxPlants less plant_count, so 3 - 1 = 2.
    EXPECT_EQ(bubble.integerInjectionValue, 2);
    EXPECT_FALSE(save.IsKeyUnlocked("pothead_last"));
    // The plant of the forest is found and that of the gardens isn't, so the hint's own id gets
    // the ending for the gardens.
    pots.SpeechComplete();
    EXPECT_EQ(hint.speech_id[0].id, "pothead_pots_gardens");

    // Nobody tells the counter about the new number. It has to look again by itself within these
    // steps. One missing pot is what unlocks finalId.
    save.SetCountKey("plant_count", 2);
    world.steps(60);
    EXPECT_EQ(bubble.integerInjectionValue, 1);
    EXPECT_TRUE(save.IsKeyUnlocked("pothead_last"));
    EXPECT_FALSE(save.IsKeyUnlocked("allplants"));

    // One more than there are. The number shown must stop at 0 instead of falling to -1, and the
    // quest still counts as done.
    save.SetCountKey("plant_count", 4);
    world.steps(60);
    EXPECT_EQ(bubble.integerInjectionValue, 0);
    EXPECT_TRUE(save.IsKeyUnlocked("allplants"));
}

TEST_F(Quests, TheBeatenBossesDecideWhereTheJourneyLeads) {
    // The place belongs to the first boss who still lives, in the order grandma, frog, yeti. The
    // speech goes by how many are beaten. In the last row two are, but grandma isn't, so her place
    // is shown with the second speech.
    const struct {
        bool grandma, frog, yeti;
        int shown;  // grandma's place, the forest, the mountain
        const char* speech;
    } cases[] = {
        {false, false, false, 0, "old_crow_return_re"},
        {true, false, false, 1, "old_crow_return_1"},
        {true, true, false, 2, "old_crow_return_2"},
        {false, true, true, 0, "old_crow_return_2"},
    };
    for (const auto& one : cases) {
        const auto key = [](const char* id, bool set) {
            // Written even when it is false, because the rounds share a save and the one before
            // may have set it.
            GameSave::currentSave->SetKeyState(id, set);
            return &createObject(id).add<BaseKey>([&](BaseKey& made) { made.uniqueId = id; });
        };
        Ref<SceneObject> places[3];
        Ref<NPCCharacter> people[3];
        for (int i = 0; i < 3; ++i) {
            places[i] = &createObject("Place");
            // Off to begin with, so a place that is on was switched on by the decider.
            places[i]->setOn(false);
            people[i] = &createObject("Crow").add<NPCCharacter>(
                [](NPCCharacter& who) { who.speech_id = {{"none"}}; });
        }
        createObject("Decider").add<KeyDecider>([&](KeyDecider& made) {
            made.killedGrandma = key("c_grandead", one.grandma);
            made.killedFrog = key("c_frogdead", one.frog);
            made.killedYeti = key("c_yetidead", one.yeti);
            made.showGrandma = places[0], made.showForest = places[1],
            made.showMountain = places[2];
            made.granIntro = people[0], made.frogIntro = people[1], made.yetiIntro = people[2];
        });
        world.steps(1);
        for (int i = 0; i < 3; ++i) {
            EXPECT_EQ(places[i]->isOn(), i == one.shown);
            // The two who aren't chosen must keep the line they had.
            EXPECT_EQ(people[i]->speech_id[0].id, i == one.shown ? one.speech : "none");
        }
    }
}

TEST_F(Quests, ACarriageWaitsAtTheEndOfTheLineForTheHand) {
    SceneObject& carriage = createObject("Carriage");
    auto& clerk = createObject("Clerk").add<HallCrow>([&](HallCrow& made) {
        made.endLineTime = 1;
        // Without chance in it, the place of the carriage can be worked out for each step.
        made.endLineTimeRandom = 0;
        made.typingRoll = &carriage;
    });
    world.steps(25);
    // 25 steps are half of the one second for a line, and so half of the way to 0.2.
    EXPECT_NEAR(carriage.localPosition().z, 0.1f, 0.02f);
    world.steps(100);
    // The line was full long ago. The carriage stays at 0.2 and neither runs on nor returns by
    // itself.
    EXPECT_NEAR(carriage.localPosition().z, 0.2f, 0.001f);
    clerk.Anim_ResetTyping();
    world.steps(17);
    EXPECT_LT(carriage.localPosition().z, 0.03f);
}

TEST_F(Quests, AfterTwoGlancesTheBardStillLooksAtThePlayer) {
    SceneObject& object = createObject("Bard");
    auto& look = object.add<AILookAtIK>([](AILookAtIK& made) { made.alwaysLookAtPlayer = true; });
    auto& bard = object.add<BardControl>([&](BardControl& made) { made.tempTarget = &object; });
    world.steps(1);
    // A glance takes the eyes off the player and has to restore the setting afterwards.
    bard.Anim_LookAtPoint(1);
    world.steps(10);
    // Begins while the first glance still lasts and the setting is false. If that were taken for
    // the bard's habit, he would never look at the player again.
    bard.Anim_LookAtPoint(1);
    EXPECT_FALSE(look.alwaysLookAtPlayer);
    world.steps(60);
    EXPECT_TRUE(look.alwaysLookAtPlayer);
}
