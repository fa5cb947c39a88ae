#pragma once
#include <memory>

#include "engine/scene/world.h"

/// The world part that updates the layout of all canvases and draws them. Add it before the
/// renderer.
class Interface final : public WorldPart {
public:
    Interface();
    ~Interface() override;
    void present() override;

private:
    class Painter;
    std::unique_ptr<Painter> painter;
};
