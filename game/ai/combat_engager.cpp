#include "game/ai/combat_engager.h"

COMPONENT(CombatEngager, Component)
