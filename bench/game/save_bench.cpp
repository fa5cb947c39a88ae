#include <benchmark/benchmark.h>

#include "game/core/game_save.h"

// A save happens in the middle of play: it has to fit into a frame (16.7 ms) with room to spare.

namespace {

GameSave::GameSaveData longGame(int keys) {
    GameSave::GameSaveData data;
    for (int i = 0; i < keys; ++i) {
        data.boolKeys.push_back(text::join("a_flag_of_the_level_", i));
        data.intKeys.push_back({text::join("a_counter_", i), i});
    }
    return data;
}

void writeRecord(benchmark::State& state) {
    const GameSave::GameSaveData data = longGame(int(state.range(0)));
    for (auto _ : state) benchmark::DoNotOptimize(data.ToBytes());
}
BENCHMARK(writeRecord)->Arg(100)->Arg(2000)->Unit(benchmark::kMillisecond);

void readRecord(benchmark::State& state) {
    const auto bytes = longGame(int(state.range(0))).ToBytes();
    for (auto _ : state) benchmark::DoNotOptimize(GameSave::GameSaveData::FromBytes(bytes));
}
BENCHMARK(readRecord)->Arg(100)->Arg(2000)->Unit(benchmark::kMillisecond);

}  // namespace
