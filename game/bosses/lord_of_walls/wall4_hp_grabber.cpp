/*
 * Moves the hand from the boss to the last block of the player's health and back, and turns the
 * stolen health into a pickup. StartGrab sets it going; the reach ends in steal, which takes the
 * health and begins the way back, and halfway along that the pickup is dropped. grabTween measures
 * both ways and starts anew for each.
 */
#include "game/bosses/lord_of_walls/wall4_hp_grabber.h"

#include "engine/physics/physics.h"
#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/core/globals.h"
#include "game/rooms/game_room.h"
#include "game/ui/hud/ui_energy_bar.h"
#include "game/ui/hud/ui_energy_block.h"

COMPONENT(Wall4HpGrabber, Component, FIELDS(bone, hpPickupPrefab, grabTime) CALLS(OnDeath))
COMPONENT(HpPickup, Component, FIELDS(pickupPrefab))

namespace {

Damageable* playerHealth() {
    return PlayerGlobal::instance ? PlayerGlobal::instance->object().get<Damageable>() : nullptr;
}

}  // namespace

void Wall4HpGrabber::onStart() { need(*this, bone); }

void Wall4HpGrabber::StartGrab() {
    if (std::exchange(grabbing, true)) return;
    startPos = bone->localPosition();
    grabTween = 0;
}

/// He may turn while it is away.
Vec3 Wall4HpGrabber::home() const {
    return bone->parent() ? bone->parent()->pointToWorld(startPos) : startPos;
}

void Wall4HpGrabber::onFrame() {
    if (grabbing)
        reach(Clock::frameTime());
    else if (returning)
        comeBack(Clock::frameTime());
}

void Wall4HpGrabber::onDisable() { shake(nullptr); }

void Wall4HpGrabber::reach(float time) {
    const UIEnergyBar* health = UIHealthEnergyBar::instance.get();
    const UIEnergyBlock* last = health ? health->GetLastHP() : nullptr;
    // Up to 1 the hand is under way, from 1 to 2 the block trembles, and beyond 2 it is stolen:
    // with a grabTime of 1 that takes two seconds.
    grabTween += time / grabTime;
    if (last) bone->setPosition(blend(home(), last->object().position(), grabTween));
    shake(last && grabTween >= 1 ? &last->object() : nullptr);
    // Without a block the grab ends at once, or whoever waits for IsGrabbing to end would wait in
    // vain.
    if (!last || grabTween > 2) steal();
}

/// The block that it holds trembles; any other one is where it belongs.
void Wall4HpGrabber::shake(SceneObject* block) {
    constexpr float width = 3;  // units of the display
    if (seized && seized != block) seized->setLocalPosition(initialHpPos);
    // Noted only when the block is first seized, or the trembling would add up and the block
    // wander off.
    if (block && seized != block) initialHpPos = block->localPosition();
    seized = block;
    if (!block) return;
    const auto some = [] { return chance().range(-width, width); };
    block->setLocalPosition(initialHpPos + Vec3(some(), some(), 0));
}

void Wall4HpGrabber::steal() {
    shake(nullptr);
    Damageable* player = playerHealth();
    // At 1 he keeps it, and no pickup will fall.
    if (player && player->GetCurrentHealth() > 1) {  // somebody else may have hurt him meanwhile
        player->AddHealth(-1);
        shouldDropHP = true;
    }
    grabbing = false;
    returning = true;
    endPos = bone->position();
    grabTween = 0;
}

void Wall4HpGrabber::comeBack(float time) {
    constexpr float halfWay = 0.5f;
    grabTween += time;
    bone->setPosition(blend(endPos, home(), grabTween));
    if (grabTween > halfWay) dropHp();
    returning = grabTween < 1;
}

/// What he still holds falls with him.
void Wall4HpGrabber::OnDeath() { dropHp(); }

void Wall4HpGrabber::dropHp() {
    // comeBack calls this on each frame past halfway, and OnDeath may too, but one theft drops one
    // pickup.
    if (!std::exchange(shouldDropHP, false)) return;
    constexpr float around = 5, height = 20;
    const Vec3 here = object().position(), chest = here + axis::up;
    Vec3 aside{chance().range(-around, around), 0, chance().range(-around, around)};
    if (Globals::instance &&
        physics::lineBlocked(chest, chest + aside, Globals::instance->solidLayers))
        aside = Vec3(0);  // else it would come down behind a wall
    spawn(hpPickupPrefab, here + aside + axis::up * height, noTurn, GameRoom::GetCurrentContents());
}

void HpPickup::onTriggerEnter(Collider& other) {
    // Touches by two colliders in one step could otherwise heal twice.
    if (other.object().tag != "Player" || object().isDoomed()) return;
    if (Damageable* player = playerHealth()) player->AddHealth(1);
    spawn(pickupPrefab, object().position());
    object().destroy();
}
