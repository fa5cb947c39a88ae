#pragma once
#include "game/input_camera/rumble_shake.h"

/// Up to this distance a pad rumbles with the frogs and their floor.
inline constexpr float frogRumbleRange = 45;

inline void rumbleFrom(const SceneObject& source, float strength, float seconds,
                       RumbleShake::RumbleCurve curve = RumbleShake::RumbleCurve::Linear,
                       float range = frogRumbleRange) {
    if (RumbleShake::instance)
        RumbleShake::instance->RumbleRanged(strength, source.position(), seconds, range, curve);
}
