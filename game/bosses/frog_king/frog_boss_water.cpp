// What a blow on the frog king's back leads to: a lace snaps, he flies into the water and bursts out of
// it again.
#include "engine/core/living.h"
#include "engine/physics/physics.h"
#include "engine/render/particle_system.h"
#include "game/actors/player_global.h"
#include "game/ai/game_node.h"
#include "game/bosses/frog_king/frog_boss.h"
#include "game/bosses/frog_king/frog_tile.h"
#include "game/core/game_time.h"
#include "game/core/globals.h"
#include "game/core/sound_engine.h"
#include "game/effects/temporary_particles.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/ui/pause/ui_menu_pause_controller.h"
#include "game/world/objects/water/water_area.h"

namespace {

// The blow that brings `phase` to this count ends this stage.
constexpr int laces = 3;
constexpr float deep = 25;  // below the floor

}  // namespace

// `weakSpotId` counts snapped laces, so it picks the next one to go: 0 gives the first, 1 the
// second, anything higher the third. After snapLace() the same call means another lace.
std::vector<Ref<Drawable>>& FrogBoss::lace() {
    return weakSpotId <= 0 ? weakSpot1 : weakSpotId == 1 ? weakSpot2 : weakSpot3;
}

std::vector<Ref<ParticleSystem>>& FrogBoss::laceParticles() {
    return weakSpotId <= 0 ? particleWeak1 : weakSpotId == 1 ? particleWeak2 : particleWeak3;
}

void FrogBoss::shineWeakspot() {
    constexpr float time = 0.8f, runs = 3;
    showShine(shine);
    // A cycle lasts 2.4 seconds: the light runs for 0.8 and then rests for 1.6, because showShine
    // clamps everything past 1.
    shine = std::fmod(shine + Clock::frameTime() / time, runs);
}

/// From 0 to 1 the light runs across them, one a little ahead of the other.
void FrogBoss::showShine(float offset) {
    static const ValueName shineOffset = "_ShineOffset";
    const auto show = [&](const std::vector<Ref<Drawable>>& lace, float ahead) {
        // At an offset of 0.5 the three laces get 0.7, 0.9 and 0.5.
        for (Drawable& one : living(lace))
            one.properties.set(shineOffset, std::min(offset + ahead, 1.0f));
    };
    show(weakSpot1, 0.2f);
    show(weakSpot2, 0.4f);
    show(weakSpot3, 0);
}

void FrogBoss::WeakspotHit() {
    static const ValueName colour = "_Color";
    constexpr int hopsAfter[] = {3, 5, 8};
    constexpr float glow = 0.04f;  // laces are thicker than the lines for which the colour is made
    // Neither before the fight nor a second time while a lace snaps.
    if (!started || state == PogoHop || state == FlungSlowly || state == Flung) return;
    logInfo(" FROG HIT");
    trigger("hit");
    // Rearms runSlowMotion, which snaps one lace per blow.
    popped = false;
    sound("SwampKingWeakSpotHit");
    for (Drawable& one : living(lace())) {
        if (!Globals::instance) continue;
        one.setMaterial(Globals::instance->glowMaterial);
        one.properties.set(colour, Globals::instance->pink * glow);
    }
    const Vec3 here = object().position(), ahead = object().forward();
    spawn(weakspotBreakPrefab, here - ahead * 2.0f + axis::up * 4.0f, lookAlong(-ahead));
    slowTimer = 0;
    // Read before `phase` goes up: the first blow takes entry 0, which is 3, so his next row has
    // four hops. The clamp keeps the index inside the table.
    maxPogoJumps = hopsAfter[std::min(phase, laces - 1)];
    if (++phase == laces) SoundEngine::SetState("SwampKingPhase", "LastHit");
    // Arms fling(), which does nothing while the tween is at 1. Start and goal are fixed now, so
    // later turns don't bend the flight.
    submergeTween = 0;
    submergeStartPos = here;
    submergePos = getSubmergePosition();
    SetState(FlungSlowly);
    rumbleFrom(object().position(), 0.8f, 0.5f, rumbleRange);
}

/// Where he meets water ahead of him, but below the floor.
Vec3 FrogBoss::getSubmergePosition() const {
    constexpr int steps = 120;
    constexpr float step = 2.5f, down = 20, beyond = 5, otherwise = 10;
    logInfo("Try get submerge pos: ");
    const Vec3 here = object().position(), ahead = object().forward();
    Vec3 target = here + ahead * otherwise;
    // Probes straight down every 2.5 units, from his own place to 297.5 ahead, and takes the first
    // spot where the ray meets water. Where it meets something else or nothing, the search goes
    // on; if all fail, the goal stays 10 units ahead.
    for (int i = 0; i < steps; ++i) {
        const Vec3 above = here + axis::up + ahead * (step * float(i));
        const auto hit = physics::ray(above, -axis::up, down);
        if (!hit || hit->collider->object().layer() != layers::find("Water")) continue;
        logInfo("SUBMERGE POINT: ", hit->point);
        target = hit->point + ahead * beyond;
        break;
    }
    if (!floorCentre) return target - axis::up * deep;
    const Vec3 centre = floorCentre->position();
    // Keeps him under the floor's square: with its centre at x = 100 and a size of 40, a goal at x
    // = 130 becomes 120. The height comes from the floor, not from the water that was hit.
    const float half = floorSize / 2;
    return {std::clamp(target.x, centre.x - half, centre.x + half), centre.y - deep,
            std::clamp(target.z, centre.z - half, centre.z + half)};
}

void FrogBoss::runSlowMotion() {
    constexpr float snapsAfter = 0.7f, over = 1;
    const UIMenuPauseController* menu = UIMenuPauseController::instance.get();
    // Unscaled time runs on in the pause menu, so the timer has to be held here. It must be
    // unscaled, or the slowdown would stretch its own length.
    if (!menu || !menu->paused) {
        GameTime::Slow(*this, timeSlowdown(slowTimer));
        slowTimer += Clock::unscaledFrameTime();
    }
    ScreenShake::StopShake();
    // The struck lace glows for 0.7 real seconds and then vanishes; at 1 second SetState gives the
    // game its pace back.
    if (slowTimer >= snapsAfter && !std::exchange(popped, true)) snapLace();
    if (slowTimer >= over) SetState(Flung);
}

void FrogBoss::snapLace() {
    sound("SwampKingLaceSnap");
    for (Drawable& one : living(lace())) one.setEnabled(false);
    // Last, because lace() depends on it and would otherwise hide the next lace.
    ++weakSpotId;
}

void FrogBoss::fling() {
    constexpr float height = 15;
    if (submergeTween >= 1) return;
    submergeTween = std::min(submergeTween + Clock::frameTime(), 1.0f);
    // A way along the line to the goal plus a separate arc of up to 15 units times its curve. It
    // takes one second of game time, so it is slower to the eye during the slow motion.
    object().setPosition(submergeStartPos +
                         (submergePos - submergeStartPos) * stunnedDistanceCurve(submergeTween) +
                         axis::up * height * stunnedJumpCurve(submergeTween));
    if (submergeTween == 1) goUnder();
}

void FrogBoss::goUnder() {
    // `phase` already includes this blow: after 1 or 2 he swims, after 3 the second stage is
    // switched on and he is removed.
    if (phase < laces) return void(SetState(AIState::Swim));
    fattyContainer->setOn(true);
    object().destroy();
}

void FrogBoss::splash() {
    constexpr float aboveWater = 1;
    if (std::exchange(didSplash, true)) return;
    const SceneObject* water =
        WaterArea::waterKillPlane ? &WaterArea::waterKillPlane->object() : nullptr;
    Vec3 place = object().position() + object().forward();
    // Without a water plane the splash stays at his own height.
    if (water) place.y = water->position().y + aboveWater;
    const auto drops =
        spawn(splashPrefab, place, turnAbout(axis::up, chance().range(0.0f, 360.0f)));
    if (drops) {
        drops->setLocalScale(drops->localScale() * chance().range(0.9f, 1.1f));
        auto* particles = drops->get<ParticleSystem>();
        if (particles && water) particles->collisionPlanes = {&WaterArea::waterKillPlane->object()};
    }
    sound("SwampKingSubmerge");
    logInfo("SPLASH DOWN");
}

// --- Out of the water

void FrogBoss::swim() {
    // Both timers were set on entering Swim; this one runs out first, so he is in place below the
    // tile before he leaps.
    if (timer <= 0) startUnderwater();
    if (countDown(tileTimer, Clock::frameTime())) SetState(PrepSmash);
}

/// The tile below the player bursts, and he comes after it.
void FrogBoss::startUnderwater() {
    constexpr float around = 12, below = 5, under = 20, dripTime = 4, notAgain = 0.9f;
    // Longer than the 0.4 seconds left until the leap, so one dive normally picks one tile. It is
    // set before the early returns, so a failed search isn't repeated every frame.
    timer = notAgain;
    dripParticles->Emit(dripTime);
    if (!PlayerGlobal::instance) return;
    const Vec3 there = GameNode::GrabClosestPosition(playerPosition(), around);
    // From below the floor upwards, to meet the tile's underside rather than the player standing
    // on it.
    const auto hit = physics::ray(there - axis::up * below, axis::up, physics::endless,
                                  LayerMask::of({"World"}));
    FrogTile* tile = hit ? hit->collider->object().get<FrogTile>() : nullptr;
    if (!tile) return;
    logInfo("HIT A TILE");
    tile->PrepForExplode(1);
    // The leap is planned from here, so its way includes the climb out of the water. Without a
    // tile he leaps from where he sank.
    object().setPosition(tile->object().position() - axis::up * under);
}

void FrogBoss::Anim_StartSmash() {
    logInfo("POGO SMASH");
    object().setLayer("Corpses");
    // Before the state changes, so that followHop finds a fresh timer and start. PrepSmash left
    // the count at 0; it becomes 1 here, which makes him face along his leap.
    planHop();
    SetState(SmashLeap);
    rumbleFrom(object().position(), 0.8f, 0.5f, rumbleRange);
}
