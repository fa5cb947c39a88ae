/*
 * Carries out the commands of the developer console. Most of them look up the one instance in
 * charge, such as the player, the inventory or the text table, and do nothing while it is absent;
 * answers and refusals go to GameConsole. NoClipMode and EndNoClip belong together, with
 * spawnRaycast finding the place of return. Little is kept between calls: the pointer's state
 * here, and the third-person camera's own on or off.
 */
#include "game/platform/devtools/console_commands.h"

#include "engine/core/characters.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/inspect.h"
#include "game/actors/player_global.h"
#include "game/core/dialogue_manager.h"
#include "game/core/game_save.h"
#include "game/core/globals.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_events.h"
#include "game/core/ui_control.h"
#include "game/input_camera/camera/fov_zoom.h"
#include "game/input_camera/camera/other_cameras.h"
#include "game/places/game_scene_manager.h"
#include "game/platform/devtools/debug_displays.h"
#include "game/platform/devtools/game_console.h"
#include "game/rooms/game_room.h"
#include "game/rooms/light_night.h"
#include "game/story/companion/devirivir_uzivoroz.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/inventory.h"

COMPONENT(ConsoleCommands, Component,
          FIELDS(thirdPerson)
              CALLS(fullHeal, ToggleGodMode, ToggleBigDPS, AddSouls, AddItem, StatUp, StatDown,
                    NoClipMode, EndNoClip, spawnRaycast, ToggleDevirivirUzivoroz, SwitchEnchant,
                    spawn, UnlockKey, Save, Load, RestartGame, loadScene, LoadEmptyScene,
                    ToggleNightMode, printCoords, print, ShowString, ShowSoundEvents, ToggleUI,
                    CirclePlayer, debugOutputDictionaryData, Print, parseSpeechLines,
                    doUniqueCharacterChecks, Translate))

// --- The player

void ConsoleCommands::fullHeal() {
    if (const auto& player = PlayerGlobal::instance) player->HealToFull();
}

void ConsoleCommands::ToggleGodMode() {
    if (const auto& player = PlayerGlobal::instance) player->ToggleGodMode();
}

void ConsoleCommands::ToggleBigDPS() {
    if (const auto& player = PlayerGlobal::instance) player->ToggleBigDmgMode();
}

void ConsoleCommands::AddSouls(float count) {
    // The value arrives as a float: 100 passes and becomes the int 100, while 2.5 is refused
    // rather than cut to 2.
    if (count != std::floor(count)) return GameConsole::Log("AddSouls takes whole numbers");
    if (Inventory::instance) Inventory::instance->AddItem("currency", int(count));
}

void ConsoleCommands::AddItem(const std::string& id) {
    if (Inventory::instance) Inventory::instance->AddItem(id, 1);
    // Has to follow AddItem, so that the check sees the new item.
    if (const auto& player = PlayerGlobal::instance) player->CheckUpgrades();
}

void ConsoleCommands::StatUp(const std::string& id) {
    constexpr int highest = 5;
    const auto& inventory = Inventory::instance;
    // Raises only what the player already holds: an unknown or missing id gives null and nothing
    // happens. From a stack of 4 it goes to 5, and there it stays.
    const InventoryItem* item = inventory ? inventory->GetItem(id) : nullptr;
    if (item && item->stackCount < highest) inventory->AddItem(id, 1);
}

void ConsoleCommands::StatDown(const std::string& id) {
    const auto& inventory = Inventory::instance;
    InventoryItem* item = inventory ? inventory->GetItem(id) : nullptr;
    // A stack of 0 is left alone, so the count can't go below zero here.
    if (item && item->stackCount > 0) inventory->ConsumeItem(*item, 1, false);
}

void ConsoleCommands::NoClipMode() {
    // Switches off the player's whole object, which stays off until EndNoClip finds ground.
    if (const auto& player = PlayerGlobal::instance) player->object().setOn(false);
}

void ConsoleCommands::EndNoClip() {
    // The ray moves the player while he is still off, and only then is he switched on. If it hits
    // nothing he stays off, and the command can be given again with the camera turned elsewhere.
    if (!PlayerGlobal::instance || !spawnRaycast()) return;
    PlayerGlobal::instance->object().setOn(true);
}

/// In a room only its own ground counts: what hides it from outside lies in the way.
bool ConsoleCommands::spawnRaycast() {
    constexpr float reach = 5000;
    const Camera* camera = Camera::main();
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!camera || !player) return false;
    const GameRoom* room = GameRoom::currentRoom.get();
    // Without Globals the second mask serves in a room too; the test for points inside the room
    // applies either way.
    const LayerMask mask = room && Globals::instance ? Globals::instance->solidLayers
                                                     : LayerMask::of({"Default", "World"});
    // The vector is first a buffer for up to 64 hits, then cut to the number that rayAll returns,
    // so that the loop below doesn't read unfilled entries.
    std::vector<physics::Hit> hits(64);
    hits.resize(physics::rayAll(camera->object().position(), camera->object().forward(), reach,
                                hits, mask, physics::Triggers::ignore));
    // Looks for the smallest distance itself instead of relying on the order of the hits. In a
    // room, a roof hit at 10 from outside is passed over and the floor at 14 is taken; with no
    // room, the hit at 10 wins.
    const physics::Hit* nearest = nullptr;
    for (const physics::Hit& hit : hits)
        if ((!room || room->PointInsideRoom(hit.point)) &&
            (!nearest || hit.distance < nearest->distance))
            nearest = &hit;
    if (nearest) player->SetPosition(nearest->point, true);
    return nearest != nullptr;
}

void ConsoleCommands::ToggleDevirivirUzivoroz() {
    const auto& companion = DevirivirUzivoroz::instance;
    if (companion) DevirivirUzivoroz::backpackOn ? companion->TurnOff() : companion->TurnOn();
}

void ConsoleCommands::SwitchEnchant(const std::string& id) {
    const auto& worn = EnchantController::instance;
    // Taken from the database and not from the inventory, so the player needn't own the
    // enchantment.
    InventoryItem* item = ItemDatabase::instance ? ItemDatabase::instance->GetItem(id) : nullptr;
    if (!worn || !item || item->itemType != InventoryItem::Type::Enchant)
        return GameConsole::Log("There is no enchantment " + id);
    // Asked before the free slot, so that a worn enchantment can be taken off even when all slots
    // are full.
    if (EnchantController::HasEnchantEquipped(id))
        worn->TakeOff(id);
    else if (worn->HasFreeSlot())
        worn->PutOn(*item);
    else
        GameConsole::Log("All places are taken");
}

// --- The record

void ConsoleCommands::UnlockKey(const std::string& id) {
    GameSave::GetSaveData()->SetKeyState(id, true);
}
void ConsoleCommands::Save() { GameSave::GetSaveData()->Save(); }
void ConsoleCommands::Load() { GameSave::GetSaveData()->Load(true); }

void ConsoleCommands::RestartGame() {
    if (const auto& levels = GameSceneManager::instance) levels->Respawn();
}

// --- The level

void ConsoleCommands::loadScene(const std::string& name) {
    constexpr float fadeOut = 0.3f, fadeIn = 0.1f;
    // Checked before the fade, so a mistyped name doesn't leave the screen black.
    if (!scenes::exists(name)) return GameConsole::Log("There is no scene " + name);
    if (ScreenFade::instance) ScreenFade::instance->FadeOutBlack(fadeOut);
    GameSceneManager::LoadSceneFadeOut({.scene = name, .door = Arrival::anyDoor, .fadeIn = fadeIn});
}

// Loads at once, without the fade and the arrival at a door that loadScene goes through.
void ConsoleCommands::LoadEmptyScene() { scenes::load("_EMPTY"); }

void ConsoleCommands::spawn(const std::string& name) {
    constexpr float ahead = 3;
    GameConsole::Log("Spawning: " + name);
    const auto& player = PlayerGlobal::instance;
    const Ref<SceneObject> original = templates::find(name);
    if (!player || !original) return;
    // The copy stands 3 units along the player's facing: from (10, 0, 0) looking along x it lands
    // at (13, 0, 0). The leading "::" below picks the free function, since a plain spawn would
    // mean this method.
    const SceneObject& from = player->object();
    ::spawn(original, from.position() + from.forward() * ahead);
}

void ConsoleCommands::ToggleNightMode() { LightNight::SetNightState(!LightNight::nightTime); }

// --- Looking

void ConsoleCommands::printCoords(const std::string& name) {
    if (const SceneObject* found = inspect::find(name))
        GameConsole::Log(text::join("Coords: ", found->position()));
}

void ConsoleCommands::print(const std::string& place) {
    // Splits at the first dot only: "Gate.Door.open" looks for the object "Gate" and hands
    // "Door.open" on as the path of the value. Text without a dot is ignored.
    const auto dot = place.find('.');
    if (dot == place.npos) return;
    GameConsole::Log(inspect::value(inspect::find(place.substr(0, dot)), place.substr(dot + 1)));
}

void ConsoleCommands::ShowString(const std::string& text) { DebugText::Print(text); }
void ConsoleCommands::ShowSoundEvents() { showSoundEvents = !showSoundEvents; }

void ConsoleCommands::ToggleUI() {
    // Starts as true, so the first call hides the pointer.
    showCursor = !showCursor;
    screen::showPointer(showCursor);
    if (UI_Control::instance) UI_Control::instance->HideUI_Debug();
}

void ConsoleCommands::CirclePlayer() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    Camera* usual = PlayerGlobal::GetCamera();
    if (!thirdPerson || !player || !usual) return;
    SceneObject& eye = thirdPerson->object();
    // A second call ends the view: the extra camera goes off and nothing else has to be restored.
    if (eye.isOn()) return eye.setOn(false);
    // Begins at the usual camera's pose, so the picture doesn't jump. Pose and target are set
    // before the camera is switched on, so it never runs without them.
    eye.setPose(usual->object().position(), usual->object().rotation());
    thirdPerson->trackTransform = &player->object();
    eye.setOn(true);
    // Gives the extra camera the usual one as the source of its field of view, if it has the
    // component for that.
    if (auto* field = eye.get<CameraCopyFov>()) field->mainCam = usual;
}

// --- The text table

void ConsoleCommands::debugOutputDictionaryData() {
    if (const auto& texts = DialogueManager::instance) texts->debugOutputDictionaryData();
    GameConsole::Log("The table stands in the log");
}

void ConsoleCommands::Print(const std::string& id) {
    const std::vector<std::string>* lines = DialogueManager::GetLines(id);
    if (!lines) return GameConsole::Log("There is no text " + id);
    for (const std::string& line : *lines) GameConsole::Log(line);
}

void ConsoleCommands::parseSpeechLines(const std::string& text) {
    std::string typed = text;
    // A typed "\n" is two characters, a backslash and an n, and becomes one real line break. Each
    // replacement shortens the text by one, so the search from the start comes to an end.
    for (std::size_t at; (at = typed.find("\\n")) != typed.npos;) typed.replace(at, 2, "\n");
    for (const std::string& line : DialogueManager::parseSpeechLines(typed)) GameConsole::Log(line);
}

void ConsoleCommands::doUniqueCharacterChecks(int langId) {
    const auto& texts = DialogueManager::instance;
    if (!texts) return;
    // The list lives in the DialogueManager and is added to by each text below, so letters from an
    // earlier language must go first.
    texts->uniqueChars.clear();
    // The number is checked before it is used as an index; one out of range leaves the list empty
    // and reports 0 characters. Texts that have no block in this language are skipped.
    for (const auto& [id, speech] : texts->speechChains)
        if (langId >= 0 && langId < int(languageCount) && speech.block[std::size_t(langId)])
            texts->doUniqueCharacterChecks(langId, speech.block[std::size_t(langId)]->lines);
    // Sorted by code point, which makes the output independent of the order of the texts. The
    // number shown counts characters and not bytes, since the list holds char32_t.
    std::sort(texts->uniqueChars.begin(), texts->uniqueChars.end());
    std::string shown;
    for (const char32_t character : texts->uniqueChars) characters::append(shown, character);
    GameConsole::Log(text::join(texts->uniqueChars.size(), " characters: ", shown));
}

void ConsoleCommands::Translate(const std::string& text) {
    GameConsole::Log(Localization::Translate(text));
}
