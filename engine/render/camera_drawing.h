#pragma once

class Camera;

/// Draws what one camera sees; the renderer stands behind it.
class CameraDrawing {
public:
    virtual void draw(Camera& camera) = 0;

protected:
    ~CameraDrawing() = default;
};

/// None without a renderer.
inline CameraDrawing* cameraDrawing = nullptr;
