/*
 * Works the boss's tentacles. The control tells them together to dig in or let go, and one after
 * another to slam; each tentacle hands this to its animator and reports itself rooted only on
 * RootImpact(). While rooted, its tip is pinned in the world and the boss can rise away from it,
 * which is what makes it open to injury. Its segments pass on every hit, so it is injured as a
 * whole.
 */
#include "game/bosses/flower_boss/vine_tentacle.h"

#include "engine/animation/animator.h"
#include "engine/animation/ik.h"
#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(VineTentacle, Component,
          FIELDS(startSegment, injuredMaterial, anchor)
              CALLS(StartAttack, StartRoot, EndRoot, GetInjured, UnInjure, Generate, RootImpact,
                    VineSlamImpact, GentleSwing))
COMPONENT(TentacleSegment, Damageable, FIELDS(parentTentacle))
COMPONENT(VineTentacleControl, Component,
          FIELDS(vines, timeBetweenSlams)
              CALLS(StartSlams, EndSlams, StartRooting, EndRooting, HealVines, IncRootCount))

// --- VineTentacle

void VineTentacle::onStart() {
    need(*this, anchor, mRend, anim, grip);
    // Kept from the start, because onFrame() later moves the anchor about.
    digPlace = anchor->localPosition();
    if (!mRend->materials.all.empty()) baseMaterial = mRend->materials.all.front();
}

void VineTentacle::trigger(std::string_view name) { anim->setTrigger(name); }

void VineTentacle::sound(std::string_view name) { SoundEngine::Event(name, &object()); }

void VineTentacle::StartAttack() {
    sound("PlantVineSlamPrep");
    trigger("attack");
}

void VineTentacle::StartRoot() {
    anim->clearTrigger("endroot");  // told in the same frame, it would come afterwards
    trigger("root");
}

void VineTentacle::EndRoot() {
    trigger("endroot");
    isRooted = false;
}

// Being rooted begins here and not in StartRoot(), so the boss waits until the tip has really
// struck.
void VineTentacle::RootImpact() {
    ScreenShake::ShakeXY(5, 20, 20, 0);
    // Taken from the resting place, since the anchor itself may still lie where it was last
    // pinned.
    rootPlace = object().pointToWorld(digPlace);
    isRooted = true;
}

void VineTentacle::VineSlamImpact() {
    sound("PlantVineSlamHit");
    ScreenShake::ShakeXY(5, 20, 12, 0);
}

void VineTentacle::GentleSwing() { sound("PlantVineMovement"); }

void VineTentacle::onStep() {
    // An injury lasts only as long as the grip, so each new hang starts with whole vines.
    if (injured && !isRooted) UnInjure();
}

/// Dug in, its tip stays where it is, wherever the boss goes.
void VineTentacle::onFrame() {
    constexpr float letGo = 5;  // a second
    grip->target = anchor;
    // Takes hold at once, but lets go over a fifth of a second so that the tip does not jump.
    grip->weight = isRooted ? 1 : moveTowards(grip->weight, 0, letGo * Clock::frameTime());
    // Set anew each frame, because the anchor is carried along with the boss. It stays pinned
    // while the grip fades.
    if (grip->weight > 0) anchor->setPosition(rootPlace);
    anim->setFloat("height", height());
}

float VineTentacle::height() const { return object().position().y - rootPlace.y; }

/// Only once he hangs on it: while he stands between them, one stroke meets all of them.
void VineTentacle::GetInjured() {
    constexpr float stretched = 5;
    // The height is tested first, so a stroke that comes too early leaves no mark. With the
    // tentacle 3 above its hold nothing happens; at 6 it is injured, and further strokes then
    // change nothing.
    if (height() < stretched || std::exchange(injured, true)) return;
    mRend->materials = injuredMaterial;
    sound("PlantLegHit");
}

void VineTentacle::UnInjure() {
    injured = false;
    mRend->materials = baseMaterial;
}

// Walks down the chain of first children and gives each link a segment and a collider. Old ones
// are removed first, so it can be run again.
void VineTentacle::Generate() {
    constexpr int longest = 31;
    constexpr float length = 2;
    SceneObject* link = startSegment.get();
    for (int i = 0; link && i < longest; ++i, link = link->child(0)) {
        if (auto* old = link->get<TentacleSegment>()) old->destroy();
        if (auto* old = link->get<Collider>()) old->destroy();
        // Set while it is added, because the segment's onStart() needs its tentacle.
        link->add<TentacleSegment>([this](TentacleSegment& it) { it.parentTentacle = this; });
        link->add<CapsuleCollider>([](CapsuleCollider& it) {
            it.isTrigger = true;
            it.height = length;
            it.axis = CapsuleAxis::z;
        });
    }
}

// --- TentacleSegment

void TentacleSegment::onStart() {
    Damageable::onStart();
    need(*this, parentTentacle);
    homingTarget = false;
}

bool TentacleSegment::ReceiveDamage(const Hit&) {
    logInfo("HIT TENTACLE");
    parentTentacle->GetInjured();
    // Reported as received even when the tentacle takes no injury from it.
    return true;
}

// --- VineTentacleControl

void VineTentacleControl::onStart() {
    // One wait for each vine, at the same index; onStep() relies on that when it switches them on
    // at uneven moments.
    for (std::size_t i = 0; i < vines.size(); ++i) waitValues.push_back(chance().range(0.1f, 1.0f));
}

void VineTentacleControl::onStep() {
    countDown(timer, Clock::stepTime);
    for (std::size_t i = 0; i < waitValues.size(); ++i)
        if (countDown(waitValues[i], Clock::stepTime) && vines[i]) vines[i]->object().setOn(true);
    if (state == State::Slamming && timer <= 0) slam();
}

void VineTentacleControl::slam() {
    timer = timeBetweenSlams;
    if (vines.empty()) return;
    // A vine that is gone still uses up its turn, so the rhythm stays the same.
    if (const Ref<VineTentacle>& vine = vines[slamIndex]) vine->StartAttack();
    slamIndex = (slamIndex + 1) % vines.size();
}

void VineTentacleControl::StartRooting() {
    // settle() calls this every step; without the check the digging would start over each time.
    if (state == State::Rooting) return;
    logInfo("STart Rooting vines");
    SoundEngine::Event("PlantVineDig", &object());
    timer = 3;
    rootCount = 0;
    state = State::Rooting;
    for (VineTentacle& vine : living(vines)) vine.StartRoot();
}

void VineTentacleControl::EndRooting() {
    state = State::Idle;  // or they would never dig themselves in again
    for (VineTentacle& vine : living(vines)) vine.EndRoot();
}

void VineTentacleControl::HealVines() {
    for (VineTentacle& vine : living(vines)) vine.UnInjure();
}

int VineTentacleControl::GetRootCount() const {
    // Counted from the vines themselves, so one that has let go or is gone drops out at once.
    return int(std::count_if(vines.begin(), vines.end(),
                             [](const Ref<VineTentacle>& one) { return one && one->IsRooted(); }));
}

// As injuries heal on letting go, all of them have to be struck during the same hang.
bool VineTentacleControl::AllInjured() const {
    return std::all_of(vines.begin(), vines.end(),
                       [](const Ref<VineTentacle>& one) { return one && one->IsInjured(); });
}
