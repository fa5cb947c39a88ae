/*
 * Keeps the scenery's list of winds up to date and hands a terrain's detail distance down to its
 * children.
 */
#include "engine/render/landscape.h"

#include "engine/render/scenery.h"

COMPONENT(WindZone, Component, FIELDS(strength))
COMPONENT(Terrain, MeshRenderer, FIELDS(detailDistance))

void WindZone::joinWorld() { scenery().winds.push_back(this); }
void WindZone::leaveWorld() { std::erase(scenery().winds, this); }

void Terrain::onLateFrame() {
    // The children are walked only after a change; the initial -1 makes the first frame count as
    // one.
    if (std::exchange(appliedDistance, detailDistance) == detailDistance) return;
    for (Drawable* detail : object().getAllInChildren<Drawable>(true))
        if (detail != this) detail->drawDistance = detailDistance;
}
