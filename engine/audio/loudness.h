#pragma once
#include "engine/audio/tone.h"

namespace synth {

/// How loud a sound seems, in decibels below full scale, averaged over its loud moments: a rest in
/// a tune makes it no quieter. What only a large loudspeaker can play counts half.
float loudness(const Samples& samples);

/// Brings a sound to the loudness that all sounds have in common, so that a bank's `volume` says
/// how loud it seems. Peaks that don't fit are rounded off.
void level(Samples& samples);

}  // namespace synth
