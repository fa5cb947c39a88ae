/*
 * Holds the one World and runs its frames. frame() moves the clock on, lets scenes come and go,
 * runs as many fixed steps as the time has made due, then the frame hooks, animation and picture,
 * and last ends what was destroyed. The searches further down walk the object trees of all scenes,
 * the kept one included.
 */
#include "engine/scene/world.h"

#include <cassert>

#include "engine/scene/life.h"
#include "engine/scene/scene_loader.h"
#include "engine/scene/world_state.h"

namespace {

World* only = nullptr;

}  // namespace

World& World::current() {
    assert(only);
    return *only;
}

World::World() : state(std::make_unique<State>()) {
    assert(!only);
    only = this;
    types::resolveBases();
    // The kept scene is in `scenes` but not in `open`: single loads leave it alone, and searches
    // go through it first.
    state->scenes.push_back(std::unique_ptr<Scene>(new Scene("")));
    state->kept = state->scenes.front().get();
    Clock::scale = 1;
    Clock::now = Clock::stepNow = Clock::unscaledNow = 0;
    Clock::frame = Clock::unscaledFrame = Clock::progress = 0;
    Clock::frames = 0;
    Clock::inStep = false;
}

World::~World() {
    // The order counts: hooks run while the scenes close, and may still need the parts and
    // current(). So these two go last.
    SceneLoader::clear();
    Routines::stopAll();
    while (!state->open.empty()) SceneLoader::close(*this, *state->open.back());
    SceneLoader::close(*this, *state->kept);
    while (!parts.empty()) parts.pop_back();
    only = nullptr;
}

void World::frame(double realSeconds) {
    // A long stall is cut to longestFrame, so it can't make a flood of steps due; a negative time
    // counts as 0.
    const double real = std::clamp(realSeconds, 0.0, double(Clock::longestFrame));
    ++Clock::frames;
    Clock::unscaledNow += real;
    Clock::unscaledFrame = float(real);
    Clock::now += real * double(Clock::scale);
    Clock::frame = float(real * double(Clock::scale));

    logging::passOn();
    for (const auto& part : parts) part->takeEvents();
    SceneLoader::advance(*this);

    // The small allowance keeps frames of exactly one step from skipping one now and then.
    const auto isStepDue = [this] {
        // Counting steps and multiplying keeps rounding from piling up. Were a step 0.02 s, with 3
        // done and the clock at 0.085, the fourth is due at 0.08 and the fifth, at 0.10, isn't.
        return Clock::scale > 0 && double(state->steps + 1) * stepSeconds <= Clock::now + 1e-7;
    };
    while (isStepDue()) {
        step();
        if (isStepDue()) destroyPending();  // or who dies in the first one died again in the next
    }
    // When time was stopped in one of them, the rest of this frame doesn't come later, either.
    Clock::now = std::min(Clock::now, double(state->steps + 1) * stepSeconds);
    // The share of the next step that has passed: 0.085 with 4 steps of 0.02 s done gives 0.25.
    // The allowance above can leave the clock just short of the last step, hence the lower bound.
    Clock::progress = float(std::clamp(Clock::now / stepSeconds - double(state->steps), 0.0, 1.0));

    Life::startPending();
    state->hooks[std::size_t(Hook::frame)].run([](Component& c) { c.onFrame(); });
    Routines::resumeAll();
    // In play, menus open in steps; while time stands still, in the hooks above. They are whole in
    // their first picture, too.
    if (Clock::scale <= 0) Life::startPending();

    for (const auto& part : parts) part->animate(Clock::frameTime());
    for (const auto& part : parts) part->pose(Clock::frameTime());
    state->hooks[std::size_t(Hook::lateFrame)].run([](Component& c) { c.onLateFrame(); });
    for (const auto& part : parts) part->present();
    for (const auto& part : parts) part->finishFrame();
    destroyPending();
}

void World::step() {
    // Counted first, so stepNow is the time at this step's end: the first step runs at 1 ×
    // stepSeconds.
    ++state->steps;
    Clock::stepNow = double(state->steps) * stepSeconds;
    Clock::inStep = true;
    for (const auto& part : parts) part->beginStep();
    Life::startPending();
    state->hooks[std::size_t(Hook::step)].run([](Component& c) { c.onStep(); });
    for (const auto& part : parts) part->simulate(Clock::stepTime);
    Clock::inStep = false;
}

/// Hooks that run here may destroy more, which goes in the same frame.
void World::destroyPending() {
    auto& components = state->doomedComponents;
    // By index and with the size asked each time: Life::end runs hooks that may add to this list,
    // which could break iterators. Entries whose target has gone by then are skipped.
    for (std::size_t i = 0; i < components.size(); ++i)
        if (Component* component = components[i].get()) Life::end(*component);
    components.clear();
    auto& objects = state->doomedObjects;
    for (std::size_t i = 0; i < objects.size(); ++i)
        if (SceneObject* object = objects[i].get()) Life::end(*object);
    objects.clear();
}

void World::runHook(Hook hook, bool value) {
    state->hooks[std::size_t(hook)].run([&](Component& c) {
        if (hook == Hook::applicationStart) c.onApplicationStart();
        if (hook == Hook::focus) c.onFocus(value);
        if (hook == Hook::quit) c.onQuit();
    });
}

void World::runHook(Hook hook, Camera& camera) {
    state->hooks[std::size_t(hook)].run([&](Component& c) {
        hook == Hook::cameraBegin ? c.onCameraBegin(camera) : c.onCameraEnd(camera);
    });
}

// `visit` must leave its root alive and in its list, as the next one is found through it, and must
// not open or close scenes, which changes the vector walked here.
void World::forEachRoot(const std::function<void(SceneObject&)>& visit) {
    for (const auto& scene : state->scenes)
        for (SceneObject& root : scene->roots()) visit(root);
}

Component* World::first(const Type& type, bool alsoOff) const {
    for (const auto& scene : state->scenes)
        for (const SceneObject& root : scene->roots())
            if (Component* found = root.findBelow(type, alsoOff)) return found;
    return nullptr;
}

namespace {

/// Visits those that match in the order of the tree, until `visit` says true.
template <class Match, class Visit>
bool search(SceneObject& tree, bool alsoOff, const Match& matches, const Visit& visit) {
    // Its own switch is enough: the search comes down from a root, so an off parent has already
    // cut off all below it.
    if (!alsoOff && !tree.isOn()) return false;
    if (matches(tree) && visit(tree)) return true;
    for (SceneObject& child : tree.children())
        if (search(child, alsoOff, matches, visit)) return true;
    return false;
}

template <class Scenes, class Match>
SceneObject* firstIn(const Scenes& scenes, bool alsoOff, const Match& matches) {
    SceneObject* found = nullptr;
    for (const auto& scene : scenes)
        for (SceneObject& root : scene->roots())
            if (search(root, alsoOff, matches, [&](SceneObject& one) { return found = &one; }))
                return found;
    return nullptr;
}

template <class Scenes, class Match>
std::vector<SceneObject*> allIn(const Scenes& scenes, bool alsoOff, const Match& matches) {
    std::vector<SceneObject*> found;
    for (const auto& scene : scenes)
        for (SceneObject& root : scene->roots())
            search(root, alsoOff, matches, [&](SceneObject& one) {
                found.push_back(&one);
                return false;
            });
    return found;
}

auto isCalled(std::string_view name) {
    // The matcher holds a view, not a copy, so it is good only as long as the caller's text.
    return [name](const SceneObject& one) { return one.name == name; };
}
auto isTagged(std::string_view tag) {
    return [tag](const SceneObject& one) { return one.tag == tag; };
}

}  // namespace

SceneObject* World::find(std::string_view name, bool alsoOff) {
    return firstIn(state->scenes, alsoOff, isCalled(name));
}
std::vector<SceneObject*> World::findAll(std::string_view name, bool alsoOff) {
    return allIn(state->scenes, alsoOff, isCalled(name));
}
// Off objects, and those below one, are never found by tag.
SceneObject* World::findWithTag(std::string_view tag) {
    return firstIn(state->scenes, false, isTagged(tag));
}
std::vector<SceneObject*> World::findAllWithTag(std::string_view tag) {
    return allIn(state->scenes, false, isTagged(tag));
}

// The answer is the world's own list, refilled by the next call: use it before then. Clearing each
// object's mark lets its next move list it again.
const std::vector<SceneObject*>& World::takeMoved() {
    state->takenMoved.clear();
    for (const Ref<SceneObject>& one : state->moved)
        if (one) {
            one->inMovedList = false;
            state->takenMoved.push_back(one.get());
        }
    state->moved.clear();
    return state->takenMoved;
}
