/*
 * Bends posed bones towards targets: the head and spine to look, rows of bones to reach or to aim.
 * Solvers first fill in missing bones where they have usual names, and give up quietly when a
 * target or a needed bone is absent. Bends are either weighted one by one or solved in full and
 * then blended back, and both ways report to bends, which can undo them. Within a solver the order
 * runs from the body outwards, because turning a bone carries along all that hangs below it.
 */
#include "engine/animation/ik.h"

#include "engine/animation/animated_field.h"
#include "engine/animation/bends.h"
#include "engine/animation/members.h"

using Hand = BodySolver::Hand;
using Bones = std::vector<Ref<SceneObject>>;

RECORD(Hand, FIELDS(target, weight, turnWeight, bones))
COMPONENT(PoseSolver, Component, FIELDS(weight))
COMPONENT(LookAtSolver, PoseSolver, FIELDS(target, head, spine, headWeight, bodyWeight, widest))
COMPONENT(BodySolver, LookAtSolver, FIELDS(left, right))
COMPONENT(AimSolver, PoseSolver, FIELDS(target, pointer, pointing, bones))
COMPONENT(LimbSolver, PoseSolver, FIELDS(target, bones))

void PoseSolver::joinWorld() { members<PoseSolver>.join(*this); }
void PoseSolver::leaveWorld() { members<PoseSolver>.leave(*this); }

namespace {

// Adds an entry for each name whatever the search gives, so the list is no longer empty and later
// calls do not search again.
void findUsual(Bones& bones, SceneObject& root, std::initializer_list<const char*> names) {
    if (!bones.empty()) return;
    for (const char* name : names) bones.push_back(findBelow(root, name));
}

bool areThere(const Bones& bones) {
    return !bones.empty() &&
           std::all_of(bones.begin(), bones.end(), [](const auto& bone) { return bool(bone); });
}

void turnBy(SceneObject& bone, Quat turn, float share) {
    bone.setRotation(blend(noTurn, turn, share) * bone.rotation());
}

void bendBy(SceneObject& bone, Quat turn, float share) {
    // Has to be read before the turn; bends::add reads the bent rotation itself and so comes after
    // it.
    const Quat pose = bone.localRotation();
    turnBy(bone, turn, share);
    bends::add(bone, pose);
}

/// Lets a solver work on the bones in full, then takes back what is more than its weight.
template <class Solve>
void withWeight(const Bones& bones, float weight, Solve solve) {
    // Shared by all calls to save allocations, so `solve` must not call withWeight again. All
    // bones must exist.
    static std::vector<Quat> poses;
    poses.clear();
    for (const auto& bone : bones) poses.push_back(bone->localRotation());
    solve();
    for (std::size_t i = 0; i < bones.size(); ++i) {
        // Local rotations are blended, so a bone's share does not depend on what its parents did.
        // A weight of 0.25 keeps a quarter of each bend.
        bones[i]->setLocalRotation(blend(poses[i], bones[i]->localRotation(), weight));
        bends::add(*bones[i], poses[i]);
    }
}

/// Turns each bone, from the last inwards, so that the end comes to lie on the line to the goal,
/// and begins again until it is there.
void reach(const Bones& bones, Vec3 goal, float weight) {
    if (weight <= 0 || !areThere(bones)) return;
    constexpr int rounds = 8;
    constexpr float near = 0.01f;
    SceneObject& end = *bones.back();
    withWeight(bones, weight, [&] {
        // The end bone itself is not turned. Its position is read anew for each joint, as the turn
        // before has moved it. A goal out of reach simply uses up the rounds.
        for (int round = 0; round < rounds && distance(end.position(), goal) > near; ++round)
            for (std::size_t i = bones.size() - 1; i-- > 0;) {
                const Vec3 joint = bones[i]->position();
                turnBy(*bones[i], turnFrom(end.position() - joint, goal - joint), 1);
            }
    });
}

void reach(Hand& hand) {
    if (!hand.target) return;
    reach(hand.bones, hand.target->position(), hand.weight);
    // The hand turns after the arm, which would otherwise carry it out of its rotation. This
    // weight is separate: a hand may take the target's rotation without reaching for it.
    if (hand.turnWeight <= 0 || !areThere(hand.bones)) return;
    SceneObject& end = *hand.bones.back();
    bendBy(end, hand.target->rotation() * glm::inverse(end.rotation()), hand.turnWeight);
}

}  // namespace

void LookAtSolver::solve() {
    if (!head) head = findBelow(object(), "Head");
    findUsual(spine, object(), {"Spine"});
    if (!target || !head || weight <= 0) return;

    const Vec3 ahead = object().forward();
    const Quat toTarget = turnFrom(ahead, target->position() - head->position());
    const float angle = angleBetween(noTurn, toTarget);
    // 0 for a target right behind: else the head would flip from one shoulder to the other.
    const float turn = angle <= widest ? angle : widest * (180 - angle) / (180 - widest);
    // With `widest` at 80, a target at 130 degrees gives 80 * 50 / 100 = 40. The test avoids
    // dividing by zero when the target is straight ahead.
    const Vec3 wanted = blend(noTurn, toTarget, angle > 0 ? turn / angle : 0) * ahead;
    // Each bone closes part of the gap that is still left, and the head, coming last, takes its
    // share of the rest.
    for (const auto& bone : spine)
        if (bone)
            bendBy(*bone, turnFrom(head->forward(), wanted),
                   weight * bodyWeight / float(spine.size()));
    bendBy(*head, turnFrom(head->forward(), wanted), weight * headWeight);
}

void BodySolver::solve() {
    // The spine goes first, since bending it later would pull the hands off their targets.
    LookAtSolver::solve();
    findUsual(left.bones, object(), {"ArmL", "HandL"});
    findUsual(right.bones, object(), {"ArmR", "HandR"});
    reach(left);
    reach(right);
}

void AimSolver::solve() {
    findUsual(bones, object(), {"Spine"});
    if (!pointer) pointer = findBelow(object(), "HandR");
    if (!target || !pointer || weight <= 0 || !areThere(bones)) return;
    constexpr int rounds = 4;  // each turn also moves the pointer
    // Shares grow outwards: three bones take 1/3, 2/3 and then all of what remains, so the bend
    // spreads along the row.
    withWeight(bones, weight, [&] {
        for (int round = 0; round < rounds; ++round)
            for (std::size_t i = 0; i < bones.size(); ++i)
                turnBy(*bones[i],
                       turnFrom(pointer->directionToWorld(pointing),
                                target->position() - pointer->position()),
                       float(i + 1) / float(bones.size()));
    });
}

void LimbSolver::solve() {
    if (target) reach(bones, target->position(), weight);
}
