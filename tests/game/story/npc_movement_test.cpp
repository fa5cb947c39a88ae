/*
 * Sends a guest along his points until he is gone for good. The fixture gives the player's level a
 * navigation mesh and builds the guest from the parts that he walks with. His departure is
 * remembered under a key in the save, which is what keeps a later guest with the same key from
 * showing up.
 */
#include "game/story/dialogue/npc_movement.h"

#include "engine/animation/animator.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/ai/ai_pathfinder.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "tests/game/actors/player_level.h"

namespace {

class Walkers : public PlayerLevel {
protected:
    Walkers() {
        // The component has to be there before the rebuild that follows.
        world.add<Navigation>();
        navigation::rebuild();
    }
    /// Somebody whose way leads over these points, counted from home.
    NPCMovement& walker(const std::vector<Vec3>& way, float range) {
        SceneObject& object = createObject("Guest");
        object.setPosition(home);
        // Otherwise the ball would roll and turn the guest over.
        object.add<Body>([](Body& body) { body.frozen = Frozen::rotation; });
        object.add<SphereCollider>([](SphereCollider& ball) { ball.centre.y = 0.5f; });
        object.add<GroundSensor>();
        object.add<AI_Pathfinder>();
        object.add<Animator>().data = "figure";
        object.add<BaseKey>([](BaseKey& key) { key.uniqueId = "guest_left"; });
        // Comes last, when the parts above are already on the object.
        return object.add<NPCMovement>([&](NPCMovement& made) {
            made.maxSpeed = 4;
            for (const Vec3& place : way) {
                SceneObject& point = createObject("Point");
                point.setPosition(home + place);
                made.points.push_back({&point, range, {}});
            }
        });
    }
};

}  // namespace

TEST_F(Walkers, AGuestWalksHisWayOnceAndIsGone) {
    for (const float range : {2.0f, 0.8f}) {
        // The round before has left this key set, and the new guest would vanish at once.
        GameSave::currentSave->SetKeyState("guest_left", false);
        NPCMovement& guest = walker({{8, 0, 0}, {8, 0, 6}}, range);
        world.steps(50);
        EXPECT_EQ(guest.currentPointIndex, 0) << "nobody has called him";
        guest.DoActivateTrigger();
        // The player is held from here until the guest is gone.
        guest.StopPlayer();
        world.steps(40);
        EXPECT_TRUE(player->InputPaused());
        // The way is 8 + 6 units long, about 175 steps at full speed, so 500 only keeps a stuck
        // guest from hanging the test.
        for (int i = 0; i < 500 && guest.object().isOn(); ++i) world.steps(1);
        EXPECT_FALSE(guest.object().isOn()) << range;
        // Comes to 2.3 in both rounds, since the smaller range is raised to 2. The guest may leave
        // that far short of his last point.
        EXPECT_LT(length(guest.object().position() - home - Vec3(8, 0, 6)),
                  std::max(range, 2.0f) + 0.3f);
        EXPECT_FALSE(player->InputPaused());

        NPCMovement& again = walker({{8, 0, 0}}, range);
        world.steps(1);
        EXPECT_FALSE(again.object().isOn()) << "he has left on an earlier visit";
    }
}
