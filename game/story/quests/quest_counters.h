#pragma once
#include "engine/engine.h"
#include "game/core/save_key.h"

class NPCCharacter;
class NPCSpeechBubble;

/// Watches how much of a quest the player has found, and lets somebody say how much is missing: the
/// "[number]" of his lines.
class QuestCounter : public Component {
public:
    Ref<NPCSpeechBubble> speechBubble;
    SaveKey trackId;     // counts what is found
    SaveKey finishedId;  // set when all of it is
    SaveKey finalId;     // set when one is missing; may be none

    void onStart() override;
    void onStep() override;

protected:
    virtual int wanted() const = 0;

private:
    void count();
    float checkTimer = 0;  // seconds since the last look into the record
};

/// The pots that somebody misses. After a talk he names the first region where one still stands.
class PotCounter : public QuestCounter {
public:
    int maxPlants = 0;
    Ref<NPCCharacter> lastLocationLine;  // says "pothead_pots_" and the region's name
    // The pots' flags, by the region where they stand.
    std::vector<SaveKey> ids_forest, ids_dungeon, ids_swamp, ids_fortress, ids_fortress_outside,
        ids_mountaintops, ids_graveyard, ids_crypt, ids_gardens, ids_mansion, ids_basement_lab,
        ids_connect_caves;

    PotCounter();
    void SpeechComplete();
    /// For development: finds the pots of one region after the other.
    void debug();

    void onStart() override;
    void onStep() override;

protected:
    int wanted() const override { return maxPlants; }

private:
    bool canShowLastLine = true;  // not at once after the very first talk
    float repeatDelay = 0;        // seconds until he names the region
    std::size_t debugCount = 0;
};

class ShrineCounter : public QuestCounter {
public:
    int maxShrines = 0;
    SaveKey overrideFirstIfThisKeyOpen;  // whoever has it needs no introduction; may be none

    ShrineCounter();
    void onStart() override;

protected:
    int wanted() const override { return maxShrines; }
};
