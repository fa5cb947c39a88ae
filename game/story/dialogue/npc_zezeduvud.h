#pragma once
#include "game/story/dialogue/npc_character.h"

/// Has another speech for each visit, in turn, and a shorter one for who asks again.
class NPCZezeduvud : public NPCCharacter {
public:
    SaveKey speechCounterId;                      // counts his visits
    std::vector<SpeechKey> speechPerSceneReload;  // the shorter one's text is named "…_re"

    void Trigger() override;

    void onStart() override;
    void onDestroy() override;

protected:
    void unfocusCamera() override {}

private:
    void lock(bool on) const;
    std::string lockId;  // he has had his say in this visit
    bool playedOnce = false;
};
