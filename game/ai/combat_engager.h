#pragma once
#include "engine/engine.h"

/// Tells that its enemy is in a fight with the player.
class CombatEngager : public Component {};
