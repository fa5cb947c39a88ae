/*
 * Holds what game code wants of a body, its velocities, forces, pose and carrier, in fields that
 * the simulation can reach as a friend. Values that aren't finite are logged and dropped before
 * they get there. Joining and leaving the world hands the body to the running simulation and takes
 * it back. The rest turns `Frozen` from a list of names into bits and back.
 */
#include "engine/physics/body.h"

#include "engine/physics/simulation.h"

COMPONENT(Body, Component,
          FIELDS(mass, useGravity, gravityScale, isKinematic, frozen, drag, turnDrag, maxTurnSpeed,
                 frictionless))
COMPONENT(CharacterBody, Body)

void Body::joinWorld() {
    if (Simulation::running) Simulation::running->add(*this);
}

void Body::leaveWorld() {
    if (twin) Simulation::running->remove(*this);
}

namespace {

/// What is no number would spread to every body that this one touches.
bool isReal(const Body& body, Vec3 push) {
    // The sum of squares is finite only if every part is. Parts beyond about 1.8e19 are refused
    // too, as their squares overflow a float.
    if (std::isfinite(glm::dot(push, push))) return true;
    logError(body.path(), ": can't be moved by ", push);
    return false;
}

}  // namespace

void Body::setVelocity(Vec3 velocity) {
    if (!isKinematic && isReal(*this, velocity)) speed = velocity;
}

void Body::setAngularVelocity(Vec3 velocity) {
    if (!isKinematic && isReal(*this, velocity)) turnSpeed = velocity;
}

// Calls add up, so several pushes before a step act as their sum.
void Body::addForce(Vec3 more) {
    if (isReal(*this, more)) force += more;
}

void Body::addTorque(Vec3 more) {
    if (isReal(*this, more)) torque += more;
}

void Body::moveTo(Vec3 position, Quat rotation) {
    isTravelling = isKinematic;
    object().setPose(position, rotation);
}

void Body::rideOn(SceneObject* newCarrier) {
    // Naming the same carrier again must not touch `carrierPlace`, or the way it went since the
    // last look would be lost.
    if (carrier == newCarrier) return;
    carrier = newCarrier;
    if (carrier) carrierPlace = carrier->position();
}

// --- Frozen in scene data

namespace {

// Wide names stand before the narrow ones, because `print` takes the first that fits.
constexpr std::pair<const char*, Frozen> frozenNames[] = {
    {"all", Frozen::all},
    {"position", Frozen::position},
    {"rotation", Frozen::rotation},
    {"positionX", Frozen::positionX},
    {"positionY", Frozen::positionY},
    {"positionZ", Frozen::positionZ},
    {"rotationX", Frozen::rotationX},
    {"rotationY", Frozen::rotationY},
    {"rotationZ", Frozen::rotationZ},
};

}  // namespace

void FieldTraits<Frozen>::read(Frozen& field, const Json& from, FieldSource& source) {
    if (!from.isList()) return source.wrong("a list like [\"positionY\", \"rotation\"]", from);
    // Names add up from nothing: positionY and rotation give 2 | 56 = 58, an empty list leaves the
    // body free.
    field = Frozen::none;
    for (const Json& name : from.list()) {
        const auto known = std::find_if(std::begin(frozenNames), std::end(frozenNames),
                                        [&](const auto& one) { return name.text() == one.first; });
        if (known == std::end(frozenNames))
            source.wrong("all, position, rotation or one of them with X, Y or Z", name);
        else
            field = field | known->second;
    }
}

void FieldTraits<Frozen>::print(const Frozen& field, std::string& to) {
    Frozen left = field;
    to += '[';
    for (const auto& [name, bits] : frozenNames) {
        // A name fits when all its bits are left. 58 skips all and position, takes rotation, and
        // the 2 that remains gives positionY.
        if (left == Frozen::none || (left & bits) != bits) continue;
        // Once a name is written, `left` differs from `field`, so the comma is missing only before
        // the first.
        if (left != field) to += ", ";
        to += name;
        left = Frozen(int(left) & ~int(bits));
    }
    to += ']';
}
