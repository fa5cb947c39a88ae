#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/event.h"
#include "engine/scene/layers.h"
#include "engine/scene/scene_object.h"

/// An open scene: a name and the objects that came with it or were made in it.
class Scene final : public Tracked {
public:
    const std::string name;
    const ObjectList& roots() const { return rootObjects; }

private:
    friend class SceneObject;
    friend class Life;
    friend class SceneLoader;
    friend class World;
    explicit Scene(std::string name) : name(std::move(name)) {}
    ObjectList rootObjects;
};

enum class LoadMode { single, additive };  // single: closes all others and becomes the active one

/// A load or unload under way. Copies speak of the same one.
class SceneTask {
public:
    /// 0 to 1; stays at 0.9 until the scene may be activated.
    float progress() const;
    bool isDone() const;
    bool hasFailed() const;  // the log says why
    void allowActivation(bool allowed = true);

    struct State;

private:
    friend class SceneLoader;
    std::shared_ptr<State> state;
};

/// The scenes that are open, and the way to others. Whatever is asked for here happens at the
/// start of the next frame or later, in the order of the requests, never inside the call.
namespace scenes {

bool exists(std::string_view name);
/// As soon as possible, with all that waits for `allowActivation`: scenes come in the order of the
/// requests.
SceneTask load(std::string_view name, LoadMode mode = LoadMode::single);
/// While the game goes on. With `activate` false it waits at 0.9 for `allowActivation`.
SceneTask loadInBackground(std::string_view name, LoadMode mode, bool activate = true);
SceneTask unload(std::string_view name);
SceneTask unload(Scene& scene);

/// Open scenes in the order of their loading; the kept objects' place doesn't count.
const std::vector<Scene*>& open();
Scene* find(std::string_view name);
inline bool isOpen(std::string_view name) { return find(name) != nullptr; }
/// Open, or asked for and soon to be.
bool isComing(std::string_view name);
/// Where new objects without a parent go.
Scene& active();
void setActive(Scene& scene);

/// Raised for every scene when its objects have been created and enabled, before any of them
/// has started.
extern Event<Scene&> loaded;

}  // namespace scenes

/// Templates by name (assets/templates/NAME.json), read at first use and kept.
namespace templates {
/// None when there is no such file.
SceneObject* find(std::string_view name);
}  // namespace templates
