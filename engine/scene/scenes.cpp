/*
 * Scenes are opened and closed here, and templates read. A request makes one state, shared by the
 * caller's task and a queue; nothing opens or closes until SceneLoader::advance runs at the start
 * of a frame. It does the unloads first, then activates loads from the front of their queue for as
 * long as these are allowed and read. templates::find waits for no frame: it reads its file inside
 * the call.
 */
#include "engine/scene/scenes.h"

#include <malloc.h>

#include <map>

#include "engine/core/assets.h"
#include "engine/scene/object_reader.h"
#include "engine/scene/scene_loader.h"
#include "engine/scene/world_state.h"

// --- SceneTask

float SceneTask::progress() const {
    if (!state || state->done) return 1;
    return state->isRead() ? 0.9f : 0.0f;
}
bool SceneTask::isDone() const { return !state || state->done; }
bool SceneTask::hasFailed() const { return state && state->failed; }
void SceneTask::allowActivation(bool allowed) {
    if (state) state->activate = allowed;
}

// --- SceneLoader

SceneTask SceneLoader::load(std::string_view name, LoadMode mode, bool activate) {
    SceneTask task;
    task.state = std::make_shared<SceneTask::State>();
    task.state->name = name;
    task.state->mode = mode;
    task.state->activate = activate;
    task.state->file = assets::find("scenes", name);
    if (task.state->file.empty()) {
        logError("There is no scene called \"", name, '"');
        task.state->done = task.state->failed = true;
        return task;
    }
    // Who waits for loads anyway reads in the frame, not beside it: each run goes the same way.
    const auto when = world().waitForLoads ? std::launch::deferred : std::launch::async;
    // Either way the reader works on its own copy of the file name. Deferred, it runs in the first
    // wait() or get(), which comes in advance().
    task.state->content = std::async(when, assets::readJson, task.state->file);
    loads.push_back(task.state);
    return task;
}

bool SceneLoader::isWaiting(std::string_view name) {
    return std::ranges::any_of(loads, [&](const Task& task) { return task->name == name; });
}

// advance() stops at the first load that isn't allowed, so a new load at the back would hang
// behind it unless all get leave.
void SceneLoader::allowAll() {
    for (const Task& task : loads) task->activate = true;
}

SceneTask SceneLoader::unload(Scene* scene, std::string_view name) {
    SceneTask task;
    task.state = std::make_shared<SceneTask::State>();
    task.state->name = name;
    task.state->closing = scene;
    if (!scene || scene == world().state->kept) {
        logError("The scene \"", name, "\" is not open");
        task.state->done = task.state->failed = true;
        return task;
    }
    unloads.push_back(task.state);
    return task;
}

void SceneLoader::advance(World& world) {
    while (!unloads.empty()) {
        const Task task = unloads.front();
        unloads.pop_front();
        if (task->closing) close(world, *task->closing);
        task->done = true;
    }
    // Nobody can allow these any more: they would hold up all that come after them.
    std::erase_if(loads, [](const Task& task) { return !task->activate && task.use_count() == 1; });
    if (world.waitForLoads)
        for (const Task& task : loads) task->content.wait();
    // What a scene asks for while it is activated waits for the next frame.
    for (std::size_t left = loads.size(); left > 0; --left) {
        // `left` is the count before the first activation. With two loads waiting and a hook of
        // the first asking for a third, it runs 2, 1, 0, and the third stays queued.
        const Task task = loads.front();
        // Stops rather than skips: a later load that is ready still waits, which keeps the order
        // of the requests.
        if (!task->activate || !task->isRead()) break;
        loads.pop_front();
        activate(world, *task);
        task->done = true;
    }
}

void SceneLoader::activate(World& world, SceneTask::State& task) {
    // Taken before any scene is closed, so a file without a table leaves the present scenes open.
    const Json json = task.content.get();
    if (!json.isTable()) {
        logError("The scene \"", task.name, "\" stays closed");
        task.failed = true;
        return;
    }
    if (task.mode == LoadMode::single)
        while (!world.state->open.empty()) close(world, *world.state->open.back());

    Scene& scene = open(world, task.name);
    // Set before the objects are read and woken: what their hooks make without a parent then lands
    // in this scene.
    if (task.mode == LoadMode::single || !world.state->active) world.state->active = &scene;
    const auto tops = ObjectReader(assets::shortName(task.file)).readScene(json, scene);
    Life::wake(tops, [&] {
        for (const auto& part : world.parts) part->sceneJoined(scene);
    });
    const Ref<Scene> loaded = &scene;
    scenes::loaded(*loaded);
    // What the old scene and the making of the new one took goes back to the system.
    if (task.mode == LoadMode::single) malloc_trim(0);
}

Scene& SceneLoader::open(World& world, std::string name) {
    // Each scene has its own allocation, so the pointers in `open` and `active` hold when this
    // vector grows.
    world.state->scenes.push_back(std::unique_ptr<Scene>(new Scene(std::move(name))));
    Scene& scene = *world.state->scenes.back();
    world.state->open.push_back(&scene);
    return scene;
}

void SceneLoader::close(World& world, Scene& scene) {
    World::State& state = *world.state;
    // Out of the open list first: hooks that run below no longer find it by name, and the loop in
    // activate() comes to its end.
    std::erase(state.open, &scene);
    // What last hooks still make in the last scene goes with it: nobody would ever end it.
    if (state.active == &scene && !state.open.empty()) state.active = state.open.front();
    while (scene.roots().size() > 0) Life::end(*scene.roots().begin());
    // Still so when no other scene was open; scenes::active() then falls back to the kept one.
    if (state.active == &scene) state.active = nullptr;
    std::erase_if(state.scenes, [&](const auto& one) { return one.get() == &scene; });
}

void SceneLoader::clear() {
    loads.clear();
    unloads.clear();
}

// --- What the game asks

Event<Scene&> scenes::loaded;

bool scenes::exists(std::string_view name) { return !assets::find("scenes", name).empty(); }

SceneTask scenes::load(std::string_view name, LoadMode mode) {
    SceneTask task = SceneLoader::load(name, mode, true);
    if (!task.hasFailed()) SceneLoader::allowAll();
    return task;
}

SceneTask scenes::loadInBackground(std::string_view name, LoadMode mode, bool activate) {
    return SceneLoader::load(name, mode, activate);
}

bool scenes::isComing(std::string_view name) {
    return isOpen(name) || SceneLoader::isWaiting(name);
}

SceneTask scenes::unload(std::string_view name) { return SceneLoader::unload(find(name), name); }
SceneTask scenes::unload(Scene& scene) { return SceneLoader::unload(&scene, scene.name); }

const std::vector<Scene*>& scenes::open() { return world().state->open; }

// Additive loads can open the same scene twice; the one loaded first is answered.
Scene* scenes::find(std::string_view name) {
    for (Scene* scene : open())
        if (scene->name == name) return scene;
    return nullptr;
}

Scene& scenes::active() {
    World& now = world();
    return now.state->active ? *now.state->active : *now.state->kept;
}

void scenes::setActive(Scene& scene) { world().state->active = &scene; }

SceneObject* templates::find(std::string_view name) {
    static std::map<std::string, SceneObject*, std::less<>> known;
    if (const auto found = known.find(name); found != known.end()) return found->second;
    const auto file = assets::find("templates", name);
    // A missing file isn't remembered: the next call looks for it again.
    if (file.empty()) return nullptr;
    // Known before it is read: a template may name itself.
    SceneObject*& made = known[std::string(name)];
    // References into a map hold when others are added, so `made` survives templates read on the
    // way. A file that isn't a table leaves it null, and later calls answer that without reading
    // again.
    const Json json = assets::readJson(file);
    if (json.isTable()) ObjectReader(assets::shortName(file)).readTemplate(json, made);
    return made;
}
