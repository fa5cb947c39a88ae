#pragma once
#include "engine/engine.h"

/// Where the player steers, or else steered last: what he strikes back flies there. By mouse it flies
/// where he strikes.
Vec3 steeredWay();
