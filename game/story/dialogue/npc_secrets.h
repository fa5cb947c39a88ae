#pragma once
#include "game/story/dialogue/npc_character.h"

/// Tells the player where a shrine is that he hasn't found and can reach: another one each time.
class NPCSecrets : public NPCCharacter {
public:
    std::vector<SaveKey> secretIds;  // the shrines' flags
    bool threeSecrets = false;       // in one talk, by a timeline that asks for each
    Ref<NPCCharacter> outroSpeech;

    void Trigger() override;
    // For the timeline, which waits until he has spoken.
    void TryTellSecret();
    void TryPlayOutro();

    void onStart() override;

private:
    static constexpr int rotationLength = 3;
    void decideSecret();
    std::string chooseSecret(int rotation);

    std::vector<std::string> decidedSecrets;  // text ids
    int secretDisplayCount = 0;
    bool dontShowOutro = false;
};
