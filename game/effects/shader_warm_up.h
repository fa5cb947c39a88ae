#pragma once
#include "engine/engine.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"

/// Shows once, too small to be seen and behind the black of the first arrival, what the first fight
/// will: drivers build their programs when something is first drawn, which takes a second or two.
class ShaderWarmUp : public Component {
public:
    void onStart() override;
    void onFrame() override;

private:
    void show(const Material& material, const Mesh& mesh, const char* value = nullptr);

    int framesLeft = 3;
};
