// How the gravedigger calls the dead, and what it does to the light.
#include "engine/render/light.h"

#include "engine/core/living.h"
#include "game/actors/damageable.h"
#include "game/actors/hitters/pulse_pusher.h"
#include "game/ai/game_node.h"
#include "game/bosses/gravedigger/ai_gravedigger.h"
#include "game/core/game_config.h"
#include "game/enemies/fighters/ai_grunt.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"

Move AI_Gravedigger::callTheDead() {
    constexpr float callingTime = 5, untilNextTime = 20;
    // Only switches the calling on: raiseTheDead, run by onStep, brings them up one by one. By
    // default the eighth rises after about 5.2 seconds, when this move, at 5, may already be over.
    isSpawningZombies = true;
    zCount = 0;
    zTimer = 0;
    // Runs from the start of the calling, so the 20 seconds include it.
    zombieCooldown = untilNextTime;
    clearTriggers();
    stop();
    trigger("summon");
    sound("GravediggerSummoning");
    ScreenShake::Shake(3, 60, 0);
    // The pulse also darkens the arena, since onLateFrame asks whether it is on.
    pulser->SetPulse(true);
    co_await wait(callingTime);
    decideAttack(0);
}

void AI_Gravedigger::raiseTheDead() {
    constexpr float nearlyBeaten = 0.3f;
    countDown(zombieCooldown, Clock::stepTime);
    if (isSpawningZombies && (zTimer += Clock::stepTime) >= timeBetweenZombies) {
        zTimer = 0;
        raiseOne();
        // Counts attempts: one for which no node was found uses up a place too.
        if (++zCount > maxZombies) {
            isSpawningZombies = false;
            pulser->SetPulse(false);
        }
    }
    // Below 30 percent health one more rises every four seconds, beside any calling and outside
    // maxZombies.
    if (dmg->GetCurrentHealthPercent() >= nearlyBeaten) return;
    if ((zTimerCasual += Clock::stepTime) < timeBetweenZombiesCasual) return;
    zTimerCasual = 0;
    raiseOne();
}

void AI_Gravedigger::raiseOne() {
    constexpr float range = 20, rumbleRange = 30;
    ScreenShake::Shake(3, 60, 0);
    // Without a prefab or a node in range only the shake above happens.
    GameNode* node =
        zombiePrefab ? GameNode::GrabFurthestNode(object().position(), range) : nullptr;
    if (!node) return;
    node->PlayParticles();
    const Vec3 place = node->GetPosition();
    logInfo("SPAWNING ZOMBIE: ", place);
    // Turned to face the gravedigger, level with the ground.
    const auto one = spawn(zombiePrefab, place, lookAlong(flat(object().position() - place)));
    // Remembered so that clearJunk can remove it when he dies.
    AddJunk(one.get());
    if (auto* grunt = one->get<AI_Grunt>()) grunt->ZombieSpawn();
    rumbleFrom(object().position(), 0.5f, 0.1f, rumbleRange);
}

void AI_Gravedigger::AddJunk(SceneObject* thing) {
    // Drops those already gone, so the list doesn't grow through a long fight.
    std::erase_if(junkList, [](const Ref<SceneObject>& one) { return !one; });
    if (thing) junkList.push_back(thing);
}

void AI_Gravedigger::clearJunk() {
    logInfo("Clear Junk gravedigger");
    for (SceneObject& one : living(junkList)) one.destroy();
    junkList.clear();
}

// --- The light of the arena

void AI_Gravedigger::showFightLight() {
    // Once the light is stored, a second call must not take a darkened one for the start.
    if (!fightLight || didInitLights) return;
    startLight = fightLight->colour;
    startAmbience = surroundings().ambient;
    didInitLights = true;
}

void AI_Gravedigger::endFightLight() {
    pulser->SetPulse(false);
    lightTween = 0;
    if (!std::exchange(didInitLights, false)) return;
    // Comes before the check of the light, so the ambience returns even if the light itself is
    // gone.
    surroundings().ambient = startAmbience;
    if (!fightLight) return;
    fightLight->colour = startLight;
    fightLight->intensity = 1;
}

void AI_Gravedigger::onLateFrame() {
    constexpr float dimmest = 0.8f, brightest = 2.5f, steady = 1.25f;
    if (!didInitLights || !fightLight) return;
    const float time = Clock::frameTime();
    const bool calls = pulser->IsPulsing();
    // The step that brings the tween to 0 still runs to the end and writes the starting colours;
    // only the frames after it stop here.
    if (!calls && lightTween <= 0) return;
    // A full second from one end to the other, both ways.
    lightTween = moveTowards(lightTween, calls ? 1 : 0, time);
    if (calls) rumble(0.2f * lightTween, 0.2f);
    surroundings().ambient = blend(startAmbience, Colour::black, lightTween);
    fightLight->colour = blend(startLight, endLight, lightTween);

    flickerTimer -= time;
    if (!GameConfig::CanFlashFullscreen()) {
        // A player who has turned flashes off gets one even brightness in place of the flicker.
        flickerIntensity = steady;
    } else if (flickerTimer <= 0) {
        flickerTimer = chance().range(0.05f, 2 * flickerMaxTime);
        flickerIntensity = chance().range(dimmest, brightest);
    }
    // The flicker grows with the darkness: at a tween of 0.5, an intensity of 2.5 becomes 1.75,
    // and at 0 it is 1.
    fightLight->intensity = 1 + lightTween * (flickerIntensity - 1);
}
