/*
 * Runs doors that open, shoot after a delay, shut and switch themselves off, and the row that
 * opens them in turn. The updater switches a door on and sets its delay; the door's onFrame opens
 * it, counts down to Shoot, and then either hurls one thing or sends missiles for a time. Both
 * ways end in close(), whose timer turns the object off. Timers at zero are at rest, so setting
 * one is what starts a step.
 */
#include "game/bosses/lord_of_doors/shooter_door.h"

#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/player_global.h"
#include "game/ai/game_node.h"
#include "game/core/sound_engine.h"
#include "game/places/shortcut_door.h"
#include "game/world/objects/pots/hurl_pot.h"

COMPONENT(ShooterDoor, Component,
          FIELDS(throwPrefabs, potStandardGlowColor, missilePrefab, maxMissileTime,
                 timeBetweenMissiles, trackingTime, shootDelay)
              CALLS(Shoot, SetOffset, SetTrackingTime, DelayShoot, ForceDestroy))
COMPONENT(LodShooterDoorUpdater, Component,
          FIELDS(shooterDoors, deactivateThese, shooterDoorIndex)
              CALLS(Anim_SpawnShooterDoor, stopShooterDoors, StopAll))

void ShooterDoor::onStart() {
    need(*this, mainDoor);
    mainDoor->canSaveGameState = false;
}

void ShooterDoor::onFrame() {
    const float time = Clock::frameTime();
    showPotGlow(time);
    if (!std::exchange(begin, true)) mainDoor->Trigger();
    if (countDown(destroyTimer, time)) {
        // Cleared so that the next switching on opens the door again.
        begin = false;
        object().setOn(false);
        return;
    }
    fireMissiles(time);
    if (countDown(shootDelay, time)) Shoot();
}

void ShooterDoor::Shoot() {
    if (missilePrefab) {
        destroyTimer = 0;
        missileTimer = maxMissileTime;
        // Offset delays the first missile only. After SetOffset(2) with an interval of 0.75 it
        // comes after 2.25 seconds, the others 0.75 apart.
        shootMissileTimer = timeBetweenMissiles + offset;
    } else {
        logInfo("Shoot door");
        // Closing comes first because hurl() can return early, for instance with an empty list;
        // the door shuts all the same.
        close();
        hurl();
    }
}

void ShooterDoor::close() {
    constexpr float shutting = 1.5f;  // seconds
    if (mainDoor) mainDoor->Close();  // else it has come only now
    destroyTimer = shutting;
}

void ShooterDoor::CallOff() {
    shootDelay = missileTimer = 0;
    // A door already shutting is left alone, or its 1.5 seconds would begin again.
    if (destroyTimer <= 0) close();
}

// --- What it hurls

void ShooterDoor::hurl() {
    constexpr float speed = 60, spread = 0.1f;
    if (throwPrefabs.empty()) return;
    const int which = chance().range(0, int(throwPrefabs.size()));
    lastThrown = spawn(throwPrefabs[std::size_t(which)], object().position() + axis::up,
                       object().rotation());
    SoundEngine::Event("Lord_PotThrow", &object());
    if (!lastThrown) return;
    // A HurlPot steers itself, so it gets a target; other things with a Body are pushed straight
    // ahead at 54 to 66.
    if (auto* pot = lastThrown->get<HurlPot>()) return hurl(*pot);
    auto* body = lastThrown->get<Body>();
    if (!body) return;
    const Vec3 way = object().forward();
    body->setVelocity(way * speed * chance().range(1 - spread, 1 + spread));
    body->setAngularVelocity(way);
}

void ShooterDoor::hurl(HurlPot& pot) {
    if (PlayerGlobal::instance) pot.ThrowAt(PlayerGlobal::instance->object().position());
    pot.SetTrackingTime(trackingTime);
    potMesh = pot.object().getInChildren<MeshRenderer>();
    potMeshGlowTime = 1;
    // onFrame has already passed its glow step when Shoot runs, so the glow is set here for this
    // frame, with no time taken off.
    showPotGlow(0);
}

/// It glows as it leaves the door.
void ShooterDoor::showPotGlow(float time) {
    constexpr float brightness = 2, fading = 2;  // a second
    if (potMeshGlowTime <= 0 || !potMesh) return;
    const float glow = potMeshGlowTime * brightness;
    // With a colour set the glow holds steady for its half second; otherwise it fades as grey from
    // 2 towards 0.
    if (potStandardGlowColor.a > 0) {
        potMesh->properties.set("_Color", Colour::clear);
        potMesh->properties.set("_EmissionColor", potStandardGlowColor * brightness);
    } else {
        potMesh->properties.set("_EmissionColor", Colour(glow, glow, glow));
    }
    potMeshGlowTime -= fading * time;
}

void ShooterDoor::ForceDestroy() {
    // lastThrown holds just the latest thing from hurl(); earlier ones and missiles are not
    // reached.
    if (lastThrown) lastThrown->destroy();
}

// --- Missiles

void ShooterDoor::fireMissiles(float time) {
    if (missileTimer <= 0) return;
    if (countDown(shootMissileTimer, time)) fireMissile();
    if (countDown(missileTimer, time)) close();
}

void ShooterDoor::fireMissile() {
    constexpr float aroundPlayer = 16;
    // Refilled before the checks below, so a missing player costs one missile and does not end the
    // series.
    shootMissileTimer = timeBetweenMissiles;
    logInfo("FIRE MISSILE");
    if (!PlayerGlobal::instance) return;
    const Ref<HurlPot> missile = spawn(missilePrefab, object().position() + axis::up);
    if (!missile) return;
    const Vec3 player = PlayerGlobal::instance->object().position();
    // The aim is a spot that GrabPosition picks from the player's position and the 16, not the
    // player's position itself.
    missile->ThrowAt(GameNode::GrabPosition(player, aroundPlayer, false));
}

// --- LodShooterDoorUpdater

namespace {

constexpr float betweenDoors = 2;  // seconds

}  // namespace

void LodShooterDoorUpdater::Anim_SpawnShooterDoor() {
    spawnShooterDoor();
    shooterDoorsTimer = betweenDoors;
    shooterDoorsPhase = true;
}

void LodShooterDoorUpdater::stopShooterDoors() {
    shooterDoorsPhase = false;
    shooterDoorIndex = 0;
    shooterDoorsTimer = 0;
}

void LodShooterDoorUpdater::spawnShooterDoor() {
    constexpr float aiming = 1;  // seconds until it shoots
    // Returns before the index moves on, so without a player no door loses its turn.
    if (!PlayerGlobal::instance) return;
    for (SceneObject& one : living(deactivateThese)) one.setOn(false);
    const int count = int(shooterDoors.size());
    if (shooterDoorIndex < count) {
        // An empty entry still uses up its two seconds in the row.
        if (const Ref<ShooterDoor>& door = shooterDoors[std::size_t(shooterDoorIndex)]) {
            door->object().setOn(true);
            door->DelayShoot(aiming);
        }
    }
    // The wrap to 0 is also the signal by which onFrame ends the row. Three doors open at 0, 2 and
    // 4 seconds, the index going 1, 2, 0, and the frame after the third stops the phase.
    if (++shooterDoorIndex >= count) shooterDoorIndex = 0;
}

void LodShooterDoorUpdater::onFrame() {
    if (!shooterDoorsPhase) return;
    if (shooterDoorIndex == 0) return stopShooterDoors();  // the row has ended
    if (!countDown(shooterDoorsTimer, Clock::frameTime())) return;
    spawnShooterDoor();
    shooterDoorsTimer = betweenDoors;
}

void LodShooterDoorUpdater::StopAll() {
    for (ShooterDoor& door : living(shooterDoors)) {
        // Must come before the door is destroyed, since the door holds the reference to what it
        // threw.
        door.ForceDestroy();
        door.object().destroy();
    }
    object().destroy();
}
