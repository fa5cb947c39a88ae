/*
 * Registers the base of all enchantments with the fields scenes set.
 */
#include "game/weapons/enchants/enchant.h"

COMPONENT(_Enchant, Component,
          FIELDS(color, arrowColor, damageType, arrowDamageType, hpModifier,
                 arrowChargeTimeMultiplier))
