#include "game/examples/fencer.h"

#include "engine/animation/animator.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"

COMPONENT(Fencer, Component,
          FIELDS(blade, reach, hits, salutes) CALLS(OpenHitWindow, CloseHitWindow, Salute))

void Fencer::onStep() {
    if (input::wentDown(Key::space) || input::wentDown(PadControl::action1))
        object().get<Animator>()->setTrigger("swing");
    if (isOpen) checkHit();
}

void Fencer::checkHit() {
    std::array<physics::Hit, 1> hit;
    if (physics::sphereOverlap(blade->position(), reach, hit, LayerMask::of({"Enemy"})) == 0)
        return;
    ++hits;
    isOpen = false;  // one blow, one hit
}
