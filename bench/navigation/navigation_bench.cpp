#include <benchmark/benchmark.h>

#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"
#include "tests/support/maze.h"

// The promise: fifty paths take less than a physics step, 20 ms, in a level of 100 by 100 units,
// also when nobody can get where they want.

namespace {

class Walker : public Component {};
COMPONENT(Walker, Component)

struct Maze {
    World world;
    Walker* walker;
    Maze() {
        world.add<Physics>();
        world.add<Navigation>();
        buildMaze();
        walker = &createObject("Walker").add<Walker>();
    }
};

void BuildGround(benchmark::State& state) {
    Maze maze;
    for (auto _ : state) {
        navigation::rebuild();
        benchmark::DoNotOptimize(navigation::nearestPoint({5, 0, 5}, 1));
    }
}

/// From one corner of the level to places all over it, or to as many on an island beside it.
void fiftyPaths(benchmark::State& state, Vec3 goal, Vec3 apart) {
    Maze maze;
    addBlock({150, -0.5f, 50}, {50, 1, 100});
    navigation::rebuild();
    maze.world.frame(0.02);
    for (auto _ : state) {
        int found = 0;
        for (int i = 0; i < 50; ++i)
            navigation::findPath(*maze.walker, {2, 0, 2},
                                 goal + apart * Vec3(float(i % 10), 0, float(i)),
                                 [&](const NavPath& path) { found += !path.failed; });
        maze.world.frame(0);
        if (found != 50) state.SkipWithError("some paths weren't found");
    }
}

void FiftyPaths(benchmark::State& state) { fiftyPaths(state, {5, 0, 0}, {10, 0, 2}); }
void FiftyPathsToAnIsland(benchmark::State& state) { fiftyPaths(state, {130, 0, 0}, {4, 0, 2}); }

BENCHMARK(BuildGround)->Unit(benchmark::kMillisecond);
BENCHMARK(FiftyPaths)->Unit(benchmark::kMillisecond);
BENCHMARK(FiftyPathsToAnIsland)->Unit(benchmark::kMillisecond);

}  // namespace
