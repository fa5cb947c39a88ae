#include "game/examples/fencer.h"

#include "engine/animation/animator.h"
#include "engine/audio/audio.h"
#include "engine/physics/physics.h"
#include "engine/render/line_renderer.h"
#include "game/actors/damageable.h"
#include "game/input_camera/buttons.h"

COMPONENT(Fencer, Component,
          FIELDS(blade, reach, hits, salutes) CALLS(OpenHitWindow, CloseHitWindow, Salute))

void Fencer::onStart() {
    animator = object().get<Animator>();
    head = object().child("Hips/Spine/Head");
}

void Fencer::onStep() {
    if (Buttons::Tapped("Attack")) animator->setTrigger("swing");
    if (canHit) checkHit();
}

void Fencer::OpenHitWindow() {
    canHit = blade->emitting = true;
    audio::post("SwordSwing", &object());
}

void Fencer::CloseHitWindow() { canHit = blade->emitting = false; }

void Fencer::checkHit() {
    std::array<physics::Hit, 1> hit;
    const Vec3 place = blade->object().position();
    if (physics::sphereOverlap(place, reach, hit, LayerMask::of({"Enemy"})) == 0) return;
    canHit = false;  // one blow, one hit
    ++hits;
    if (auto* struck = hit[0].collider->object().getInParents<Damageable>())
        struck->ReceiveDamage(1, 0, object().position(), hit[0].point,
                              Damageable::DamageType::Standard, 1);
}

void Fencer::Salute(SceneObject* whom) {
    constexpr float widestView = 30;  // degrees
    if (!whom || angleBetween(head->forward(), whom->position() - head->position()) > widestView)
        return;
    ++salutes;
    animator->setTrigger("salute");
}
