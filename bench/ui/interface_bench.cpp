/*
 * Times the measuring of a text and a frame of a full interface, each beside something to compare
 * it with. The text is measured once after a change and once without; the interface is set against
 * moving as many plain objects by hand.
 */
#include <benchmark/benchmark.h>

#include "engine/core/assets.h"
#include "engine/ui/interface.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"

// The promises, as ratios within one run:
//   AskUnchangedText   at most a 100th of  LayOutText
//   FrameWithElements  at most 5 times     MoveAsManyObjects (1,000 of each)

namespace {

constexpr int many = 1000;

Text& write() {
    assets::addRoot("assets");
    Text& text = createObject("Text").add<Text>();
    text.text = "The gate remembers those who <b>never</b> came back, and opens for nobody else.";
    text.object().add<Rectangle>().size = {400, 200};
    return text;
}

void LayOutText(benchmark::State& state) {
    World world;
    Text& text = write();
    for (auto _ : state) {
        // Swaps the last character between a full stop and an exclamation mark, so that each round
        // asks about a text that differs from the one before, at the same length.
        text.text.back() = text.text.back() == '.' ? '!' : '.';
        benchmark::DoNotOptimize(text.measured());
    }
}

void AskUnchangedText(benchmark::State& state) {
    World world;
    const Text& text = write();
    for (auto _ : state) benchmark::DoNotOptimize(text.measured());
}

void MoveAsManyObjects(benchmark::State& state) {
    World world;
    std::vector<SceneObject*> objects;
    for (int i = 0; i < many; ++i) objects.push_back(&createObject("O"));
    for (auto _ : state)
        for (SceneObject* object : objects) {
            // Moved first, so that toWorld has a new place to answer for each time.
            object->setLocalPosition(object->localPosition() + axis::right);
            benchmark::DoNotOptimize(object->toWorld());
        }
}

void FrameWithElements(benchmark::State& state) {
    World world;
    world.add<Interface>();
    SceneObject& canvas = createObject("Canvas");
    canvas.add<Canvas>();
    // 100 panels with 9 elements each make 1,000 rectangles below the canvas.
    for (int i = 0; i < many / 10; ++i) {
        SceneObject& panel = createObject("Panel", &canvas);
        panel.add<Rectangle>();
        for (int j = 1; j < 10; ++j) createObject("Element", &panel).add<Rectangle>();
    }
    for (auto _ : state) world.frame(0);
}

BENCHMARK(LayOutText);
BENCHMARK(AskUnchangedText);
BENCHMARK(MoveAsManyObjects);
BENCHMARK(FrameWithElements);

}  // namespace
