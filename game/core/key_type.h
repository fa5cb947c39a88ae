#pragma once
#include "engine/core/field.h"

/// Each kind of the player's keys opens the locks of one region.
enum class KeyType { None, Forest, Fortress, Mansion, Graveyard, World };
ENUM_NAMES(KeyType, "None", "Forest", "Fortress", "Mansion", "Graveyard", "World")
