#pragma once

/// One of the powers for the player's other hand. docs/shots.md says what else a new one needs.
struct Power {
    const char* name;       // in scenes, and for WeaponSwitcher
    const char* button;     // takes it into his hand
    const char* unlockKey;  // of the save record; none: always there
    const char* upgradeKey;
    const char* upgradeAchievement;  // may be none
};

/// In the order of their icons on the display.
inline constexpr Power powers[] = {
    {"arrows", "D_Up", nullptr, "upgraded_arrows", "ach_arrow"},
    {"bombs", "D_Right", "unlocked_bombs", "upgraded_bombs", "ach_bomb"},
    {"hookshot", "D_Down", "unlocked_hookshot", "upgraded_hookshot", "ach_hook"},
    {"fire", "D_Left", "unlocked_fire", "upgraded_fire", "ach_fire"},
};
