/*
 * Draws developer outlines as line strokes that have to be asked for anew in each frame. The
 * viewers and the marker request shapes from their onFrame; a shape becomes a list of points that
 * draw hands to the next LineRenderer of a pool, shared through WireShapes::instance. onLateFrame
 * switches off the renderers left over and starts the count again, so requests must come before
 * it. Without an instance, requests do nothing.
 */
#include "game/platform/devtools/wire_shapes.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/render/line_renderer.h"
#include "game/rooms/level_chunk.h"
#include "game/rooms/sound_areas.h"

COMPONENT(WireShapes, Component, FIELDS(material, width))
COMPONENT(ChunkViewer, Component,
          FIELDS(gridColor, boxSizeDefault, viewChunks) CALLS(SetShowChunks, ShowChunks))
COMPONENT(VolumeViewer, Component, FIELDS(viewVolumes) CALLS(ShowVolumes))
COMPONENT(DebugLocationMarker, Component, FIELDS(color, cubeSize))

// --- WireShapes

void WireShapes::draw(std::vector<Vec3> points, Colour colour) {
    if (!instance) return;
    auto& lines = instance->lines;
    if (instance->used == lines.size())
        lines.push_back(&createObject("Line", &instance->object()).add<LineRenderer>());
    LineRenderer& line = *lines[instance->used++];
    line.materials = MaterialList(instance->material);
    line.points = std::move(points);
    line.band.width = instance->width;
    line.band.startColour = line.band.endColour = colour;
    // A reused line may have been switched off by onLateFrame.
    line.setEnabled(true);
}

/// What nobody has asked for since the last frame goes.
void WireShapes::onLateFrame() {
    for (std::size_t i = used; i < lines.size(); ++i) lines[i]->setEnabled(false);
    used = 0;
}

void WireShapes::DrawLine(Vec3 from, Vec3 to, Colour colour) { draw({from, to}, colour); }

void WireShapes::DrawBox(Vec3 centre, Quat turn, Vec3 size, Colour colour) {
    // One stroke along all edges: 1 is the far end of an axis.
    constexpr int stroke[][3] = {{0, 0, 0}, {1, 0, 0}, {1, 0, 1}, {0, 0, 1}, {0, 0, 0}, {0, 1, 0},
                                 {1, 1, 0}, {1, 0, 0}, {1, 1, 0}, {1, 1, 1}, {1, 0, 1}, {1, 1, 1},
                                 {0, 1, 1}, {0, 0, 1}, {0, 1, 1}, {0, 1, 0}};
    std::vector<Vec3> points;
    // Corners run from 0 to 1; less 0.5 and times the size they lie around the centre, so a size
    // of 4 gives -2 and 2. Scaling comes before the turn, which keeps the size along the box's own
    // axes. Three of the uprights are passed twice to keep the stroke unbroken.
    for (const auto& corner : stroke)
        points.push_back(centre +
                         turn * ((Vec3(corner[0], corner[1], corner[2]) - Vec3(0.5f)) * size));
    draw(std::move(points), colour);
}

void WireShapes::DrawBox(const BoxCollider& box, Colour colour) {
    const SceneObject& object = box.object();
    DrawBox(object.pointToWorld(box.centre), object.rotation(), box.size * object.worldScale(),
            colour);
}

void WireShapes::DrawGizmoCircle(Vec3 pos, float radius, Vec3 scale, Colour colour) {
    constexpr int pieces = 32;
    std::vector<Vec3> points;
    // Point 0 at -180 degrees and point 32 at 180 degrees coincide, which closes the ring; hence
    // the <= and 33 points.
    for (int i = 0; i <= pieces; ++i) {
        const float angle = glm::radians(360.0f * float(i) / pieces - 180);
        points.push_back(pos + Vec3(std::sin(angle), 0, std::cos(angle)) * radius * scale);
    }
    draw(std::move(points), colour);
}

// --- ChunkViewer

void ChunkViewer::SetShowChunks(bool show) {
    viewChunks = show;
    // The list is gathered here and not in onFrame, so chunks that arrive later show after the
    // next switching on.
    chunkList.clear();
    if (!show) return;
    for (LevelChunk* chunk : object().getAllInChildren<LevelChunk>(true))
        chunkList.push_back(chunk);
    if (chunkList.empty())
        for (LevelChunk* chunk : world().all<LevelChunk>()) chunkList.push_back(chunk);
    if (chunkList.empty()) logInfo("There are no chunks in this level");
}

void ChunkViewer::onFrame() {
    static const Colour connected{1, 0.1f, 0.1f};
    if (!viewChunks) return;
    for (LevelChunk& chunk : living(chunkList)) outline(chunk, gridColor);
    if (const LevelChunk* current = LevelChunk::currentChunk.get())
        for (LevelChunk& neighbour : living(current->connectingChunks))
            outline(neighbour, connected);
}

void ChunkViewer::outline(const LevelChunk& chunk, Colour colour) const {
    if (const auto* box = chunk.object().get<BoxCollider>())
        WireShapes::DrawBox(*box, colour);
    else
        WireShapes::DrawBox(chunk.object().position(), noTurn, boxSizeDefault, colour);
}

// --- VolumeViewer

void VolumeViewer::onFrame() {
    static const Colour plain{1, 0.75f, 0.2f}, sounding{0.3f, 0.6f, 1};
    if (!viewVolumes) return;
    for (const Collider* collider : world().all<Collider>()) {
        if (!collider->isTrigger || !collider->isActive()) continue;
        const SceneObject& at = collider->object();
        const bool sounds = at.get<SoundFadeBox>() || at.getInParents<SoundArea>();
        const Colour colour = sounds ? sounding : plain;
        // Shapes other than boxes and balls show their world bounds, which lie along the world's
        // axes and so need no turn.
        if (const auto* box = dynamic_cast<const BoxCollider*>(collider))
            WireShapes::DrawBox(*box, colour);
        else if (const auto* ball = dynamic_cast<const SphereCollider*>(collider))
            WireShapes::DrawGizmoCircle(at.pointToWorld(ball->centre), ball->radius,
                                        at.worldScale(), colour);
        else
            WireShapes::DrawBox(collider->bounds().centre(), noTurn, collider->bounds().size(),
                                colour);
    }
}

// --- DebugLocationMarker

void DebugLocationMarker::onFrame() {
    const SceneObject& at = object();
    // Each line runs from -1 to 1 in the object's own space, while the cube takes cubeSize without
    // the object's scale.
    for (Vec3 way : {axis::forward, axis::up, axis::right})
        WireShapes::DrawLine(at.pointToWorld(-way), at.pointToWorld(way), color);
    WireShapes::DrawBox(at.position(), at.rotation(), cubeSize, color);
}
