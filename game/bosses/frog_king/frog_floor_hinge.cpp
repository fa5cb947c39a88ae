/*
 * Moves a floor made of tiles that can be lifted and tilted, dropped back into the water, or
 * pushed away and drawn home again. Each step does exactly one of these: rising while `up` is set,
 * falling while `tween` is above 0, and otherwise following a push. The tile methods keep a list
 * of all tiles and one of those still active, used for sucking tiles away and restoring them. Each
 * frame also scales the water's rim and gives a drowning player a place on the tiles to return to.
 * On landing, WaterSmasher makes the water wobble for a while.
 */
#include "game/bosses/frog_king/frog_floor_hinge.h"

#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/player_global.h"
#include "game/bosses/frog_king/frog_septre.h"
#include "game/bosses/frog_king/frog_tile.h"
#include "game/core/base_key.h"
#include "game/core/sound_engine.h"
#include "game/effects/temporary_particles.h"
#include "game/effects/water/water_edge_generator.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(WaterSmasher, Component,
          FIELDS(mesh, curve, baseStrength, baseSpeed, highStrength, highSpeed, revertTime)
              CALLS(Smash))
COMPONENT(FrogFloorHinge, Component,
          FIELDS(tileRoot, upTransform, upRotationEuler, movingUpCurve, liftTime, dropTime,
                 slideSpeed, burstParticles, dripParticles, dustParticles, waterRim, returnCurve,
                 timeToReturnFully, fightKey) CALLS(LiftUp, Drop, FrogDied, ParticleSlam))

// --- WaterSmasher

void WaterSmasher::Smash(float newPower) {
    power = newPower;
    timer = 1;
}

void WaterSmasher::onFrame() {
    static const ValueName strength = "_WobbleStrength", speed = "_WobbleSpeed";
    if (timer <= 0) return;
    // The timer is a share from 1 to 0 over revertTime seconds, so the curve is read backwards.
    // The frame that reaches 0 still writes its values, which leaves the water at curve(0).
    countDown(timer, Clock::frameTime() / revertTime);
    // Clamped before the power is applied, so a power above 1 can exceed the high values.
    const float share = clamp01(curve(timer)) * power;
    if (!mesh) return;
    Material water = mesh->ownMaterial();
    water.set(strength, baseStrength + share * highStrength);
    water.set(speed, baseSpeed + share * highSpeed);
}

// --- FrogFloorHinge

void FrogFloorHinge::onStart() {
    need(*this, tileRoot, smasher, body, sceptre, upTransform, waterRim);
    startPos = object().position();
    startRotation = object().rotation();
    rim = waterRim->getInChildren<WaterEdgeGenerator>();
    checkTiles();
}

// --- Its tiles

void FrogFloorHinge::checkTiles() {
    // Both lists are rebuilt from the scene. The active one is a snapshot: tiles that break later
    // stay in it until the next call.
    tiles.clear();
    activeTileList.clear();
    for (FrogTile* tile : tileRoot->getAllInChildren<FrogTile>()) {
        tiles.emplace_back(tile);
        if (tile->IsActive()) activeTileList.emplace_back(tile);
    }
}

FrogTile* FrogFloorHinge::randomTile() const {
    if (activeTileList.empty()) return nullptr;
    return activeTileList[std::size_t(chance().range(0, int(activeTileList.size())))].get();
}

void FrogFloorHinge::SuckRandomTile(SceneObject* mouth) {
    constexpr float dustTime = 2;
    // Refreshed first, or a tile broken since the last call could be picked.
    checkTiles();
    logInfo("Suck tile: ", int(activeTileList.size()));
    if (FrogTile* tile = randomTile()) tile->StartSuck(mouth);
    for (TemporaryParticles& dust : living(dustParticles)) {
        if (auto* particles = dust.object().get<ParticleSystem>()) particles->attractor = mouth;
        dust.Emit(dustTime);
    }
}

// Tells whether the floor was whole before the call. With radius 5 and tiles missing at distances
// 3 and 7, the nearer one returns and the result is false; it is true only once a call finds none
// missing.
bool FrogFloorHinge::RegenerateTiles(Vec3 origin, float radius) {
    bool isWhole = true;
    for (FrogTile& tile : living(tiles)) {
        if (tile.IsActive()) continue;
        isWhole = false;
        if (distance(tile.object().position(), origin) >= radius) continue;
        tile.Reset(false);
        activeTileList.push_back(&tile);
    }
    return isWhole;
}

void FrogFloorHinge::RegenerateTiles() {
    constexpr float all = 1e6f;
    RegenerateTiles(object().position(), all);
}

void FrogFloorHinge::FrogDied() {
    // From now on onFrame no longer takes every drowning for one at this floor.
    isOver = true;
    for (FrogTile& tile : living(tiles)) tile.CancelSuck();
}

void FrogFloorHinge::ParticleSlam() {
    constexpr int drops = 100;
    for (ParticleSystem& one : living(burstParticles)) one.emit(drops);
}

bool FrogFloorHinge::IsBelow(Vec3 place) const {
    constexpr float halfATile = 2.6f;  // and the player's feet, which stand on its edge
    const auto away = [&](Vec3 there) {
        // The larger of the two horizontal distances, so the area is a square around the resting
        // place and height plays no part. With the farthest tile at 10, a place at 12 is inside
        // and one at 13 outside.
        return std::max(std::abs(there.x - startPos.x), std::abs(there.z - startPos.z));
    };
    float farthest = 0;
    for (FrogTile& tile : living(tiles))
        farthest = std::max(farthest, away(tile.object().position()));
    return away(place) < farthest + halfATile;
}

void FrogFloorHinge::onFrame() {
    constexpr float rimAtLift = 0.4f;
    waterRim->setLocalScale({1, 1, blend(1, rimAtLift, movingUpCurve(tween))});
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player || !player->IsDrowning()) return;
    // Between the opening of the fight's key and the frog's death, every drowning counts. At other
    // times the player must last have stood over this floor.
    const bool isShut = fightKey && fightKey->IsUnlocked() && !isOver;
    // There is other water in the level.
    if (!isShut && !IsBelow(player->GetLastOnGroundPosition())) return;
    logTrace("SetRespawnPos");
    player->OverrideSafePos(sceptre->GetValidTilePos());
}

// --- Lifted and dropped

void FrogFloorHinge::LiftUp() {
    constexpr float dripTime = 5;
    if (std::exchange(up, true)) return;
    // A push may have moved the floor, so it rises from where it is now. This also becomes the
    // place it falls back to.
    startPos = object().position();
    for (TemporaryParticles& drips : living(dripParticles)) drips.Emit(dripTime);
}

void FrogFloorHinge::Drop() {
    // `tween` keeps its value, so a floor dropped halfway up falls from there.
    up = false;
    for (FrogTile& tile : living(tiles))
        if (tile.IsSucked()) tile.CancelSuck();
    for (TemporaryParticles& dust : living(dustParticles)) dust.Stop();
}

void FrogFloorHinge::onStep() {
    if (up)
        rise();
    else if (tween > 0)
        fall();
    else
        followPush();
}

/// There is no foam at the side that hangs in the air.
void FrogFloorHinge::closeRim(bool closed) {
    // The normals are recalculated only when the rim really opens or closes, though rise() asks
    // every step.
    if (!rim || rim->loop == closed) return;
    rim->loop = closed;
    rim->CalcNormals();
}

void FrogFloorHinge::rise() {
    constexpr float wobbleSpeed = 2, outOfWater = 0.1f;
    if (tween > outOfWater) closeRim(false);
    if (tween < 1) {
        // Held at 0 on the way up so that the wobble sets in from sin(0), without a jerk.
        sine = wobble = 0;
        tween = std::min(tween + Clock::stepTime / liftTime, 1.0f);
    } else {
        sine -= wobbleSpeed * Clock::stepTime;
        wobble = std::sin(sine);
    }
    moveTo(movingUpCurve(tween));
    slideDown();
}

/// Who doesn't run uphill ends in the water.
void FrogFloorHinge::slideDown() const {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player || !player->IsOnMovingPlatform()) return;
    SceneObject& slider = player->object();
    // The flat part of a tilted floor's up direction points downhill and grows with the tilt: at
    // 30 degrees it is half of slideSpeed, on a level floor nothing.
    slider.setPosition(slider.position() + flat(object().up()) * slideSpeed * Clock::stepTime);
}

void FrogFloorHinge::fall() {
    constexpr float calming = 2;
    wobble = blend(wobble, 0, calming * Clock::stepTime);
    // arrive() clears the wobble before moveTo, so the last pose is the resting one without
    // leftover tilt.
    if (countDown(tween, Clock::stepTime / dropTime)) arrive();
    moveTo(movingUpCurve(tween));
}

void FrogFloorHinge::arrive() {
    wobble = 0;
    smasher->Smash(1);
    closeRim(true);
    ScreenShake::ShakeXY(8, 60, 30, 0);
    ParticleSlam();
    SoundEngine::Event("SwampKingPlatformDrop", &object());
}

void FrogFloorHinge::moveTo(float share) {
    const Quat turn = blend(startRotation, fromEuler(upRotationEuler), share);
    // The wobble is multiplied on the right, so it turns about the floor's own tilted axis, not
    // the world's.
    body->moveTo(startPos + (upTransform->position() - startPos) * share,
                 turn * turnAbout(axis::right, wobble));
}

// --- Pushed

void FrogFloorHinge::Push(Vec3 velocity, float spin) {
    constexpr float slideTime = 3;
    logInfo("Push");
    // Leaves it free to slide level and spin about the vertical. Gravity is off, and it must stop
    // being kinematic for the velocity to carry it.
    body->frozen = Frozen::positionY | Frozen::rotationX | Frozen::rotationZ;
    body->useGravity = false;
    body->isKinematic = false;
    body->setVelocity(velocity);
    body->setAngularVelocity(axis::up * glm::radians(spin));
    // Another push during the slide starts the three seconds anew.
    waitToReturnTimer = slideTime;
}

void FrogFloorHinge::followPush() {
    // When the slide is over, the body is steered by hand again and the way home starts from
    // wherever it drifted to, in this same step.
    if (countDown(waitToReturnTimer, Clock::stepTime)) {
        body->isKinematic = true;
        returnStartPos = object().position();
        returnStartRotation = object().rotation();
        returnTween = 0;
    }
    if (returnTween >= 1) return;
    // Clamped to 1, after which the check above leaves the floor alone.
    returnTween = std::min(returnTween + Clock::stepTime / timeToReturnFully, 1.0f);
    const float share = returnCurve(returnTween);
    body->moveTo(blend(returnStartPos, startPos, share),
                 blend(returnStartRotation, startRotation, share));
}
