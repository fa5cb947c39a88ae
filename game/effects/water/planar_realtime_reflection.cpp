/*
 * Draws a mirror image of the scene with a second camera and hands it to the surface's material,
 * blurred if asked. As a camera begins, onCameraBegin makes or wakes the mirror's camera, and
 * lookFrom gives it the main camera's view, reflected in the surface; as it ends, its picture is
 * blurred in place. Two helpers steer a surface: PlanarFader moves its strength up and down
 * through SetReflectionValue, and ReflectionBounds switches the whole component by the camera's
 * place. The renderer must be found before a strength is set, since the strength is stored in its
 * properties.
 */
#include "game/effects/water/planar_realtime_reflection.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/screen.h"
#include "engine/render/screen_effects.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(PlanarRealtimeReflection, Component,
          FIELDS(alwaysOn, titleScreen, m_TextureResolution, m_ReflectLayers, m_DisablePixelLights,
                 m_clipPlaneOffset, blurReflections, m_NormalsFromMesh, m_BaseClipOffsetFromMesh,
                 m_BaseClipOffsetFromMeshInverted) CALLS(SetReflectionValue))
COMPONENT(PlanarFader, Component,
          FIELDS(reflectScript, tweenTime, tween) CALLS(playerIsInside, SetForcedState))
COMPONENT(ReflectionBounds, Component, FIELDS(reflectionScript) CALLS(ManualChange))

namespace {

// Takes twice the distance from the plane off a point, along the normal, which must have length 1.
// With the normal straight up and the plane at height 3, a point at height 5 lands at 5 - 10 + 6 =
// 1.
Mat4 reflectionAt(Vec3 normal, Vec3 point) {
    const float height = glm::dot(normal, point);
    Mat4 matrix(1);
    for (int column = 0; column < 3; ++column)
        for (int row = 0; row < 3; ++row) matrix[column][row] -= 2 * normal[column] * normal[row];
    matrix[3] = Vec4(2 * height * normal, 1);
    return matrix;
}

/// The projection with the plane, given in the view's space, instead of its near plane: what lies
/// below the surface isn't in the way of its mirror image.
Mat4 clippedAt(Mat4 projection, Vec4 plane) {
    // The far corner of the view on the plane's positive side. Scaling the plane to give 2 there
    // puts that corner at depth 2 - 1 = 1, the far end, while points on the plane get depth -1,
    // the near end. The other rows stay, so nothing moves sideways in the picture.
    const Vec4 corner =
        glm::inverse(projection) * Vec4(glm::sign(plane.x), glm::sign(plane.y), 1, 1);
    const Vec4 scaled = plane * (2 / glm::dot(plane, corner));
    for (int column = 0; column < 4; ++column)
        projection[column][2] = scaled[column] - projection[column][3];
    return projection;
}

}  // namespace

void PlanarRealtimeReflection::SetGameConfigReflections(bool value) {
    logInfo("Set config reflect: ", value);
    configReflections = false;
}

void PlanarRealtimeReflection::onStart() {
    need(*this, theRenderer);
    SetReflectionValue(alwaysOn || titleScreen ? 1 : 0);
}

// At 0.01 or less the mirror's camera rests, but the shader still gets the exact value.
void PlanarRealtimeReflection::SetReflectionValue(float v) {
    constexpr float seen = 0.01f;
    isEnabled = v > seen;
    theRenderer->properties.set("_ReflectTween", v);
}

bool PlanarRealtimeReflection::reflects() const {
    return isEnabled && theRenderer->isActive() && (configReflections || alwaysOn || titleScreen);
}

void PlanarRealtimeReflection::onDisable() {
    if (mirror) mirror->object().destroy();
}

/// The mirror's camera draws before the others, when their places are known.
void PlanarRealtimeReflection::onCameraBegin(Camera& camera) {
    // Whichever camera begins, the image is made for the main one. Without it, or while nothing is
    // reflected, the mirror's camera is switched off rather than destroyed, so it can be woken
    // again below.
    const Camera* viewer = Camera::main();
    if (!viewer || !reflects()) {
        if (mirror) mirror->object().setOn(false);
        return;
    }
    if (!mirror) {
        mirror = &createObject("Surface Refl Camera").add<Camera>([&](Camera& made) {
            made.layers = m_ReflectLayers;
            made.pointLights = !m_DisablePixelLights;
            made.effects = made.shadows = false;
            made.mirrored = true;
        });
    }
    mirror->object().setOn(true);
    // Done for both cameras: the mirror needs its view before it draws, and the surface needs
    // matrices that fit the viewer when that one draws.
    if (&camera == mirror || &camera == viewer) lookFrom(*viewer);
}

void PlanarRealtimeReflection::onCameraEnd(Camera& camera) {
    if (&camera == mirror) blur();
}

// Falls back to the object's own up direction when there is no mesh or it has no normals.
Vec3 PlanarRealtimeReflection::upperSide() const {
    const auto* shape = m_NormalsFromMesh ? object().get<MeshRenderer>() : nullptr;
    if (!shape || !shape->mesh || shape->mesh.data().normals.empty()) return object().up();
    return unit(object().directionToWorld(shape->mesh.data().normals.front()));
}

float PlanarRealtimeReflection::clipOffset() const {
    const bool isFromMesh = m_BaseClipOffsetFromMesh || m_BaseClipOffsetFromMeshInverted;
    const auto* shape = isFromMesh ? object().get<MeshRenderer>() : nullptr;
    if (!shape || !shape->mesh || shape->mesh.data().points.empty()) return m_clipPlaneOffset;
    const Vec3 corner = object().pointToWorld(shape->mesh.data().points.front());
    // A distance has no sign, so the flags give it one. With the corner 2 away and an offset of
    // 0.07 the result is 2.07, or -1.93 when inverted; with both flags set, the first wins.
    const float way = distance(object().position(), corner);
    return m_clipPlaneOffset + (m_BaseClipOffsetFromMesh ? way : -way);
}

/// No finer than the picture that shows it.
void PlanarRealtimeReflection::fitPicture() {
    // If the scene is drawn at half the screen's height, 512 becomes 256. The textures are made
    // anew when that size changes, not for each picture.
    const float share = screen::drawnSize().y / float(screen::height());
    const int size = std::max(int(std::round(float(m_TextureResolution) * share)), 1);
    if (mirror->target && mirror->target.width() == size) return;
    mirror->target = Texture::makeTarget(size, size);
    blurred = blurReflections > 0 ? Texture::makeTarget(size, size) : nullptr;
}

void PlanarRealtimeReflection::lookFrom(const Camera& viewer) {
    fitPicture();
    const Vec3 normal = upperSide();
    // The offset moves the mirror plane itself as well as the cut, as both are taken from this
    // point.
    const Vec3 surface = object().position() + normal * clipOffset();
    // The world is reflected first and then seen by the viewer, so the order of the factors
    // matters.
    const Mat4 view = viewer.view() * reflectionAt(normal, surface);
    // Positive above the surface, which is the side that clippedAt keeps. A plane goes into
    // another space by the inverse transpose of the matrix that moves points.
    const Vec4 plane(normal, -glm::dot(normal, surface));
    mirror->ownView = view;
    mirror->ownProjection =
        clippedAt(viewer.projection(), glm::transpose(glm::inverse(view)) * plane);
    mirror->background = viewer.background;

    // From the range -1 to 1 into the 0 to 1 of a texture. The viewer's plain matrices are enough:
    // a point on the mirror plane is its own reflection, so it lies at the same spot in both
    // pictures.
    const Mat4 toPicture = glm::scale(glm::translate(Mat4(1), Vec3(0.5f)), Vec3(0.5f));
    const Mat4 place =
        glm::translate(Mat4(1), object().position()) *
        glm::mat4_cast(object().rotation());  // the shader counts in the world's units
    theRenderer->properties.set("_ReflectionTex", mirror->target);
    theRenderer->properties.set("_ProjMatrix",
                                toPicture * viewer.projection() * viewer.view() * place);
}

void PlanarRealtimeReflection::blur() {
    if (blurReflections <= 0) return;
    static Material across = Material::make("blur"), upwards = Material::make("blur");
    for (int pass = 1; pass <= blurReflections; ++pass) {
        // Wider with each pass: on a screen 1000 wide the first steps 0.002 across, the second
        // 0.004.
        const Vec2 step = 2 * float(pass) / screen::size();
        across.set("_Step", Vec2(step.x, 0));
        upwards.set("_Step", Vec2(0, step.y));
        // There and back, so that the finished picture ends in the texture the surface's material
        // already reads.
        drawThrough(across, mirror->target, blurred);
        drawThrough(upwards, blurred, mirror->target);
    }
}

// --- PlanarFader

void PlanarFader::onStart() {
    for (Collider* one : object().getAll<Collider>()) colliders.push_back(one);
    if (reflectScript) reflectScript->SetReflectionValue(tween);
    setEnabled(false);
}

// Switching on skips the fade and shows the full reflection at once. Switching off just lets go,
// and onStep fades it out.
void PlanarFader::SetForcedState(bool on) {
    forcedState = on;
    if (!on) return;
    tween = 1;
    if (reflectScript && PlanarRealtimeReflection::configReflections)
        reflectScript->SetReflectionValue(1);
}

void PlanarFader::onTriggerStay(Collider& other) {
    if (other.object().tag == "Player") playerIsInside();
}

void PlanarFader::onStep() {
    constexpr float touching = 0.1f;
    if (const auto* rig = CameraMovementControl::instance.get()) {
        const Vec3 eye = rig->object().position();
        for (Collider& one : living(colliders))
            if (distance(one.closestPoint(eye), eye) < touching) playerIsInside();
    }
    if (forcedState) enterCount = 2;
    // A touch sets 2, which leaves 1 here and fades in; without another touch the next step
    // reaches 0 and fades out. A touch that set 1 would be used up before it counted.
    enterCount = std::max(enterCount - 1, 0);
    fade(enterCount > 0);
}

void PlanarFader::fade(bool in) {
    const float goal = in ? 1 : 0;
    if (tween == goal) return;
    // With steps of 0.02 seconds and a tweenTime of 0.5, tween moves 0.04 a step, so a full fade
    // takes 25.
    tween = moveTowards(tween, goal, Clock::stepTime / tweenTime);
    if (reflectScript && PlanarRealtimeReflection::configReflections)
        reflectScript->SetReflectionValue(tween);
}

// --- ReflectionBounds

void ReflectionBounds::ManualChange(bool on) {
    if (reflectionScript) reflectionScript->setEnabled(on);
}

void ReflectionBounds::onStep() {
    const auto* rig = CameraMovementControl::instance.get();
    const auto* box = object().get<BoxCollider>();
    // Set anew each step, so a ManualChange from elsewhere lasts until the next one. Without a
    // camera rig or a box the surface is switched off.
    ManualChange(rig && box && box->bounds().contains(rig->object().position()));
}
