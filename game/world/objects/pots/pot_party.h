#pragma once
#include <array>

#include "game/world/objects/pots/pot.h"

class NPCCharacter;
class PotParty;
class StringKey;

/// One of the pots of a PotParty, its parent: smashed only when the game asks for it. Without one it is a
/// pot like others.
class PartyPot : public Pot {
public:
    bool ReceiveDamage(const Hit& hit) override;
    void onStart() override;

protected:
    void smashedPot() override;

private:
    Ref<PotParty> master;
};

/// A shell game: a ghost dives into one of eight pots, they change places, and the player must
/// smash the right one. Each level has more changes, and faster ones. The flag of the StringKey on
/// its object starts it; a wrong pot clears that, and the player has to ask for another game.
class PotParty : public Component {
public:
    static constexpr int potCount = 8;

    // --- Set by the scene.
    Ref<SceneObject> ghost;
    Curve ghostHeightCurve;               // of its flight, and of the pots' jumps
    float timePerGhostMove = 1;           // seconds
    float maxHeight = 12;                 // where the curve is 1
    std::vector<float> maxMixTime;        // seconds of a change, for each level
    std::vector<int> moveCountsPerLevel;  // changes after the first one
    Ref<NPCCharacter> speech;             // who runs the game, and speaks once it is won

    // --- State
    int level = 0;
    bool partyActive = false;
    bool canSmash = true;
    bool won = false;
    Ref<PartyPot> selectedPot;  // holds the ghost

    bool CanSmash() const { return canSmash; }
    void Smashed(PartyPot& pot);

    void onStart() override;
    void onFrame() override;
    void onDisable() override;

private:
    struct MixedPot {
        Ref<PartyPot> pot;
        Vec3 startPos{0};
    };
    void StartParty();
    void refreshPots();
    void play(float time);
    void moveGhost(float time);
    void endFlight();
    void beginMix();
    void mix(float time);
    void win();
    void reset();
    void setCanTalk(bool can) const;

    std::vector<MixedPot> potList;
    std::vector<Vec3> positionList;       // the places between which they change
    std::array<int, potCount> intList{};  // the place of each pot after this change
    Ref<StringKey> startKey;
    Vec3 startPosition{0};  // of the party: where the ghost waits
    Vec3 ghostStart{0}, oldPos{0};
    float ghostTween = 0, mixTween = 0;
    int moveCount = 0;  // changes still to come
    bool doMix = false;
    bool resetting = false;  // the ghost flies back
    float restartTimer = 0;  // seconds until the next level
};
