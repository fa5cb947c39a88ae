/*
 * Runs a pot from standing, through flight, to its shards. Blows and hard knocks go through
 * ReceiveDamage, which calls Smash when health is gone; a dashing player goes to Smash directly.
 * Smash spawns the broken form, drives its shards apart, frees the effects and contents, and
 * destroys the pot. Derived kinds hook in through smashedPot, checkHealer, spawnContents and hit.
 */
#include "game/world/objects/pots/pot.h"

#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "game/actors/player_global.h"
#include "game/core/scripts/switching.h"
#include "game/core/sound_engine.h"
#include "game/rooms/game_room.h"
#include "game/world/objects/pots/broken_heal_pot.h"
#include "game/world/objects/pots/pot_chess.h"

COMPONENT(Pot, DamageSingle,
          FIELDS(smashTemplate, smashPower, contentsTemplate, explosive, canDieFromImpact,
                 destroyContainer, smashEventId, respawnMesh, maxRespawnGlow, smashed)
              CALLS(ThrowPot, Respawned))

// --- It stands

void Pot::onStart() {
    DamageSingle::onStart();
    sparkOnHit = false;
    UpdateStartPos();
    // Otherwise the first step would measure its movement from the zero vector and could take it
    // for a hard knock.
    oldPos = startPos;
    for (TimedDelete* one : object().getAllInChildren<TimedDelete>(true)) {
        // Their time must not run while the pot stands; releaseEffects starts them.
        one->setEnabled(false);
        deletables.push_back(one);
    }
    const SceneObject* parent = object().parent();
    if (auto* board = parent ? parent->get<PotChess>() : nullptr) SetChessBoard(board);
}

void Pot::SetChessBoard(PotChess* board) {
    chessBoardMaster = board;
    if (board) board->AddFullPot(*this);
}

void Pot::UpdateStartPos() {
    startPos = object().position();
    startRot = object().rotation();
}

void Pot::Respawned() {
    if (!respawnMesh.empty()) respawnGlowTween = 1;
}

void Pot::onFrame() {
    static const ValueName glow = "_RespawnGlow";
    constexpr float fading = 2;  // a second
    if (!mesh.empty()) DamageSingle::onFrame();
    if (respawnGlowTween <= 0) return;
    // The test for 0 comes before the countdown, so the frame that ends the fade still writes its
    // value. From 1 at 2 a second the glow lasts half a second; at 0.5 with a maximum of 5 it is
    // 2.5.
    countDown(respawnGlowTween, fading * Clock::frameTime());
    for (Drawable& one : living(respawnMesh))
        one.properties.set(glow, maxRespawnGlow * respawnGlowTween);
}

// --- It flies

void Pot::ThrowPot(Vec3 velocity) {
    thrown = true;
    throwVector = velocity;
    if (body) body->useGravity = false;
}

// A move by hand would otherwise count as one huge step, and the next touch would damage the pot.
// Call it after the new pose is set, since it reads the position.
void Pot::ResetPosition() {
    posDelta = Vec3(0);
    oldPos = object().position();
    logInfo("pot Reset: ", object().name);
}

void Pot::onStep() {
    // instead of DamageableCharacter's: nothing protects a pot, and it leaves no corpse
    const Vec3 here = object().position();
    // How far it came in this step, which onCollisionEnter uses as the force of a knock.
    posDelta = here - std::exchange(oldPos, here);
    // Set anew each step, so that nothing it brushes slows or turns it.
    if (thrown && body) body->setVelocity(throwVector);
}

void Pot::onCollisionEnter(const Collision& collision) {
    constexpr float hardKnock = 0.3f;  // units a step
    constexpr float damage = 1, poiseDamage = 5;
    if (!canDieFromImpact || !IsAlive()) return;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    // Comes before the test of speed, so a dash breaks even a pot at rest, whatever health it has
    // left.
    if (player && player->IsDashing() && &collision.object() == &player->object())
        return Smash(player->object().position());
    // Only the pot's own movement counts: 0.4 units in the last step hurts it, 0.2 does not,
    // however fast the other object was.
    if (glm::length(posDelta) <= hardKnock) return;
    logInfo("pot Damage: ", object().name);
    ReceiveDamage({.damage = damage,
                   .poise = poiseDamage,
                   .from = object().position() - axis::up,
                   .at = collision.contacts.front().point});
}

// --- It breaks

bool Pot::ReceiveDamage(const Hit& blow) {
    constexpr float flashTime = 0.05f;
    if (!mesh.empty()) flash(flashTime, maxFlashes);
    applyHealthChange(-blow.damage);
    // Health is taken off first, so the blow that uses it up also smashes. The hook below runs
    // either way, after Smash if there was one.
    if (!IsAlive() && !smashed) Smash(blow.at);
    hit(unit(object().position() - blow.from));
    return true;
}

void Pot::Smash(Vec3 origin) {
    // Several blows or contacts can arrive before the pot is gone; only the first may spawn shards
    // and contents.
    if (std::exchange(smashed, true)) return;
    logInfo("SMASH: ", object().name);
    // A dash gets here with health left.
    currentHealth = 0;
    if (!smashEventId.empty()) SoundEngine::Event(smashEventId, &object());
    if (const Ref<SceneObject> form =
            spawn(smashTemplate, object().position(), object().rotation())) {
        checkHealer(*form);
        const std::vector<Body*> shards = form->getAllInChildren<Body>();
        burst(shards, origin);
        if (!dissolveShrapnel) handOverShards(*form, shards);
        // A form that will put itself together again is not announced.
        if (!form->get<BrokenHealPot>()) broke(*form);
    }
    // Before the pot is destroyed, as the effects are still its children.
    releaseEffects();
    object().destroy();
    smashedPot();
    spawnContents(origin);
}

void Pot::burst(const std::vector<Body*>& shards, Vec3 centre) const {
    constexpr float fastest = 10;
    // Also keeps the mean below from dividing by zero.
    if (shards.empty()) return;
    if (explosive) {
        centre = Vec3(0);
        for (const Body* shard : shards) centre += shard->object().position();
        centre /= float(shards.size());
    }
    for (Body* shard : shards) {
        // The farther a shard lies from the centre, the faster it goes. With a power of 2, one 3
        // units away gets 6; one 8 units away would get 16 and is cut to 10, unless the pot is
        // explosive.
        Vec3 velocity = (shard->object().position() - centre) * smashPower;
        if (!explosive && glm::length(velocity) > fastest) velocity = unit(velocity) * fastest;
        shard->setVelocity(velocity);
    }
}

void Pot::handOverShards(SceneObject& smashedForm, const std::vector<Body*>& shards) const {
    for (Body* shard : shards) {
        if (shard->object().isOnInScene())
            shard->object().setParent(GameRoom::GetCurrentContents());
        else
            shard->object().destroy();
    }
    // Only after the loop has moved the shards out, or they would go with it.
    if (destroyContainer) smashedForm.destroy();
}

void Pot::releaseEffects() {
    constexpr float outlive = 3;
    for (TimedDelete& one : living(deletables)) {
        one.timer = outlive;
        one.setEnabled(true);
        one.object().setParent(GameRoom::GetCurrentContents());
    }
}

void Pot::checkHealer(SceneObject& smashedForm) {
    auto* healer = smashedForm.get<BrokenHealPot>();
    if (!healer) return;
    smashedForm.setParent(object().parent());
    // Takes the recorded place, not the present one: a pot that was thrown rises where it stood,
    // not where it broke.
    healer->Init("basic_pot", startPos, startRot);
    if (chessBoardMaster) healer->SetChessBoard(chessBoardMaster.get());
}

void Pot::spawnContents(Vec3) {
    for (SceneObject& one : living(contentsTemplate)) spawn(&one, object().position() + axis::up);
}
