#pragma once
#include <optional>
#include <vector>

#include "engine/core/maths.h"
#include "engine/core/ref.h"

class Light;
class SceneObject;

/// Makes it darker for a while where the player is: the ambient light, the room's lamps and every sun.
class DimmedRoom {
public:
    Colour ambience = Colour::black;  // the ambient light in the dark
    float lampsKeep = 0;              // share of their light in the dark

    /// Remembers how bright it is. What shines below `keeper` stays as it is. `only`: these lights
    /// instead of all.
    void remember(const SceneObject& keeper, const std::vector<Ref<Light>>& only = {});
    /// From 0, as it was, to 1. Nothing happens before `remember`.
    void dim(float darkness) const;

private:
    struct Lamp {
        Ref<Light> light;
        float intensity;
    };
    std::vector<Lamp> lamps;
    std::optional<Colour> before;
};

/// All that shine on the room where the player is.
std::vector<Light*> lightsOnRoom();
