/*
 * Deals lightning damage around a point and shows it with a fixed set of bolts. Both abilities
 * only choose the centre, radius and strength, then hand over to shock, which hurts the enemies in
 * reach, remembers where they are and switches bolts on. Until the timer runs out, each late frame
 * places those bolts anew, so that they flicker and follow what moves.
 */
#include "game/weapons/enchants/enchant_lightning.h"

#include "engine/core/living.h"
#include "engine/render/line_renderer.h"
#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/core/sound_engine.h"
#include "game/weapons/inventory.h"

COMPONENT(Enchant_Lightning, _Enchant, FIELDS(radius, shockTime, excessBolts, randomChance))

namespace {

constexpr Vec3 above = axis::up * 2.0f;  // where people are struck

Vec3 around(Vec3 centre, float nearest, float farthest) {
    return centre + direction(chance().range(0.0f, 360.0f)) * chance().range(nearest, farthest);
}

}  // namespace

void Enchant_Lightning::onStart() {
    for (LightningBolt* bolt : object().getAllInChildren<LightningBolt>(true))
        boltList.push_back(bolt);
    hideBolts();
}

void Enchant_Lightning::ActiveAbility(Damageable& target, float damageValue) {
    constexpr float weaker = 0.5f;
    source = &target.object();
    offset = above;
    // A victim that has died is replaced by its corpse, if it has one, and the bolts then start
    // around the corpse's own position instead of two units above.
    if (SceneObject* corpse = target.IsAlive() ? nullptr : target.GetCorpseTransform()) {
        source = corpse;
        offset = Vec3(0);
    }
    originPos = source->position();
    currentRadius = radius;
    shock(damageValue * weaker, excessBolts);
}

void Enchant_Lightning::ActiveHeavyAbility(Vec3 sourcePoint, float damageValue, float range) {
    constexpr int brighter = 8;  // times as many bolts as for a stroke
    // Without a source, placeBolts leaves originPos at the point of the blow. Four excess bolts
    // become 32 here, though no more light up than boltList holds.
    source = nullptr;
    offset = above;
    originPos = sourcePoint;
    currentRadius = range;
    shock(damageValue, brighter * excessBolts);
}

void Enchant_Lightning::shock(float damageValue, int looseBolts) {
    if (!PlayerGlobal::instance) return;
    logInfo("Start shock");
    SceneObject& player = PlayerGlobal::instance->object();
    SoundEngine::Event("LightningSpark", &player);
    static const LayerMask enemies = LayerMask::of({"Enemy"});
    targetList.clear();
    for (const Strike::Target& one : Strike(originPos + offset, currentRadius)) {
        SceneObject& struck = one->object();
        if (!enemies.has(struck.layer()) || one->IsInvul() || !one->FeelsElements()) continue;
        logInfo("DO DAMAGE TO: ", struck.name);
        SoundEngine::Event("LightningDamage", &struck);
        one->ReceiveDamage({.damage = damageValue * Inventory::GetMagicDamageModifier(),
                            .poise = 0,
                            .from = player.position(),
                            .at = struck.position(),
                            .type = DamageType::Lightning});
        // The damage may have removed the target altogether, so this is checked before struck is
        // used again. The dead are shown by their corpse, or not at all.
        if (!one.struck) continue;
        SceneObject* left = one->IsAlive() ? &struck : one->GetCorpseTransform();
        if (left) targetList.push_back(left);
    }
    timer = shockTime;
    // A shock can begin while the last one still shows; its bolts must go dark first, or too many
    // would stay on. With three targets and four loose bolts, the first seven light up.
    hideBolts();
    const std::size_t shown = targetList.size() + std::size_t(looseBolts);
    for (std::size_t i = 0; i < std::min(shown, boltList.size()); ++i)
        if (boltList[i]) boltList[i]->object().setOn(true);
    placeBolts();
}

void Enchant_Lightning::onLateFrame() {
    if (timer <= 0) return;
    if (countDown(timer, Clock::frameTime()))
        hideBolts();
    else
        placeBolts();
}

void Enchant_Lightning::placeBolts() {
    constexpr float flash = 0.1f;  // seconds in which all strike outwards
    if (source) originPos = source->position();
    for (std::size_t i = 0; i < boltList.size(); ++i) {
        if (!boltList[i] || !boltList[i]->object().isOn()) continue;
        LightningBolt& bolt = *boltList[i];
        if (i < targetList.size()) {
            bolt.startPlace = around(originPos + offset, 0, 0.5f);
            // If the target has vanished meanwhile, the bolt keeps striking at its last place.
            if (targetList[i]) bolt.endPlace = targetList[i]->position() + above;
            continue;
        }
        // Drawn again for each bolt on each frame. At a randomChance of 100 none is loose, so
        // after the first 0.1 seconds all of them end in the centre. Those that strike outwards
        // end near the rim, for a radius of 8 between 6.4 and 8.
        const bool isLoose = chance().range(0, 100) > randomChance;
        if (isLoose && PlayerGlobal::instance)
            SoundEngine::Event("LightningSpark", &PlayerGlobal::instance->object());
        bolt.startPlace = around(originPos + offset, 0, 2);
        bolt.endPlace = isLoose || timer > shockTime - flash
                            ? around(originPos, 0.8f * currentRadius, currentRadius)
                            : originPos;
    }
}

void Enchant_Lightning::hideBolts() {
    for (LightningBolt& bolt : living(boltList)) bolt.object().setOn(false);
}
