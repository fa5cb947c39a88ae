#pragma once

// What nearly every file of the game needs. Precompiled, so it costs nothing to include.

#include <algorithm>
#include <cmath>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/clock.h"
#include "engine/core/curve.h"
#include "engine/core/event.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/maths.h"
#include "engine/core/random.h"
#include "engine/core/ref.h"
#include "engine/core/routine.h"
#include "engine/scene/component.h"
#include "engine/scene/layers.h"
#include "engine/scene/need.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scenes.h"
#include "engine/scene/world.h"
