#pragma once
#include "engine/engine.h"

class Body;

/// Makes a chain or a vine of the objects below this one: each hangs on the one above it and swings.
class Tentacle : public Component {
public:
    Ref<Body> rootBody;   // what it hangs on; none: the world
    float radius = 0.2f;  // of each piece

    void Generate();
    void RemoveOld();

    void onStart() override { Generate(); }

private:
    void hang(SceneObject& piece, Body* on) const;
};

/// Puts what stands still below its object together: one mesh for each material is drawn faster than
/// a hundred small ones.
class MeshMergeMaster : public Component {
public:
    void Generate();

    void onStart() override { Generate(); }
};
