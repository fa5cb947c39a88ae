/*
 * Stands in a tablet's place until its lock opens, then spawns the tablet there and destroys its
 * own object. doUnlock writes spawnedId to the save before the light starts to gather, so a later
 * visit goes from onStart straight to appear, without light or flash. Otherwise onFrame runs
 * gatherLight until the timer reaches 1.
 */
#include "game/world/objects/truth/truth_tablet_spawner.h"

#include "engine/render/light.h"
#include "engine/render/particle_system.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"

COMPONENT(TruthTabletSpawner, BaseLock,
          FIELDS(spawnedId, templateToSpawn, spawnEffect, poof, maxTime, flashColor))

void TruthTabletSpawner::onStart() {
    theLight = object().getInChildren<Light>(true);
    force = object().getInChildren<ParticleForceField>(true);
    if (spawnEffect) spawnEffect->setOn(false);
    if (!spawnedId.empty() && GameSave::GetSaveData()->IsKeyUnlocked(spawnedId)) appear();
}

void TruthTabletSpawner::doUnlock() {
    triggered = true;
    if (!spawnedId.empty()) GameSave::GetSaveData()->SetKeyState(spawnedId, true);
    if (spawnEffect) spawnEffect->setOn(true);
    // With a maxTime of 0 the tablet appears here, and didSpawn then keeps onFrame from
    // gatherLight, which divides by maxTime.
    if (maxTime > 0)
        SoundEngine::Event("TruthTabletAppearStart", &object());
    else
        appear();
}

void TruthTabletSpawner::onFrame() {
    BaseLock::onFrame();
    if (triggered && !didSpawn) gatherLight();
}

void TruthTabletSpawner::gatherLight() {
    constexpr float brightest = 5;
    if (theLight) theLight->intensity = brightest * timer;
    timer += Clock::frameTime() / maxTime;
    if (timer < 1) return;
    ScreenFade::Flash(flashColor, 1);
    SoundEngine::Event("TruthTabletAppearFlash", &object());
    if (poof) poof->setOn(true);
    appear();
}

void TruthTabletSpawner::appear() {
    constexpr float pushApart = -10;
    if (std::exchange(didSpawn, true)) return;
    if (force) force->gravity = pushApart;
    logInfo("Spawn Tablet");
    spawn(templateToSpawn, object().position(), noTurn, object().parent());
    object().destroy();
}
