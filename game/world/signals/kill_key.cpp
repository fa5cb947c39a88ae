/*
 * Counts a group of enemies down, breaks a padlock for each death, and unlocks the key once none
 * is left and the delay has passed. onStart loads the state first; a key that is already active
 * makes no padlocks, and onFrame leaves it alone.
 */
#include "game/world/signals/kill_key.h"

#include "engine/core/living.h"
#include "engine/render/mesh_renderer.h"
#include "game/ai/ai_brain.h"
#include "game/core/game_save.h"

COMPONENT(KillKey, BaseKey,
          FIELDS(enemies, delay, dontRespawnEnemies, lockTemplate, gridColumns, iconDist))

void KillKey::onStart() {
    loadState();
    if (active) {
        if (dontRespawnEnemies) keepAway();
        return;
    }
    // Empty entries are left out here as in countLiving(), or they would break padlocks in the
    // first frames.
    livingCount = int(std::count_if(enemies.begin(), enemies.end(),
                                    [](const Ref<AI_Brain>& enemy) { return bool(enemy); }));
    oldLivingCount = livingCount;
    logInfo("oldLivingCount: ", oldLivingCount, " livingCount: ", livingCount);
    makeLocks();
}

/// Else who has started before this key would wake as soon as the camera is near him.
void KillKey::keepAway() const {
    for (AI_Brain& enemy : living(enemies)) {
        enemy.cullAtRange = false;
        enemy.object().setOn(false);
    }
}

/// Full rows from below, the last one centred.
void KillKey::makeLocks() {
    if (!lockTemplate || gridColumns <= 0) return;
    const int count = int(enemies.size());
    for (int i = 0; i < count; ++i) {
        const int row = i / gridColumns;
        const int inThisRow = std::min(count - row * gridColumns, gridColumns);
        // Centres the row on 0. With 5 enemies and 3 columns, the lower row gets 1, 0, -1 and the
        // upper one 0.5, -0.5.
        addLock(row, float(inThisRow - 1) / 2 - float(i % gridColumns));
    }
}

void KillKey::addLock(int row, float column) {
    constexpr float lowestRow = 1.5f;
    const Ref<SceneObject> lock = spawn(lockTemplate, &object());
    lock->setLocalPosition(Vec3(0, lowestRow + float(row), column) * iconDist);
    locks.push_back(lock);
}

void KillKey::onFrame() {
    if (active) return;
    livingCount = countLiving();
    if (livingCount == 0) {
        // Recorded from the first frame without a living enemy, before the delay has passed.
        GameSave::rememberVictory(uniqueId);
        if (delay <= 0) {
            Unlock();
            for (const Ref<SceneObject>& lock : locks) smash(lock);
        }
        delay -= Clock::frameTime();
    }
    // One padlock a frame: when two of five enemies die at once, the second padlock breaks in the
    // next frame.
    if (livingCount < oldLivingCount) {
        if (smashIndex < locks.size()) smash(locks[smashIndex++]);
        --oldLivingCount;
    }
}

int KillKey::countLiving() const {
    // An empty reference counts as dead.
    return int(std::count_if(enemies.begin(), enemies.end(),
                             [](const Ref<AI_Brain>& enemy) { return enemy && enemy->IsAlive(); }));
}

void KillKey::smash(const Ref<SceneObject>& lock) {
    SceneObject* broken = lock ? lock->child(0) : nullptr;
    if (!broken) return;
    broken->setOn(true);
    if (auto* whole = lock->get<MeshRenderer>()) whole->setEnabled(false);
}
