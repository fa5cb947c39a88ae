#pragma once
#include "engine/engine.h"

class Animator;

/// Walks from one place to the next, around whatever stands between them.
class Walker : public Component {
public:
    std::vector<Ref<SceneObject>> stops;  // in this order, and round again
    float rest = 5;                       // seconds at each
    int arrivals = 0;

    void Step();  // a foot comes down

    void onStart() override;
    void onStep() override;

private:
    void setOff();
    void steer();

    Ref<Animator> animator;
    Ref<SceneObject> goal;
    std::vector<Vec3> way;  // what is left of it
    std::size_t next = 0;
    float restLeft = 0;
};
