#pragma once
#include "engine/physics/body.h"

class btRigidBody;
class btTransform;
class btTypedConstraint;
struct JointTwin;

/// Holds the nearest body on its object or above to another body, where the two stand when the
/// joint is enabled. Both stop colliding with each other.
class Joint : public Component {
public:
    Ref<Body> connectedBody;  // none: the world
    Vec3 anchor{0};           // in the object's own space

    Body* body() const;

protected:
    void joinWorld() override;
    void leaveWorld() override;

private:
    friend class Simulation;
    /// Ties a to b; the frames lie at the anchor with x along the main axis.
    virtual btTypedConstraint* tie(btRigidBody& a, const btTransform& frameA, btRigidBody& b,
                                   const btTransform& frameB) const = 0;
    virtual Vec3 mainAxis() const { return ::axis::right; }
    JointTwin* twin = nullptr;
};

/// No movement at all between the two.
class FixedJoint : public Joint {
private:
    btTypedConstraint* tie(btRigidBody& a, const btTransform& frameA, btRigidBody& b,
                           const btTransform& frameB) const override;
};

/// A door: turns about one axis.
class HingeJoint : public Joint {
public:
    Vec3 axis = ::axis::up;  // in the object's own space
    bool limited = false;
    float minAngle = 0, maxAngle = 0;  // degrees from where it was enabled

private:
    btTypedConstraint* tie(btRigidBody& a, const btTransform& frameA, btRigidBody& b,
                           const btTransform& frameB) const override;
    Vec3 mainAxis() const override { return axis; }
};

/// A shoulder: the axis swings within a cone and the bone twists about it.
class ConeJoint : public Joint {
public:
    Vec3 axis = ::axis::right;  // along the bone, in the object's own space
    float swing = 40;           // degrees to each side
    float twist = 20;

private:
    btTypedConstraint* tie(btRigidBody& a, const btTransform& frameA, btRigidBody& b,
                           const btTransform& frameB) const override;
    Vec3 mainAxis() const override { return axis; }
};
