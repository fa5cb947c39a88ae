/*
 * Runs a hand through four phases: resting, reaching, holding and returning. onFrame counts the
 * phase's timer down and next() picks what follows; onCameraBegin then places the hand and strings
 * the arm to it. Both work from the same timer, so the motion fits the phase. A blow that is
 * accepted cuts the theft short through enter().
 */
#include "game/examples/thief.h"

#include "engine/render/camera.h"
#include "engine/render/line_renderer.h"
#include "game/actors/player/damageable_player.h"
#include "game/actors/player_global.h"
#include "game/ui/hud/ui_boss_health_bar.h"
#include "game/ui/hud/ui_energy_bar.h"
#include "game/ui/hud/ui_energy_block.h"

COMPONENT(Thief, Damageable,
          FIELDS(hand, arm, sight, reachTime, holdTime, rest, reachCurve, stolen))

void Thief::onStart() {
    Damageable::onStart();
    need(*this, hand, arm);
    restPlace = from = hand->position();
    restRotation = hand->rotation();
    enter(Phase::resting, rest);
}

// --- What it wants

bool Thief::seesHealth() const {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    const UIEnergyBar* bar = UIHealthEnergyBar::instance.get();
    // With a single charge left it doesn't reach, so the theft can't take the last one.
    return player && bar && bar->GetChargeCount() > 1 && !player->InputPaused() &&
           distance(player->object().position(), object().position()) < sight;
}

void Thief::enter(Phase newPhase, float time) {
    phase = newPhase;
    timer = phaseTime = time;
    // The hand sets out from where it is now, so a phase that is broken off halfway doesn't make
    // it jump.
    from = hand->position();
}

void Thief::onFrame() {
    if (IsAlive() && countDown(timer, Clock::frameTime())) next();
    if (UIBossHealthBar* bar = UIBossHealthBar::instance.get()) {
        bar->object().setOn(IsAlive());
        bar->SetPercent(GetCurrentHealthPercent());
    }
}

void Thief::next() {
    switch (phase) {
        case Phase::resting:
            // While there is nothing to take, it looks again every 0.1 seconds.
            seesHealth() ? enter(Phase::reaching, reachTime) : enter(Phase::resting, 0.1f);
            break;
        case Phase::reaching: enter(Phase::holding, holdTime); break;
        case Phase::holding:
            // The health goes only when the holding has run its full time; until then a blow saves
            // it.
            if (PlayerGlobal::instance)
                if (auto* player = PlayerGlobal::instance->object().get<DamageablePlayer>())
                    player->AddHealth(-1);
            ++stolen;
            enter(Phase::returning, reachTime);
            break;
        case Phase::returning: enter(Phase::resting, rest); break;
    }
}

// --- How it gets it

/// The display moves with its camera, which is the last to move in a frame.
void Thief::onCameraBegin(Camera&) {
    // The hand comes first, since the arm's last point lies on it.
    moveHand();
    const Vec3 shoulder = object().position() + axis::up, wrist = hand->position();
    constexpr int joints = 12;
    arm->points.clear();
    for (int i = 0; i <= joints; ++i) {
        const float share = float(i) / joints;
        // The factor share * (1 - share) is 0 at shoulder and wrist and at most 0.25 halfway, so
        // the wave never tears the arm from its ends.
        const float sway = std::sin(share * 9 - Clock::time() * 3) * share * (1 - share);
        arm->points.push_back(blend(shoulder, wrist, share) + object().right() * sway);
    }
}

void Thief::moveHand() {
    const UIEnergyBar* bar = UIHealthEnergyBar::instance.get();
    const UIEnergyBlock* block = bar ? bar->GetLastHP() : nullptr;
    const bool isThere = block && (phase == Phase::reaching || phase == Phase::holding);
    // Grows from 0 to 1 before the curve shapes it: with 0.25 of 1 second left it is 0.75. Phase
    // times have to be above zero, as it divides by them.
    const float share = phase == Phase::holding ? 1 : reachCurve(1 - timer / phaseTime);
    // Near the display it is drawn over it, and no longer with the level.
    constexpr float nearly = 0.85f;
    // Reaching, it changes over once the share is above 0.85; returning, it changes back at 0.15,
    // at the same nearness to the display.
    const bool isOutside =
        phase == Phase::holding || (isThere ? share > nearly : share < 1 - nearly);
    hand->setLayer(isOutside && phase != Phase::resting ? "UI" : "Default");

    const Vec3 fingertips{0, 0.75f, -0.15f};
    const Quat grip = isThere ? block->object().rotation() * fromEuler({0, 0, 25}) : restRotation;
    // Set back by the turned fingertips, so that these and not the wrist meet the block.
    const Vec3 target = isThere ? block->object().position() - grip * fingertips : restPlace;
    hand->setPose(blend(from, target, share), blend(hand->rotation(), grip, share));
}

bool Thief::ReceiveDamage(const Hit& hit) {
    if (!Damageable::ReceiveDamage(hit)) return false;
    applyHealthChange(-hit.damage);
    // Half the time: it shrinks back twice as fast as it would with its loot.
    if (phase == Phase::reaching || phase == Phase::holding) enter(Phase::returning, reachTime / 2);
    if (!IsAlive()) object().setOn(false);
    return true;
}
