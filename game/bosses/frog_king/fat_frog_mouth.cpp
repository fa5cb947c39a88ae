/*
 * Hands an explosion to the frog as a swallowed bomb while he is sucking, and answers false to
 * everything else.
 */
#include "game/bosses/frog_king/fat_frog_mouth.h"

#include "game/bosses/frog_king/fat_frog_boss.h"

COMPONENT(FatFrogMouth, DamageDiversion)

bool FatFrogMouth::Swallow(DamageType type, Vec3) {
    auto* frog = target ? target->object().get<FatFrogBoss>() : nullptr;
    if (type != DamageType::Explosion || !frog || !frog->IsSucking()) return false;
    logInfo("FROG IMPACT");
    frog->SuckUpBomb();
    return true;
}
