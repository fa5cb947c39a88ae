#pragma once
#include "game/core/game_save.h"
#include "game/world/objects/pots/pot.h"

/// A pot that counts towards its group: when all of a group are smashed, and none of them has been
/// put together again meanwhile, the group's PotSmashCounterKey opens.
class PotKey : public Pot {
public:
    // Set by the scene.
    std::string keyId;  // the group: the `uniqueId` of its PotSmashCounterKey
    SoundName breakSound{"KeyPotBreak"};

    static inline std::unordered_map<std::string, int>& smashList = GameSave::smashedPots;

    using Pot::Smash;
    static void Smash(const std::string& id);
    static void UnSmash(const std::string& id);
    static int GetSmashCount(const std::string& id);
    /// The group is done for good: its pots stay away.
    static void SmashedAll(const std::string& id);
    static void ResetSmash(const std::string& id);

    void onStart() override;

protected:
    void smashedPot() override;
    void checkHealer(SceneObject& smashedForm) override;
};

/// Sends a spell after whoever strikes it, with each hit.
class PotSpell : public PotKey {
public:
    Ref<SceneObject> spellTemplate;  // with a Bullet

    void onStart() override;

protected:
    void hit(Vec3 direction) override;
    void smashedPot() override;
};
