#include "game/story/place_name.h"

#include "game/ui/hud/loc_text_mesh.h"

COMPONENT(PlaceName, Component, FIELDS(locId, texts))

void PlaceName::onCreate() {
    for (const Ref<LocTextMesh>& text : texts)
        if (text) text->locId = locId;
}
