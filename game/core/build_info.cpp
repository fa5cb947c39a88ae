/*
 * Writes the version, with a "v" before it, into a text when the tracker starts.
 */
#include "game/core/build_info.h"

#include "engine/ui/text.h"

COMPONENT(BuildTracker, Component)
COMPONENT(BootupMark, Component)
COMPONENT(StoreManager, Component)

std::string BuildInfo::version() { return "1.0.0"; }

void BuildTracker::onStart() {
    need(*this, text);
    text->text = "v" + BuildInfo::version();
}
