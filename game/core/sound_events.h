#pragma once

/// The log names every sound event that the game posts.
inline bool showSoundEvents = false;
