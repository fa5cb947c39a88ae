/*
 * A power that throws a bomb where others shoot an arrow. On release, shootArrow takes the bomb
 * from the hand, places it ahead of the thrower, sends it off and spends the charge. The bomb
 * flies and collides as an arrow does, but its spark is an explosion, whose damage goes through
 * the charms and the magic modifier. A target may swallow it, and then nothing explodes.
 */
#include "game/weapons/powers/arrow_bomb.h"

#include "engine/animation/animator.h"
#include "engine/physics/collision.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable_variants.h"
#include "game/actors/hitters/explosion.h"
#include "game/core/sound_engine.h"
#include "game/rooms/game_room.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/inventory.h"
#include "game/weapons/weapon_switcher.h"

COMPONENT(ArrowBomb, _ArrowPower)
COMPONENT(BombArrow, ArrowBullet)

// --- The power

void ArrowBomb::CheckUpgrades() {
    constexpr float quickBomb = 0.5f;  // seconds
    // The base goes first, so that the shorter charging time is what stands at the end.
    _ArrowPower::CheckUpgrades();
    if (playerOwned && Inventory::instance && Inventory::instance->GetItemCount("upgrade_bomb") > 0)
        timeForFullCharge = quickBomb;
}

void ArrowBomb::lockArrowToHand() {
    if (arrowInstance && leftHandTransform)
        arrowInstance->object().setPosition(leftHandTransform->position());
}

void ArrowBomb::shootArrow() {
    constexpr float untilNext = 0.5f;  // seconds
    // The hand is empty from here on, whether the bomb is thrown or destroyed.
    const Ref<ArrowBullet> bomb = std::exchange(arrowInstance, nullptr);
    if (!bomb) return;
    // Let go too early, the bomb just vanishes: no cooldown starts and no charge is spent.
    if (charge < minChargeThreshHold) return bomb->object().destroy();
    holdCooldown = untilNext;
    SoundEngine::Event(releaseSoundId, &object());
    if (auto* fuse = object().getInChildren<ParticleSystem>()) fuse->stop();
    bomb->object().setParent(nullptr);
    // Past the player, and above low things.
    bomb->object().setPosition(object().position() + axis::up +
                               direction * bomb->shootSpeed * Clock::stepTime);
    // The power is 1 however long it was charged; the charge only decides whether he throws at
    // all.
    bomb->Shoot(direction, 1);
    useCharge();
    if (animator) animator->setBool("throwbomb", true);
    track(*bomb);
}

void ArrowBomb::onFrame() {
    _ArrowPower::onFrame();
    // The flag stays up as long as the cooldown set by the throw lasts.
    if (holdCooldown <= 0 && animator) animator->setBool("throwbomb", false);
}

// --- The bomb

void BombArrow::createSpark(Vec3 pos, Vec3 n, bool) {
    if (frogImpact || !impactPrefab) return;
    logInfo("Explode IMPACT");
    const Quat upright = lookAlong(n) * turnAbout(axis::right, 90);
    const Ref<SceneObject> impact =
        spawn(impactPrefab, pos, upright, GameRoom::GetCurrentContents());
    Explosion* explosion = impact->get<Explosion>();
    if (!explosion) return;
    explosion->playerBomb = true;
    if (WeaponSwitcher::instance && WeaponSwitcher::instance->IsUpgraded("bombs"))
        explosion->canDamagePlayer = false;
    if (EnchantController::instance)
        explosion->damage = EnchantController::instance->BombDamageModifier(explosion->damage);
    // Comes last, so it multiplies what the charms have already changed.
    explosion->damage *= Inventory::GetMagicDamageModifier();
}

/// It goes off there.
bool BombArrow::handleWeirdCollision(const Collision& collision) {
    hitWall(collision);
    // False lets destroySelf go on to endFlight; the arrow's own version returns true and flies
    // on.
    return false;
}

// destroySelf calls this before it makes any spark, so the flag is set by the time createSpark
// reads it.
void BombArrow::checkSpecialCollision(const Collision& collision) {
    auto* struck = collision.object().get<Damageable>();
    if (struck && struck->Swallow(DamageType::Explosion, shootVector)) frogImpact = true;
}
