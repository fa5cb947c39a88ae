#pragma once
#include "engine/engine.h"

/// Lets a corpse take over the pose in which its character died.
class RagdollClone : public Component {
public:
    std::vector<Ref<SceneObject>> bones;  // named as in the character

    /// A bone that `target` lacks keeps its place in the template.
    void Generate(SceneObject* target);
};
