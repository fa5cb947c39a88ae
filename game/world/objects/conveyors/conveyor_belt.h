#pragma once
#include "engine/engine.h"

class Body;
class MeshRenderer;

/// Carries along its own x axis whatever lies or stands on it.
class ConveyorBelt : public Component {
public:
    float speed = 0.05f;  // units a step; set by the scene

    /// One more contact with this body, and one less.
    void Add(Body& body);
    void Remove(Body& body);

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onCollisionEnter(const Collision& collision) override;
    void onCollisionExit(const Collision& collision) override;

private:
    struct Mover {
        Ref<Body> body;
        int contacts = 0;
    };
    void carry(Body& body);

    std::vector<Mover> defaultMovers;
    Ref<SceneObject> surface;  // runs ahead, and all that is on the belt goes with it
    Ref<MeshRenderer> mRend;
    float texOff = 0;
};

/// Puts something onto a belt, and the next one only when the first is gone.
class ConveyorSpawner : public Component {
public:
    // Set by the scene.
    std::vector<Ref<SceneObject>> templateList;
    Vec3 offset{0};
    bool parentObject = false;  // they become its children

    Ref<SceneObject> SpawnObjectAt(int id, Vec3 pos, Quat rot = noTurn);
    void SpawnObject();
    int GetObjectCount();

private:
    std::vector<Ref<SceneObject>> objectList;
};
