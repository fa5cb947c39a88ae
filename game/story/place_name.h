#pragma once
#include "engine/engine.h"
#include "game/core/text_id.h"

class LocTextMesh;

/// What a door leads to, written wherever the door shows it.
class PlaceName : public Component {
public:
    TextId locId;  // none: nothing is written
    std::vector<Ref<LocTextMesh>> texts;

    void onCreate() override;
};
