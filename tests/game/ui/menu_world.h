#pragma once
#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/input/scripted_input.h"
#include "engine/render/screen.h"
#include "engine/ui/interface.h"
#include "game/core/game_config.h"
#include "game/core/game_save.h"
#include "game/core/touch_control_config.h"
#include "game/platform/halvane_plugin_manager.h"
#include "game/ui/title/title_screen.h"
#include "tests/game/core/memory_store.h"

/// The real title screen, as after the start-up, and hands that work it.
class MenuWorld : public testing::Test {
protected:
    MenuWorld() {
        screen::setResolution(1920, 1080, false);
        HalvanePluginManager::profileLanguage = "English";
        TouchControlConfig::isInitialized = true;  // nothing fades before
    }

    /// Also starts anew, as after leaving the game.
    void start() {
        hands.reset();
        world = nullptr;
        GameConfig::gameConfig = {};
        GameConfig::didLoad = false;
        world = std::make_unique<TestWorld>();
        world->add<Interface>();
        world->add<Input>();
        hands = std::make_unique<ScriptedInput>();
        world->open("TitleScreen");
        settle();
        EXPECT_EQ(world->log.errors(), std::vector<std::string>{});
    }

    /// Everything has slid to its place.
    void settle() { world->steps(60); }
    void tap(Binding control) {
        hands->tap(control);
        world->steps(12);  // a prompt takes its time to pop up
    }
    void click(const SceneObject& entry) {
        hands->movePointer(Vec2(entry.position()));
        tap(MouseButton::left);
    }
    void touch(const SceneObject& entry) {
        hands->touch(1, Vec2(entry.position()));
        world->steps(1);
        hands->lift(1);
        world->steps(12);
    }

    /// Below the canvas: "Title/Stack/Start".
    SceneObject& at(std::string_view path) const {
        SceneObject* found = world->find("Interface")->child(path);
        if (!found) throw std::runtime_error("there is no " + std::string(path));
        return *found;
    }
    template <class T>
    T& at(std::string_view path) const {
        return *at(path).get<T>();
    }

    MemoryStore store;
    std::unique_ptr<TestWorld> world;
    std::unique_ptr<ScriptedInput> hands;
};
