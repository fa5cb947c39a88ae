/*
 * Keeps one cell of the weapon page in step with the hero's equipment. The lock mark is set when
 * the item is checked or confirmed, while the mark of the second weapon is read from the equipment
 * again in onFrame(). Confirming a weapon that the player owns puts it into the right hand, has
 * the page clear its lock selection, and makes the weapon held before the second one.
 */
#include "game/ui/pause/ui_weapon_cell.h"

#include "engine/ui/image.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/ui/pause/ui_item_pages.h"
#include "game/weapons/inventory_item.h"
#include "game/weapons/player_equipment.h"

COMPONENT(UIWeaponCell, UICollectableCell, FIELDS(lockedInHighlighter, secondMark))

void UIWeaponCell::checkItem() {
    UICollectableCell::checkItem();
    const auto& equipment = PlayerEquipment::instance;
    const InventoryItem* inHand = equipment ? equipment->GetRightHandWeapon() : nullptr;
    inHand && inHand->id == itemId ? EngageLock() : DisengageLock();
}

void UIWeaponCell::EngageLock() {
    static const Colour faithful{1, 0.47f, 0.64f};  // who has never struck with anything else
    if (!lockedInHighlighter) return;
    lockedInHighlighter->object().setOn(true);
    const bool onlyUmbrella =
        itemId == "umbrella" && GameSave::GetSaveData()->GetCountKey("slash_counter_non_umb") <= 0;
    lockedInHighlighter->colour = onlyUmbrella ? faithful : Colour::white;
}

void UIWeaponCell::DisengageLock() {
    if (lockedInHighlighter) lockedInHighlighter->object().setOn(false);
}

void UIWeaponCell::onFrame() {
    UICollectableCell::onFrame();
    const auto& equipment = PlayerEquipment::instance;
    const InventoryItem* second = equipment ? equipment->GetSecondWeapon() : nullptr;
    if (secondMark) secondMark->setOn(second && second->id == itemId);
}

void UIWeaponCell::Highlight() {
    UICollectableCell::Highlight();
    // On a page of another type the cast gives null and no stats are set.
    if (auto* page = dynamic_cast<UIMenuWeapons*>(masterMenu.get()))
        page->SetWeaponStats(itemData.get());
}

void UIWeaponCell::Clicked() {
    checkItem();
    UICollectableCell::Clicked();
    if (!itemData || itemData->stackCount <= 0) return logInfo("DOESNT HAVE THIS ITEM: ", itemId);
    logInfo("HAS ITEM");
    const auto& equipment = PlayerEquipment::instance;
    if (!equipment) return;
    InventoryItem* before = equipment->GetRightHandWeapon();
    equipment->SetRightHandWeapon(itemId, true);
    EngageLock();
    if (masterMenu) masterMenu->ClearLockSelection(this);
    // Confirming the weapon that is in the hand already leaves the pointer the same, so it doesn't
    // become its own second weapon and no sound is played.
    if (equipment->GetRightHandWeapon() == before) return;
    if (before) equipment->SetSecondWeapon(*before);
    SoundEngine::Event("WeaponEquip", &object());
}
