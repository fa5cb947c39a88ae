#pragma once
#include <string>
#include <string_view>

// What text fields and tools need beside bindings: text as the player's keyboard writes it, and the
// mouse wheel. Both are there for the frame in which they come, for whoever takes them first.
namespace input {

std::string takeTyped();
/// In notches; up is positive.
float takeWheel();

// --- For drivers and scripts
/// Somebody has just asked for what is typed.
bool isTextWanted();
void type(std::string_view text);
void turnWheel(float notches);

}  // namespace input
