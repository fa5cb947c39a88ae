#pragma once
#include "engine/engine.h"

/// Where the player steers, or else steered last: what he strikes back flies there.
Vec3 steeredWay();
