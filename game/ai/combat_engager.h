#pragma once
#include "engine/engine.h"

class AI_Brain;

/// Tells that its enemy is in a fight with the player; the battle music counts them.
class CombatEngager : public Component {
public:
    void Engage();
    void Disengage();
    bool IsInCombat() const { return inCombat; }
    /// Allies nearby that he sees learn where the player is.
    void ShoutToAllies();
    void AidAlly();
    void OnDeath();

    void onCreate() override;
    void onEnable() override;
    void onStart() override;
    void onDisable() override;
    void onDestroy() override;

private:
    static inline std::vector<Ref<CombatEngager>> listOfObjects;

    Ref<AI_Brain> brain;
    bool inCombat = false;
};
