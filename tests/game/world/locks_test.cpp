/*
 * Puts locks and keys in a test world and checks when a lock opens, shuts or is forced open. A new
 * GameSave becomes the current one before each test, as keys with an id take their state from it.
 * The tests of timing change a key, let frames pass so that the lock notices, and then read which
 * calls a counting lock has received.
 */
#include <gtest/gtest.h>

#include "game/core/game_save.h"
#include "game/world/signals/base_lock.h"
#include "tests/game/core/memory_store.h"

/// Counts what it is asked to do.
class CountingLock : public BaseLock {
public:
    int opened = 0, forced = 0, closed = 0;
    void doUnlock() override { ++opened; }
    void forceOpen() override { ++forced; }
    void doLock() override { ++closed; }
};
COMPONENT(CountingLock, BaseLock)

namespace {

class Locks : public testing::Test {
protected:
    Locks() { GameSave::currentSave = std::make_shared<GameSave>("slot1"); }

    BaseKey& key(std::string_view id, bool active = false) {
        return world.make<BaseKey>("Key", [&](BaseKey& k) {
            k.uniqueId = std::string(id);
            k.active = active;
        });
    }
    CountingLock& lock(std::vector<Ref<BaseKey>> keys) {
        return world.make<CountingLock>("Lock", [&](CountingLock& l) { l.key = std::move(keys); });
    }

    MemoryStore store;
    TestWorld world;
};

}  // namespace

TEST_F(Locks, AKeyLivesInTheRecord) {
    GameSave& save = *GameSave::currentSave;
    save.SetKeyState("gate", true);
    BaseKey& gate = key("gate");
    EXPECT_TRUE(gate.IsUnlocked());

    gate.saveGameOnChange = true;
    gate.Unlock();
    EXPECT_EQ(store.saves, 0);  // no change
    gate.Lock();
    EXPECT_EQ(store.saves, 1);
    EXPECT_FALSE(save.IsKeyUnlocked("gate"));

    // Written past the key, the new state reaches only the record. The key still answers with what
    // it read last until IsUnlocked(false) makes it look again.
    save.SetKeyState("gate", true);
    EXPECT_FALSE(gate.IsUnlocked());
    EXPECT_TRUE(gate.IsUnlocked(false));  // reads it again

    EXPECT_TRUE(key("", true).IsUnlocked(true));
}

TEST_F(Locks, AllKeysOrAnyOpenALock) {
    BaseKey &open = key("", true), &shut = key("");
    // Null entries are skipped and a key may stand twice. With no keys at all, a lock that asks
    // for all of them opens, and one that asks for any stays shut.
    const struct {
        std::vector<Ref<BaseKey>> keys;
        bool any, opens;
    } cases[] = {
        {{&open, nullptr, &open}, false, true}, {{&open, &shut}, false, false}, {{}, false, true},
        {{nullptr, &shut}, true, false},        {{&shut, &open}, true, true},   {{}, true, false},
    };
    for (const auto& one : cases)
        for (const bool inverted : {false, true}) {
            CountingLock& tried = lock(one.keys);
            tried.useOrSwitch = one.any;
            tried.invertLock = inverted;
            world.frames(2);
            EXPECT_EQ(tried.IsUnlocked(), one.opens != inverted)
                << "case " << &one - cases << (inverted ? ", inverted" : "");
        }
}

TEST_F(Locks, TheDelayStartsAgainWhenAKeyFails) {
    BaseKey& lever = key("lever");
    CountingLock& gate = lock({&lever});
    gate.baseUnlockDelay = 0.5f;
    world.frames(1, 0.1);
    lever.Unlock();
    world.frames(4, 0.1);
    lever.Lock();
    world.frames(1, 0.1);
    // The delay begins anew here. Had it gone on, the 0.4 s before and the 0.5 s after would have
    // passed the 0.5 s asked for; instead the sixth frame opens the gate.
    lever.Unlock();
    world.frames(5, 0.1);
    EXPECT_EQ(gate.opened, 0);
    world.frames(1, 0.1);
    EXPECT_EQ(gate.opened, 1);
    EXPECT_EQ(gate.closed, 2);
}

TEST_F(Locks, WhatWasOpenedBeforeOpensWithoutAShow) {
    GameSave::currentSave->SetKeyState("won", true);
    BaseKey& won = key("won");
    CountingLock &gate = lock({&won}), &nameless = lock({&key("")});
    world.frames(3);
    EXPECT_EQ(gate.forced, 1);
    EXPECT_EQ(gate.opened, 0);
    // The record can't know it, and the key's own flag shuts it again.
    EXPECT_EQ(nameless.forced, 1);
    EXPECT_TRUE(nameless.IsLocked());
    EXPECT_EQ(world.log.count("its key has no id"), 1);

    // A key found unlocked at the start led to forceOpen; unlocked again during play, it leads to
    // doUnlock.
    won.Lock();
    world.frames(2);
    won.Unlock();
    world.frames(2);
    EXPECT_EQ(gate.opened, 1);
}
