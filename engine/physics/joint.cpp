/*
 * Holds bodies together with Bullet constraints. Entering the world only registers a twin for the
 * joint; update makes the constraint once the bodies have twins of their own, and replaces it when
 * either changes. It works out one place in the world, expresses it relative to both sides and
 * lets the joint's tie choose the kind of constraint.
 */
#include "engine/physics/joint.h"

#include "engine/physics/simulation.h"

COMPONENT(Joint, Component, FIELDS(connectedBody, anchor))
COMPONENT(FixedJoint, Joint)
COMPONENT(HingeJoint, Joint, FIELDS(axis, limited, minAngle, maxAngle))
COMPONENT(ConeJoint, Joint, FIELDS(axis, swing, twist))

void Joint::joinWorld() {
    // Without a running simulation the twin stays null, and leaveWorld then has nothing to undo.
    if (Simulation::running) Simulation::running->add(*this);
}

void Joint::leaveWorld() {
    if (twin) Simulation::running->remove(*this);
}

Body* Joint::body() const { return object().getInParents<Body>(); }

btTypedConstraint* FixedJoint::tie(btRigidBody& a, const btTransform& frameA, btRigidBody& b,
                                   const btTransform& frameB) const {
    return new btFixedConstraint(a, b, frameA, frameB);
}

btTypedConstraint* HingeJoint::tie(btRigidBody& a, const btTransform& frameA, btRigidBody& b,
                                   const btTransform& frameB) const {
    // Bullet's hinges turn about z.
    const btTransform turned(btQuaternion(btVector3(0, 1, 0), SIMD_HALF_PI));
    // The quarter turn about y brings z onto x, where the frames have the main axis. Both frames
    // get it, so the angle at rest stays zero.
    auto* hinge = new btHingeConstraint(a, b, frameA * turned, frameB * turned);
    // Bullet takes a lower limit above the upper one, as in 1 and -1, to mean free turning.
    if (limited)
        hinge->setLimit(glm::radians(minAngle), glm::radians(maxAngle), 0.9f, 0.3f, 0);
    else
        hinge->setLimit(1, -1);
    return hinge;
}

btTypedConstraint* ConeJoint::tie(btRigidBody& a, const btTransform& frameA, btRigidBody& b,
                                  const btTransform& frameB) const {
    auto* cone = new btConeTwistConstraint(a, b, frameA, frameB);
    // Equal swing both ways makes the cone round; 40 degrees become about 0.7 radians to each
    // side.
    cone->setLimit(glm::radians(swing), glm::radians(swing), glm::radians(twist));
    return cone;
}

// --- The simulation's side

void Simulation::add(Joint& joint) {
    joints.push_back(std::make_unique<JointTwin>(joint));
    joint.twin = joints.back().get();
    joint.twin->index = joints.size() - 1;
}

void Simulation::remove(Joint& joint) {
    JointTwin& twin = *std::exchange(joint.twin, nullptr);
    disconnect(twin);
    const std::size_t index = twin.index;
    // The last twin fills the gap and learns its new index. Removing 1 of four moves number 3 to
    // place 1.
    std::swap(joints[index], joints.back());
    joints[index]->index = index;
    joints.pop_back();
}

void Simulation::disconnect(JointTwin& twin) {
    if (!twin.constraint) return;
    // The world keeps a plain pointer, so the constraint must leave it before it is deleted.
    dynamics->removeConstraint(twin.constraint.get());
    twin.constraint.reset();
}

/// Connects it as soon as both bodies are there, and anew when it shall hold another one.
void Simulation::update(JointTwin& twin) {
    const Joint& joint = twin.joint;
    const Body* body = joint.body();
    BodyTwin* own = body ? body->twin : nullptr;
    BodyTwin* other = joint.connectedBody ? joint.connectedBody->twin : nullptr;
    if (twin.constraint && own == twin.own && other == twin.other) return;
    disconnect(twin);
    // The joint waits while a body has no twin yet, and a body is not tied to itself. No connected
    // body at all means the world.
    if (!own || own == other || (joint.connectedBody && !other)) return;

    // For the same pair the stored frames are used again, so a renewed constraint keeps the
    // original pose instead of the current one.
    if (own != twin.own || other != twin.other) {
        const SceneObject& object = joint.object();
        const Vec3 axis = object.directionToWorld(unit(joint.mainAxis()));
        const btTransform place(shortestArcQuat(toBullet(::axis::right), toBullet(axis)),
                                toBullet(object.pointToWorld(joint.anchor)));
        twin.own = own;
        twin.other = other;
        twin.inOwn = poseOf(own->body.object()).inverse() * place;
        twin.inOther = other ? poseOf(other->body.object()).inverse() * place : place;
    }
    // Bullet counts frames from the centre of mass. An anchor 3 along x from the object, with the
    // centre at 1, lies at 2 for Bullet. The fixed body stands at the origin, so the world place
    // serves unchanged.
    twin.constraint.reset(
        joint.tie(own->rigid, own->centreOfMass.inverse() * twin.inOwn,
                  other ? other->rigid : btTypedConstraint::getFixedBody(),
                  other ? other->centreOfMass.inverse() * twin.inOther : twin.inOther));
    dynamics->addConstraint(twin.constraint.get(), true);
}
