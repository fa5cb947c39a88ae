/*
 * Runs battles behind locks. A spawner waits until its lock opens, lets a delay pass, starts its
 * wave and unlocks its completion key when the wave has finished. The repeating one resets the
 * wave and goes round until its end key is unlocked. The selection uses a saved count to choose a
 * battle and raises it when that battle is complete.
 */
#include "game/battles/enemy_spawner.h"

#include "game/battles/enemy_wave.h"
#include "game/battles/enemy_wave_controller.h"
#include "game/core/game_save.h"

COMPONENT(EnemySpawner, BaseLock, FIELDS(spawnTemplate, startDelayTime))
COMPONENT(EnemySpawnerRepeat, EnemySpawner, FIELDS(endKey))
COMPONENT(GrimaceFightSelection, BaseLock, FIELDS(countKeyId, waves))

// --- EnemySpawner

void EnemySpawner::onStart() {
    need(*this, wave, completeKey);
    if (completeKey->IsUnlocked(true)) return setEnabled(false);
    if (!KeysAreUnlocked()) return;  // whether or not its lock is inverted
    unlocked = true;  // before the first frame of the lock, which would open it without a start
    doUnlock();
}

void EnemySpawner::doUnlock() {
    logInfo("UNLOCK SPAWNER");
    spawn = true;
}

void EnemySpawner::onStep() {
    if (!spawn) return;
    // isOver is asked only during the delay: once that has passed, a closing lock no longer stops
    // the wave. A delay of 0 skips this branch altogether.
    if (spawnDelayTimer < startDelayTime) {
        if (isOver()) completeBattle();
        spawnDelayTimer += Clock::stepTime;
    } else if (wave->HasFinished()) {
        completeBattle();
    } else if (!wave->HasStartedSpawning() && !std::exchange(doneSpawn, true)) {
        wave->SpawnWave(spawnTemplate);
    }
}

void EnemySpawner::completeBattle() {
    spawn = false;
    if (completeKey->IsLocked()) completeKey->Unlock();
}

void EnemySpawner::startAgain() {
    // spawn stays true, so the next step already counts the new delay. A doneSpawn left true would
    // keep the wave from starting again.
    spawnDelayTimer = 0;
    doneSpawn = false;
    wave->Reset();
}

// --- EnemySpawnerRepeat

bool EnemySpawnerRepeat::isOver() const { return endKey && endKey->IsUnlocked(); }

void EnemySpawnerRepeat::completeBattle() {
    if (endKey && endKey->IsLocked()) {
        logInfo("REPEAT SPAWN");
        return startAgain();
    }
    logInfo("END SPAWN");
    // If the end key opens during a delay, the wave stands reset with its own key locked. This
    // lets it finish and unlock that key without enemies.
    wave->ManuallyEndWave();
    EnemySpawner::completeBattle();
}

// --- GrimaceFightSelection

void GrimaceFightSelection::onStart() {
    need(*this, thisKey);
    if (thisKey->IsUnlocked()) object().destroy();
}

void GrimaceFightSelection::doUnlock() {
    if (thisKey->IsUnlocked()) return;
    const int beatenCount = GameSave::GetSaveData()->GetCountKey(countKeyId);
    logInfo("Beaten grimace waves: ", beatenCount);
    // The count is the index of the next battle: after 2 wins waves[2] starts, and with 3 battles
    // a count of 3 starts none. A negative count becomes a huge std::size_t and stops here too.
    if (std::size_t(beatenCount) >= waves.size()) return;
    const Ref<SceneObject>& battle = waves[std::size_t(beatenCount)];
    if (!battle) return;
    battle->setOn(true);
    currentWave = battle->get<EnemyWaveController>();
    if (currentWave) currentWave->Unlock(false);
}

void GrimaceFightSelection::onStep() {
    // currentWave stays set after the win, so it is the unlocked key that keeps the count from
    // rising again in the next step.
    if (!currentWave || thisKey->IsUnlocked()) return;
    if (!currentWave->IsBattleComplete()) return;
    // In this order: the key may save the game.
    GameSave::GetSaveData()->AddToCountKey(countKeyId, 1);
    thisKey->Unlock();
}
