#pragma once
#include <chrono>
#include <deque>
#include <filesystem>
#include <future>

#include "engine/scene/world.h"

struct SceneTask::State {
    std::string name;
    LoadMode mode = LoadMode::additive;
    std::filesystem::path file;
    std::future<Json> content;
    bool activate = true;
    bool done = false;
    bool failed = false;
    Ref<Scene> closing;

    bool isRead() const {
        return !content.valid() ||
               content.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    }
};

/// The queue of loads and unloads. Unloads wait for nothing; loads come alive in the order of
/// their requests.
class SceneLoader {
public:
    static SceneTask load(std::string_view name, LoadMode mode, bool activate);
    static bool isWaiting(std::string_view name);
    static void allowAll();
    static SceneTask unload(Scene* scene, std::string_view name);
    /// Once a frame, before any hook.
    static void advance(World& world);
    static void clear();

    static Scene& open(World& world, std::string name);
    static void close(World& world, Scene& scene);

private:
    using Task = std::shared_ptr<SceneTask::State>;
    static void activate(World& world, SceneTask::State& task);
    static inline std::deque<Task> loads, unloads;
};
