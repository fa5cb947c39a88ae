/*
 * Ties an enemy to the shared combat list and to his allies. inCombat says that he is in a fight
 * and outlasts being switched off, while his place in the combat list is given up on disabling and
 * taken again on enabling. A static list, kept from creation to destruction, lets a shout find
 * those nearby.
 */
#include "game/ai/combat_engager.h"

#include "engine/core/living.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"
#include "game/ai/combat_control.h"

COMPONENT(CombatEngager, Component, CALLS(Engage, Disengage, ShoutToAllies, OnDeath))

void CombatEngager::onCreate() { listOfObjects.push_back(this); }

void CombatEngager::onStart() { brain = object().get<AI_Brain>(); }

void CombatEngager::onDestroy() { std::erase(listOfObjects, this); }

// Who sleeps far away doesn't keep the battle music going.

void CombatEngager::onEnable() {
    if (inCombat) Engage();
}

void CombatEngager::onDisable() {
    if (inCombat && CombatControl::instance) CombatControl::instance->LeaveCombat(*this);
}

void CombatEngager::Engage() {
    inCombat = true;
    // While inactive he merely notes the fight; onEnable enters it later.
    if (CombatControl::instance && isActive()) CombatControl::instance->EnterCombat(*this);
}

void CombatEngager::Disengage() {
    inCombat = false;
    if (CombatControl::instance) CombatControl::instance->LeaveCombat(*this);
}

void CombatEngager::OnDeath() {
    // Outside a fight there is nothing to leave, and LeaveCombat with an empty list would sound
    // the end of a battle.
    if (inCombat) Disengage();
}

void CombatEngager::ShoutToAllies() {
    constexpr float earshot = 15;
    if (!brain) return;
    const auto all = listOfObjects;  // who comes to aid may bring others
    for (CombatEngager& ally : living(all)) {
        const Vec3 there = ally.object().position();
        // Distance comes first, which spares the sight check for those out of earshot.
        if (distance(object().position(), there) < earshot && brain->CanSeePoint(there))
            ally.AidAlly();
    }
}

void CombatEngager::AidAlly() {
    if (brain && PlayerGlobal::instance)
        brain->CommunicateTargetPosition(PlayerGlobal::instance->object().position());
}
