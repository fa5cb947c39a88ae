/*
 * Gives its text id to the living texts in its list when the object is created.
 */
#include "game/story/place_name.h"

#include "engine/core/living.h"
#include "game/ui/hud/loc_text_mesh.h"

COMPONENT(PlaceName, Component, FIELDS(locId, texts))

void PlaceName::onCreate() {
    for (LocTextMesh& text : living(texts)) text.locId = locId;
}
