/*
 * Slides the cross to one end of the arena in half a second, turning it on the way, then tells the
 * knight through Respawn. KnightBoss must have called SetKnight before a move ends.
 */
#include "game/bosses/knight/cross_teleporter.h"

#include "game/bosses/knight/knight_boss.h"

COMPONENT(CrossTeleporter, Component,
          FIELDS(northPosition, southPosition, movementTween) CALLS(MoveNorth, MoveSouth))

void CrossTeleporter::onStart() { need(*this, knight); }

void CrossTeleporter::SetKnight(KnightBoss* owner) { knight = owner; }

void CrossTeleporter::TeleportAway(Vec3 from) {
    const auto away = [from](const Ref<SceneObject>& end) {
        // A missing end counts as 0 away, so the other one wins; a tie goes south.
        return end ? distance(end->position(), from) : 0;
    };
    away(northPosition) > away(southPosition) ? MoveNorth() : MoveSouth();
}

void CrossTeleporter::MoveNorth() { moveTo(northPosition, 0); }
void CrossTeleporter::MoveSouth() { moveTo(southPosition, 180); }

void CrossTeleporter::moveTo(const Ref<SceneObject>& end, float yaw) {
    startPos = targetPos = object().position();
    startRotation = object().rotation();
    const Vec3 angles = toEuler(startRotation);
    targetRotation = fromEuler({angles.x, yaw, angles.z});
    // Without an end it turns on the spot and still arrives, so the knight is not left waiting.
    if (end) targetPos = {end->position().x, startPos.y, end->position().z};
    timer = 0;
}

void CrossTeleporter::onFrame() {
    constexpr float moveTime = 0.5f;
    if (timer >= 1) return;
    const float part = movementTween(timer);
    timer += Clock::frameTime() / moveTime;
    object().setPose(blend(startPos, targetPos, part), blend(startRotation, targetRotation, part));
    if (timer < 1) return;
    // Sets the exact end, whatever the curve gave last.
    object().setPose(targetPos, targetRotation);
    knight->Respawn();
}
