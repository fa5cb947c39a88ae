/*
 * Finds the place with the strongest claim to the arriving player and has it take him in.
 */
#include "game/places/arrival_place.h"

ArrivalPlace* ArrivalPlace::takePlayerIn(const Arrival& arrival) {
    ArrivalPlace* meant = nullptr;
    Claim best = Claim::anySpawn;
    for (Component* part : world().all<Component>()) {
        auto* place = dynamic_cast<ArrivalPlace*>(part);
        const Claim claim = place ? place->claim(arrival) : Claim::none;
        // Parts that aren't places drop out here, since none ranks behind anySpawn.
        if (claim > best) continue;
        meant = place;
        best = claim;
    }
    if (meant) meant->takeIn(arrival);
    return meant;
}
