/*
 * Tests the tile floor of the frog arena with the king taken out, so nothing but the test breaks
 * or moves it. Explosions remove tiles, a blow on the sceptre brings them back, and the floor can
 * suck tiles away, tilt, be pushed and drop back into place. The later tests let the player drown
 * and check which safe position the floor gives him. Most checks follow a short wait, since the
 * floor does its work over several frames.
 */
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "game/ai/game_node.h"
#include "game/bosses/frog_king/frog_floor_hinge.h"
#include "game/bosses/frog_king/frog_septre.h"
#include "game/bosses/frog_king/frog_tile.h"
#include "game/core/base_key.h"
#include "tests/game/actors/player_level.h"

namespace {

using Hit = Damageable::DamageType;

/// The frogs' arena without the frogs.
class FrogFloor : public PlayerLevel {
protected:
    // The player is set down only after open(), when the floor is there to carry him.
    FrogFloor() {
        arena = createObject("Away").position() + Vec3(0, 20, 0);
        player->SetGodMode(true);
        open();
        player->SetPosition(arena + Vec3(0, 0, -8));
        world.steps(5);
    }
    // The king goes before the first step, so he never gets to act. Three steps then pass before
    // the parts are used.
    void open() {
        made = spawn(templates::find("bosses/frog_arena"), arena);
        made->child("King")->destroyNow();
        world.steps(3);
        floor = made->child("Floor")->get<FrogFloorHinge>();
        sceptre = made->child("Floor/Corner/Sceptre")->get<FrogSeptre>();
    }
    // Any grace time of the target is left running, which the check on a tile that has just come
    // back depends on.
    static bool hit(Damageable& target, Hit type) {
        const Vec3 place = target.object().position();
        return target.ReceiveDamage(
            {.poise = 0, .from = place + axis::up, .at = place, .type = type, .force = 0});
    }
    int missing() const {
        return int(std::ranges::count_if(floor->tiles, [](auto& one) { return !one->IsActive(); }));
    }
    // Runs frames of 0.02 s, so 0.6 s makes 30 of them. A remainder shorter than a frame is
    // dropped.
    void seconds(float time) { world.frames(int(time * 50), 0.02f); }

    Vec3 arena{0};
    Ref<SceneObject> made;
    Ref<FrogFloorHinge> floor;
    Ref<FrogSeptre> sceptre;
};

}  // namespace

TEST_F(FrogFloor, OnlyExplosionsBreakATile) {
    FrogTile& tile = *floor->tiles[10];
    // The result only says that the blow was taken, not that the tile broke.
    EXPECT_TRUE(hit(tile, Hit::Standard));
    EXPECT_TRUE(tile.IsActive());
    hit(tile, Hit::Explosion);
    EXPECT_FALSE(tile.IsActive());
    EXPECT_FALSE(tile.object().get<BoxCollider>()->isEnabled());
    EXPECT_TRUE(tile.object().getInChildren<GameNode>()->IsLocked()) << "nobody jumps there";

    tile.Reset(false);
    hit(tile, Hit::Explosion);
    EXPECT_TRUE(tile.IsActive()) << "it has just come back";
    // The grace time after Reset must be over by now, so the same explosion works again.
    seconds(0.6f);
    hit(tile, Hit::Explosion);
    EXPECT_FALSE(tile.IsActive());

    FrogTile& hard = *floor->tiles[11];
    // With this flag off and SetPlayerBombPrep called, the explosion is refused outright, while
    // the plain tile above broke.
    hard.canBeDestroyedByPlayerExplosion = false;
    hard.SetPlayerBombPrep();
    EXPECT_FALSE(hit(hard, Hit::Explosion));
    EXPECT_TRUE(hard.IsActive());
}

TEST_F(FrogFloor, ABlowOnTheSceptreBringsTilesBack) {
    const auto breakOne = [&] { hit(*floor->tiles[20], Hit::Explosion); };
    breakOne();
    seconds(0.1f);
    EXPECT_EQ(sceptre->object().layer(), layers::find("Enemy")) << "a wall stops blades";
    // Fire is refused and brings nothing back, so the one tile is still missing.
    EXPECT_FALSE(hit(*sceptre, Hit::Fire));
    EXPECT_EQ(missing(), 1);
    hit(*sceptre, Hit::Standard);
    EXPECT_EQ(missing(), 0);
    EXPECT_TRUE(made->child("Floor/Corner")->get<BaseKey>()->IsUnlocked());
    EXPECT_TRUE(sceptre->IsAlive());

    // A tile withstands explosions just after its return, so some time has to pass before it can
    // be broken again.
    seconds(2);
    breakOne();
    seconds(0.1f);
    player->SetPosition(arena + Vec3(0, 0, 150));
    hit(*sceptre, Hit::Standard);
    EXPECT_EQ(missing(), 1) << "the player is too far away";
}

TEST_F(FrogFloor, ATileThatTheSceptreHasSavedStaysThere) {
    floor->SuckRandomTile(&createObject("Mouth"));
    seconds(0.2f);
    // The blow lands while the tile is being pulled loose. The loop then watches for six seconds
    // that the pull does not take it after all.
    hit(*sceptre, Hit::Standard);
    for (int i = 0; i < 60; ++i) {
        seconds(0.1f);
        ASSERT_EQ(missing(), 0) << i;
    }
}

TEST_F(FrogFloor, SuckedTilesFlyAwayUnlessTheFloorIsDropped) {
    SceneObject& mouth = createObject("Mouth");
    mouth.setPosition(arena + Vec3(0, 4, 0));
    floor->SuckRandomTile(&mouth);
    // Dropped in the same frame, the pull is called off and the tile stays. The second pull is
    // left alone, so its tile is gone within 0.9 s and flies as shrapnel for a while.
    floor->Drop();
    seconds(1);
    EXPECT_EQ(missing(), 0);
    floor->SuckRandomTile(&mouth);
    seconds(0.9f);
    EXPECT_EQ(missing(), 1);
    EXPECT_NE(world.first<SuckShrapnel>(), nullptr);
    seconds(1);
    EXPECT_EQ(world.first<SuckShrapnel>(), nullptr) << "swallowed";
}

TEST_F(FrogFloor, IsLiftedAtOneSideAndFallsBack) {
    const SceneObject& object = floor->object();
    floor->LiftUp();
    seconds(1.5f);
    EXPECT_GT(object.position().y, arena.y + 2);
    // The forward axis has no height while the floor is level. More than 0.2 means a tilt of at
    // least about 11 degrees.
    EXPECT_GT(object.forward().y, 0.2f);
    // He started at 8 units from the middle, so he must have slid by more than 0.2.
    EXPECT_LT(player->object().position().z, arena.z - 8.2f) << "the player slides";
    floor->Drop();
    seconds(1);
    EXPECT_LT(distance(object.position(), arena), 0.01f);
    EXPECT_LT(angleBetween(object.rotation(), noTurn), 0.1f);
}

TEST_F(FrogFloor, ComesBackAfterAPush) {
    floor->Push({4, 0, 0}, 10);
    seconds(1);
    EXPECT_GT(floor->object().position().x, arena.x + 2);
    seconds(5);
    EXPECT_LT(distance(floor->object().position(), arena), 0.01f);
}

TEST_F(FrogFloor, WhoFallsOffItsVeryEdgeIsNotLeftOnTheShore) {
    // He goes into the water 12 + 2.3 = 14.3 units from the middle. His old safe position is 40
    // units away, so the last check fails if the floor does not replace it.
    constexpr float outerTile = 12, edge = 2.3f;
    player->SetSafePos(arena - axis::forward * 40.0f);
    player->object().setPosition(arena + axis::right * (outerTile + edge));
    world.steps(2);
    player->StartDrowning();
    seconds(0.1f);
    EXPECT_LT(distance(player->GetSafePos(), arena), outerTile + edge);
}

TEST_F(FrogFloor, NobodyIsLeftOnTheShoreWhileTheWayInIsShut) {
    const Vec3 shore = arena - axis::forward * 40.0f;
    SceneObject& ground = createObject("Shore");
    ground.setLayer("World");
    // The box is one unit high and centred half a unit down, so its top is level with the shore.
    ground.setPosition(shore - axis::up * 0.5f);
    ground.add<BoxCollider>([](BoxCollider& box) { box.size = {9, 1, 9}; });
    // While this key is locked the floor must leave the safe position alone. Once it is unlocked a
    // drowning player is brought to the floor, and after FrogDied the shore is kept again.
    floor->fightKey = &createObject("Fight").add<BaseKey>();
    player->SetPosition(shore);
    player->SetSafePos(shore);
    world.steps(9);
    player->StartDrowning();
    seconds(0.1f);
    EXPECT_LT(distance(player->GetSafePos(), shore), 1) << "there is other water in the level";
    floor->fightKey->Unlock();
    seconds(0.1f);
    EXPECT_LT(distance(player->GetSafePos(), arena), 20);
    player->SetSafePos(shore);
    floor->FrogDied();
    seconds(0.1f);
    EXPECT_LT(distance(player->GetSafePos(), shore), 1);
}

TEST_F(FrogFloor, WhoDrownsComesBackOnATileThatIsThereAndTheLastOnesAreSaved) {
    // Tiles 0 to 3 are left, and the safe position must be on one of them.
    for (std::size_t i = 4; i < floor->tiles.size(); ++i) hit(*floor->tiles[i], Hit::Explosion);
    player->StartDrowning();
    seconds(0.1f);
    const auto isHere = [&](const Ref<FrogTile>& tile) {
        return distance(player->GetSafePos(), tile->object().position()) < 0.1f;
    };
    EXPECT_TRUE(std::any_of(floor->tiles.begin(), floor->tiles.begin() + 4, isHere));
    // Four tiles left are still enough for the floor to stay broken. The next explosion leaves
    // three, and that brings all of them back.
    EXPECT_EQ(missing(), int(floor->tiles.size()) - 4);
    hit(*floor->tiles[0], Hit::Explosion);
    seconds(0.1f);
    EXPECT_EQ(missing(), 0);
}
