/*
 * Measures what the scene costs beyond plain C++: calling frame hooks, following references,
 * finding components by type, and copying and destroying objects. Each of these has a counterpart
 * that does the work by hand, without the extra load or in a smaller world, and only the ratio of
 * the two counts.
 */
#include <benchmark/benchmark.h>

#include "engine/engine.h"

// The promises, as ratios within one run:
//   FrameHooks            at most 1.5 times  CallsThroughPlainPointers
//   FrameHooksBesideIdle  as fast as         FrameHooks
//   FollowReferences      at most twice      FollowPointers
//   FindByBase            faster than        FindByDynamicCast
//   CopyAndDestroy/100000 at most 1.5 times  CopyAndDestroy/1000

namespace {

class Ticker : public Component {
public:
    int ticks = 0;
    // Does next to nothing, so that the time is that of the call.
    void onFrame() override { ++ticks; }
};
COMPONENT(Ticker, Component)

class Idler : public Component {
public:
    // The same data as Ticker but no frame hook.
    int ticks = 0;
};
COMPONENT(Idler, Component)

class SpecialTicker : public Ticker {};
COMPONENT(SpecialTicker, Ticker)

constexpr int many = 100'000;

void CallsThroughPlainPointers(benchmark::State& state) {
    World world;
    std::vector<Component*> tickers;
    for (int i = 0; i < many; ++i) tickers.push_back(&createObject("T").add<Ticker>());
    // Calls the hook as a virtual function and runs no frame, which leaves the bare loop to
    // compare with.
    for (auto _ : state)
        for (Component* ticker : tickers) ticker->onFrame();
}

void FrameHooks(benchmark::State& state) {
    World world;
    for (int i = 0; i < many; ++i) createObject("T").add<Ticker>();
    for (auto _ : state) world.frame(0);
}

void FrameHooksBesideIdle(benchmark::State& state) {
    World world;
    for (int i = 0; i < many; ++i) createObject("T").add<Ticker>();
    // Three objects without a hook for each one with it: 300,000 beside 100,000.
    for (int i = 0; i < 3 * many; ++i) createObject("I").add<Idler>();
    for (auto _ : state) world.frame(0);
}

// The kind of handle is the only difference between the two runs.
template <class Handle>
void follow(benchmark::State& state) {
    World world;
    std::vector<Handle> things;
    for (int i = 0; i < 10'000; ++i) things.push_back(&createObject("T").add<Ticker>());
    for (auto _ : state)
        for (const Handle& thing : things) ++thing->ticks;
}
void FollowPointers(benchmark::State& state) { follow<Ticker*>(state); }
void FollowReferences(benchmark::State& state) { follow<Ref<Ticker>>(state); }

// What is looked for is added last, behind seven others, and is only derived from the Ticker that
// is asked for.
SceneObject& crowdedObject() {
    SceneObject& object = createObject("Crowded");
    for (int i = 0; i < 7; ++i) object.add<Idler>();
    object.add<SpecialTicker>();
    return object;
}

void FindByBase(benchmark::State& state) {
    World world;
    SceneObject& object = crowdedObject();
    for (auto _ : state) benchmark::DoNotOptimize(object.get<Ticker>());
}

void FindByDynamicCast(benchmark::State& state) {
    World world;
    SceneObject& object = crowdedObject();
    // Tries all components and doesn't stop at the one it finds.
    for (auto _ : state)
        for (Component* part : object.components())
            if (auto* ticker = dynamic_cast<Ticker*>(part)) benchmark::DoNotOptimize(ticker);
}

void CopyAndDestroy(benchmark::State& state) {
    World world;
    // These only fill the world: their number shouldn't matter to the copy.
    for (int i = 0; i < state.range(0); ++i) createObject("Other").add<Idler>();
    SceneObject& original = createObject("Original");
    original.add<Ticker>();
    createObject("Below", &original).add<Idler>();
    // Destroyed at once, so that copies don't pile up and each round finds the world equally full.
    for (auto _ : state) spawn(Ref(&original), Vec3(1))->destroyNow();
}

BENCHMARK(CallsThroughPlainPointers)->Unit(benchmark::kMicrosecond);
BENCHMARK(FrameHooks)->Unit(benchmark::kMicrosecond);
BENCHMARK(FrameHooksBesideIdle)->Unit(benchmark::kMicrosecond);
BENCHMARK(FollowPointers)->Unit(benchmark::kMicrosecond);
BENCHMARK(FollowReferences)->Unit(benchmark::kMicrosecond);
BENCHMARK(FindByBase);
BENCHMARK(FindByDynamicCast);
BENCHMARK(CopyAndDestroy)->Arg(1'000)->Arg(100'000);

}  // namespace
