/*
 * Lets fire, and nothing else, set the grandmother alight through the pot's opening. Swallow()
 * checks kind and direction, then FireInTheHole() starts the flames and tells her.
 */
#include "game/bosses/grandma/grandma_fire_detector.h"

#include "engine/render/particle_system.h"
#include "game/bosses/grandma/grandma_boss.h"

COMPONENT(GrandmaFireDetector, Damageable, FIELDS(normal, grandmaReference))

void GrandmaFireDetector::onStart() {
    Damageable::onStart();
    need(*this, pSys);
}

bool GrandmaFireDetector::ReceiveDamage(const Hit& hit) { return hit.type == DamageType::Fire; }

bool GrandmaFireDetector::Swallow(DamageType type, Vec3 way) {
    constexpr float deepEnough = -0.2f;
    if (type != DamageType::Fire) return false;
    const float dot = glm::dot(way, GetNormal());
    logInfo("DETECTOR DOT: ", dot);
    // The normal points outwards, so flying in gives a negative value: -1 is straight in, 0 across
    // the opening.
    if (dot >= deepEnough) return false;
    logInfo("DETECTOR DOT: FIRE IN THE HOLE");
    FireInTheHole();
    return true;
}

void GrandmaFireDetector::FireInTheHole() {
    pSys->play();
    if (grandmaReference) grandmaReference->SetOnFire();
}

void GrandmaFireDetector::FireOff() { pSys->stop(); }
