/*
 * Lets a hermit alternate between running and shooting from its pot. In Chase it runs to random
 * places around the player until its time is up, then turtle holds it in Pause until the clip
 * calls FinishFlipToTurtle. That opens Attack, where it shoots one bullet at a time. A hit or the
 * loss of sight sends it through the inherited flip back to Chase, while losing the pot takes it
 * out of this round into Feared.
 */
#include "game/enemies/pots/pot_mimic.h"

#include "game/actors/damageable.h"
#include "game/ai/ai_pathfinder.h"
#include "game/core/spawn_part.h"
#include "game/enemies/accessories/chaser_bullet.h"
#include "game/rooms/game_room.h"

COMPONENT(PotMimic, PotHermit,
          FIELDS(runDistance, maxRunTime, timeBetweenShots, shotPrefab, toleranceDistance))

void PotMimic::onStart() {
    PotHermit::onStart();
    startHP = dmg->maxHealth;
}

void PotMimic::onStep() {  // instead of PotHermit's: it also shoots, and hides again
    constexpr float allAround = 360;
    // Comes before the switch, so that the change to Feared already counts in this step.
    loseThePot();
    switch (state) {
        case AIState::Idle:
            if (wasHit() || CanSeePlayer(allAround, false)) flipAndEngage();
            return;
        case AIState::Chase: return chase();
        case AIState::Feared: return updateWander();
        case AIState::Pause: return stop();
        case AIState::Attack:
            stop();
            if (wasHit() || !CanSeePlayer(allAround, false)) return flipAndEngage();
            return shoot();
        default: return;
    }
}

bool PotMimic::wasHit() const {
    constexpr float noticed = 0.05f;
    // Compared with the health stored at the start or at the last hiding: from 0.8, a drop to 0.7
    // is noticed, one to 0.77 is not.
    return startHP > dmg->currentHealth + noticed;
}

void PotMimic::loseThePot() {
    constexpr float lastBit = 0.15f;  // of its health: see DamageablePotCharacter
    if (!hasPot || !IsAlive() || dmg->currentHealth > lastBit) return;
    hasPot = false;
    showLegs(true);
    trigger("fear");
    SetState(AIState::Feared);
}

// --- It runs

void PotMimic::run() {
    if (!hasRunPoint || DistanceToPoint(targetRunPoint) < toleranceDistance) pickRunPoint();
    if (hasRunPoint) pathfinder->MoveToPoint(targetRunPoint, toleranceDistance);
    runTimer += Clock::stepTime;
    if (runTimer >= maxRunTime) turtle();
}

/// A refused place is followed by another one in the next step.
void PotMimic::pickRunPoint() {
    const auto aside = [this] { return chance().range(-runDistance, runDistance); };
    const float x = aside(), z = aside();
    // A square around him, not a circle: with a runDistance of 8 a corner is about 11.3 away.
    targetRunPoint = lastSeenPlayer() + Vec3(x, 0, z);
    hasRunPoint = pathfinder->CanSeePoint(targetRunPoint);
}

// --- It hides and shoots

void PotMimic::turtle() {
    runTimer = shotTimer = 0;
    hasRunPoint = false;
    logInfo("Start turtle");
    trigger("flip");
    pathfinder->StopMovement();
    sound("PotMimicFlip");
    SetState(AIState::Pause);
}

void PotMimic::FinishFlipToTurtle() {
    // The damage taken while running is forgotten here; otherwise wasHit would drive it out of
    // hiding at once.
    startHP = dmg->currentHealth;
    shotTimer = timeBetweenShots;  // the first one comes at once
    SetState(AIState::Attack);
}

void PotMimic::shoot() {
    constexpr float mouth = 2, power = 2;
    // The wait stands still while a bullet is out, so timeBetweenShots counts from its end.
    if (currentBullet) return;
    shotTimer += Clock::stepTime;
    if (shotTimer < timeBetweenShots) return;
    shotTimer = 0;
    const Vec3 here = object().position();
    currentBullet = spawnPart<ChaserBullet>(shotPrefab, here + axis::up * mouth, noTurn,
                                            GameRoom::GetCurrentContents());
    if (currentBullet) currentBullet->ShootUp(here, power);
    sound("PotMimicFire");
}
