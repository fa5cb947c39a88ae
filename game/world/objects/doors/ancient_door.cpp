/*
 * Opens a door by day when both its lock and its flag allow it. By night everything waits: onStart
 * skips wake, and the first step of day makes up for it. A door whose flag is set by then is put
 * straight into its open pose; otherwise onStep watches for both conditions and calls open. The
 * checkers on either side switch the front and back colliders through SetBehind.
 */
#include "game/world/objects/doors/ancient_door.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/places/button_prompt_area.h"
#include "game/rooms/light_night.h"
#include "game/story/companion/devirivir_uzivoroz.h"

COMPONENT(OpeningDoor, BaseLock,
          FIELDS(hingeAnim, doorAnim, openKeyId, unlockKeyId, waitsForDayId, frontTrigger,
                 backCollider, prompt, lightkeys, stringKeys) CALLS(open, SetBehind, updateLights))
COMPONENT(BehindChecker, Component, FIELDS(target, behind))

/// An empty id counts as unlocked.
bool OpeningDoor::mayOpen() const { return GameSave::GetSaveData()->IsKeyUnlocked(openKeyId); }

void OpeningDoor::onStart() {
    logInfo("Ancient door should be forced open: ", mayOpen() ? "True" : "False");
    if (hingeAnim) hingeAnim->keepStateWhenOff = true;
    if (!LightNight::nightTime) wake();
}

void OpeningDoor::wake() {
    isAwake = true;
    // Day may have come elsewhere.
    if (!waitsForDayId.empty()) GameSave::GetSaveData()->SetKeyState(waitsForDayId, false);
    // Only the flag is asked here, not the lock. The door takes its open pose without the opening
    // clip or sound.
    if (mayOpen()) {
        if (hingeAnim) {
            hingeAnim->play("OPENED");
            hingeAnim->setBool("force_open", true);
        }
        // Has to come before SetBehind, which lets the player through only if the door is already
        // open.
        opened = true;
        SetBehind(false);
    }
    letThrough();
}

/// Nobody takes the companion along.
void OpeningDoor::letThrough() const {
    if (prompt && opened) prompt->object().setOn(false);
    // Worked out only when called: on waking, on opening, and when the player comes back to the
    // front. A change of the backpack in between has no effect until then.
    if (frontTrigger) frontTrigger->setEnabled(opened && !DevirivirUzivoroz::backpackOn);
}

void OpeningDoor::Unlock(bool force) {
    // The flags are written on the first unlocking only, before the base class is called.
    if (!unlocked) {
        const std::shared_ptr<GameSave> save = GameSave::GetSaveData();
        save->SetKeyState("shop_prompted", true);
        if (!unlockKeyId.empty()) save->SetKeyState(unlockKeyId, true);
    }
    BaseLock::Unlock(force);
}

void OpeningDoor::onStep() {
    if (opened) return;
    const bool isNight = LightNight::nightTime;
    // Rewritten every step while the door is shut: true at night with the lock open, false again
    // as soon as it is day.
    if (!waitsForDayId.empty())
        GameSave::GetSaveData()->SetKeyState(waitsForDayId, isNight && unlocked);
    if (isNight) return;
    if (!isAwake) wake();
    // The exchange lets the glow sound play once, on the first step of day. If wake has just
    // opened the door, the call to open below returns at once.
    if (std::exchange(playStartSound, false)) SoundEngine::Event("AncientDoorBaseGlow", &object());
    if (unlocked && mayOpen()) open();
}

void OpeningDoor::open() {
    if (opened) return;
    SoundEngine::Event("AncientDoorOpen", &object());
    for (Animator& anim : living({hingeAnim, doorAnim})) anim.play("OPEN");
    opened = true;
    SetBehind(false);
}

void OpeningDoor::SetBehind(bool behind) {
    // While the player is behind, the way through is off and the back collider on. Coming to the
    // front of a shut door leaves the front trigger as it was.
    if (behind && frontTrigger) frontTrigger->setEnabled(false);
    if (!behind && opened) letThrough();
    if (backCollider) backCollider->setEnabled(behind);
}

void OpeningDoor::updateLights() {
    constexpr int enough = 4, all = 5;
    if (keyCount <= enough) {
        const std::shared_ptr<GameSave> save = GameSave::GetSaveData();
        keyCount = int(std::ranges::count_if(
            stringKeys, [&](const SaveKey& id) { return save->IsKeyUnlocked(id); }));
        // Four flags count as all five, so the last light comes on together with the fourth. From
        // then on keyCount is above enough and the flags are not counted again.
        if (keyCount >= enough) keyCount = all;
    }
    // The smaller number guards against a list shorter than keyCount. Lights from earlier calls
    // are unlocked again each time.
    for (int i = 0; i < std::min(keyCount, int(lightkeys.size())); ++i)
        if (lightkeys[std::size_t(i)]) lightkeys[std::size_t(i)]->Unlock();
}

void BehindChecker::onTriggerEnter(Collider&) {
    if (target) target->SetBehind(behind);
}
