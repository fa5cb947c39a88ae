/*
 * Ties enchantments in the world to the item database, the inventory and the controller that wears
 * them. Both classes ask for their item every frame until the database has it, then take colour
 * and text from it once. A pickup puts the enchantment on if a slot is free; a stand switches it
 * on and off.
 */
#include "game/world/objects/collectables/charm.h"

#include "engine/render/mesh_renderer.h"
#include "game/places/button_prompt_area.h"
#include "game/story/dialogue/npc_character.h"
#include "game/weapons/enchants/enchant.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/inventory.h"

COMPONENT(Charm, DropItem, FIELDS(gem, halo))
COMPONENT(CharmStand, ButtonTarget, FIELDS(itemId, onlyFound, gem, halo, worn))

namespace {

// Null as long as there is no database, so callers must check.
InventoryItem* itemOf(std::string_view id) {
    return ItemDatabase::instance ? ItemDatabase::instance->GetItem(id) : nullptr;
}

void colour(const InventoryItem& item, const Ref<MeshRenderer>& gem,
            const Ref<MeshRenderer>& halo) {
    // An item without a prefab or enchantment leaves the template's colours as they are.
    const auto* enchant = item.prefab ? item.prefab->get<_Enchant>() : nullptr;
    if (!enchant) return;
    if (gem) gem->properties.set("_Color", enchant->color);
    for (const char* name : {"_Color", "_GlowColor"})
        if (halo) halo->properties.set(name, enchant->color);
}

}  // namespace

// --- Charm

void Charm::onFrame() {
    // A level that is tried by itself is there before the items.
    if (const InventoryItem* item = isReady ? nullptr : itemOf(itemId)) {
        // Set first and for good, so the description is added to the speech just once.
        isReady = true;
        colour(*item, gem, halo);
        if (auto* words = object().getInChildren<NPCCharacter>())
            words->speech_id.emplace_back().id = item->GetItemDescription();
    }
    DropItem::onFrame();
}

void Charm::getPickedUp() {
    DropItem::getPickedUp();
    InventoryItem* item = itemOf(itemId);
    EnchantController* enchants = EnchantController::instance.get();
    if (item && enchants && enchants->HasFreeSlot()) enchants->PutOn(*item);
}

// --- CharmStand

void CharmStand::onFrame() {
    const InventoryItem* item = itemOf(itemId);
    // The flag flips only when the item exists; until then the next frame tries again.
    if (item && !std::exchange(isReady, true)) show(*item);
    if (worn) worn->setOn(EnchantController::HasEnchantEquipped(itemId));
}

void CharmStand::show(const InventoryItem& item) {
    colour(item, gem, halo);
    if (auto* prompt = object().getInChildren<ButtonPromptArea>(true))
        prompt->SetSubject(item.GetItemName());
    const auto& inventory = Inventory::instance;
    // With no inventory there is nothing to compare with, and the parts stay on.
    if (onlyFound && inventory && !inventory->GetItem(itemId))
        for (SceneObject& part : object().children()) part.setOn(false);
}

void CharmStand::Trigger() {
    ButtonTarget::Trigger();
    // An item that isn't held yet is added before it is put on.
    if (const auto& inventory = Inventory::instance; inventory && !inventory->GetItem(itemId))
        inventory->AddItem(itemId, 1);
    InventoryItem* item = itemOf(itemId);
    if (EnchantController* enchants = EnchantController::instance.get(); item && enchants) {
        if (EnchantController::HasEnchantEquipped(itemId))
            enchants->TakeOff(itemId);
        else
            enchants->PutOn(*item);
    }
    Reset();
}
