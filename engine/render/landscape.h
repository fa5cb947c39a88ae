#pragma once
#include "engine/render/mesh_renderer.h"

/// Wind along the object's forward axis. It bends grass and leaves; the strongest one counts.
class WindZone : public Component {
public:
    float strength = 1;

protected:
    void joinWorld() override;
    void leaveWorld() override;
};

/// Open ground. The small things on it, its children, are drawn only up to a distance.
class Terrain : public MeshRenderer {
public:
    float detailDistance = 80;

    void onLateFrame() override;

private:
    float appliedDistance = -1;
};
