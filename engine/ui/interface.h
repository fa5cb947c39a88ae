#pragma once
#include <memory>

#include "engine/scene/world.h"

/// The interface's turn in the frame: keeps all canvases laid out and lets them be drawn. Whoever
/// starts the program adds it to the world, before the renderer.
class Interface final : public WorldPart {
public:
    Interface();
    ~Interface() override;
    void present() override;

private:
    class Painter;
    std::unique_ptr<Painter> painter;
};
