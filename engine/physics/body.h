#pragma once
#include "engine/scene/scene_object.h"

struct BodyTwin;

/// Ways in which a body can't move. In scene data a list: ["positionY", "rotation"].
enum class Frozen : std::uint8_t {
    none = 0,
    positionX = 1,
    positionY = 2,
    positionZ = 4,
    position = 7,
    rotationX = 8,
    rotationY = 16,
    rotationZ = 32,
    rotation = 56,
    all = 63
};
constexpr Frozen operator|(Frozen a, Frozen b) { return Frozen(int(a) | int(b)); }
constexpr Frozen operator&(Frozen a, Frozen b) { return Frozen(int(a) & int(b)); }

template <>
struct FieldTraits<Frozen> {
    static void read(Frozen& field, const Json& from, FieldSource& source);
    static void print(const Frozen& field, std::string& to);
};

/// Lets physics move its object: by velocity, gravity, forces and blows of others. Carries the
/// colliders on its object and below, up to the next body. Its place is the object's: writing that
/// puts the body there at once.
///
/// A kinematic body moves only as told, and pushes what is in its way.
class Body : public Component {
public:
    float mass = 1;
    bool useGravity = true;
    float gravityScale = 1;  // above 1 it falls faster than others
    bool isKinematic = false;
    Frozen frozen = Frozen::none;
    float drag = 0;  // share of the speed lost in a second
    float turnDrag = 0.05f;
    float maxTurnSpeed = 7;     // radians a second
    bool frictionless = false;  // whatever its colliders say

    Vec3 velocity() const { return speed; }
    /// Counts at once. A kinematic body takes no notice.
    void setVelocity(Vec3 velocity);
    /// Radians a second about each axis.
    Vec3 angularVelocity() const { return turnSpeed; }
    void setAngularVelocity(Vec3 velocity);

    /// Push and turn during the next step only.
    void addForce(Vec3 force);
    void addTorque(Vec3 torque);

    /// For kinematic bodies: goes there within the next step instead of appearing there, takes
    /// along what stands on it and pushes what is in the way. Any other body is put there.
    void moveTo(Vec3 position, Quat rotation);
    void moveTo(Vec3 position) { moveTo(position, object().rotation()); }

    /// Goes where this object goes, in the same step and beside the own velocity, until told
    /// otherwise: for whoever stands on a platform or in a lift. None: by itself again.
    void rideOn(SceneObject* carrier);
    SceneObject* carriedBy() const { return carrier.get(); }

protected:
    void joinWorld() override;
    void leaveWorld() override;

private:
    friend class Simulation;
    Vec3 speed{0}, turnSpeed{0};
    Vec3 force{0}, torque{0};
    Ref<SceneObject> carrier;
    Vec3 carrierPlace{0};  // when it was last looked at
    bool isTravelling = false;
    BodyTwin* twin = nullptr;  // what the simulation keeps of it
};

/// The body of somebody who sets his velocity in every step: upright, with no friction that brakes
/// him and no gravity but his own.
class CharacterBody : public Body {
public:
    CharacterBody() {
        useGravity = false;
        frozen = Frozen::rotation;
        frictionless = true;
    }
};
