/*
 * Carries the egg from the beak through its flight to the spot where it pulls the player in.
 * SetMaster comes first, then ThrowAt starts the flight, which onFrame moves along until land(). A
 * second after landing the circle appears and onStep begins to pull, stronger, steady, then
 * weaker. The egg ends when it is hit on the ground or when its master is gone.
 */
#include "game/bosses/old_crow/old_crow_egg.h"

#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/player_global.h"
#include "game/bosses/old_crow/old_crow_boss.h"
#include "game/core/sound_engine.h"
#include "game/effects/spawn_effect.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(OldCrowEgg, Damageable,
          FIELDS(elevationCurve, timeInAir, maxHeight, magicEffectPrefab, explosionPrefab,
                 gravityStrength, maxChargeTime, sustainTime))

void OldCrowEgg::onStart() {
    Damageable::onStart();
    need(*this, eggRender);
    startPos = object().position();
}

void OldCrowEgg::SetMaster(OldCrowBoss* m) {
    master = m;
    // Remembered apart from the reference, which may turn empty: onFrame can then tell an egg
    // whose crow is gone from one that never had any.
    hasMaster = m;
}

void OldCrowEgg::ThrowAt(Vec3 target) {
    thrown = inAir = true;
    startPos = oldPos = object().position();
    // The flight aims one unit above the target; land() then sets the egg down on the floor.
    endPos = target + axis::up;
    object().setParent(nullptr);
    tween = 0;
    // This doesn't run during the flight, because onFrame returns before counting it down.
    landedTimer = 1;
    scale = {2, 3, 2};
}

void OldCrowEgg::onFrame() {
    const float time = Clock::frameTime();
    if (hasMaster && (!master || !master->IsAlive())) return object().destroy();
    if (circle) growCircle(time);
    if (inAir) return fly(time);
    if (!thrown) return;
    --landingInvulFrames;
    if (countDown(landedTimer, time)) showCircle();
}

void OldCrowEgg::fly(float time) {
    eggRender->object().setLocalScale(scale);
    object().setLocalScale(Vec3(1));
    const Vec3 place =
        startPos + (endPos - startPos) * tween + axis::up * elevationCurve(tween) * maxHeight;
    // The egg's upper end points back along its way, so its lower end leads.
    object().setPose(place, turnFrom(axis::up, oldPos - place));
    oldPos = place;
    tween += time / timeInAir;
    if (tween >= 1) land();
}

void OldCrowEgg::land() {
    SoundEngine::Event("OldCrow_EggLand", &object());
    inAir = false;
    // The crow's spawn point gives the arena's floor, as it does for the crow himself.
    const float floor = master ? master->spawnPoint.y : 0;
    object().setPose({endPos.x, floor, endPos.z}, fromEuler({0, 0, 180}));
    spawn(explosionPrefab, object().position());
    ScreenShake::ShakeXY(4, 20, 20, 0);
    landingInvulFrames = 10;
}

// --- It pulls

void OldCrowEgg::showCircle() {
    circle = spawn(magicEffectPrefab, object().position() + axis::up * 0.01f);
    if (!circle) return;
    circle->setLocalScale(Vec3(floorEffectScale));
    magic = circle->get<SpawnEffect>();
    magicParticles = circle->getInChildren<ParticleSystem>();
}

void OldCrowEgg::growCircle(float time) {
    constexpr float ease = 5, largest = 2;  // a second
    // Each frame covers a share of what is left, a tenth in 0.02 seconds, so growth slows towards
    // the end. The clamp keeps a long frame from overshooting.
    if (floorEffectScale < 1) floorEffectScale += (1 - floorEffectScale) * clamp01(ease * time);
    circle->setLocalScale(Vec3(largest * floorEffectScale));
}

void OldCrowEgg::onStep() {
    Damageable::onStep();
    if (thrown && !inAir && landedTimer <= 0) pull();
}

void OldCrowEgg::pull() {
    constexpr float wayAStep = 0.1f;
    // With the values of the header the pull rises for 1.5 seconds, holds for 4 and fades for 1.5,
    // so it is over after 7. The particles still need to run down after that.
    if (chargeTimer >= 2 * maxChargeTime + sustainTime) return feedParticles(false);
    chargeTimer += Clock::stepTime;
    const float fading = chargeTimer - maxChargeTime - sustainTime;
    // At 0.75 seconds the strength is half of 0.6, which moves the player 0.03 units a step. While
    // it holds, neither branch runs and the last value of the rise stays.
    if (chargeTimer < maxChargeTime)
        currentStrength = chargeTimer / maxChargeTime * gravityStrength;
    else if (fading > 0)
        currentStrength = std::max(1 - fading / maxChargeTime, 0.0f) * gravityStrength;
    feedParticles(fading <= 0);
    if (!PlayerGlobal::instance) return;
    SceneObject& player = PlayerGlobal::instance->object();
    const Vec3 way = unit(flat(object().position() - player.position()));
    player.setPosition(player.position() + way * currentStrength * wayAStep);
}

void OldCrowEgg::feedParticles(bool grow) {
    constexpr float growth = 5, decline = 10, most = 50;  // a second
    if (!magicParticles) return;
    magicParticles->rate = particleNum;
    // Growing for 5.5 seconds brings the rate to about 27, and running down takes about 2.7,
    // longer than the fading of the pull.
    if (grow) {
        particleNum = std::min(particleNum + growth * Clock::stepTime, most);
        return;
    }
    particleNum = std::max(particleNum - decline * Clock::stepTime, 0.0f);
    if (particleNum <= 0) magicParticles->stop();
}

// --- Its end

bool OldCrowEgg::ReceiveDamage(const Hit&) {
    // In the beak, in flight and for ten frames after landing hits are turned down. After that one
    // hit is enough, whatever its damage.
    if (!thrown || inAir || landingInvulFrames > 0) return false;
    SoundEngine::Event("OldCrow_EggExplode", &object());
    spawn(explosionPrefab, object().position());
    object().destroy();
    return true;
}

// Ends the effects on both ways out, broken by a hit or gone with the crow.
void OldCrowEgg::onDestroy() {
    if (magic) magic->End();
    if (magicParticles) magicParticles->stop();
}
