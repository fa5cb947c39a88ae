/*
 * Separate helpers for trying one thing at a time: load a scene, log what the world holds, write a
 * text, hurt the player, step a sound state or copy an object. Release and PressedButton1 both run
 * PressedButton2, which writes a log line and frees nothing. Showing a text or hurting the player
 * quietly does nothing when the component it needs is absent.
 */
#include "game/platform/devtools/debug_tests.h"

#include "engine/render/drawable.h"
#include "engine/ui/text.h"
#include "game/actors/player/damageable_player.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"

COMPONENT(DebugButton, Component, CALLS(Release, loadlevel, PressedButton1, PressedButton2))
COMPONENT(DataOutput, Component, CALLS(Show))
COMPONENT(DebugDamageTest, Component, CALLS(Hit))
COMPONENT(DebugSoundTest, Component, FIELDS(stateId, states, index) CALLS(NextState))
COMPONENT(DebugSpawner, Component, FIELDS(original) CALLS(Spawn))

// --- DebugButton

void DebugButton::Release() {
    PressedButton2();
    std::size_t materials = 0;
    for (const Drawable* one : world().all<Drawable>(true)) materials += one->materials.all.size();
    logInfo("Found mats: ", int(materials));
    const SceneObject* last = nullptr;
    // Only neighbours are compared, so components of one object that follow each other name it
    // once: A, A, B logs A and B.
    for (const Component* one : world().all<Component>(true))
        if (std::exchange(last, &one->object()) != &one->object())
            logInfo("gameObj: ", one->object().name);
}

void DebugButton::loadlevel() { scenes::load("lvl_Graveyard"); }

void DebugButton::PressedButton1() {
    scenes::load("_EMPTY");
    PressedButton2();
}

void DebugButton::PressedButton2() {
    logInfo("Nothing to release: meshes and textures stay for the next level that needs them");
}

// --- Things to try

void DataOutput::Show(const std::string& data) {
    if (Text* text = object().get<Text>()) text->text = data;
}

void DebugDamageTest::Hit() {
    const auto& player = PlayerGlobal::instance;
    if (auto* hurt = player ? player->object().get<DamageablePlayer>() : nullptr)
        hurt->applyHealthChange(-1);
}

void DebugSoundTest::NextState() {
    if (states.empty()) return logInfo(object().path(), ": no states to try");
    // From the initial -1 the first call picks 0, and three states then run 0, 1, 2, 0. The check
    // above keeps the modulus from being zero.
    index = (index + 1) % int(states.size());
    SoundEngine::SetState(stateId, states[std::size_t(index)]);
}

void DebugSpawner::Spawn() { spawn(original, object().position()); }
