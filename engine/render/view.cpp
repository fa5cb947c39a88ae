/*
 * Derives culling planes and shader uniforms from a camera. describeView() fills a View, useView()
 * makes it the current one and raises a counter, and each ViewPlace uploads it to its program when
 * that counter has moved since its last send().
 */
#include "engine/render/view.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/render/light.h"

Frustum::Frustum(const Mat4& worldToClip, bool hasNearPlane) {
    const Mat4 rows = glm::transpose(worldToClip);
    // A point is inside if -w <= x <= w in clip space, so w + x and w - x give two planes,
    // positive inside; likewise y and z. They aren't normalised.
    for (int i = 0; i < 3; ++i) {
        planes[std::size_t(i) * 2] = rows[3] + rows[i];
        planes[std::size_t(i) * 2 + 1] = rows[3] - rows[i];
    }
    // Gives 1 for each point, so this plane rejects nothing.
    if (!hasNearPlane) planes[4] = Vec4(0, 0, 0, 1);
}

bool Frustum::touches(const Bounds& box) const {
    const Vec3 centre = box.centre(), half = box.size() * 0.5f;
    for (const Vec4& plane : planes) {
        // The box's half extent along the normal. Plane (1, 0, 0, 5), centre x -6, half 2: -1
        // isn't below -2, so it touches. Boxes near a corner may pass though outside.
        const float reach = glm::dot(glm::abs(Vec3(plane)), half);
        if (glm::dot(Vec3(plane), centre) + plane.w < -reach) return false;
    }
    return true;
}

Frustum Frustum::reachedOn(Vec3 way) const {
    Frustum wider = *this;
    // Moves a plane outwards only where `way` leads inwards, so boxes that would enter when moved
    // along it pass.
    for (Vec4& plane : wider.planes) plane.w += std::max(glm::dot(Vec3(plane), way), 0.0f);
    return wider;
}

Frustum Frustum::inObject(const Mat4& toWorld) const {
    Frustum moved;
    // Plane times matrix on the left takes world planes to object space without an inverse.
    for (std::size_t i = 0; i < planes.size(); ++i) moved.planes[i] = planes[i] * toWorld;
    return moved;
}

namespace {

Vec4 linear(Colour colour) {
    const Colour counted = colour.linear();
    return {counted.r, counted.g, counted.b, counted.a};
}

}  // namespace

shaderText::View describeView(const Camera& camera, Vec2 size) {
    shaderText::View view{};
    const Mat4 toView = camera.view(), fromView = glm::inverse(toView);
    view.worldToClip = camera.projection() * toView;
    view.clipToWorld = glm::inverse(view.worldToClip);
    view.cameraPlace = Vec4(Vec3(fromView[3]), Clock::time(shaderText::secondsPeriod));
    view.cameraForward = Vec4(unit(Vec3(fromView[2])), camera.orthographic ? 1 : 0);
    view.pictureSize = Vec4(size, 1.0f / size);
    view.depthRange = Vec4(camera.nearPlane, camera.farPlane, 0, 0);

    const Surroundings& around = surroundings();
    view.ambient = linear(around.ambient);
    view.ground = linear(around.ambient * around.ground);
    view.fog = linear(around.fog);
    // Keeps the end beyond the start: 50 and 50 become 50 and 50.01.
    view.fogPlaces = Vec4(around.fogStart, std::max(around.fogEnd, around.fogStart + 0.01f),
                          around.fogHeight, std::max(around.fogDepth, 0.01f));
    return view;
}

// --- The view in use

namespace {

shaderText::View inUse;
std::uint32_t changes = 0;

}  // namespace

void useView(const shaderText::View& view) {
    inUse = view;
    ++changes;
}

/// The uniforms' names, in the order of View's members.
constexpr const char* names[] = {
    "worldToClip",       "clipToWorld",   "cameraPlace", "cameraForward",      "pictureSize",
    "depthRange",        "ambientLight",  "groundLight", "fogColour",          "fogPlaces",
    "shadowX",           "shadowY",       "shadowZ",     "shadowMeasures",     "cookieRight",
    "cookieUp",          "sunDirection",  "sunColour",   "secondSunDirection", "secondSunColour",
    "thirdSunDirection", "thirdSunColour"};

ViewPlace::ViewPlace(GLuint program) {
    for (std::size_t i = 0; i < places.size(); ++i)
        places[i] = glGetUniformLocation(program, names[i]);
}

void ViewPlace::send() {
    // glUniform calls act on the program in use, so it must be bound before this.
    if (std::exchange(sent, changes) == changes) return;
    glUniformMatrix4fv(places[0], 1, GL_FALSE, &inUse.worldToClip[0].x);
    glUniformMatrix4fv(places[1], 1, GL_FALSE, &inUse.clipToWorld[0].x);
    // Walks View's members as consecutive vec4s, so their order must match `names`. It advances
    // past unused uniforms too, to stay in step.
    const glm::vec4* next = &inUse.cameraPlace;
    for (std::size_t i = 2; i < places.size(); ++i, ++next)
        if (places[i] >= 0) glUniform4fv(places[i], 1, &next->x);
}
