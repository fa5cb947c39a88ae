#include "game/weapons/enchants/enchant_controller.h"

#include "game/actors/player/damageable_player.h"
#include "game/weapons/enchants/enchant.h"
#include "game/weapons/inventory_item.h"

COMPONENT(EnchantController, Component, FIELDS(maxEnchants))

// --- What he wears

void EnchantController::onStart() {
    enchants.resize(std::size_t(std::max(maxEnchants, 0)));
    for (int slot = 0; slot < maxEnchants; ++slot)
        if (InventoryItem* item = GetItem(slot)) SetEnchant(slot, item);
}

void EnchantController::SetEnchant(int slot, InventoryItem* item) {
    if (item) logInfo("Set Enchant [slot:", slot, "]:- ", item->prefab ? item->prefab->name : "");
    if (slot < 0 || slot >= int(std::min(enchants.size(), enchantIds.size()))) return;
    Ref<_Enchant>& worn = enchants[std::size_t(slot)];
    if (worn) worn->object().destroy();
    worn = nullptr;
    const bool isWearable = item && item->prefab;
    if (isWearable) worn = spawn(item->prefab, &object())->get<_Enchant>();
    if (worn) worn->SetItem(item);
    enchantIds[std::size_t(slot)] = isWearable ? item->id : "";

    int bonus = 0;
    for (const Ref<_Enchant>& one : enchants) bonus += one ? one->hpModifier : 0;
    logInfo("Calculated HP Buff: ", bonus);
    if (auto* player = object().get<DamageablePlayer>()) player->SetHealthBonus(bonus);
}

_Enchant* EnchantController::GetEnchant(int slot) const {
    return slot >= 0 && slot < int(enchants.size()) ? enchants[std::size_t(slot)].get() : nullptr;
}

InventoryItem* EnchantController::GetItem(int slot) const {
    if (slot < 0 || slot >= int(enchantIds.size()) || !ItemDatabase::instance) return nullptr;
    return ItemDatabase::instance->GetItem(enchantIds[std::size_t(slot)]);
}

bool EnchantController::HasEnchantEquipped(std::string_view id) {
    return std::find(enchantIds.begin(), enchantIds.end(), id) != enchantIds.end();
}

// --- What they do

void EnchantController::ActiveAbility(Damageable& target, float damage) {
    const Ref<Damageable> still = &target;
    for (const Ref<_Enchant>& one : std::vector(enchants))
        if (one && still) one->ActiveAbility(target, damage);
}

void EnchantController::ActiveArrowAbility(Vec3 point, Vec3 oldVelocity) {
    for (const Ref<_Enchant>& one : std::vector(enchants))
        if (one) one->ActiveArrowAbility(point, oldVelocity);
}

namespace {

using Enchants = std::vector<Ref<_Enchant>>;

template <auto Modifier>
float passThrough(const Enchants& enchants, float value) {
    for (const Ref<_Enchant>& one : enchants)
        if (one) value = ((*one).*Modifier)(value);
    return value;
}

template <class Question>
bool anySays(const Enchants& enchants, Question question) {
    return std::any_of(enchants.begin(), enchants.end(),
                       [&](const Ref<_Enchant>& one) { return one && question(*one); });
}

}  // namespace

float EnchantController::DamageModifier(float value) const {
    return passThrough<&_Enchant::DamageModifier>(enchants, value);
}
float EnchantController::ArrowDamageModifier(float value) const {
    return passThrough<&_Enchant::ArrowDamageModifier>(enchants, value);
}
float EnchantController::BombDamageModifier(float value) const {
    return passThrough<&_Enchant::BombDamageModifier>(enchants, value);
}
float EnchantController::MovementSpeedModifier(float value) const {
    return passThrough<&_Enchant::MovementSpeedModifier>(enchants, value);
}
float EnchantController::EnemyVisionDistanceModifier(float value) const {
    return passThrough<&_Enchant::EnemyVisionDistanceModifier>(enchants, value);
}

float EnchantController::ArrowChargeTime(float seconds) const {
    for (const Ref<_Enchant>& one : enchants)
        if (one) seconds *= one->arrowChargeTimeMultiplier;
    return seconds;
}

bool EnchantController::CanGetKnockedOver(DamageType type) const {
    return !anySays(enchants, [=](const _Enchant& one) { return !one.CanGetKnockedOver(type); });
}
bool EnchantController::ImmuneTo(DamageType type) const {
    return anySays(enchants, [=](const _Enchant& one) { return one.ImmuneTo(type); });
}
bool EnchantController::Lightfoot() const {
    return anySays(enchants, [](const _Enchant& one) { return one.Lightfoot(); });
}
bool EnchantController::ForcePlantGrow() const {
    return anySays(enchants, [](const _Enchant& one) { return one.ForcePlantGrow(); });
}

EnchantController::DamageType EnchantController::GetMeleeDamageType(DamageType type) const {
    for (const Ref<_Enchant>& one : enchants)
        if (type == DamageType::Standard && one) type = one->damageType;
    return type;
}

EnchantController::DamageType EnchantController::GetArrowDamageType(DamageType type) const {
    if (type != DamageType::Standard && type != DamageType::Arrow) return type;
    for (const Ref<_Enchant>& one : enchants)
        if (one && one->damageType != DamageType::Standard) return one->arrowDamageType;
    return type;
}
