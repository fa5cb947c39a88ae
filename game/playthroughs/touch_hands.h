#pragma once
#include <memory>

class ScriptedInput;

namespace scripted {

/// Two thumbs on the screen: the left one on the stick, the right one on the buttons and entries.
std::unique_ptr<ScriptedInput> makeTouchHands();

}  // namespace scripted
