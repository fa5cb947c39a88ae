#pragma once
#include "engine/animation/animation.h"
#include "engine/navigation/navigation.h"
#include "game/actors/player/damageable_player.h"
#include "game/ai/ai_brain.h"
#include "game/core/globals.h"
#include "tests/game/actors/stand_in.h"
#include "tests/physics/physics_world.h"

/// A wide floor, and on it somebody who is the player for his enemies and stands where he is put.
class EnemyWorld : public PhysicsWorld {
public:
    EnemyWorld() {
        add<Navigation>();
        add<Animation>();
        block({0, -0.5f, 0}, {100, 1, 100});
        make<Globals>("Globals", [](Globals& globals) {
            globals.solidLayers = globals.floorLayers = LayerMask::of({"World"});
        });
        SceneObject& player = ball("Player", {0, 0, 0}, 0.4f);
        player.tag = "Player";
        player.setLayer("Player");
        health = &player.add<DamageablePlayer>([](auto& it) { it.maxHealth = 1000; });
        makePlayer(player);
        this->player = &player;
        navigation::rebuild();
        steps(1);
    }

    /// Walls have to stand before somebody asks for a path: call navigation::rebuild.
    SceneObject& block(Vec3 place, Vec3 size) {
        SceneObject& made = box("Block", place, size);
        made.setLayer("World");
        return made;
    }

    template <class T>
    T& enemy(Vec3 place, std::string_view name = "enemies/grunt") {
        return *spawn(templates::find(name), place)->get<T>();
    }

    /// True as soon as it holds.
    template <class Condition>
    bool within(float seconds, Condition holds, int rate = 50) {
        for (int i = 0; i < int(seconds * float(rate)); ++i) {
            if (holds()) return true;
            frame(1.0 / rate);
        }
        return holds();
    }

    Ref<SceneObject> player;
    Ref<DamageableCharacter> health;
};
