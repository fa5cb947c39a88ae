#pragma once
#include <gtest/gtest.h>

#include <fstream>

#include "engine/animation/animation.h"
#include "engine/animation/animator.h"
#include "engine/animation/timeline.h"
#include "engine/core/assets.h"
#include "tests/support/test_world.h"

/// A world that animates, with data files written by the test itself.
class AnimationWorld : public TestWorld {
public:
    AnimationWorld() {
        add<Animation>();
        assets::addRoot(folder.path);
    }

    void write(std::string_view file, std::string_view content) {
        const auto path = folder.path / file;
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path) << content;
    }

    /// An animator whose data file has this content.
    Animator& animator(std::string_view content, std::string name = "Actor") {
        write("animators/" + name + ".json", content);
        return make<Animator>(name, [&](Animator& a) { a.data = name; });
    }

private:
    TemporaryFolder folder;
};

/// Writes down what is called on it.
class Listener : public Component {
public:
    void Hit() { heard += "Hit "; }
    void Step(int foot) { heard += text::join("Step", foot, ' '); }
    void Look(Ref<SceneObject> at) { heard += text::join("Look:", at ? at->name : "none", ' '); }
    void Say(std::string_view what) { heard += text::join(what, ' '); }

    std::string take() { return std::exchange(heard, {}); }
    std::string heard;
};
