/*
 * Turns the markers below the wave into a list of places and brings an enemy to each, announced by
 * a sign. SpawnWave starts the run; onStep then takes it through the spawning, the wait for kills
 * and the end, with three flags telling how far it is. The brains of those who came are gathered
 * in brainList, which decides when the wave is over. Reset allows another run from the same
 * places.
 */
#include "game/battles/enemy_wave.h"

#include "engine/core/living.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"
#include "game/ai/ai_master.h"
#include "game/ai/player_sensor.h"
#include "game/battles/spawnable_object.h"
#include "game/core/base_key.h"
#include "game/core/sound_engine.h"
#include "game/effects/spawn_effect.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(WaveEnemy, Component, FIELDS(enemyTemplate, spawnDelay, scale))
COMPONENT(WaveEnemy_PlagueKnight, WaveEnemy)
COMPONENT(EnemyWave, Component, FIELDS(nextWaveKillThreshold, spawnDelay, spawnScreenShake))

void EnemyWave::onStart() {
    waveKey = object().get<BaseKey>();
    for (WaveEnemy* marker : object().getAllInChildren<WaveEnemy>()) {
        const SceneObject& place = marker->object();
        // Markers deeper down, such as those of a wave nested in this one, are left out.
        if (place.parent() != &object()) continue;
        // The values are copied because the marker is destroyed at the first spawn, while a later
        // run after Reset needs the place again.
        enemyList.push_back({.position = place.position(),
                             .rotation = place.rotation(),
                             .enemyTemplate = marker->enemyTemplate,
                             .spawnDelay = marker->spawnDelay,
                             .scale = marker->scale,
                             .spawnInfo = marker});
    }
}

// --- Its course

void EnemyWave::SpawnWave(const Ref<SceneObject>& sign) {
    if (finishedSpawn) return;
    logInfo("SPAWN WAVE: ", object().name);
    spawnTemplate = sign;
    spawning = true;
    // Starting below zero adds the wave's delay to that of the place: with 2 for the wave and 1
    // for the place, the sign appears after 3 seconds and the enemy after 4.
    spawnTimer = -spawnDelay;
}

void EnemyWave::onStep() {
    if (waveFinished) return;
    if (finishedSpawn) {
        // With a threshold of 1 the wave ends while one enemy still lives. Enemies without an
        // AI_Brain never enter the count.
        if (countLiving() <= nextWaveKillThreshold) endWave();
        return;
    }
    if (!spawning) return;
    spawnTimer += Clock::stepTime;
    // This goes on while enemies are still to come; afterwards those present depend on what
    // letHunt has set.
    engageCombat();
    if (spawnTimer >= 0) spawnDue();
}

int EnemyWave::countLiving() const {
    return int(std::count_if(brainList.begin(), brainList.end(),
                             [](const Ref<AI_Brain>& brain) { return brain && brain->IsAlive(); }));
}

void EnemyWave::engageCombat() {
    if (!PlayerGlobal::instance) return;
    const Vec3 player = PlayerGlobal::instance->object().position();
    for (AI_Brain& brain : living(brainList)) brain.CommunicateTargetPosition(player);
}

void EnemyWave::spawnDue() {
    constexpr float signTime = 1;  // seconds until he comes
    bool isComplete = true;
    for (SpawnEnemyData& one : enemyList) {
        if (one.spawned) continue;
        // An enemy who comes in this very step still counts as missing, so the spawning is
        // finished a step later. A wave without places finishes at once.
        isComplete = false;
        // A very long step can pass both times together; the sign is still made first, so
        // spawnEnemy finds its effect.
        if (!one.preSpawned && spawnTimer >= one.spawnDelay) spawnPreSpawnTemplate(one);
        if (spawnTimer >= one.spawnDelay + signTime) spawnEnemy(one);
    }
    if (!isComplete) return;
    spawning = false;
    finishedSpawn = true;
}

void EnemyWave::endWave() {
    waveFinished = true;
    if (waveKey) waveKey->Unlock();
}

void EnemyWave::Reset() {
    spawning = finishedSpawn = waveFinished = false;
    if (waveKey) waveKey->Lock();
    // Enemies left alive stay in the level but no longer count towards the end of the new run.
    brainList.clear();
    spawnTimer = 0;
    for (SpawnEnemyData& one : enemyList) one.spawned = one.preSpawned = false;
}

// Doesn't end the wave by itself: with finishedSpawn set, the next onStep goes straight to
// counting the living and ends it when few enough are left. Clearing waveFinished lets that happen
// even for a wave that was already over.
void EnemyWave::ManuallyEndWave() {
    spawning = finishedSpawn = true;
    waveFinished = false;
    for (SpawnEnemyData& one : enemyList) one.spawned = true;
}

// --- One enemy

void EnemyWave::spawnPreSpawnTemplate(SpawnEnemyData& one) {
    // Set before the checks, so a place without a sign isn't tried again in every step.
    one.preSpawned = true;
    // A scale of 0 or less means no sign; the enemy still comes after the same time.
    if (one.scale <= 0 || !spawnTemplate) return;
    const Ref<SceneObject> sign = spawn(spawnTemplate, one.position, one.rotation, &object());
    one.currentSpawnEffect = sign->get<SpawnEffect>();
    if (one.currentSpawnEffect) one.currentSpawnEffect->maxScale = one.scale;
}

void EnemyWave::spawnEnemy(SpawnEnemyData& one) {
    if (spawnScreenShake) ScreenShake::ShakeXY(4, 12, 6, 0);
    // Set before the spawn can fail, so a place without a template is reported once and doesn't
    // hold up the wave.
    one.spawned = true;
    const Ref<SceneObject> enemy = spawn(one.enemyTemplate, one.position, one.rotation, &object());
    if (!enemy) return logError(object().path(), ": a place for an enemy has no enemyTemplate");
    if (one.spawnInfo) {
        // DidSpawn has to come before destroy, as a marker may hand things of its own to the
        // enemy. In later runs the marker is gone and this is skipped.
        one.spawnInfo->DidSpawn(*enemy);
        one.spawnInfo->destroy();
    }
    SoundEngine::Event("WaveBattleEnemySpawn");
    if (auto* look = enemy->get<SpawnableObject>()) look->Spawn();
    letHunt(*enemy);
    if (one.currentSpawnEffect) one.currentSpawnEffect->DidSpawnEnemy();
}

/// He sees the player wherever he is and never sleeps.
void EnemyWave::letHunt(SceneObject& enemy) {
    constexpr float everywhere = 9999, farAway = 999, allAround = 360;
    if (auto* brain = enemy.get<AI_Brain>()) {
        brain->SetWave(this);
        brain->SetAlwaysKnowWherePlayerIs(true);
        brain->cullAtRange = false;
        brain->fov = allAround;
        brain->visionDistance = farAway;
        AddBrain(*brain);
    }
    if (auto* sleeper = enemy.get<RangedActivation>()) {
        sleeper->activationRange = everywhere;
        sleeper->setEnabled(false);
    }
}

void EnemyWave::AddBrain(AI_Brain& brain) {
    // Comes before the listing, because listed brains receive the calls of engageCombat and
    // countLiving.
    brain.init();
    brainList.push_back(&brain);
}

// --- WaveEnemy_PlagueKnight

void WaveEnemy_PlagueKnight::onStart() {
    for (PlayerSensor* sensor : object().getAllInChildren<PlayerSensor>())
        sensors.push_back(sensor);
}

void WaveEnemy_PlagueKnight::DidSpawn(SceneObject& spawned) {
    auto* tracker = spawned.get<AI_PlayerNodeTracker>();
    if (!tracker) return;
    logInfo("Set PlaugeKnight nodes");
    // The tracker uses these sensors instead of its own and moves them from the marker to the
    // current room.
    tracker->SetNodesExternal(sensors);
}
