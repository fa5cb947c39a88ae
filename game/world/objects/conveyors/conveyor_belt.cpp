/*
 * Moves bodies by letting them ride on an invisible helper object that creeps along the belt's x
 * axis, and scrolls the texture to match. Collisions from above enter a body in defaultMovers with
 * a count of its contacts, and the last exit takes it out again. Each step moves the surface and
 * picks up listed bodies that nothing carries. The spawner is separate: it makes objects from
 * templates and keeps a list of those still alive.
 */
#include "game/world/objects/conveyors/conveyor_belt.h"

#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/movement/moving_platform.h"

COMPONENT(ConveyorBelt, Component, FIELDS(speed))
COMPONENT(ConveyorSpawner, Component, FIELDS(templateList, offset, parentObject) CALLS(SpawnObject))

// --- What is on it

void ConveyorBelt::onStart() {
    surface = &createObject("Surface", &object());
    mRend = object().get<MeshRenderer>();
    // Characters ride on it as on any platform.
    if (auto* platform = object().get<MovingPlatform>()) platform->externalTransform = surface;
}

void ConveyorBelt::onStep() {
    constexpr float farthest = 10;  // back from there in one leap, in which nobody is taken along
    if (!surface) return;
    // At a speed of 0.05 the surface needs about 200 steps to pass the limit of 10, then starts
    // again from 0.
    Vec3 place = surface->localPosition() + axis::right * speed;
    if (std::abs(place.x) > farthest) place.x = 0;
    surface->setLocalPosition(place);
    // The next belt may have let go of it, while this one still has it.
    for (const Mover& one : defaultMovers)
        if (one.body && !one.body->carriedBy()) carry(*one.body);
}

void ConveyorBelt::carry(Body& body) {
    // Characters with a rider component are left out here, because they get the surface through
    // the platform's externalTransform.
    if (!body.object().get<MovingPlatformRider>()) body.rideOn(surface.get());
}

void ConveyorBelt::onCollisionEnter(const Collision& collision) {
    constexpr float fromAbove = -0.8f;
    logInfo("CONVEYOR ENTER: ", collision.object().name);
    // Only the first contact is looked at. Its normal must point down within about 37 degrees, so
    // a body that merely bumps into the side is not taken along.
    if (collision.otherBody && collision.contacts[0].normal.y < fromAbove)
        Add(*collision.otherBody);
}

void ConveyorBelt::onCollisionExit(const Collision& collision) {
    logInfo("CONVEYOR EXIT: ", collision.object().name);
    if (collision.otherBody) Remove(*collision.otherBody);
}

void ConveyorBelt::Add(Body& body) {
    // Entries whose body has been destroyed go first, as no exit would clear them by this body's
    // address.
    std::erase_if(defaultMovers, [](const Mover& one) { return !one.body; });
    for (Mover& one : defaultMovers)
        if (one.body == &body) return void(++one.contacts);
    // A body touching with two colliders enters twice but is listed once, with 2 contacts, so
    // losing one of them does not drop it from the belt.
    defaultMovers.push_back({&body, 1});
    carry(body);
}

void ConveyorBelt::Remove(Body& body) {
    const auto mover = std::find_if(defaultMovers.begin(), defaultMovers.end(),
                                    [&](const Mover& one) { return one.body == &body; });
    // The count goes down inside this condition. An unknown body, such as one that only touched
    // the side, ends here as well.
    if (mover == defaultMovers.end() || --mover->contacts > 0) return;
    defaultMovers.erase(mover);
    if (body.carriedBy() == surface.get()) body.rideOn(nullptr);  // else the next belt has it
}

// --- How it looks

void ConveyorBelt::onFrame() {
    constexpr float pattern = 2;  // units after which it looks the same
    // Speed is per step, so dividing by the step time gives units a second: 0.05 at steps of 0.02
    // s is 2.5. The wrap keeps the offset small without a visible jump.
    texOff = repeat(texOff + speed * Clock::frameTime() / Clock::stepTime, pattern);
    if (mRend) mRend->properties.set("_MainTexOffset", Vec2(texOff, 0));
}

// --- ConveyorSpawner

int ConveyorSpawner::GetObjectCount() {
    std::erase(objectList, nullptr);
    return int(objectList.size());
}

Ref<SceneObject> ConveyorSpawner::SpawnObjectAt(int id, Vec3 pos, Quat rot) {
    if (id < 0 || id >= int(templateList.size())) return nullptr;
    const Ref<SceneObject> made = spawn(templateList[std::size_t(id)], pos, rot);
    objectList.push_back(made);
    return made;
}

void ConveyorSpawner::SpawnObject() {
    logInfo("SpawnObject");
    // The count drops destroyed objects first, so this holds back only while an earlier one is
    // alive. SpawnObjectAt has no such limit, but what it makes counts here too.
    if (GetObjectCount() > 0) return;
    const Ref<SceneObject> made = SpawnObjectAt(0, object().position() + offset);
    if (made && parentObject) made->setParent(&object());
}
