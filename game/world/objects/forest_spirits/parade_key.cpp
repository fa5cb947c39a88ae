/*
 * Counts the dancers near the key in each step and compares the answer with the key's own state,
 * so Lock and Unlock are called only on a change. Without a controller the count is 0.
 */
#include "game/world/objects/forest_spirits/parade_key.h"

#include "game/world/objects/forest_spirits/forest_spirit.h"
#include "game/world/objects/forest_spirits/forest_spirit_controller.h"

COMPONENT(ParadeKey, BaseKey, FIELDS(requiredCount, range))

int ParadeKey::countDancers() const {
    const Ref<ForestSpiritController>& forest = ForestSpiritController::instance;
    if (!forest) return 0;
    return int(std::ranges::count_if(forest->congaList, [this](const Ref<ForestSpirit>& spirit) {
        return spirit && distance(spirit->object().position(), object().position()) < range;
    }));
}

void ParadeKey::onStep() {
    const bool enough = countDancers() >= requiredCount;
    if (enough == active) return;
    if (enough)
        Unlock();
    else
        Lock();
}
