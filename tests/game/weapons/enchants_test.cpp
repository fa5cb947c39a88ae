/*
 * Checks what enchants do to damage, immunity, healing and fire, first on their own and then as
 * worn in a running level. The first fixture makes a prefab and an item for an enchant, hands the
 * item to the controller and works on the instance that the controller has made of it. The level
 * tests put on items from the database and look at the outcome in the save, the inventory and the
 * health of targets. The ids of what is worn are static, so they outlive a controller and have to
 * be cleared between tests.
 */
#include <gtest/gtest.h>

#include "game/actors/burn_debuff.h"
#include "game/actors/damageable_character.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/enchants/enchant_variants.h"
#include "game/weapons/inventory.h"
#include "game/world/objects/collectables/charm.h"
#include "game/world/objects/healing/heal_plant.h"
#include "tests/game/actors/player_level.h"
#include "tests/game/actors/stand_in.h"
#include "tests/support/test_world.h"

using DamageType = Damageable::DamageType;

namespace {

class Enchants : public testing::Test {
protected:
    Enchants() {
        // The ids are emptied before the first step, in which the controller starts; otherwise it
        // could take up what an earlier test wore.
        EnchantController::enchantIds = {};
        world.steps(1);
    }
    ~Enchants() override { EnchantController::enchantIds = {}; }

    template <class T>
    InventoryItem& item(
        const char* id, std::function<void(T&)> prepare = [](T&) {}) {
        SceneObject& prefab = world.make<T>(id, prepare).object();
        return world.make<InventoryItem>(text::join(id, " item"), [&](InventoryItem& one) {
            one.id = id;
            one.itemType = InventoryItem::Type::Enchant;
            one.prefab = &prefab;
        });
    }
    // Returns the worn instance and not the prefab, so tests see the state that changes in use.
    // The cast throws if the slot holds another type.
    template <class T>
    T& wear(
        int slot, const char* id, std::function<void(T&)> prepare = [](T&) {}) {
        worn.SetEnchant(slot, &item<T>(id, prepare));
        return dynamic_cast<T&>(*worn.GetEnchant(slot));
    }

    TestWorld world;
    PlayerGlobal& player = makePlayer();
    EnchantController& worn = player.object().add<EnchantController>();
};

}  // namespace

TEST_F(Enchants, EachPassesTheValueOnToTheNext) {
    EXPECT_EQ(worn.DamageModifier(2), 2) << "none worn";
    wear<Enchant_Fury>(0, "fury");
    auto& beast = wear<Enchant_Beast>(2, "beast");
    Damageable& target = world.make<Damageable>("Target");
    for (int i = 0; i < 7; ++i) worn.ActiveAbility(target, 1);
    // The controller multiplies: 1 × 1.25 from the fury × 1.5 from the beast after seven hits
    // gives 1.875.
    EXPECT_FLOAT_EQ(worn.DamageModifier(1), 1.25f * 1.5f);
    world.steps(255);
    EXPECT_EQ(beast.stacks, 0) << "no hit for five seconds";

    wear<Enchant_Fury>(2, "more fury");
    // The second fury takes the beast's slot, and two of the same kind add up by multiplication:
    // 1.25 × 1.25 = 1.5625.
    EXPECT_FLOAT_EQ(worn.ArrowDamageModifier(1), 1.5625f);
    // What was replaced is still among the children until the step is over, so counting comes
    // after it.
    world.steps(1);
    EXPECT_EQ(player.object().getAllInChildren<_Enchant>().size(), 2u) << "the beast is gone";
    worn.SetEnchant(0, nullptr);
    worn.SetEnchant(2, nullptr);
    EXPECT_EQ(worn.DamageModifier(1), 1);
    EXPECT_FALSE(EnchantController::HasEnchantEquipped("fury"));
}

TEST_F(Enchants, SlotsBeyondTheFourthHoldNothing) {
    worn.maxEnchants = 6;
    // Started again by hand so that the raised limit has its chance to apply; index 5 still stays
    // empty.
    worn.onStart();
    worn.SetEnchant(5, &item<Enchant_Fury>("fury"));
    EXPECT_EQ(worn.GetItem(5), nullptr);
    EXPECT_EQ(worn.DamageModifier(1), 1);
}

TEST_F(Enchants, ProtectFromOneKindOfDamageOrFromEveryFall) {
    // Both calls use slot 1, so the second immunity replaces the first and the two settings never
    // act together.
    const auto immune = [&](bool knockdown) {
        wear<Enchant_Immunity>(1, "immunity", [=](Enchant_Immunity& one) {
            one.immuneTo = DamageType::Fire;
            one.knockdown = knockdown;
        });
    };
    immune(true);
    EXPECT_TRUE(worn.ImmuneTo(DamageType::Fire));
    EXPECT_FALSE(worn.ImmuneTo(DamageType::Standard));
    // Immunity to the damage doesn't keep him on his feet while the flag is set. With the flag
    // cleared, fire can't topple him either, but other blows can until he wears might.
    EXPECT_TRUE(worn.CanGetKnockedOver(DamageType::Fire));
    immune(false);
    EXPECT_FALSE(worn.CanGetKnockedOver(DamageType::Fire));
    EXPECT_TRUE(worn.CanGetKnockedOver(DamageType::Standard));
    wear<Enchant_Might>(3, "might");
    EXPECT_FALSE(worn.CanGetKnockedOver(DamageType::Standard));
}

TEST_F(Enchants, BloodHealsForTheDeadAndFireBurnsTheLiving) {
    auto& health = *player.object().get<Damageable>();
    health.maxHealth = 3;
    wear<Enchant_Blood>(0, "blood", [](Enchant_Blood& one) { one.requiredCount = 2; });
    SceneObject& fire = world.make<BurnDebuff>("Fire").object();
    wear<FireEnchant>(1, "fire", [&](FireEnchant& one) { one.burnPrefab = &fire; });
    Damageable &target = world.make<DamageableCharacter>("Target"),
               &lever = world.make<Damageable>("Lever");
    world.steps(1);
    // One below the blood's first possible gain and two below the maximum, so a heal is visible
    // and isn't cut off.
    health.ForceHealth(1);

    worn.ActiveAbility(target, 1);
    worn.ActiveAbility(target, 1);
    // Two hits leave a single fire on the target: the second renews the first instead of adding
    // another.
    EXPECT_EQ(target.object().getAllInChildren<BurnDebuff>().size(), 1u) << "lit anew";
    worn.ActiveAbility(lever, 1);
    EXPECT_FALSE(lever.object().getInChildren<BurnDebuff>())
        << "it would be struck again and again";
    EXPECT_EQ(health.currentHealth, 1);

    // From here on the target is dead. The two blows it took alive didn't count towards the
    // required two, so the first blow now heals nothing and the second heals 1. The count then
    // begins anew, which is why the third changes nothing.
    target.ForceHealth(0);
    worn.ActiveAbility(target, 1);
    EXPECT_EQ(health.currentHealth, 1);
    worn.ActiveAbility(target, 1);
    EXPECT_EQ(health.currentHealth, 2);
    worn.ActiveAbility(target, 1);
    EXPECT_EQ(health.currentHealth, 2) << "two more have to die";
}

/// As they are worn in the game: with the items, the record and a player of flesh and blood.
using WornEnchants = PlayerLevel;

TEST_F(WornEnchants, AreStillWornAfterARestartEachSlotItsOwn) {
    const auto wear = [](std::string_view id) {
        EnchantController::instance->PutOn(*ItemDatabase::instance->GetItem(id));
    };
    // Replaces the controller on the same wearer and returns the ids the new one has come up with.
    // The step in between lets the old one go first.
    const auto restart = [&] {
        const Ref<EnchantController> old = EnchantController::instance;
        SceneObject& wearer = old->object();
        old->destroy();
        world.steps(1);
        wearer.add<EnchantController>();
        world.steps(2);
        return EnchantController::enchantIds;
    };
    using Ids = decltype(EnchantController::enchantIds);
    for (const char* id : {"enchant_fury", "enchant_might", "enchant_blood", "enchant_fire"})
        wear(id);
    EXPECT_FALSE(EnchantController::instance->HasFreeSlot());
    wear("enchant_beast");  // for the one that he has worn longest
    EnchantController::instance->TakeOff("enchant_blood");
    // The four slots were full, so the beast displaced fury, the first put on. Taking off blood
    // leaves no gap: the rest stand in the order they were put on, with the free slot last.
    const Ids worn{"enchant_might", "enchant_fire", "enchant_beast", ""};
    EXPECT_EQ(EnchantController::enchantIds, worn);

    const std::shared_ptr<GameSave> first = GameSave::currentSave;
    GameSave::currentSave = std::make_shared<GameSave>("slot2");
    // The ids follow the current save: another save brings up none, and going back to the first
    // restores all three.
    EXPECT_EQ(restart(), Ids{});
    GameSave::currentSave = first;
    EXPECT_EQ(restart(), worn);
}

TEST_F(WornEnchants, AGreenThumbNeedsNoSeeds) {
    const Ref<SceneObject> bed = spawn(templates::find("heal_plant"), home + Vec3(0, 0, 1));
    bed->get<HealPlant>()->id = "forest_plant";
    player->SetPosition(home);
    const auto plant = [&] {
        world.steps(5);
        hands.tap("Action");
        world.steps(40);
        return bed->get<HealPlant>()->grown;
    };
    // The first attempt has to fail, or the second wouldn't show that the enchant makes the
    // difference.
    EXPECT_FALSE(plant());
    EnchantController::instance->PutOn(*ItemDatabase::instance->GetItem("enchant_greenthumb"));
    EXPECT_TRUE(plant());
    EXPECT_EQ(Inventory::instance->GetSeedCount(), 0);
}

TEST_F(WornEnchants, WhoeverFindsOneWearsIt) {
    const Ref<SceneObject> charm = spawn(templates::find("charm"), home);
    charm->get<Charm>()->itemId = "enchant_shadow";
    world.steps(2);
    charm->get<Charm>()->Trigger();
    EXPECT_TRUE(EnchantController::HasEnchantEquipped("enchant_shadow"));
    EXPECT_TRUE(Inventory::instance->GetItem("enchant_shadow"));
}

TEST_F(WornEnchants, LightningTakesNothingFromTheBlow) {
    const DamageableCharacter &one = target({-0.5f, 0, 1.6f}), &beside = target({0.6f, 0, 1.7f}),
                              &away = target({0, 0, 6});
    player->SetPosition(home);
    // A short push on the stick turns him to face the targets. It also moves him, hence the second
    // SetPosition before the blow.
    hands.setStick(Stick::left, {0, 1});
    world.steps(5);
    hands.setStick(Stick::left, {0, 0});
    EnchantController::instance->PutOn(*ItemDatabase::instance->GetItem("enchant_lightning"));
    player->SetPosition(home);
    world.steps(30);
    hands.tap("Attack");
    world.steps(25);
    // Both within the sword's reach lose the full 4 of the blow. The one beyond it loses only the
    // lightning's 2.
    EXPECT_EQ(one.currentHealth, 96);
    EXPECT_EQ(beside.currentHealth, 96);
    EXPECT_EQ(away.currentHealth, 98);
}
