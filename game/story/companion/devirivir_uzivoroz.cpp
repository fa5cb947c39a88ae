/*
 * Lets the companion ride on the player's back by night and remark on what the player does. Deeds
 * arrive in hear(), which drops them during the cooldown or picks a remark; ShowText takes texts
 * from outside and keeps one waiting if he can't speak yet. onFrame runs the timers, hands out the
 * waiting text and ends the ride by day. Whether he rides, the cooldown and the order of the
 * damage remarks are static and so carry over to the next instance, while the other counters start
 * afresh with it.
 */
#include "game/story/companion/devirivir_uzivoroz.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/render/drawable.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/platform/achievement_control.h"
#include "game/rooms/light_night.h"
#include "game/story/dialogue/npc_character.h"

COMPONENT(DevirivirUzivoroz, Component,
          FIELDS(playerTentacles, npc, interactText, heavyTransform)
              CALLS(TurnOn, TurnOff, ShowText, PlaySound))
COMPONENT(DevirivirUzivorozTrigger, Component, FIELDS(jeffText, eventToCall))

namespace {

constexpr float timeBetweenRemarks = 5;

/// True the first time, and then every third time.
bool everyThird(int& count) {
    // The count runs 0, 1, 2 and back to 0, so calls one, four and seven give true and those
    // between give false.
    const bool isFirst = count == 0;
    count = (count + 1) % 3;
    return isFirst;
}

void say(const Ref<NPCCharacter>& speaker, std::string_view id) {
    // The id replaces the speaker's first speech entry, so a speaker without entries stays silent.
    if (!speaker || speaker->speech_id.empty()) return;
    speaker->speech_id[0].id = std::string(id);
    speaker->Trigger();
}

Pose localPose(const SceneObject& object) {
    return {object.localPosition(), object.localRotation()};
}

}  // namespace

// --- On and off

void DevirivirUzivoroz::onCreate() {
    instance = this;
    PlayerGlobal::did.join(this, [this](PlayerDeed deed) { hear(deed); });
    // Takes up a ride that came along from another level. TurnOn isn't used for this, as it would
    // start the opening text and the cooldown again.
    show(backpackOn);
    SoundEngine::SetState("Zezeduvud", backpackOn ? "On" : "Off");
}

void DevirivirUzivoroz::onStart() {
    need(*this, npc, playerTentacles);
    normalPose = localPose(object());
    heavyPose = heavyTransform ? localPose(*heavyTransform) : normalPose;
    for (Drawable* one : object().getAllInChildren<Drawable>(true)) squidRenderers.push_back(one);
}

void DevirivirUzivoroz::show(bool on) {
    object().setOn(on);
    playerTentacles->setOn(on);
}

void DevirivirUzivoroz::TurnOn() {
    // A second later onFrame has him open the quest, unless it is done. That text goes past the
    // cooldown, which meanwhile holds back remarks on deeds.
    startTimer = 1;
    cooldown = timeBetweenRemarks;
    SoundEngine::SetState("Zezeduvud", "On");
    backpackOn = true;
    show(true);
    AchievementControl::UnlockAchievement("ach_jeff");
}

void DevirivirUzivoroz::TurnOff() {
    SoundEngine::SetState("Zezeduvud", "Off");
    backpackOn = false;
    ClearText();
    bufferText.clear();
    show(false);
}

void DevirivirUzivoroz::onFrame() {
    const float time = Clock::frameTime();
    if (!LightNight::nightTime) {
        // The ride is ended before the event goes out, so whoever listens finds backpackOn already
        // false.
        TurnOff();
        return sentHome();
    }
    sit();
    shade();
    if (countDown(startTimer, time) && !GameSave::GetSaveData()->IsKeyUnlocked("jeff_quest_done"))
        showText("jeff_quest_start");
    countDown(cooldown, time);
    updateSlam(time);
    // The buffer is emptied as its text is taken, so it is said once. No cooldown follows, as
    // remark() is what starts one.
    if (!bufferText.empty() && canShowText()) showText(std::exchange(bufferText, {}));
}

void DevirivirUzivoroz::sit() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    const Pose& pose = player && player->IsCurrentWeaponHeavy() ? heavyPose : normalPose;
    object().setLocalPosition(pose.position);
    object().setLocalRotation(pose.rotation);
}

/// His arms get darker towards the ground.
void DevirivirUzivoroz::shade() {
    static const ValueName name = "_PlayerY";
    if (!PlayerGlobal::instance) return;
    const float height = PlayerGlobal::instance->object().position().y;
    for (Drawable& one : living(squidRenderers)) one.properties.set(name, height);
}

// --- What he says

bool DevirivirUzivoroz::canShowText() const {
    const bool isSilent = npc && npc->IsFinished();
    logTrace("Jeff: ", isSilent, " cds: ", cooldown);
    return isSilent && cooldown <= 0;
}

void DevirivirUzivoroz::showText(std::string_view id) {
    if (!npc->IsFinished()) return;
    logInfo("Jeff text: ", id);
    say(npc, id);
}

// The cooldown starts even if showText() found him still speaking and said nothing.
void DevirivirUzivoroz::remark(const char* id) {
    showText(id);
    cooldown = timeBetweenRemarks;
}

// There is room for one waiting text: a second that comes before he can speak replaces the first.
void DevirivirUzivoroz::ShowText(std::string_view id) {
    if (canShowText())
        showText(id);
    else
        bufferText = std::string(id);
}

// The loop has no other way out than a finished speaker, so ClearAutoInteract must bring the talk
// to its end in a limited number of calls.
void DevirivirUzivoroz::ClearText() {
    while (npc && !npc->IsFinished()) npc->ClearAutoInteract();
}

void DevirivirUzivoroz::PlaySound(std::string_view id) {
    logInfo("ZEZEDUVUD BACKPACK SOUND: ", id);
    SoundEngine::Event(id, &object());
}

// --- What he remarks upon

void DevirivirUzivoroz::hear(PlayerDeed deed) {
    // Stands before the test of the ride, because interactText gives this answer whether or not
    // the companion is there.
    if (deed == PlayerDeed::keptFromDoor) {
        ClearText();
        say(interactText, "jeff_quest_deny");
    }
    // Deeds dropped here don't count: the one-in-three counters stay as they are, and a first roll
    // during the cooldown leaves doneRoll unset for a later one.
    if (!backpackOn || cooldown > 0) return;
    if (deed == PlayerDeed::fell) takeDamage();
    if (deed == PlayerDeed::wentIntoSewer) enterSewer();
    if (deed == PlayerDeed::slammed) slamTimer = 1;  // it may have gone down into a sewer
    if (deed == PlayerDeed::drowned) drown();
    if (deed == PlayerDeed::rolled && !std::exchange(doneRoll, true)) {
        logInfo("JEFF ROLL");
        remark("jeff_quip_roll");
    }
}

/// All five in their order, then mixed.
void DevirivirUzivoroz::takeDamage() {
    if (dmgIndex >= damageTextIndex.size()) {
        dmgIndex = 0;
        // Swaps a random entry among the first n into the last of those places, with n from 5 down
        // to 2, so each text still comes once a round. The last of one round may also open the
        // next.
        for (int n = int(damageTextIndex.size()); n > 1; --n)
            std::swap(damageTextIndex[std::size_t(chance().range(0, n))],
                      damageTextIndex[std::size_t(n - 1)]);
    }
    remark(text::join("jeff_quip_damage", damageTextIndex[dmgIndex++]).c_str());
}

void DevirivirUzivoroz::drown() {
    if (everyThird(drownCount)) remark("jeff_quip_drown");
    cooldown = timeBetweenRemarks;  // also when he says nothing
}

void DevirivirUzivoroz::enterSewer() {
    if (!everyThird(sewerCount)) return;
    sewerOverride = true;
    cooldown = timeBetweenRemarks;  // nothing else comes before what he says to it
}

void DevirivirUzivoroz::updateSlam(float time) {
    if (!countDown(slamTimer, time)) return;
    // Counted before the choice, so a slam that ends in the sewer remark still uses up its turn
    // among the slams.
    const bool isRemarkable = everyThird(slamCount);
    if (std::exchange(sewerOverride, false))
        remark("jeff_quip_sewer");
    else if (isRemarkable)
        remark("jeff_quip_slam");
    cooldown = timeBetweenRemarks;
}

// --- DevirivirUzivorozTrigger

void DevirivirUzivorozTrigger::onTriggerEnter(Collider& other) {
    if (other.object().tag != "Player" || didTrigger || !DevirivirUzivoroz::backpackOn) return;
    logInfo("JEFF EVENT: ", object().name);
    // Set once he really rides, so passing here without him doesn't use up the trigger; and set
    // before the calls, so that they can't start it twice.
    didTrigger = true;
    eventToCall();
    if (!jeffText.empty() && DevirivirUzivoroz::instance)
        DevirivirUzivoroz::instance->ShowText(jeffText);
}
