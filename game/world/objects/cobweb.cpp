/*
 * Burns away from the point where fire struck it. The hit records that point, unlocks the key and
 * sets a flag; from then on the fixed step drives a clock that feeds the dissolve values, opens
 * the way and at last destroys the object. An unlocked key removes the web at the start.
 */
#include "game/world/objects/cobweb.h"

#include "engine/physics/collider.h"
#include "engine/render/drawable.h"
#include "game/actors/burn_debuff.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/core/scripts/shine.h"
#include "game/core/sound_engine.h"

COMPONENT(Cobweb, Damageable, FIELDS(maxBurnSize, burnCurve, onlyShineWhenHavePower, burned))

void Cobweb::onStart() {
    Damageable::onStart();
    need(*this, col);
    mesh = object().getInChildren<Drawable>();
    theKey = object().get<BaseKey>();
    burnDebuff = object().getInChildren<BurnDebuff>();
    burnImpact = object().position();
    showBurn(0);
    if (theKey && theKey->IsUnlocked()) return object().destroy();
    Shine* shine = object().get<Shine>();
    if (shine && onlyShineWhenHavePower && !GameSave::GetSaveData()->IsKeyUnlocked("unlocked_fire"))
        shine->setEnabled(false);
}

bool Cobweb::ReceiveDamage(const Hit& hit) {
    // Other blows, and fire once it burns, are accepted too but change nothing.
    if (hit.type != DamageType::Fire || burned) return true;
    SoundEngine::Event("Burn", &object());
    burnImpact = hit.at;
    burned = true;
    if (theKey) theKey->Unlock();
    if (burnDebuff) burnDebuff->Init(*this);
    if (Shine* shine = object().get<Shine>()) shine->setEnabled(false);
    return true;
}

void Cobweb::onStep() {
    constexpr float untilPassable = 0.3f, untilGone = 5;  // seconds
    Damageable::onStep();
    if (!burned) return;
    // The curve covers the first second; after that the seconds themselves are the share, so at 3
    // seconds it is 3.
    showBurn(burnValue < 1 ? burnCurve(burnValue) : burnValue);
    burnValue += Clock::stepTime;
    // The collider's own state makes this happen once.
    if (burnValue > untilPassable && col->isEnabled()) {
        col->setEnabled(false);
        SoundEngine::Event("BurnEnd", &object());
    }
    if (burnValue >= untilGone) object().destroy();
}

void Cobweb::showBurn(float share) {
    if (!mesh) return;
    mesh->properties.set("_SourcePoint", burnImpact);
    mesh->properties.set("_DissolveAmount", share);
    mesh->properties.set("_DissolveReach", maxBurnSize);
}
