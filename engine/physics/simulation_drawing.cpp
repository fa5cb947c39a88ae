#include "engine/core/clock.h"
#include "engine/physics/simulation.h"

// Steps are rarer than frames, or more frequent. The picture shows bodies one step late, between
// their last two places.

void Simulation::beginStep() {
    for (const auto& twin : bodies) twin->beforeStep = localPose(twin->body.object());
}

namespace {

/// Whoever was put elsewhere isn't shown on the way there. Who was moved less than this is: he is
/// pulled, or walks by his clips.
constexpr float leastJump = 1;

}  // namespace

/// Called after the step hooks.
void Simulation::noticeJump(BodyTwin& twin) {
    const Pose now = localPose(twin.body.object());
    if (!twin.body.isTravelling && distance(now.position, twin.beforeStep.position) > leastJump)
        twin.beforeStep = now;
}

Pose Simulation::drawnPose(const BodyTwin& twin) {
    const Pose &from = twin.beforeStep, &to = twin.afterStep;
    Pose pose = localPose(twin.body.object());
    if (twin.simulated || from == to) return pose;
    const Vec3 sinceStep = pose.position - to.position;
    if (length(sinceStep) < leastJump)
        pose.position = blend(from.position, to.position, Clock::stepProgress()) + sinceStep;
    if (pose.rotation == to.rotation)
        pose.rotation = blend(from.rotation, to.rotation, Clock::stepProgress());
    return pose;
}

Pose Simulation::drawnPose(const SceneObject& object) {
    const Body* body = object.get<Body>();
    return body && body->twin ? drawnPose(*body->twin) : localPose(object);
}

void Simulation::showBetweenSteps() {
    for (const auto& twin : bodies) {
        SceneObject& object = twin->body.object();
        const Pose own = localPose(object), drawn = drawnPose(*twin);
        if (drawn == own) continue;
        object.setDrawnPose(drawn);
        twin->simulated = own;
    }
}

void Simulation::endShow() {
    for (const auto& twin : bodies)
        if (const auto own = std::exchange(twin->simulated, {}))
            twin->body.object().setDrawnPose(*own);
}
