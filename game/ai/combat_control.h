#pragma once
#include "engine/engine.h"

class CombatEngager;

/// Plays the battle music while at least one enemy is engaged. When the last one leaves, the audio
/// state "BattleResult" says whether he has fallen, "Won", or not, "Left".
class CombatControl : public Component {
public:
    static inline Ref<CombatControl> instance;

    std::vector<Ref<CombatEngager>> aiList;

    void EnterCombat(CombatEngager& enemy);
    void LeaveCombat(CombatEngager& enemy);

    void onCreate() override;
};
