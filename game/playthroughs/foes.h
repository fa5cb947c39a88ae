#pragma once
#include "engine/engine.h"

class AI_Brain;
class Damageable;

// What the player of a playthrough sees of his enemies, and what he has learned from them: whoever
// has hurt him once so many seconds after he began something will do so again.
namespace foes {

/// Once a frame.
void watch();

/// Not so who sleeps in another room.
bool isOpponent(const AI_Brain& brain);
/// Without a name any opponent; only who is alive and there.
AI_Brain* nearest(Vec3 from, float range, std::string_view name = {});
/// Somebody has vanished from the fight and will be back.
bool isSomebodyAway();
/// Somebody near has noticed him, on the same floor.
bool isSomebodyComing(Vec3 here);

/// How many blows he knows.
int countLessons();

struct Blow {
    const AI_Brain* by = nullptr;
    float landsIn = 1e6f;  // seconds
};
/// The next one that would reach him there.
Blow nextBlow(Vec3 here);
/// Who rushes at him, and when he is there.
Blow nextRush(Vec3 here);
/// How far somebody who circles the player's arena gets until the player is there.
Vec3 wayUntilMet(const AI_Brain& somebody, Vec3 here);
/// Away from the lines along which somebody will come; none near: zero.
Vec3 wayOffLines(Vec3 here);
/// Away from where a thrown pot comes down; none near: zero.
Vec3 wayOffPots(Vec3 here);
/// Nothing happens to it any more, though it can still be hit.
bool isSpent(const Damageable& limb);
/// The way to a slow shot that a blow can send back; none near: zero.
Vec3 wayToReturn(Vec3 here);
/// The way of a shot that is about to hit him; none: zero.
Vec3 findShot(Vec3 here);

}  // namespace foes
