/*
 * Draws a chain between two end points, growing it from the first to the second and later
 * shortening it from the first on. AimAtPlayer places the ends, StartGeneration lets onFrame
 * extend the chain, and UpdateParticles takes it away again as the progress it is given rises. The
 * length must be measured again whenever the ends move, as the sparks are spread by it.
 */
#include "game/bosses/old_crow/crow_dash_line.h"

#include "engine/render/line_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"

COMPONENT(CrowDashLine, Component, FIELDS(sparksHit))

void CrowDashLine::onStart() { need(*this, p1, p2, pSystem); }

void CrowDashLine::onCreate() {
    p1 = object().child(0);
    p2 = object().child(1);
    pSystem = object().getInChildren<ParticleSystem>();
    chain = object().getInChildren<LineRenderer>();
    if (p1 && p2) measure();
}

void CrowDashLine::measure() { length = distance(GetPosition(0), GetPosition(1)); }

Vec3 CrowDashLine::GetPosition(float t) const { return blend(p1->position(), p2->position(), t); }

Vec3 CrowDashLine::GetDirection() const { return unit(GetPosition(1) - GetPosition(0)); }

void CrowDashLine::StartGeneration() {
    if (IsGenerating()) return;
    SoundEngine::Event("OldCrow_ChainFire", &object());
    tween = 0;
    pSystem->play();
}

void CrowDashLine::onFrame() {
    constexpr float speed = 2, tremble = 0.2f;
    if (!IsGenerating()) return;
    // At a speed of 2 the chain is complete after half a second. The last frame may take tween
    // past 1, which the clamp below holds back.
    tween += speed * Clock::frameTime();
    placeParticles();
    const float t = clamp01(tween);
    logTrace("IN: ", t);
    const auto some = [] { return chance().range(-tremble, tremble); };
    stretch(GetPosition(t) + Vec3(some(), 0, some()), GetPosition(0));
}

void CrowDashLine::UpdateParticles(float crowTween) {
    const float t = 1 - crowTween;
    logTrace("OUT: ", t);
    // At 0.25 the chain covers the last three quarters of the line; at 1 nothing is left, and the
    // sparks stop.
    stretch(GetPosition(crowTween), GetPosition(1));
    placeParticles();
    if (t <= 0) pSystem->stop();
}

void CrowDashLine::stretch(Vec3 from, Vec3 to) {
    if (chain) chain->points = {from + axis::up, to + axis::up};
}

/// All along the line, a little above the ground.
void CrowDashLine::placeParticles() {
    pSystem->shapeSize.x = length;
    // The sparks are spread along the local x axis, hence the quarter turn from the heading.
    pSystem->object().setPose(GetPosition(0.5f) + axis::up,
                              turnAbout(axis::up, heading(GetDirection()) - 90));
}

void CrowDashLine::AimAtPlayer(Vec3 startPos, Vec3 normal) {
    constexpr float beyond = 100;
    if (!PlayerGlobal::instance) return;
    p1->setPosition(startPos);
    p2->setPosition(PlayerGlobal::instance->object().position() + normal * beyond);
    measure();
    placeParticles();
}

void CrowDashLine::EnableCollision() { pSystem->collidesWith = sparksHit; }
