/*
 * Checks the saved game: its flags, counters, spawn points and play time, and the way they go into
 * a slot or a file and come back. Most tests write with one GameSave and read with a second one of
 * the same slot, so that nothing can survive in memory alone. A load with true also changes the
 * world, such as night and items; with false it just fills the record. The store in memory shows
 * what was written and how often, and the last test turns to the slots kept as real files.
 */
#include <fstream>

#include <gtest/gtest.h>

#include "game/core/game_save.h"
#include "game/core/game_time_tracker.h"
#include "game/places/level_spawn.h"
#include "game/rooms/light_night.h"
#include "game/weapons/inventory.h"
#include "game/weapons/player_equipment.h"
#include "tests/game/core/memory_store.h"

namespace {

class SaveRecord : public testing::Test {
protected:
    void makeItems(std::initializer_list<const char*> ids) {
        SceneObject& items = createObject("Items");
        for (const char* id : ids) createObject(id, &items).add<InventoryItem>().id = id;
        // The database comes last, when its items already hang below the object.
        items.add<ItemDatabase>();
    }

    TestWorld world;
    MemoryStore store;
};

std::vector<std::string> namesOf(const auto& table) {
    std::vector<std::string> names;
    for (const auto& [name, value] : table) names.push_back(name);
    return names;
}

}  // namespace

TEST_F(SaveRecord, FlagsAreWrittenOnlyWhenTheyChange) {
    GameSave save("slot1");
    // The third argument asks for a save at once. Locking a flag that was never set changes
    // nothing, so there is neither an entry nor a save.
    save.SetKeyState("door", false, true);
    EXPECT_EQ(save.boolKeys.size(), 0u);
    EXPECT_EQ(store.saves, 0);

    save.SetKeyState("door", true, true);
    save.SetKeyState("door", true, true);
    EXPECT_EQ(store.saves, 1);
    EXPECT_TRUE(save.IsKeyUnlocked("door"));

    save.SetKeyState("door", false, true);
    EXPECT_EQ(store.saves, 2);
    EXPECT_FALSE(save.IsKeyUnlocked("door"));

    // Without the third argument the flag changes in memory only, and the count of saves stays at
    // 2.
    save.SetKeyState("gate", true);
    EXPECT_EQ(store.saves, 2);
    // An empty name counts as unlocked, so something that names no key isn't barred; an unknown
    // name is locked.
    EXPECT_TRUE(save.IsKeyUnlocked(""));
    EXPECT_FALSE(save.IsKeyUnlocked("never set"));
}

TEST_F(SaveRecord, CountersHaveNoBounds) {
    GameSave save;
    EXPECT_EQ(save.GetCountKey("currency"), 0);
    save.AddToCountKey("currency", -5);
    EXPECT_EQ(save.GetCountKey("currency"), -5);
    save.IncreaseCountKey("currency", 7);
    EXPECT_EQ(save.GetCountKey("currency"), 2);
}

TEST_F(SaveRecord, ComesBackFromItsSlot) {
    // The play time comes from the tracker and not from the record: 90 s are shown as 00:01:30.
    world.make<GameTimeTracker>().totalTime = 90;
    GameSave save("slot2");
    save.SetKeyState("opened", true);
    save.SetKeyState("closed again", true);
    save.SetKeyState("closed again", false);
    save.SetCountKey("seed", 3);
    save.SetCountKey("arrow", -1);
    save.SetSpawnPoint("lvl_Forest", "door_2");
    save.SetTempSpawnPoint("lvl_Cave", "hole");
    save.weaponId = "hammer";
    save.arrowId = "bomb";
    LightNight::nightTime = true;
    save.Save();
    // The world goes back to day in between. Otherwise the two loads below couldn't be told apart,
    // as it would be night in either case.
    LightNight::nightTime = false;

    GameSave back("slot2");
    ASSERT_TRUE(back.Load(false));
    EXPECT_EQ(namesOf(back.boolKeys), std::vector<std::string>{"opened"});
    // Counters keep the order in which they were set; sorted by name, "arrow" would come first.
    EXPECT_EQ(namesOf(back.countKeys), (std::vector<std::string>{"seed", "arrow"}));
    EXPECT_EQ(back.GetCountKey("arrow"), -1);
    EXPECT_EQ(back.GetSpawnScene(), "lvl_Forest");
    // The temporary point "hole" isn't stored, so after a load the lasting one counts.
    EXPECT_EQ(back.GetSpawnID(), "door_2");
    EXPECT_EQ(back.GetWeaponId(), "hammer");
    EXPECT_EQ(back.GetGameTimeString(), "00:01:30");
    EXPECT_TRUE(back.GetNightState());
    EXPECT_FALSE(LightNight::nightTime) << "only a load for play changes the world";
    back.Load(true);
    EXPECT_TRUE(LightNight::nightTime);
}

TEST_F(SaveRecord, ReadsARecordOfAnotherWriter) {
    // The slot's name is written in capitals, though the save was made with "slot1".
    store.slots["SLOT1"] = storedSample("save-ordinary.bin");
    GameSave save("slot1");
    ASSERT_TRUE(save.Load(true));
    EXPECT_TRUE(save.IsKeyUnlocked("unlocked_fire"));
    EXPECT_EQ(save.GetCountKey("currency"), 120);
    EXPECT_EQ(save.GetGameTimeString(), "01:02:05");
    EXPECT_EQ(save.saveData.deviceModel, "Test device");
}

TEST_F(SaveRecord, LoadingHandsOutItemsAndWeapons) {
    makeItems({"sword", "hammer", "arrow", "bomb"});
    const Inventory& inventory = world.make<Inventory>();
    const PlayerEquipment& equipment = world.make<PlayerEquipment>();
    GameSave save("slot1");
    save.SetCountKey("hammer", 1);
    // A count of 0 is an entry but not an item. The bomb is chosen below and yet stays out of the
    // left hand.
    save.SetCountKey("bomb", 0);
    save.weaponId = "hammer";
    save.arrowId = "bomb";
    save.Save();

    GameSave::currentSave = std::make_shared<GameSave>("slot1");
    GameSave::currentSave->Load(true);
    EXPECT_EQ(inventory.GetItemCount("hammer"), 1);
    ASSERT_TRUE(equipment.GetRightHandWeapon());
    EXPECT_EQ(equipment.GetRightHandWeapon()->id, "hammer");
    EXPECT_FALSE(equipment.GetLeftHandWeapon()) << "the player owns no bomb";

    // What the hands hold goes before what the record says.
    GameSave::currentSave->weaponId = "sword";
    // The right hand holds the hammer, so "sword" is overwritten. The left hand is empty and has
    // nothing to say, so the record's "bomb" stays.
    GameSave::SaveGameState();
    EXPECT_EQ(GameSave::currentSave->saveData.weapon, "hammer");
    EXPECT_EQ(GameSave::currentSave->saveData.arrows, "bomb");
}

TEST_F(SaveRecord, AnEmptySlotGivesANewGame) {
    GameSave save("slot1");
    save.SetKeyState("left over", true);
    // A failed load still empties the record: "left over" must not slip into the new game.
    EXPECT_FALSE(save.Load(true));
    EXPECT_EQ(save.boolKeys.size(), 0u);
    EXPECT_EQ(save.GetSpawnScene(), "lvl_HallOfDoors");
    EXPECT_TRUE(world.log.has("File not found: SLOT1"));
    EXPECT_TRUE(world.log.has("GAMESAVE: Failed Load"));

    save.spawnScene.clear();
    // An empty scene is stored as it is, and the default is put in on loading, so this load
    // succeeds and still gives a place to start.
    save.Save();
    EXPECT_TRUE(save.Load(true));
    EXPECT_EQ(save.GetSpawnScene(), "lvl_HallOfDoors");
}

TEST_F(SaveRecord, UnreadableSlotsFailAndAreKeptAside) {
    const Bytes foreign = storedSample("config-ordinary.bin");
    store.slots["SLOT1"] = foreign;
    GameSave save("slot1");
    EXPECT_FALSE(save.Load(true));
    // The second failure finds the same bytes and makes no second copy, or each start of the game
    // would add another file.
    EXPECT_FALSE(save.Load(true));
    save.Save();
    // A good record was saved just before, so at 100 bytes this is a new unreadable one and gets
    // the number 2.
    store.slots["SLOT1"].resize(100);
    EXPECT_FALSE(GameSave("slot1").Load(true));

    const auto folder = store.folder.path / "slots";
    EXPECT_EQ(data::read(folder / "SLOT1.unreadable1"),
              std::string(foreign.begin(), foreign.end()));
    EXPECT_EQ(data::read(folder / "SLOT1.unreadable2").value_or("").size(), 100u);
    EXPECT_FALSE(data::read(folder / "SLOT1.unreadable3"));
}

TEST_F(SaveRecord, ErasedProgressStaysErased) {
    GameSave::currentSave = std::make_shared<GameSave>("slot1");
    GameSave::SaveGameState();
    // Erasing another slot must leave the running game alone.
    GameSave("slot2").Erase();
    EXPECT_TRUE(GameSave::currentSave);

    GameSave::currentSave->Erase();
    // After its own slot is erased, the running game may still ask for a save. That must bring
    // back neither the old slot nor one with an empty name.
    GameSave::SaveGameState();
    EXPECT_FALSE(PlatformSaveGame::Exists("SLOT1"));
    EXPECT_FALSE(store.slots.contains("")) << "the record after it has no slot";
}

TEST_F(SaveRecord, RespawnGoesToTheStoredPoint) {
    GameSave save;
    save.SetTempSpawnPoint("lvl_Cave", "hole");
    save.LoadSpawnPoint();
    EXPECT_EQ(LevelSpawn::currentSpawnID, "hole");

    save.SetSpawnPoint("lvl_Forest", "door_2");
    // With both points set, a respawn goes to the lasting one, while GetSpawnID names the
    // temporary one until it is cleared.
    save.LoadSpawnPoint();
    EXPECT_EQ(LevelSpawn::currentSpawnID, "door_2");
    EXPECT_EQ(save.GetSpawnID(), "hole");
    save.ClearTempSpawn();
    EXPECT_EQ(save.GetSpawnID(), "door_2");
}

TEST_F(SaveRecord, ShowsItsTimeWithoutDays) {
    // A day has 86,400 s and is dropped: 90,000 leaves 3,600, shown as 01:00:00. Fractions are cut
    // off, so 3725.9 is 1 h, 2 min and 5 s. Negative times and NaN show as zero.
    const struct {
        float seconds;
        const char* shown;
    } cases[] = {{0, "00:00:00"},      {3725.9f, "01:02:05"}, {86'399, "23:59:59"},
                 {86'400, "00:00:00"}, {90'000, "01:00:00"},  {-5, "00:00:00"},
                 {NAN, "00:00:00"}};
    GameSave save;
    for (const auto& [seconds, shown] : cases) {
        save.saveData.gameTime = seconds;
        EXPECT_EQ(save.GetGameTimeString(), shown) << seconds;
    }
}

TEST_F(SaveRecord, FilesHoldTheSameRecord) {
    GameSave save("slot1");
    save.SetKeyState("door", true);
    save.SetCountKey("seed", 3);
    // 22 saves leave more older files than are kept, so the numbering has to stop at 20.
    for (int i = 0; i < 22; ++i) save.SaveBinary();
    save.SaveJSON();
    const auto folder = store.folder.path / "SAVEDATA";
    EXPECT_TRUE(std::filesystem::exists(folder / "Save_slot1_backup20.sav"));
    EXPECT_FALSE(std::filesystem::exists(folder / "Save_slot1_backup21.sav"));

    // Both readers have the same signature, so one loop can check that the two files give the same
    // record.
    for (const auto load : {&GameSave::LoadBinary, &GameSave::LoadJSON}) {
        GameSave back("slot1");
        EXPECT_TRUE((back.*load)(false));
        EXPECT_TRUE(back.IsKeyUnlocked("door"));
        EXPECT_EQ(back.GetCountKey("seed"), 3);
    }
    EXPECT_FALSE(GameSave("slot2").LoadBinary(false));
    EXPECT_FALSE(GameSave("slot2").LoadJSON(false));
}

TEST_F(SaveRecord, IsReadFromXml) {
    // The stream is a temporary and closes at the end of this statement, so the file is complete
    // before it is read. The text has a declaration, an attribute and an empty element, which the
    // reader must get past.
    std::ofstream(store.folder.path / "Save_slot1.xml")
        << "<?xml version=\"1.0\"?>\n<GameSaveData a=\"b\">\n"
           "  <boolKeys><string>door</string><string>lever</string></boolKeys>\n"
           "  <intKeys><IntKey><id>seed</id><value>3</value></IntKey></intKeys>\n"
           "  <spawnScene>lvl_Crypt</spawnScene><weapon /><night>false</night>\n</GameSaveData>";
    GameSave save("slot1");
    EXPECT_TRUE(save.LoadXML(false));
    EXPECT_TRUE(save.IsKeyUnlocked("door") && save.IsKeyUnlocked("lever"));
    EXPECT_EQ(save.GetCountKey("seed"), 3);
    EXPECT_EQ(save.spawnScene, "lvl_Crypt");
    EXPECT_FALSE(GameSave("slot2").LoadXML(false));
}

TEST(PCSaveGame, KeepsSlotsAsFilesOfTheDataFolder) {
    const TemporaryFolder folder;
    data::setFolder(folder.path);
    PCSaveGame store;
    EXPECT_FALSE(store.Exists("SLOT1"));
    // Here a missing slot throws on reading, unlike the store in memory, which returns nothing;
    // callers have to ask Exists first.
    EXPECT_ANY_THROW(store.ReadAllBytes("SLOT1"));
    // The zero in the middle shows that the bytes aren't treated as text that ends there.
    store.Save({1, 0, 2}, "SLOT1");
    EXPECT_EQ(store.ReadAllBytes("SLOT1"), Bytes({1, 0, 2}));
    store.Delete("SLOT1");
    EXPECT_FALSE(store.Exists("SLOT1"));
    // A slot must be a plain file name. Even "a/b", which would stay inside the folder, is
    // refused, and so is an empty name.
    for (const char* path : {"../SLOT1", "/tmp/SLOT1", "a/b", "..", ""})
        EXPECT_ANY_THROW(store.Save({1}, path)) << path;
}
