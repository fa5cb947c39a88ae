/*
 * Gives tests a player in a level and brings enemies from templates to him. Places are relative to
 * the player, and the globals name the layer that counts as floor and wall.
 */
#pragma once
#include "game/ai/ai_brain.h"
#include "game/core/globals.h"
#include "tests/game/actors/player_level.h"

using State = AI_Brain::AIState;

/// Enemies made from their templates, and the player whom they meet.
class Foes : public PlayerLevel {
protected:
    Foes() {
        auto& globals = world.make<Globals>("Manager");
        globals.solidLayers = globals.floorLayers = LayerMask::of({"World"});
    }
    template <class Brain>
    Brain& meet(const char* name, Vec3 fromPlayer, float yaw = 180) {
        // Turned by 180 unless told otherwise, so a foe placed ahead along z faces the player.
        const auto foe = spawn(templates::find(name), player->object().position() + fromPlayer,
                               fromEuler({0, yaw, 0}));
        world.steps(5);
        return *foe->get<Brain>();
    }
    static bool hit(AI_Brain& foe, float damage) {
        const Vec3 place = foe.object().position();
        return foe.object().get<DamageableCharacter>()->ReceiveDamage(
            {.damage = damage, .poise = 0, .from = place, .force = 0});
    }
    /// True as soon as it holds.
    template <class Condition>
    bool within(float seconds, Condition holds) {
        // The condition is asked before each step and once more at the end, so the last step
        // counts too.
        for (int i = 0; i < int(seconds / Clock::stepTime) && !holds(); ++i)
            world.frames(1, Clock::stepTime);
        return holds();
    }
};
