/*
 * Registers the abstract component; subclasses supply its normal and its reaction.
 */
#include "game/bosses/grandma_fire_detector.h"

COMPONENT(GrandmaFireDetector, Damageable)
