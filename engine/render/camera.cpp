/*
 * Works out a camera's view and projection and takes points through them, from the world to the
 * picture and back. Both directions use the same two matrices, so a mirror's own ones hold for
 * either. Cameras enter a shared list when they join the world, and main picks from it; the
 * drawing is handed to cameraDrawing.
 */
#include "engine/render/camera.h"

#include <algorithm>

#include "engine/render/camera_drawing.h"
#include "engine/render/scenery.h"
#include "engine/render/screen.h"
#include "engine/render/view.h"

COMPONENT(Camera, Component,
          FIELDS(fieldOfView, orthographic, orthographicSize, nearPlane, farPlane, clear,
                 background, layers, order, effects, pointLights, shadows) CALLS(render))

Scenery& scenery() {
    static Scenery all;
    return all;
}

void Camera::joinWorld() { scenery().cameras.push_back(this); }
void Camera::leaveWorld() { std::erase(scenery().cameras, this); }

void Camera::render() {
    if (cameraDrawing) cameraDrawing->draw(*this);
}

Camera* Camera::main() {
    Camera* last = nullptr;
    // Of cameras with equal order, the one that joined last wins.
    for (Camera* camera : scenery().cameras)
        if (!camera->target && camera->clear == Clear::colour &&
            (!last || camera->order >= last->order))
            last = camera;
    return last;
}

Vec2 Camera::pictureSize() const {
    return target ? Vec2(target.width(), target.height()) : screen::size();
}

Mat4 Camera::view() const {
    if (ownView) return *ownView;
    // Without the object's scale: it would stretch the picture.
    const SceneObject& place = object();
    // The inverse of the object's pose: the position is taken off first, then the rotation is
    // undone by its conjugate.
    return glm::mat4_cast(glm::conjugate(place.rotation())) *
           glm::translate(Mat4(1), -place.position());
}

Mat4 Camera::projection() const {
    if (ownProjection) return *ownProjection;
    const Vec2 size = pictureSize();
    const float shape = size.x / std::max(size.y, 1.0f);
    const float far = std::max(farPlane, nearPlane + 0.01f);
    if (orthographic) {
        const float half = std::max(orthographicSize, 0.001f);
        return glm::orthoLH_NO(-half * shape, half * shape, -half, half, nearPlane, far);
    }
    const float angle = std::clamp(fieldOfView, 0.01f, 179.0f);
    return glm::perspectiveLH_NO(glm::radians(angle), shape, std::max(nearPlane, 0.001f), far);
}

Vec3 Camera::worldToView(Vec3 place) const {
    const Vec4 seen = view() * Vec4(place, 1);
    const Vec4 clip = projection() * seen;
    // In perspective w is 0 beside the camera, where the division would fail.
    const float w = clip.w == 0 ? 1e-6f : clip.w;
    return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, seen.z};
}

Vec3 Camera::viewToWorld(Vec3 place) const {
    const Mat4 lens = projection();
    // A point straight ahead at this distance supplies the depth and w. Multiplying by w undoes
    // the perspective division: in perspective, x = 0.75 at distance 10 gives 0.5 * 10 = 5.
    const Vec4 clip = lens * Vec4(0, 0, place.z, 1);
    const Vec2 flat = Vec2(place) * 2.0f - 1.0f;
    // Across, the distance along the view decides how far the corners are apart.
    const Vec4 there = glm::inverse(lens) * Vec4(flat * clip.w, clip.z, clip.w);
    return Vec3(glm::inverse(view()) * Vec4(Vec3(there) / there.w, 1));
}

Vec3 Camera::worldToScreen(Vec3 place) const { return worldToView(place) * Vec3(pictureSize(), 1); }
Vec3 Camera::screenToWorld(Vec3 place) const {
    return viewToWorld(place / Vec3(glm::max(pictureSize(), Vec2(1)), 1));
}

Camera::Ray Camera::rayThrough(Vec2 screenPlace) const {
    // Two points under one pixel give the direction, which also suits orthographic cameras, whose
    // rays run parallel.
    const Vec3 near = screenToWorld(Vec3(screenPlace, nearPlane));
    return {near, unit(screenToWorld(Vec3(screenPlace, nearPlane + 1)) - near)};
}

bool Camera::sees(const Bounds& box) const { return Frustum(projection() * view()).touches(box); }
