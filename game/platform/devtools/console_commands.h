#pragma once
#include "engine/engine.h"

class CamThirdPerson;

/// What the developer console can do, each by its name and with one value at most.
class ConsoleCommands : public Component {
public:
    Ref<CamThirdPerson> thirdPerson;  // off until it is asked for

    // --- The player
    void fullHeal();
    void ToggleGodMode();
    void ToggleBigDPS();
    void AddSouls(float count);
    void AddItem(const std::string& id);
    void StatUp(const std::string& id);
    void StatDown(const std::string& id);
    /// Takes him out of the level, and puts him where the camera looks.
    void NoClipMode();
    void EndNoClip();
    bool spawnRaycast();
    void ToggleDevirivirUzivoroz();
    /// Puts an enchantment on, or takes it off.
    void SwitchEnchant(const std::string& id);

    // --- The record
    void UnlockKey(const std::string& id);
    void Save();
    void Load();
    void RestartGame();

    // --- The level
    void loadScene(const std::string& name);
    void LoadEmptyScene();
    void ToggleNightMode();
    /// Makes a copy of a template before the player.
    void spawn(const std::string& name);

    // --- Looking
    void printCoords(const std::string& name);
    /// "Gate.Door.open"
    void print(const std::string& place);
    void ShowString(const std::string& text);
    void ShowSoundEvents();
    void ToggleUI();
    /// Another camera looks at the player, and the right stick turns it about him; or the usual one again.
    void CirclePlayer();

    // --- The text table
    void debugOutputDictionaryData();
    /// The lines of a text, in the player's language.
    void Print(const std::string& id);
    /// The lines of what is typed; "\n" ends one.
    void parseSpeechLines(const std::string& text);
    /// The letters that all texts of a language take: 11 is Italian, 14 the Spanish of America.
    void doUniqueCharacterChecks(int langId);
    void Translate(const std::string& text);

private:
    bool showCursor = true;
};
