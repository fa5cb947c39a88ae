#pragma once
#include <string>

/// How the player comes into a level. Whoever sends him there hands one to GameSceneManager; once
/// the level is there, its places are asked whether they are meant.
struct Arrival {
    /// Instead of a door's id: the level's default door, or else its spawn point.
    static constexpr const char* anyDoor = "_debug";

    std::string scene;
    std::string door;     // id of the door out of which he comes, or of the beetle that brings him
    std::string spawnId;  // of a spawn point that takes him whatever the door
    float fadeIn = 1;     // seconds

    bool dontSave = false;       // else the record is written on leaving
    bool rereadSave = false;     // once the level is there
    bool freshPlayer = false;    // instead of the one who is there
    bool skipSavedDoor = false;  // he doesn't appear at the door that the record names

    /// What has been said of the next one so far.
    static Arrival next;
};
inline Arrival Arrival::next;
