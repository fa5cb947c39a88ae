#pragma once
#include "engine/engine.h"

/// A projectile of the player or of an enemy.
class Bullet : public Component {};
