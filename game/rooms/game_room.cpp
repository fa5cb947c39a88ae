/*
 * Moves the game from one room to the next. Contact with a trigger or a direct call leads to
 * EnterRoom(), which notes the target and starts a fade-out; onStep() waits for its end, then
 * becomeActive() makes the room current, has the manager deactivate the others and switches its
 * own things on, and fadeBackIn() lifts the black. The current room, the target and startedFade
 * are shared by all rooms, while activateOnFade marks the single room that waits. ActivateRoom()
 * takes the same path without the wait.
 */
#include "game/rooms/game_room.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/material.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/player_global.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/input_camera/camera/fov_zoom.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/rooms/environment_mesh_control.h"
#include "game/rooms/light_night.h"

COMPONENT(GameRoom, Component,
          FIELDS(outSideRoom, contents, connectingRooms, bloodDecalsPool, shortcutDoor,
                 activateObjects, activateSceneObjects, voidHiders, alwaysKeepLightsOn,
                 ambientLightColor, ambientLightNightColor, voidColor, voidColorNight, fogColor,
                 fogNear, fogRange, roomBaseCameraFov, windVector, soundLevelStateName,
                 soundLevelArea, soundLevelStateName2, soundLevelArea2)
              CALLS(ActivateRoom, EnterRoom, debugForceExitRoom, LightSwitch, RecalcBoxTrigger,
                    Editor_Activate))

// --- Life

void GameRoom::onCreate() { GameRoomManager::Add(*this); }

void GameRoom::onStart() {
    if (windVector == Vec3(0)) windVector = -axis::right;
    init();
    // Only the outside room enters by itself, and only while no other has become current before
    // it.
    if (!currentRoom && outSideRoom) EnterRoom();
}

/// At the first frame, or before it when the room is switched by then.
void GameRoom::init() {
    // Must run only once: it notes how the scene has the lights and then turns them off, so a
    // second pass would note them all as off.
    if (std::exchange(doneInit, true)) return;
    for (Light* light : object().getAllInChildren<Light>(true)) {
        lights.push_back({light, light->isEnabled(), light->intensity});
        if (!IsCurrentRoom()) light->setEnabled(false);
    }
    for (Camera* camera : object().getAllInChildren<Camera>(true))
        if (!internalCamera && camera->object().tag != "CutsceneCam") internalCamera = camera;
    if (internalCamera) internalCamera->setEnabled(false);
    if (const Type* cutscene = types::find("CutSceneCamera"))
        for (Component* part : object().getAllInChildren<Component>(true))
            if (!cutSceneCam && part->type().isA(*cutscene)) cutSceneCam = part;
}

// --- The player comes and goes

void GameRoom::onTriggerStay(Collider& other) {
    // A contact adds 2 and each step takes 1, so short gaps in contact do not count as leaving.
    // With one contact a step the count goes 2, 1, 3, 2, 4, 3, 5, 4, 5; the cap lets the room go
    // at most five steps after the last contact.
    constexpr int stepsAContact = 2, most = 5;
    if (other.object().tag != "Player") return;
    const bool isNew = insideThisRoom == 0;
    insideThisRoom = std::min(insideThisRoom + stepsAContact, most);
    // The count is raised before the manager is asked, so PlayerIsInRoom() already holds for this
    // room. After a refusal further contacts are not new and do not ask again until the count has
    // been back at 0.
    if (isNew && GameRoomManager::CheckIfShouldTransitionBetweenRooms()) EnterRoom();
}

void GameRoom::onStep() {
    countPlayer();
    if (!activateOnFade || (ScreenFade::instance && ScreenFade::instance->IsFadingOut())) return;
    becomeActive();
    fadeBackIn();
}

void GameRoom::countPlayer() {
    if (insideThisRoom == 0) return;
    if (--insideThisRoom == 0) return GameRoomManager::ExitRoom(*this);
    // A player who is switched off has not walked out: the count is dropped without ExitRoom(), so
    // no other room takes over.
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (player && !player->object().isOnInScene()) insideThisRoom = 0;
}

void GameRoom::ActivateRoom() {
    logInfo("ENTER ROOM: ", object().name);
    becomeActive();
    // DeactivateRoom() clears the waiting room's activateOnFade, so that room will not lift the
    // black it asked for; this one does.
    if (startedFade) fadeBackIn();  // of a room that was to be entered instead
}

void GameRoom::EnterRoom() {
    // Entering the current room is idle only while no other is the target. If he turns back from B
    // to A during the fade, A is still current but B is the target, and A has to be entered again.
    if (IsCurrentRoom() && !currentTargetRoom) {
        logInfo("Tried to re-enter active room");
        return GameRoomManager::ClearOnFadeActivationFlag(*this);
    }
    currentTargetRoom = this;
    logInfo("Entering room: ", object().name);
    if (currentRoom) logInfo("ThisRoom: ", object().name, " curr: ", currentRoom->object().name);
    logInfo("ENTER ROOM: ", object().name);
    fadeOutForThis();
}

float GameRoom::fadeTime() {
    constexpr float usual = 0.1f;
    return overrideFadeTime > 0 ? overrideFadeTime : usual;
}

void GameRoom::fadeOutForThis() {
    // Listeners hear of it while currentRoom is still the old room and currentTargetRoom is this
    // one.
    entering(*this);
    ScreenFade* fader = ScreenFade::instance.get();
    logInfo("Fade out and enter new room: ", fader && fader->IsFaderVisible(), " ",
            fader && fader->IsFading());
    if (!fader || fader->overrideFade) return becomeActive();

    startedFade = true;
    if (!fader->IsFading()) {
        fader->SetColor(Colour::black, false);
        fader->FadeOut(fadeTime(), false);
    }
    // Clearing comes before setting, so this room's own flag stands even if the call clears it as
    // well.
    GameRoomManager::ClearOnFadeActivationFlag(*this);
    activateOnFade = true;
}

void GameRoom::fadeBackIn() {
    ScreenFade* fader = ScreenFade::instance.get();
    if (!fader || fader->overrideFade) return;
    // The change of rooms is over even if a lock keeps the screen dark, so this is cleared before
    // the lock is looked at.
    startedFade = false;
    if (fader->IsFadeLocked()) return;
    logInfo("Fade in room: ", object().name);
    fader->SetColor(Colour::black, false);
    fader->FadeIn(fadeTime(), false);
}

// --- On and off

void GameRoom::becomeActive() {
    init();
    setSound();
    currentTargetRoom = nullptr;
    activateOnFade = false;
    setAir();
    logInfo("Active Room: ", object().name);
    currentRoom = this;
    // The others go off before this room goes on. A part listed by both rooms thus ends up on, and
    // an old room that gives the view back to the main camera cannot undo what
    // useInternalCamera(true) does below.
    GameRoomManager::DeactivateAllRooms(*this);
    switchContents(true);
    if (bloodDecalsPool) bloodDecalsPool->setOn(true);
    LightSwitch(true);
    switchParts(true);
    useInternalCamera(true);
    if (cutSceneCam) cutSceneCam->object().send("StartCutscene");
}

void GameRoom::DeactivateRoom(bool softOff) {
    init();
    activateOnFade = false;
    switchContents(softOff && !outSideRoom);
    if (bloodDecalsPool) bloodDecalsPool->setOn(false);
    switchParts(false);
    if (!alwaysKeepLightsOn) LightSwitch(false);
    useInternalCamera(false);
}

void GameRoom::setSound() const {
    if (!soundLevelArea.empty()) SoundEngine::SetState(soundLevelStateName, soundLevelArea);
    if (!soundLevelArea2.empty()) SoundEngine::SetState(soundLevelStateName2, soundLevelArea2);
}

/// What the room leaves open is as the level has it.
void GameRoom::setAir() {
    logInfo("Override ambience: ", object().name);
    const bool night = LightNight::nightTime;
    // surroundings() still holds what the last room wrote, so the level's values are taken from
    // its own component.
    const auto* levelLook = world().first<SceneSurroundings>();
    const Surroundings level = levelLook ? levelLook->look : Surroundings{};
    Surroundings& now = surroundings();

    // Day and night do not stand in for each other: at night a room with only ambientLightColor
    // has alpha 0 here and goes on to the night's ambience, then to the level's default.
    const Colour own = night ? ambientLightNightColor : ambientLightColor;
    const auto* environment = EnvironmentMeshControl::instance.get();
    if (own.a > 0)
        now.ambient = own;
    else if (night && LightNight::instance)
        now.ambient = LightNight::instance->nightAmbience;
    else if (environment && environment->defaultSceneAmbientLight.a > 0)
        now.ambient = environment->defaultSceneAmbientLight;
    else
        now.ambient = level.ambient;
    logInfo("AmbientLight Set: ", now.ambient);

    surroundPlayer();
    now.fog = fogNow(level.fog);
    if (FovZoom::instance) FovZoom::instance->SetBaseFov(roomBaseCameraFov);
}

/// The higher the camera stands, the farther below it is the floor.
void GameRoom::liftFog() const {
    const auto* rig = CameraMovementControl::instance.get();
    auto* picture = PostprocessingControl::instance.get();
    if (!IsCurrentRoom() || !hasFogBelow() || !rig || !picture) return;
    // With the rig at height 12 and fogNear 3 the fog starts 15 below it, at height -3, and stays
    // there when the rig rises.
    picture->SetFogStartDistance(rig->object().position().y + fogNear);
}

void GameRoom::switchContents(bool on) {
    if (!bloodDecalsPool)
        logInfo("<color=red>WARNING: NO BLOOD DECAL FOR ROOM: ", object().name, "</color>");
    if (contents) contents->setOn(on);
}

void GameRoom::switchParts(bool active) {
    for (SceneObject& hider : living(voidHiders)) hider.setOn(!active);
    for (Component& part : living(activateObjects)) part.setEnabled(active);
    for (SceneObject& part : living(activateSceneObjects)) part.setOn(active);
}

void GameRoom::useInternalCamera(bool use) {
    // Rooms that are deactivated without having had the view leave here. Otherwise each of them
    // would switch the main camera on, even while another room's camera is in use.
    if (!internalCamera || internalCamera->isEnabled() == use) return;
    if (use) logInfo("actionCam: ", internalCamera->path());
    internalCamera->setEnabled(use);
    CameraMovementControl* rig = CameraMovementControl::instance.get();
    if (!rig) return;
    use ? rig->DisableMainCamera() : rig->EnableMainCamera(true);
}

SceneObject* GameRoom::GetCurrentContents() {
    return currentRoom ? currentRoom->contents.get() : nullptr;
}

// --- Where is it

bool GameRoom::CollisionCheckPlayerInside() const {
    // PointInsideRoom() says yes to everything for a room without colliders; such a room must not
    // claim the player, so it is turned down first.
    const bool hasColliders = object().get<Collider>();
    const bool hasPlayer = bool(PlayerGlobal::instance);
    if (!hasColliders || !hasPlayer) {
        logInfo("ROOM Collision check - no colliders, or player null ");
        logInfo("ROOM Collision check: has colliders?:", hasColliders, " player: ", hasPlayer);
        return false;
    }
    return PointInsideRoom(PlayerGlobal::instance->object().position() + axis::up);
}

bool GameRoom::PointInsideRoom(Vec3 point) const {
    const auto colliders = object().getAll<Collider>();
    return colliders.empty() ||
           std::any_of(colliders.begin(), colliders.end(), [&](const Collider* collider) {
               // The test uses the box around the collider, not its shape, so the corners beside a
               // round or turned trigger count as inside.
               return collider->isTrigger && collider->bounds().contains(point);
           });
}

// --- Lights

void GameRoom::LightSwitch(bool active) {
    init();
    for (const RoomLight& one : lights)
        if (one.light) one.light->setEnabled(active && one.isOn);
}

// Only sets the goal; onFrame() does the fading. It goes on writing the intensities after the goal
// is reached, until resetLightDimming() ends it.
void GameRoom::DimLights(float target, float speed) {
    targetLightIntensity = target;
    dimSpeed = speed;
    dimLights = true;
}

void GameRoom::resetLightDimming() {
    dimLights = false;
    currentLightIntensity = targetLightIntensity = 1;
    applyDimming();
}

Colour GameRoom::fogNow(Colour levels) const {
    if (const LightNight* sky = LightNight::instance.get()) return sky->FogIn(this);
    return fogColor.a > 0 ? fogColor : levels;
}

bool GameRoom::hasOwnNight() const { return LightNight::nightTime && voidColorNight.a > 0; }

void GameRoom::ShowFogBelow() const {
    auto* picture = PostprocessingControl::instance.get();
    if (!picture) return;
    picture->SetFogState(hasFogBelow());
    if (!hasFogBelow()) return;
    picture->SetFogColor(fogNow(fogColor), 0);
    picture->SetFogVoidColor(hasOwnNight() ? voidColorNight : voidColor);
    picture->SetFogMaxDistance(fogRange);
}

/// The colour behind everything, and the echo of his steps.
void GameRoom::surroundPlayer() {
    const bool ownNight = hasOwnNight();
    const Colour behind = ownNight ? voidColorNight : voidColor;
    // Remembered even when there is no colour to paint, since onFrame() compares with it and would
    // otherwise repeat all this every frame.
    paintedCamera = PlayerGlobal::GetCamera();
    if (paintedCamera && behind.a > 0) paintedCamera->background = behind;
    if (ownNight) shaderWide::set("g_NightFadeColor", voidColorNight.linear());
    const auto* level = EnvironmentMeshControl::instance.get();
    // The day's voidColor goes in here even at night; the night's colour has a shader value of its
    // own.
    if (level && level->defaultSceneFadeColor.a > 0)  // what lies in the depths of a cellar is dark
        shaderWide::set("_GlobalFadeColor",
                        outSideRoom || voidColor.a == 0 ? level->defaultSceneFadeColor : voidColor);
    ShowFogBelow();
    if (PlayerGlobal::instance)
        SoundEngine::Switch("RoomState", outSideRoom ? "Outside" : "Inside",
                            &PlayerGlobal::instance->object());
}

void GameRoom::onFrame() {
    // The first room of a level is there before the player and his camera.
    if (IsCurrentRoom() && PlayerGlobal::GetCamera() != paintedCamera.get()) surroundPlayer();
    liftFog();
    if (!dimLights) return;
    currentLightIntensity =
        blend(currentLightIntensity, targetLightIntensity, Clock::frameTime() * dimSpeed);
    applyDimming();
}

void GameRoom::applyDimming() {
    // The share applies to the intensity noted by init(), not to the present one, so repeating it
    // does not add up: 2 at a share of 0.5 gives 1 every time.
    for (const RoomLight& one : lights)
        if (one.light) one.light->intensity = currentLightIntensity * one.intensity;
}

// --- Building levels

void GameRoom::AddObjectsToRoom(const std::vector<Ref<SceneObject>>& objects) {
    if (!contents) {
        contents = &createObject("_CONTENTS");
        contents->setParent(&object(), false);
    }
    for (SceneObject& one : living(objects)) one.setParent(contents.get());
}

void GameRoom::RecalcBoxTrigger() {
    constexpr int fewest = 4;  // points that can enclose anything
    std::vector<Vec3> points;
    for (const MeshRenderer* one : object().getAllInChildren<MeshRenderer>())
        if (one->mesh)
            for (const Vec3& point : one->mesh.data().points)
                points.push_back(one->object().pointToWorld(point));
    // Checked before the old boxes go, so a room with too few points keeps them.
    if (points.size() < fewest) return;

    // Starts at a real point, because an empty box at the origin would pull the origin in: points
    // from 10 to 14 would give a size of 14 instead of 4.
    Bounds around{points[0], points[0]};
    for (const Vec3& point : points) around.include(point);
    for (BoxCollider* old : object().getAll<BoxCollider>()) old->destroy();
    logInfo("Highest: ", around.max);
    logInfo("Lowest: ", around.min);
    object().add<BoxCollider>([&](BoxCollider& box) {
        box.size = around.size();
        // The centre is relative to the room: 12 in the world with the room at 10 gives 2. This
        // presumes a room that is neither turned nor scaled.
        box.centre = around.centre() - object().position();
        box.isTrigger = true;
    });
}

void GameRoom::Editor_Activate() {
    // Goes past the notes in `lights`; an init() that runs afterwards takes all of them as on.
    for (Light* light : object().getAllInChildren<Light>(true)) light->setEnabled(true);
}
