/*
 * Shows day or night in a level. The state is one shared flag; onFrame compares it with
 * oldNightMode and runs apply on a difference, so a change by anybody shows at the next frame and
 * not at once. onStart keeps the level's daytime look before the first apply, because apply
 * overwrites the surroundings and the camera's background. Ambient light, fog and sky are each
 * chosen between the current room's colour and the level's, and a room's colour with an alpha of 0
 * counts as none.
 */
#include "game/rooms/light_night.h"

#include "engine/core/living.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/rooms/environment_mesh_control.h"
#include "game/rooms/game_room.h"

COMPONENT(LightNight, Component,
          FIELDS(daytimeLight, nightLight, nightAmbience, camClearColorNight, nightFog, waterMeshes,
                 dayWaterAlpha, nightWaterAlpha, nightWindStrength, outsideRoom, dayTimeObject,
                 dayTimeNPCs, weatherParticles, nightTimeObject, nightTimeNPCs,
                 weatherParticlesNight))

void LightNight::SetNightState(bool value) {
    logInfo("Set Night State: ", value);
    nightTime = value;
}

/// What isn't there at this time doesn't even start.
void LightNight::onCreate() {
    instance = this;
    switchObjects();
}

void LightNight::onDestroy() {
    // Another one may have put itself here already, and must stay.
    if (instance == this) instance = nullptr;
}

void LightNight::onStart() {
    const auto* levelLook = world().first<SceneSurroundings>();
    const Surroundings& level = levelLook ? levelLook->look : surroundings();
    // Without a SceneSurroundings, level refers to the very values that setAmbience writes, so
    // they are copied before apply.
    dayAmbience = level.ambient;
    dayFog = level.fog;
    // A camera that comes from another level may still have that one's night behind it.
    if (outsideRoom && outsideRoom->voidColor.a > 0)
        camClearColorDay = outsideRoom->voidColor;
    else if (const Camera* camera = PlayerGlobal::GetCamera())
        camClearColorDay = camera->background;
    for (Light& light : living({daytimeLight, nightLight})) light.shadowNormalBias = 0;
    // Runs without a comparison: oldNightMode starts as false, so a level that begins by day would
    // otherwise not be set up.
    apply();
}

void LightNight::onFrame() {
    if (oldNightMode != nightTime) apply();
}

void LightNight::apply() {
    oldNightMode = nightTime;
    shaderWide::set("_Night", nightTime ? 1.0f : 0.0f);
    if (daytimeLight) daytimeLight->object().setOn(!nightTime);
    if (nightLight) nightLight->object().setOn(nightTime);
    setAmbience();
    setSky();
    if (GameRoom::currentRoom) GameRoom::currentRoom->ShowFogBelow();
    for (MeshRenderer& water : living(waterMeshes))
        water.properties.set("_MainAlpha", nightTime ? nightWaterAlpha : dayWaterAlpha);
    switchObjects();
    SoundEngine::SetState("DayState", nightTime ? "Night" : "Day");
}

void LightNight::switchObjects() const {
    for (const auto* byDay : {&dayTimeObject, &dayTimeNPCs, &weatherParticles})
        for (SceneObject& one : living(*byDay)) one.setOn(!nightTime);
    for (const auto* byNight : {&nightTimeObject, &nightTimeNPCs, &weatherParticlesNight})
        for (SceneObject& one : living(*byNight)) one.setOn(nightTime);
}

Colour LightNight::FogIn(const GameRoom* room) const {
    // With a nightFog of alpha 1, a room outside gets nightFog by night even if it has a fogColor,
    // while one indoors keeps its own. With alpha 0 night changes nothing here, and a room without
    // a colour gets dayFog.
    const bool nightFalls = nightTime && nightFog.a > 0;
    const bool own = room && room->fogColor.a > 0 && !(nightFalls && room->outSideRoom);
    return own ? room->fogColor : nightFalls ? nightFog : dayFog;
}

/// A room's own light goes before the level's.
void LightNight::setAmbience() const {
    const EnvironmentMeshControl* level = EnvironmentMeshControl::instance.get();
    const bool levelHasOne = level && level->defaultSceneAmbientLight.a > 0;
    // By night nightAmbience replaces both of the level's colours. The room is asked last and
    // overrides either.
    Colour ambient = nightTime     ? nightAmbience
                     : levelHasOne ? level->defaultSceneAmbientLight
                                   : dayAmbience;
    if (const GameRoom* room = GameRoom::currentRoom.get()) {
        const Colour own = nightTime ? room->ambientLightNightColor : room->ambientLightColor;
        if (own.a > 0) ambient = own;
    }
    surroundings().ambient = ambient;
    surroundings().fog = FogIn(GameRoom::currentRoom.get());
    logInfo("AmbientLight Set: ", ambient);
}

void LightNight::setSky() const {
    Colour day = camClearColorDay, night = camClearColorNight;
    const GameRoom* room = GameRoom::currentRoom.get();
    // The outside room is left out, since onStart has already settled its day colour.
    if (room && room != outsideRoom.get()) {
        if (room->voidColor.a > 0) day = room->voidColor;
        if (room->voidColorNight.a > 0) night = room->voidColorNight;
    }
    shaderWide::set("g_NightFadeColor", night.linear());
    if (Camera* camera = PlayerGlobal::GetCamera()) camera->background = nightTime ? night : day;
}
