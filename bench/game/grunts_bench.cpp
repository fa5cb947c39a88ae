#include <benchmark/benchmark.h>

#include "bench/physics/enemies/enemy_field.h"
#include "engine/animation/animation.h"
#include "engine/core/assets.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"
#include "game/actors/player_global.h"
#include "game/core/globals.h"
#include "game/enemies/fighters/ai_grunt.h"

// Real grunts on the field of bench/physics/enemies, all of them after the player. The promise: 200
// take less than 0.8 ms for a frame with one step. 800 who pass through each other, so that each has as
// much to do, take about four and a half times as long; a crowd that pushes, five and a half times.

namespace {

constexpr int steps = 1000;
constexpr float playersSpeed = 7;

void block(std::string name, Vec3 place, Vec3 size) {
    SceneObject& object = createObject(std::move(name));
    object.setPosition(place);
    object.setLayer("World");
    object.add<BoxCollider>([&](BoxCollider& box) { box.size = size; });
}

void chase(benchmark::State& state, bool push) {
    [[maybe_unused]] static const bool once = [] {
        assets::addRoot("assets");
        layers::read(assets::readJson(assets::find("", "layers")));
        return true;
    }();
    chance().seed(1);
    World world;
    world.add<Physics>();
    world.add<Navigation>();
    world.add<Animation>();
    world.frame(0);

    createObject("Globals").add<Globals>([](Globals& globals) {
        globals.solidLayers = globals.floorLayers = LayerMask::of({"Default", "World"});
    });
    SceneObject& player = createObject("Player");
    player.tag = "Player";
    player.add<PlayerGlobal>();
    const EnemyField field(int(state.range(0)));
    block("Ground", {0, -1, 0}, {200, 2, 200});
    for (Vec3 place : field.blocks) block("Block", place, {2, 4, 2});
    navigation::rebuild();
    for (Vec3 place : field.enemies) {
        auto* grunt = spawn(templates::find("enemies/grunt"), flat(place))->get<AI_Grunt>();
        grunt->SetAlwaysKnowWherePlayerIs(true);
        if (!push) grunt->object().setLayer("Corpses");
    }

    int step = 0;
    for (auto _ : state) {
        player.setPosition(flat(EnemyField::preyPlace(++step, playersSpeed)));
        world.frame(0.02);
    }
}

void Grunts(benchmark::State& state) { chase(state, true); }
void GruntsWhoDontPush(benchmark::State& state) { chase(state, false); }

void sizes(benchmark::internal::Benchmark* bench) {
    bench->Arg(50)->Arg(200)->Arg(800)->Unit(benchmark::kMillisecond)->Iterations(steps);
}
BENCHMARK(Grunts)->Apply(sizes);
BENCHMARK(GruntsWhoDontPush)->Apply(sizes);

}  // namespace
