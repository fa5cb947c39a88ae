/*
 * Checks the solvers that bend a figure's bones after its clips: looking, reaching, aiming and
 * swinging. A small skeleton of plain objects is built in code, a solver is added to its root and
 * given a target, and after some steps the bones' directions and positions are measured. No clip
 * poses these bones, so what is measured comes from the solver and from the pose set by the test.
 */
#include "engine/animation/ik.h"
#include "engine/animation/spring_bone.h"
#include "tests/animation/animation_world.h"

namespace {

/// A simple figure that looks along +z: arms hang down, two bones long.
struct Figure {
    // In world space the head ends up at height 2, the shoulder at (0.5, 1.8, 0) and the hand one
    // unit below it. The default target is level with the head and 45 degrees to the side.
    explicit Figure(Vec3 seen = {10, 2, 10}) {
        target.setPosition(seen);
        spine.setLocalPosition({0, 1, 0});
        head.setLocalPosition({0, 1, 0});
        arm.setLocalPosition({0.5f, 0.8f, 0});
        elbow.setLocalPosition({0, -0.5f, 0});
        hand.setLocalPosition({0, -0.5f, 0});
    }
    // Parents come before their children, as each child is handed its parent when it is made.
    SceneObject& root = createObject("Figure");
    SceneObject& spine = createObject("Spine", &root);
    SceneObject& head = createObject("Head", &spine);
    SceneObject& arm = createObject("ArmR", &spine);
    SceneObject& elbow = createObject("Elbow", &arm);
    SceneObject& hand = createObject("HandR", &elbow);
    SceneObject& target = createObject("Target");

    /// Degrees by which the bone's forward axis misses the target.
    float miss(const SceneObject& bone) const {
        return angleBetween(bone.forward(), target.position() - bone.position());
    }
};

TEST(Solvers, HeadLooksAtTheTargetAsFarAsItCan) {
    AnimationWorld world;
    Figure figure;
    auto& look = figure.root.add<LookAtSolver>();
    look.target = &figure.target;
    world.steps(1);
    EXPECT_LT(figure.miss(figure.head), 1);
    // The spine takes just its share of the 45 degrees; the head turns the rest of the way.
    EXPECT_NEAR(heading(figure.spine.forward()), 45 * look.bodyWeight, 1);

    // Up to the widest angle the head follows fully. Beyond it the head does not stay at the limit
    // but turns back: 40 degrees for a target at 130, none for one straight behind.
    for (const auto& [behind, turned] :
         {std::pair(look.widest, look.widest), {130, 40}, {180, 0}}) {
        figure.target.setPosition(figure.head.position() + direction(behind) * 10.0f);
        // No clip resets the bones, so each case has to start from the rest pose by hand.
        figure.spine.setLocalRotation(noTurn);
        figure.head.setLocalRotation(noTurn);
        world.steps(1);
        EXPECT_NEAR(heading(figure.head.forward()), turned, 1);
    }
}

class ClumsySolver : public PoseSolver {
public:
    Ref<SceneObject> missing;
    // The reference is never filled, so using it fails in each round of solving.
    void solve() override { missing->setOn(true); }
};
COMPONENT(ClumsySolver, PoseSolver)

TEST(Solvers, OneThatFailsKeepsNobodyFromTheirTurn) {
    AnimationWorld world;
    world.make<ClumsySolver>("Clumsy");
    Figure figure;
    figure.root.add<LookAtSolver>().target = &figure.target;
    world.steps(1);
    EXPECT_LT(figure.miss(figure.head), 1);
    EXPECT_EQ(world.log.errors().size(), 1u);
}

TEST(Solvers, WeightIsTheShareOfTheWay) {
    AnimationWorld world;
    Figure figure;
    auto& look = figure.root.add<LookAtSolver>();
    look.target = &figure.target;
    // Without the body's share the head alone does the turning, and half of 45 degrees is 22.5.
    look.bodyWeight = 0;
    look.weight = 0.5f;
    world.steps(10);  // no more with every frame, though nothing else poses the head
    EXPECT_NEAR(heading(figure.head.forward()), 22.5f, 0.5f);
    look.weight = 0;
    world.steps(1);
    // Exactly zero: nothing of the earlier turns may be left in the head.
    EXPECT_EQ(heading(figure.head.forward()), 0);
}

TEST(Solvers, HandsReach) {
    AnimationWorld world;
    // About 0.75 units from the shoulder, within the arm's length of 1.
    Figure figure({0.9f, 1.6f, 0.6f});
    auto& body = figure.root.add<BodySolver>();
    body.right = {&figure.target, 1, 1, {&figure.arm, &figure.elbow, &figure.hand}};
    figure.target.setRotation(fromEuler({0, 50, 0}));
    world.steps(1);
    EXPECT_LT(distance(figure.hand.position(), figure.target.position()), 0.02f);
    EXPECT_NEAR(heading(figure.hand.forward()), 50, 0.1);
    // Two solvers must not pull at the same arm, so this one goes before the next is added.
    body.destroy();

    auto& limb = figure.root.add<LimbSolver>();
    limb.bones = {&figure.arm, &figure.elbow, &figure.hand};
    limb.target = &figure.target;
    figure.target.setPosition({10, 1.8f, 0});  // out of reach: straight towards it
    world.steps(5);
    // The target is level with the shoulder, so the stretched arm ends one unit to its side: 0.5 +
    // 1 = 1.5.
    EXPECT_LT(distance(figure.hand.position(), {1.5f, 1.8f, 0}), 0.05f);

    figure.hand.destroy();  // as by a blow: the rest of the arm is the clips' again
    world.steps(3);
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}

TEST(Solvers, WeaponAims) {
    AnimationWorld world;
    Figure figure({4, 3, 8});
    SceneObject& gun = createObject("Gun", &figure.hand);
    auto& aim = figure.root.add<AimSolver>();
    aim.target = &figure.target;
    // The gun hangs on the hand and is not turned itself; the spine and the arm turn until its
    // forward axis meets the target.
    aim.pointer = &gun;
    aim.bones = {&figure.spine, &figure.arm};
    world.steps(1);
    EXPECT_LT(figure.miss(gun), 1);
}

TEST(Solvers, SpringBonesSwingAndComeToRest) {
    AnimationWorld world;
    SceneObject& root = createObject("Bush");
    auto& spring = root.add<SpringBone>();
    world.steps(2);
    EXPECT_LT(angleBetween(root.rotation(), noTurn), 0.1f);
    // A sudden shift to the right: the up axis must lean to the left, but not lie flat.
    root.setPosition({0.5f, 0, 0});
    world.steps(1);
    EXPECT_GT(root.up().x, -1);
    EXPECT_LT(root.up().x, -0.2f);  // the top stays behind
    // Six seconds to swing out.
    world.steps(300);
    EXPECT_LT(angleBetween(root.rotation(), noTurn), 0.5f);

    // Without weight the same kind of shift must leave no lean at all, hence the exact comparison.
    spring.weight = 0;
    root.setPosition({0, 0, 0});
    world.steps(1);
    EXPECT_EQ(root.up(), axis::up);
}

}  // namespace
