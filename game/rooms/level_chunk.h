#pragma once
#include "engine/engine.h"

class BoxCollider;

/// A box of a large outdoor level whose contents are on only while the camera is inside it or inside
/// a chunk that lists it as connecting. Its object has the box collider.
class LevelChunk : public Component {
public:
    static inline Ref<LevelChunk> currentChunk;

    // Set by the scene.
    std::vector<Ref<LevelChunk>> connectingChunks;
    Ref<SceneObject> contents;

    /// Makes this chunk the current one.
    void TurnOn();
    void TurnOnSingle() { switchContents(true); }
    void TurnOffSingle() { switchContents(false); }
    bool IsOn() const { return contents && contents->isOn(); }
    /// False on the box's faces.
    static bool PointInOABB(Vec3 point, const BoxCollider& box);

    void onStart() override;
    void onLateFrame() override;  // when the camera has moved

private:
    bool holdsCamera() const;
    void switchContents(bool on);

    static inline std::vector<Ref<LevelChunk>> chunkList;
    Ref<BoxCollider> box;
    bool initialized = false;
};
