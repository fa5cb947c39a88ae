#include "game/bosses/grandma/grandma_helpers.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/collision.h"
#include "engine/render/particle_system.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/story/dialogue/npc_trigger.h"

COMPONENT(GrandmaBullet, Bullet, FIELDS(externalParticles))
COMPONENT(GrandmaCamera, Component, FIELDS(maxTime, curve, focus) CALLS(SetFocus))
COMPONENT(GrandmaCutsceneHitbox, DamageableCharacter,
          FIELDS(bone) CALLS(Force, Anim_FinishedTeleportOutCutscene, Hit_PlaySound))
COMPONENT(GrandmaActivator, BaseLock, FIELDS(triggers, activateList, deactivateList))

// --- GrandmaBullet

void GrandmaBullet::Shoot(Vec3 dir, float power) {
    constexpr float longest = 10;
    Bullet::Shoot(dir, power);
    object().setLocalScale(Vec3(scale));
    // Set with each shot, because a pooled bullet is fired again and needs its full ten seconds
    // every time.
    timedEnd = longest;
}

void GrandmaBullet::onFrame() {
    constexpr float growth = 2, fullSize = 2.4f;
    const float time = Clock::frameTime();
    // Grows by 2 a second up to 1, so from 0 it takes half a second. The size shown is 2.4 times
    // that: 0.5 gives 1.2.
    scale = std::min(scale + growth * time, 1.0f);
    object().setLocalScale(Vec3(scale * fullSize));
    if (!countDown(timedEnd, time)) return;
    if (pooled)
        object().setOn(false);
    else
        object().destroy();
}

void GrandmaBullet::onStep() {
    constexpr float betweenPuffs = 0.15f;
    Bullet::onStep();
    if (!externalParticles) return;
    emitTimer -= Clock::stepTime;
    if (emitTimer > 0) return;
    // All shots may share one particle system, so each bullet keeps its own timer and emits at its
    // own position.
    emitTimer = betweenPuffs;
    externalParticles->emitAt(object().position(), Vec3(0));
}

/// Instead of the base's: so many of them would shake the picture all the time.
void GrandmaBullet::destroyOnWall(const Collision& collision) {
    const ContactPoint& contact = collision.contacts.front();
    // Set back a little against the flight, so that the spark appears in front of the wall and not
    // in it.
    createSpark(contact.point - shootVector * 0.1f, contact.normal, true);
    soundHit("Wall", soundHitEventId);
}

// --- GrandmaCamera

void GrandmaCamera::onStart() { need(*this, cam); }

void GrandmaCamera::onFrame() {
    constexpr float following = 5;
    const float time = Clock::frameTime();
    const bool isThere = focus && focus->isOnInScene();
    // Takes maxTime seconds from 0 to 1 and as long back. When the focus is gone the camera stays
    // where it is and only its strength fades.
    tween = moveTowards(tween, isThere ? 1 : 0, time / maxTime);
    if (isThere)
        object().setPosition(blend(object().position(), focus->position(), following * time));
    cam->strength = curve(tween);
}

// --- GrandmaCutsceneHitbox

void GrandmaCutsceneHitbox::onStart() {
    DamageableCharacter::onStart();
    anim = object().get<Animator>();
    ikControl = object().get<AILookAtIK>();
}

bool GrandmaCutsceneHitbox::ReceiveDamage(const Hit& hit) {
    // Other kinds are refused before the base class sees them, so they neither hurt nor start the
    // clip.
    if (hit.type != DamageType::Standard) return false;
    DamageableCharacter::ReceiveDamage(hit);
    Force();
    return true;
}

void GrandmaCutsceneHitbox::Force() {
    hit = true;
    if (anim) anim->setTrigger("cutscene_hurt");
}

void GrandmaCutsceneHitbox::onFrame() {
    constexpr float lookingAway = 3;  // a second
    DamageableCharacter::onFrame();
    if (!hit || !ikControl) return;
    // Once she is hit, her gaze lets go for good: from a weight of 1 it is down to 0 in a third of
    // a second.
    const float weight = ikControl->masterWeight - lookingAway * Clock::frameTime();
    ikControl->masterWeight = std::max(weight, 0.0f);
    ikControl->SetMasterWeight(ikControl->masterWeight);
}

void GrandmaCutsceneHitbox::Anim_FinishedTeleportOutCutscene() {
    object().setOn(false);
    if (bone) spawn(ragDollPrefab, bone->position());
}

void GrandmaCutsceneHitbox::Hit_PlaySound(std::string_view event) {
    if (!event.empty()) SoundEngine::Event(event, &object());
}

// --- GrandmaActivator

void GrandmaActivator::onStart() {
    need(*this, thisKey);
    if (!thisKey->IsUnlocked()) return;
    setEnabled(false);  // or the check of this first frame would still bring her
    object().destroy();
}

void GrandmaActivator::onStep() {
    if (thisKey->IsUnlocked()) return;
    // Triggers set in the scene take precedence. The children are searched only while the list is
    // empty, so ones that are added later are still found.
    if (triggers.empty())
        for (NPCTrigger* one : object().getAllInChildren<NPCTrigger>()) triggers.push_back(one);
    if (std::any_of(triggers.begin(), triggers.end(),
                    [](const Ref<NPCTrigger>& one) { return one && one->IsTriggered(); }))
        thisKey->Unlock();
}

void GrandmaActivator::doUnlock() {
    for (SceneObject& one : living(activateList)) one.setOn(true);
    for (SceneObject& one : living(deactivateList)) one.setOn(false);
}

void GrandmaActivator::onDisable() {
    // Being switched off while still locked changes nothing, so it can go on waiting later. Only
    // after the unlocking does it remove itself and change the music's state.
    if (thisKey->IsLocked()) return;
    object().destroy();
    SoundEngine::SetState("GrandmaHouseLevelArea", "Start");
}
