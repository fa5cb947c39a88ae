#pragma once
#include "engine/engine.h"
#include "engine/render/texture.h"

class Camera;

/// Keeps its object where the player's camera would stand below the level's ground: what it sees is
/// the level's mirror image.
class CameraMirror : public Component {
public:
    Ref<Camera> masterCamera;

    void onLateFrame() override;
};

/// Takes a picture with the camera below its object, once for each call.
class DepthScan : public Component {
public:
    Texture texture;
    int size = 256;  // of a texture of its own, in pixels

    void Scan();
};

/// Switches for the effects on its camera, for a developer who compares pictures.
class PostProcessingCommands : public Component {
public:
    static inline Ref<PostProcessingCommands> instance;

    void Toggle_Bloom();
    void Toggle_ColorGrading();
    /// How far away things are, instead of the picture.
    void Toggle_Depth();
    void SetGrainState(bool on);
    bool GetGrainState() const;
    void SetAAState(bool on);
    bool GetAAState() const;
    bool GetAOState() const;
    bool GetDofState() const;

    void onEnable() override { instance = this; }
};
