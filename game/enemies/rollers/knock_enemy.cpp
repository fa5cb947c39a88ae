#include "game/enemies/rollers/knock_enemy.h"

#include "game/actors/player_global.h"
#include "game/core/game_tools.h"
#include "game/core/sound_engine.h"
#include "game/enemies/rollers/ai_roller.h"
#include "game/input_camera/buttons.h"

COMPONENT(KnockEnemy, DamageableCharacter)

void KnockEnemy::onStart() {
    DamageableCharacter::onStart();
    roller = object().get<AI_Roller>();
}

void KnockEnemy::activateInvulFrames(DamageType type) {
    (type == DamageType::Explosion ? explosionInvulTimer : invulTimer) = maxInvulTime;
}

bool KnockEnemy::ReceiveDamage(float dmg, float poiseDmg, Vec3 originPos, Vec3 hitPos,
                               DamageType type, float hitForce) {
    constexpr float meantInput = 0.05f, hitStop = 0.07f, strong = 3;
    if (!roller || !roller->IsTurtled())
        return DamageableCharacter::ReceiveDamage(dmg, poiseDmg, originPos, hitPos, type, hitForce);
    activateInvulFrames(type);
    Vec3 way = Buttons::LocalAxis3();
    if (length(way) <= meantInput && PlayerGlobal::instance)
        way = PlayerGlobal::instance->GetLastInput();
    roller->ChangeDirection(unit(way));
    GameTools::Wait(hitStop);
    SoundEngine::Event(dmg >= strong ? "FullPowerProjectileReturn" : "ProjectileReturn", &object());
    return true;
}
