/*
 * Swaps a whole sign for its two halves at the first standard blow and throws the upper one away
 * from the striker. It works without the base class's health: `broken` alone decides.
 */
#include "game/world/objects/breakables/breakable_sign.h"

#include "engine/core/living.h"
#include "engine/physics/body.h"

COMPONENT(BreakableSign, DamageableCharacter,
          FIELDS(initialMesh, bottomHalf, topHalf, mainNpc, bottomNpc, broken))

bool BreakableSign::ReceiveDamage(const Hit& hit) {
    constexpr float speed = 15;
    // The type is tested first, so a blow of another kind doesn't mark the sign as broken. Later
    // blows find the flag set and give false.
    if (hit.type != DamageType::Standard || std::exchange(broken, true)) return false;
    if (initialMesh) initialMesh->setEnabled(false);
    if (mainNpc) mainNpc->setOn(false);  // whoever reads gets his hands back by that
    for (SceneObject& one : living({bottomHalf, bottomNpc, topHalf})) one.setOn(true);
    if (Body* flying = topHalf ? topHalf->get<Body>() : nullptr) {
        flying->setVelocity(unit(topHalf->position() - hit.from) * speed + axis::up);
        // Tumbles mostly about the two level axes and hardly about the upright one.
        const auto turn = [](int most) { return float(chance().range(-most, most)); };
        flying->setAngularVelocity({turn(4), turn(1), turn(4)});
    }
    return true;
}
