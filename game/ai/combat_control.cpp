/*
 * Keeps the list of enemies in a fight and switches the audio at its edges: the first to enter
 * starts the battle state, and a departure that leaves the list empty ends it. The result rests on
 * that last enemy alone, whatever became of the others.
 */
#include "game/ai/combat_control.h"

#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/ai/combat_engager.h"
#include "game/core/sound_engine.h"

COMPONENT(CombatControl, Component)

namespace {

/// And not lost sight of the player, or beaten him.
bool hasFallen(CombatEngager& enemy) {
    // Without a living player, or without a Damageable on the enemy, the battle counts as left.
    const auto* health = enemy.object().get<Damageable>();
    const bool playerLives = PlayerGlobal::instance && PlayerGlobal::instance->IsAlive();
    return playerLives && health && !health->IsAlive();
}

}  // namespace

void CombatControl::onCreate() { instance = this; }

void CombatControl::EnterCombat(CombatEngager& enemy) {
    // Engaging again neither lists an enemy twice nor sets the music state anew.
    if (std::find(aiList.begin(), aiList.end(), &enemy) != aiList.end()) return;
    if (aiList.empty()) SoundEngine::SetState("BattleState", "Battle");
    aiList.push_back(&enemy);
}

void CombatControl::LeaveCombat(CombatEngager& enemy) {
    // One that was destroyed while it fought can't leave by itself.
    std::erase_if(aiList, [&](const auto& one) { return !one || one == &enemy; });
    if (!aiList.empty()) return;
    SoundEngine::SetState("BattleState", "NoBattle");
    SoundEngine::SetState("BattleResult", hasFallen(enemy) ? "Won" : "Left");
    SoundEngine::Trigger("BattleEnd", &object());
}
