#pragma once
#include <string>

#include "engine/core/event.h"

/// Links that others open the game with, such as "veilgate://hall".
namespace links {

/// The one that the program was started with; empty without one.
inline std::string ofStart;
/// Another one, while the game runs.
inline Event<std::string> opened;

inline bool isLink(std::string_view text) { return text.find("://") != text.npos; }

}  // namespace links
