#include "game/ai/ai_look_at_ik.h"

#include "engine/animation/ik.h"

COMPONENT(AILookAtIK, Component,
          FIELDS(solver, range, lookSpeed, lookOffset, inverted, onlyForward))

void AILookAtIK::onStart() {
    if (!solver) solver = object().get<LookAtSolver>();
    if (!solver) return;
    if (!solver->target) {
        solver->target = &createObject("LookTarget", &object());
        solver->target->setPosition(object().position() + object().forward());
        solver->weight = 0;
    }
    lookTarget = solver->target;
}

void AILookAtIK::LookAt(Vec3 position, float weight) {
    const Vec3 here = object().position();
    if (!lookTarget || (range > 0.1f && distance(here, position) > range)) return;
    Vec3 wanted = position + lookOffset;
    if (inverted) wanted = here * 2.0f - wanted;
    if (onlyForward) weight *= (1 + glm::dot(unit(wanted - here), object().forward())) / 2;
    lookTarget->setPosition(blend(lookTarget->position(), wanted, Clock::frameTime() * lookSpeed));
    SetWeight(weight);
}

void AILookAtIK::SetWeight(float weight) {
    if (solver) solver->weight = clamp01(weight);
}
