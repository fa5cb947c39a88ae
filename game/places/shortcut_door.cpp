/*
 * Runs a door from locked outline to usable passage, and the player's walk into and out of it. Two
 * flags carry the state: unlocked is set at once when he works it, slammed when it has landed, and
 * open follows later. onStart puts the door into the state the save gives and then receives a
 * player who stands near. After that onFrame moves the look, onStep moves the player, and the
 * clips call back through the Anim methods. Each pause of the input taken here has to be released
 * with the same door as its owner.
 */
#include "game/places/shortcut_door.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/player_global.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/scripts/text_slammer.h"
#include "game/core/sound_engine.h"
#include "game/effects/movers.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/places/button_prompt_area.h"
#include "game/places/door_trigger.h"
#include "game/places/game_scene_manager.h"
#include "game/places/spawning.h"
#include "game/rooms/game_room.h"

COMPONENT(ShortcutDoor, ButtonTarget,
          FIELDS(keyId, hubDoor, startOpen, oneWay, automated, canSaveGameState, canRespawnHere,
                 canOpenDoorKey, unlockPrompt, openPrompt, walkStartPos, walkEnd, playerWalkEmerge,
                 stopCollider, doorMeshes, keyholeMesh, interals, shadowCaster, shadowCasterBlocker,
                 dofFixer, mask, rimRend, externalLight, lockMaterialQueue, maxGlow, unlockMaxTime,
                 glowFadeTime, flashColor, activateSoundEvent, enterSoundEvent)
              CALLS(StartOpen, Close, CancelEmerge, dissolveRim, Anim_DoorOpen, Anim_DoorClosed,
                    Anim_DoorDropSlam))

namespace {

constexpr float emergeTime = 1;  // seconds

// Switches the whole object, also when the reference is to a component; enable below switches the
// component alone.
template <class T>
void show(const Ref<T>& part, bool on) {
    if (!part) return;
    if constexpr (std::is_same_v<T, SceneObject>)
        part->setOn(on);
    else
        part->object().setOn(on);
}

template <class T>
void enable(const Ref<T>& part, bool on) {
    if (part) part->setEnabled(on);
}

// Without a player the distance is infinite, so tests for nearness fail and tests for being far
// away succeed.
float distanceToPlayer(const SceneObject& from) {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    return player ? distance(from.position(), player->object().position()) : INFINITY;
}

void walkPlayer(const Ref<SceneObject>& to, Vec3 lookAt, float speed) {
    if (to && PlayerGlobal::instance)
        PlayerGlobal::instance->Cutscene_MoveTo(to->position(), lookAt, speed);
}

}  // namespace

// --- The level comes alive

/// Rooms ask for the respawn door before the first start hook.
void ShortcutDoor::onCreate() {
    // Both are set together for a door unlocked earlier, since unlocked without slammed means that
    // it is still taking shape or dropping.
    unlocked = slammed = IsUnlockedImmediate();
    // Entering the room makes its door the spawn point again, but a locked door is passed over.
    GameRoom::entering.join(this, [this](const GameRoom& room) {
        if (room.shortcutDoor == this && IsUnlocked()) SetAsRespawnDoor();
    });
}

bool ShortcutDoor::IsUnlockedImmediate() const {
    return !keyId.empty() && GameSave::GetSaveData()->IsKeyUnlocked(keyId);
}

/// Death and a new start lead back here.
ArrivalPlace::Claim ShortcutDoor::claim(const Arrival& arrival) const {
    const std::string spawnId = GameSave::GetSaveData()->GetSpawnID();
    logInfo("CURRENT SPAWN ID: ", arrival.spawnId);
    logInfo("Spawn here? keyId: ", keyId, " GameSave.currentSave.GetSpawnID(): ", spawnId,
            " DoorTrigger.spawnedAtDoor: ", DoorTrigger::spawnedAtDoor);
    // The empty key is ruled out first, or a door without one would match a save without a spawn
    // id.
    const bool isSaved = !keyId.empty() && keyId == spawnId && !DoorTrigger::spawnedAtDoor;
    return isSaved ? Claim::savedDoor : Claim::none;
}

// This only moves him; onStart later finds him near and lets him walk out.
void ShortcutDoor::takeIn(const Arrival&) { spawning::putPlayerAt(object()); }

void ShortcutDoor::onStart() {
    // The parts come first because the standing states use them. The player is received after
    // those states, since his welcome changes the prompts, the collider and the clip they have
    // set.
    findParts();
    if (unlocked)
        standUnlocked();
    else
        standLocked();
    receivePlayer();
    if (startOpen) standOpen();
    if (open || unlocked) show(externalLight, true);
}

void ShortcutDoor::findParts() {
    anim = object().getInChildren<Animator>(true);
    doorTrigger = object().getInChildren<DoorTrigger>(true);
    keyHolePulse = object().getInChildren<Pulser>(true);
    theLight = object().getInChildren<Light>(true);
    if (shadowCaster)
        for (MeshRenderer* mesh : shadowCaster->getAllInChildren<MeshRenderer>(true))
            shadowMeshes.push_back(mesh);
    if (anim) anim->keepStateWhenOff = true;
    // The scene's intensity is kept as the goal and the light starts dark, so that updateLight can
    // bring it up.
    if (theLight) maxLightIntensity = std::exchange(theLight->intensity, 0.0f);
    enable(theLight, false);
}

namespace {

constexpr int shutOrder = 2000, openOrder = 3005;  // open it is drawn over what shines inside

}  // namespace

void ShortcutDoor::standLocked() {
    logInfo("LOAD SHORTCUT DOOR");
    materialQueue(shutOrder);
    setDissolve(1);
    setGlowValue(1);
    letThrough(false);
    show(openPrompt, false);
    show(mask, false);
    enable(stopCollider, true);
    // A door with a locked material queue counts as unlocked from here on, but in memory only: its
    // key is not written to the save. A hub door does not take this way and stays locked.
    if (!lockMaterialQueue || hubDoor) return;
    unlocked = slammed = true;
    showFloored();
    show(unlockPrompt, false);
}

void ShortcutDoor::standUnlocked() {
    logInfo("LOAD SHORTCUT DOOR");
    materialQueue(shutOrder);
    if (hubDoor) GameSave::GetSaveData()->SetKeyState(keyId + "_hub", true);
    showFloored();
    letThrough(false);
    show(mask, false);
    enable(stopCollider, true);
    show(dofFixer, true);
    show(unlockPrompt, false);
    show(openPrompt, offersToOpen());
}

void ShortcutDoor::showFloored() {
    // With the tweens at their ends takeShape has nothing to do, so a door that already stands
    // here does not drop again.
    unlockTween = 1;
    glowTween = 0;
    setGlowValue(0);
    setDissolve(0);
    enable(keyholeMesh, false);
    enable(keyHolePulse, false);
    if (anim) anim->play("FLOORED");
}

// --- The player arrives

void ShortcutDoor::receivePlayer() {
    constexpr float near = 4;
    // Nearness alone tells that he arrives here, however he was placed.
    const float away = distanceToPlayer(object());
    if (PlayerGlobal::instance)
        logInfo("DOOR PDIST: ", away, " from: ", object().name,
                " pPos: ", PlayerGlobal::instance->object().position());
    if (away < near) {
        // A locked hub door comes before the test for automation, so it drops for him even when it
        // is automated. An automated door otherwise gives no welcome and only saves.
        if (hubDoor && !unlocked)
            dropBeforePlayer();
        else if (!automated)
            welcomePlayer();
        if (canSaveGameState) GameSave::SaveGameState();
    } else if (hubDoor && !unlocked) {
        object().setOn(false);
    }
}

/// His first arrival at this door of the hub: it drops into its place, then he comes out of it.
void ShortcutDoor::dropBeforePlayer() {
    logInfo("SPAWNING HERE HUB: ", object().name);
    PlayerGlobal::instance->HealToFull();
    // The door is still locked here, so this takes the unlocking branch, which also writes the
    // spawn point and the key.
    Trigger();
    enable(stopCollider, false);  // he stands in the doorway
    // Anim_DoorDropSlam uses this flag up, and then shows the player and starts his walk out. The
    // pause below lasts until that walk ends.
    hubSlam = true;
    PlayerGlobal::instance->ShowMesh(false);
    PlayerGlobal::instance->PauseInput_Cutscene(*this);
    GameSave::GetSaveData()->SetKeyState(keyId + "_hub", true);
}

void ShortcutDoor::welcomePlayer() {
    if (hubDoor) {
        logInfo("Hub spawn, heal player");
        PlayerGlobal::instance->HealToFull();
    }
    logInfo("SPAWNING HERE: ", object().name);
    // Coming out of a door unlocks it for this visit even if the save does not hold its key.
    unlocked = true;
    startOpened();
    show(mask, true);
}

void ShortcutDoor::startOpened() {
    constexpr int stepsToExitSound = 3;
    if (canRespawnHere) writeSpawnPoint();
    showOpened();
    // CancelEmerge may have been called before this point; then he neither walks nor is heard.
    if (!cancelEmerge) {
        emerge();
        playDelayedExitDoorSound = stepsToExitSound;
    }
}

void ShortcutDoor::StartOpen() {
    // The light begins at full strength, but unless the door counts as open updateLight takes 4
    // off it per second: from 8 it is dark after two seconds.
    if (theLight) theLight->intensity = maxLightIntensity;
    enable(theLight, true);
    rimDissolve = 1;
    show(dofFixer, true);
    showOpened();
    emerge();
    SoundEngine::Event("ShortCutDoorExit", &object());
}

void ShortcutDoor::showOpened() {
    if (anim) {
        anim->setBool("open", false);
        anim->play("OPEN");
    }
    Anim_DoorOpen();
    // Anim_DoorOpen has just cleared the doorway, which the walk out needs.
    hidePrompts();
    enable(keyHolePulse, false);
}

void ShortcutDoor::emerge() {
    emergeTimer = emergeTime;
    if (PlayerGlobal::instance) PlayerGlobal::instance->PauseInput_Cutscene(*this);
}

void ShortcutDoor::CancelEmerge() {
    logInfo("Cancel emerge sound");
    emergeTimer = 0;
    // This holds for good, so a later startOpened does not start the walk either, while StartOpen
    // still does.
    cancelEmerge = true;
    playDelayedExitDoorSound = 0;
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput_Cutscene(*this);
}

void ShortcutDoor::SetThisDoorAsSaveSpawn() {
    logInfo("Default door was written as respawn location by an override door");
    // Unlike SetAsRespawnDoor this writes the point even when canRespawnHere is off.
    writeSpawnPoint();
    spawning::putPlayerAt(object());  // where it finds him at its start
}

void ShortcutDoor::SetAsRespawnDoor() {
    if (canRespawnHere) writeSpawnPoint();
}

void ShortcutDoor::writeSpawnPoint() {
    GameSave::GetSaveData()->SetSpawnPoint(GameSceneManager::currentScene, keyId);
}

// --- The player works it

void ShortcutDoor::Trigger() {
    show(mask, true);
    logInfo("DOOR: Trigger()");
    // The first use unlocks and a later one opens. While the door's text is still running, or the
    // door is open already, a use only saves and leaves the prompts as they are.
    if (!unlocked) {
        unlock();
    } else if (PlayerGlobal::carriesCompanion) {
        // The early return keeps the prompts and saves nothing.
        return PlayerGlobal::did(PlayerDeed::keptFromDoor);
    } else if (!open && (!tSlam || tSlam->IsFinished())) {
        openUp();
    } else {
        if (canSaveGameState) GameSave::SaveGameState();
        return;
    }
    hidePrompts();
    if (canSaveGameState) GameSave::SaveGameState();
}

void ShortcutDoor::unlock() {
    logInfo("DOOR: Start Slam");
    enable(keyHolePulse, false);
    unlocked = true;
    // A door without a key is unlocked until the level closes, with no sound and no entry in the
    // save.
    if (!keyId.empty()) {
        writeSpawnPoint();
        GameSave::GetSaveData()->SetKeyState(keyId, true);
        SoundEngine::Event(activateSoundEvent, &object());
    }
    // The reference is filled only here, so a door unlocked on an earlier visit has no text for
    // Trigger to wait for.
    tSlam = object().getInChildren<TextSlammer>();
    if (tSlam) tSlam->StartSlam();
}

void ShortcutDoor::openUp() {
    ButtonTarget::Trigger();
    SoundEngine::Event(enterSoundEvent, &object());
    letThrough(true);
    open = true;
    enable(stopCollider, false);
    // The way is free by now. What follows takes over the player, which an automated door does not
    // do.
    if (automated) return;
    if (PlayerGlobal::instance) PlayerGlobal::instance->PauseInput_Cutscene(*this);
    usingDoor = true;
    if (canRespawnHere) writeSpawnPoint();
}

void ShortcutDoor::standOpen() {
    letThrough(true);
    if (theLight) theLight->intensity = maxLightIntensity;
    enable(theLight, true);
    // It counts as opened like one he worked himself, so onStep shuts it once he is more than 10
    // away, unless it is automated.
    unlocked = open = true;
    show(mask, true);
    show(dofFixer, true);
}

void ShortcutDoor::resetAndClose() {
    logInfo("Reset and close");
    // The pause from openUp is normally still held here; without this he could not move again.
    if (usingDoor && PlayerGlobal::instance)  // who has rolled into a pit meanwhile
        PlayerGlobal::instance->UnPauseInput_Cutscene(*this);
    letThrough(false);
    enable(stopCollider, true);
    // The walk's flags and timers go back together, so that the next use begins with the way to
    // the start point.
    open = usingDoor = hitStartPoint = false;
    openTimer = walkTimer = 0;
    Reset();
}

void ShortcutDoor::letThrough(bool on) {
    // The trigger and the clip change together, so the door looks open when it lets him through.
    if (doorTrigger) on ? doorTrigger->Open() : doorTrigger->Close();
    if (anim) anim->setBool("open", on);
}

bool ShortcutDoor::canBeOpened() const {
    return !canOpenDoorKey || canOpenDoorKey->IsUnlocked(true);
}

bool ShortcutDoor::offersToOpen() const { return !oneWay && !automated && canBeOpened(); }

void ShortcutDoor::hidePrompts() {
    show(unlockPrompt, false);
    show(openPrompt, false);
}

// --- Its clips

void ShortcutDoor::Anim_DoorOpen() {
    materialQueue(openOrder);
    show(interals, true);
    enable(stopCollider, false);
}

void ShortcutDoor::Anim_DoorClosed() {
    materialQueue(shutOrder);
    show(interals, false);
    if (!lockMaterialQueue && !oneWay && canBeOpened()) {
        if (!automated) show(openPrompt, true);
        enable(stopCollider, true);
    }
    show(mask, true);
}

void ShortcutDoor::Anim_DoorDropSlam() {
    logInfo("SLAM DOOR");
    slammed = true;
    show(externalLight, true);
    enable(stopCollider, true);
    enable(keyholeMesh, false);
    hidePrompts();
    show(dofFixer, true);
    feelSlam();
    // The flag is cleared as it is read, so a later slam brings nobody out.
    if (!std::exchange(hubSlam, false)) return;
    // This has to follow the collider's switching on above, because it clears the doorway again
    // for him.
    startOpened();
    if (PlayerGlobal::instance) PlayerGlobal::instance->ShowMesh(true);
}

void ShortcutDoor::feelSlam() {
    SoundEngine::Event("ShortCutDoorSlam", &object());
    ScreenShake::ShakeXY(4, 12, 10, 0);
    rumbleFrom(object().position(), 0.5f, 0.1f, 50);
    if (!ScreenFade::instance) return;
    ScreenFade::instance->SetColor(flashColor, false);
    ScreenFade::instance->FadeIn(1, true);
}

// --- How it looks

void ShortcutDoor::onFrame() {
    const float time = Clock::frameTime();
    if (unlocked) takeShape(time);
    if (unlocked && slammed) {
        // Asked anew on each frame, so the prompt appears as soon as canOpenDoorKey allows it. For
        // the same reason hiding it elsewhere does not last once the door has slammed.
        if (offersToOpen()) show(openPrompt, true);
        show(externalLight, true);
    }
    updateLight(time);
}

void ShortcutDoor::takeShape(float time) {
    if (unlockTween < 1) {
        // With the default half second a frame of 0.1 seconds adds 0.2. The cap makes the end
        // exactly 1, so the comparison below is reliable and drop is called once.
        unlockTween = std::min(unlockTween + time / unlockMaxTime, 1.0f);
        setDissolve(1 - unlockTween);
        enable(keyholeMesh, false);
        if (unlockTween == 1) drop();
    }
    // The glow starts to fade together with the dissolve, but by the defaults it lasts 1.5 seconds
    // longer.
    if (glowTween > 0) {
        glowTween = std::max(glowTween - time / glowFadeTime, 0.0f);
        setGlowValue(glowTween);
    }
}

void ShortcutDoor::drop() {
    if (anim)
        anim->setTrigger("drop");
    else
        Anim_DoorDropSlam();  // there is no clip to say when
}

void ShortcutDoor::updateLight(float time) {
    constexpr float fadePerSecond = 4;
    if (!theLight) return;
    // Opening closes a share of the gap: with a goal of 8, frames of 0.1 seconds give 0.8, then
    // 1.52. The share is capped at 1 so that a long frame cannot overshoot. Shutting takes off a
    // fixed amount instead and therefore reaches 0.
    if (open)
        theLight->intensity += (maxLightIntensity - theLight->intensity) * std::min(time, 1.0f);
    else
        theLight->intensity = std::max(theLight->intensity - fadePerSecond * time, 0.0f);
    theLight->setEnabled(theLight->intensity > 0);
}

void ShortcutDoor::setDissolve(float value) {
    constexpr float wholeDissolve = 1.01f;  // no speck is left
    constexpr float nearlyWhole = 0.01f;
    for (Drawable& mesh : living(doorMeshes))
        mesh.properties.set("_Dissolve", value * wholeDissolve);
    show(shadowCaster, true);
    if (shadowMeshes.empty()) return;
    for (MeshRenderer& mesh : living(shadowMeshes)) mesh.properties.set("_SliceAmount", value);
    // The blocker stands only while the door is whole, from 0.01 downwards.
    show(shadowCasterBlocker, value <= nearlyWhole);
}

void ShortcutDoor::setGlowValue(float value) {
    for (Drawable& mesh : living(doorMeshes)) mesh.properties.set("_GlowStrength", maxGlow * value);
}

void ShortcutDoor::materialQueue(int order) {
    // Such a door keeps the draw order that its materials have from the scene, open or shut.
    if (lockMaterialQueue) return;
    logInfo("Set Mat Queue: ", order);
    for (Drawable& mesh : living(doorMeshes)) mesh.ownMaterial().setOrder(order);
}

void ShortcutDoor::dissolveRim() {
    if (!rimRend) return;
    // One call takes off one frame's time, so it has to be called frame after frame; from 1 to 0
    // takes about a second.
    countDown(rimDissolve, Clock::frameTime());
    rimRend->properties.set("_Cutoff", rimDissolve);
}

// --- The ways through it and out of it

void ShortcutDoor::onStep() {
    constexpr float closeDistance = 10;
    // Set to 3, the count reaches 0 and sounds on the third step; at 0 it rests.
    if (playDelayedExitDoorSound > 0 && --playDelayedExitDoorSound == 0)
        SoundEngine::Event("ShortCutDoorExit", &object());
    if (unlocked && open) {
        // The walk comes before the test of distance, because closing resets what the walk uses.
        if (usingDoor) updateWalk();
        if (!automated && distanceToPlayer(object()) > closeDistance) resetAndClose();
    }
    if (emergeTimer > 0) updateEmerge();
}

void ShortcutDoor::updateWalk() {
    constexpr float startSpeed = 0.5f, endSpeed = 0.3f, atStart = 1;
    constexpr float openingTime = 1.25f;  // seconds
    constexpr float patience = 3;         // then something stands in his way
    openTimer += Clock::stepTime;
    if (!hitStartPoint) {
        // Without a start point he counts as standing there already. Once reached, the point is
        // not tested again, so walking on does not send him back.
        hitStartPoint = !walkStartPos || distanceToPlayer(*walkStartPos) < atStart;
        if (!hitStartPoint) walkPlayer(walkStartPos, object().position(), startSpeed);
    } else if (openTimer > openingTime) {
        walkPlayer(walkEnd, object().position(), endSpeed);
    } else {
        // While he waits for the door to open, walkTimer must not run, or the wait would use up
        // his patience.
        return;
    }
    walkTimer += Clock::stepTime;
    // If he needs 0.5 seconds to the start point, he waits until 1.25 and is taken through at
    // about 3.75, should the walk not have ended by then.
    if (walkTimer > patience && doorTrigger) doorTrigger->TakeThrough();
}

void ShortcutDoor::updateEmerge() {
    constexpr float speed = 0.3f;
    if (playerWalkEmerge) walkPlayer(playerWalkEmerge, playerWalkEmerge->position(), speed);
    // Time ends the walk, not the arrival at its goal, so a blocked player gets his input back
    // too.
    if (!countDown(emergeTimer, Clock::stepTime)) return;
    if (!open) enable(stopCollider, true);  // who turns back would be shut in behind it
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput_Cutscene(*this);
}
