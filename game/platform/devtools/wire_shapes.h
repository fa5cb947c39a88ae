#pragma once
#include "engine/engine.h"
#include "engine/render/material.h"

class BoxCollider;
class LevelChunk;
class LineRenderer;

/// Draws outlines into the level for the developer's displays. Whoever wants a shape asks for it in
/// each frame.
class WireShapes : public Component {
public:
    static inline Ref<WireShapes> instance;

    Material material;
    float width = 0.08f;

    static void DrawLine(Vec3 from, Vec3 to, Colour colour);
    static void DrawBox(Vec3 centre, Quat turn, Vec3 size, Colour colour);
    static void DrawBox(const BoxCollider& box, Colour colour);
    /// A level one, each way scaled by its axis.
    static void DrawGizmoCircle(Vec3 pos, float radius, Vec3 scale, Colour colour);

    void onCreate() override { instance = this; }
    void onLateFrame() override;

private:
    static void draw(std::vector<Vec3> points, Colour colour);
    std::vector<Ref<LineRenderer>> lines;
    std::size_t used = 0;  // in this frame
};

/// Outlines the boxes of a level's chunks, and in red what the present one is connected with.
class ChunkViewer : public Component {
public:
    Colour gridColor{0, 1, 0};
    Vec3 boxSizeDefault{50};  // of a chunk without a box
    bool viewChunks = false;

    /// Those below this object, or else all of the level.
    void SetShowChunks(bool show);
    void ShowChunks() { SetShowChunks(!viewChunks); }

    void onFrame() override;

private:
    void outline(const LevelChunk& chunk, Colour colour) const;
    std::vector<Ref<LevelChunk>> chunkList;
};

/// Outlines what notices the player: trigger volumes, and in blue those that sound.
class VolumeViewer : public Component {
public:
    bool viewVolumes = false;

    void ShowVolumes() { viewVolumes = !viewVolumes; }

    void onFrame() override;
};

/// Marks a place for whoever builds a level.
class DebugLocationMarker : public Component {
public:
    Colour color{1, 235 / 255.0f, 4 / 255.0f};
    Vec3 cubeSize{0.4f};

    void onFrame() override;
};
