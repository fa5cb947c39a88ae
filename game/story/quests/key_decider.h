#pragma once
#include "engine/engine.h"
#include "game/core/text_id.h"

class BaseKey;
class NPCCharacter;

/// Sets up where the journey leads next, and what the crow says who comes back, by the great bosses
/// that are beaten.
class KeyDecider : public Component {
public:
    // --- Set by the scene
    Ref<BaseKey> killedGrandma, killedFrog, killedYeti;
    Ref<SceneObject> showGrandma, showForest, showMountain;  // one of them is switched on
    Ref<NPCCharacter> granIntro, frogIntro, yetiIntro;       // and one of these speaks
    // His words after none, one, and more of them.
    TextId return1 = "old_crow_return_re", return2 = "old_crow_return_1",
           return3 = "old_crow_return_2";

    void onStart() override;
};
