#pragma once
#include "engine/physics/body.h"

struct JointTwin;

/// Holds the nearest body on its object or above to another body, where the two stand when the
/// joint comes alive. Both stop colliding with each other.
class Joint : public Component {
public:
    Ref<Body> connectedBody;  // none: the world
    Vec3 anchor{0};           // in the object's own space

    Body* body() const;

protected:
    void joinWorld() override;
    void leaveWorld() override;

private:
    friend struct JointTwin;
    JointTwin* twin = nullptr;
};

/// No movement at all between the two.
class FixedJoint : public Joint {};

/// A door: turns about one axis.
class HingeJoint : public Joint {
public:
    Vec3 axis = ::axis::up;  // in the object's own space
    bool limited = false;
    float minAngle = 0, maxAngle = 0;  // degrees from where it came alive
};

/// A shoulder: the axis swings within a cone and the bone twists about it.
class ConeJoint : public Joint {
public:
    Vec3 axis = ::axis::right;  // along the bone, in the object's own space
    float swing = 40;           // degrees to each side
    float twist = 20;
};
