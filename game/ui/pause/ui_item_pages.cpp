/*
 * Moves a highlight among the entries of the item pages and answers clicks, pointing and
 * directions. In a grid, index is the wanted entry and oldIndex the highlighted one; moves go
 * through moveTo, which clamps, and updateIndex, which swaps the highlight. The trinkets go round
 * at the edges, while the weapons stop at top and bottom. The inventory page has no grid: it walks
 * a fixed layout with currentObject and uses prevButton to pick the way up or down.
 */
#include "game/ui/pause/ui_item_pages.h"

#include "engine/ui/text.h"
#include "game/core/dialogue_manager.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/ui/pause/ui_collectable_cell.h"
#include "game/ui/pause/ui_menu_pause_controller.h"
#include "game/ui/pause/ui_weapon_cell.h"
#include "game/weapons/inventory_item.h"
#include "game/weapons/melee/weapon.h"

COMPONENT(UIItemPage, UIMenu)
COMPONENT(UIItemGrid, UIItemPage, FIELDS(columnCount))
COMPONENT(UIMenuCollectables, UIItemGrid)
COMPONENT(UIMenuWeapons, UIItemGrid,
          FIELDS(statWindow, statDamage, statSpeed, statRange, statSwings))
COMPONENT(UIMenuInventory, UIItemPage, FIELDS(bossSouls, hpTracker, apTracker))

// --- UIItemPage

void UIItemPage::onStep() {
    UIMenu::onStep();
    // While a magnified cell has the focus the page ignores back, so the press closes the item and
    // not the whole menu.
    if (!hasControl) return;
    const auto& pause = UIMenuPauseController::instance;
    if (pressedBack() && pause && pause->IsPaused()) pause->UnPause();
}

void UIItemPage::GotPointedAt(UIButton& entry) {
    // Pointing chooses an entry just as a click on the page does, but not while something else has
    // control.
    if (hasControl) GotClicked(entry);
}

// --- UIItemGrid

void UIItemGrid::onStart() {
    UIItemPage::onStart();
    for (UIButton* one : object().getAllInChildren<UIButton>()) grid.push_back(one);
    // Virtual: a derived page's own updateIndex runs here, so the grid must be filled first.
    updateIndex();
}

void UIItemGrid::onEnable() {
    UIItemPage::onEnable();
    // The grid is empty until onStart has run. Later this highlights the chosen entry afresh.
    if (!grid.empty()) updateIndex();
}

UIButton* UIItemGrid::entry() const {
    return index >= 0 && index < int(grid.size()) ? grid[std::size_t(index)].get() : nullptr;
}

void UIItemGrid::updateIndex() {
    // The old entry is left before the new one is highlighted, as cells share the page's texts and
    // a magnified one closes in DeHighlight. With an unchanged index only Highlight is repeated.
    if (oldIndex >= 0 && oldIndex != index) grid[std::size_t(oldIndex)]->DeHighlight();
    if (UIButton* chosen = entry()) chosen->Highlight();
    oldIndex = index;
}

void UIItemGrid::moveTo(int newIndex) {
    if (grid.empty()) return;
    // Callers may pass an index beyond either end; it lands on the first or last entry.
    index = std::clamp(newIndex, 0, int(grid.size()) - 1);
    updateIndex();
    SoundEngine::Event("MenuNavigation", &object());
}

/// Round and round in its row, of which the last may be shorter.
void UIItemGrid::moveInRow(int direction) {
    const int column = index % columnCount, first = index - column;
    const int length = std::min(columnCount, int(grid.size()) - first);
    // Adding length keeps the sum from going negative on the way left. With 14 entries in rows of
    // six, right from 13 has first 12 and length 2, and (1 + 1 + 2) % 2 leads back to 12. An empty
    // grid has length 0 and must not reach the division.
    if (length > 0) moveTo(first + (column + direction + length) % length);
}

void UIItemGrid::GotClicked(UIButton& clicked) {
    const auto found = std::find(grid.begin(), grid.end(), &clicked);
    // Buttons outside the grid are ignored, and the chosen entry isn't chosen again, which also
    // spares the sound.
    if (found != grid.end() && found - grid.begin() != index) moveTo(int(found - grid.begin()));
}

// --- UIMenuCollectables

void UIMenuCollectables::updateIndex() {
    UIItemGrid::updateIndex();
    updateHelp();
}

/// What is looked at closely already has control.
void UIMenuCollectables::updateHelp() {
    const auto* cell = dynamic_cast<const UICollectableCell*>(entry());
    // A cell has control while it is magnified, so the hint to look closer is shown only before
    // that.
    const bool canLook = cell && cell->HasItem() && !cell->hasControl;
    populateContextData(canLook ? "ctxt_trinkets_active" : "ctxt_trinkets");
}

void UIMenuCollectables::gainFocus() {
    UIItemGrid::gainFocus();
    // When an item is closed, the cell loses its focus before the page gains it, so updateHelp can
    // offer the closer look again.
    updateHelp();
}

void UIMenuCollectables::loseFocus() {
    UIItemGrid::loseFocus();
    populateContextData("ctxt_trinkets");
}

void UIMenuCollectables::onUpEvent() {
    const int count = int(grid.size());
    // From the top row to the last: with 12 entries in rows of six, 2 leads to 8, and down from 8
    // leads back to 2.
    moveTo(index < columnCount ? index + count - columnCount : index - columnCount);
}

void UIMenuCollectables::onDownEvent() {
    const int wanted = index + columnCount;
    moveTo(wanted >= int(grid.size()) ? index % columnCount : wanted);
}

// --- UIMenuWeapons

void UIMenuWeapons::onStart() {
    UIItemGrid::onStart();
    // Comes after the base, which fills the grid and highlights the first entry.
    highlightCurrentWeapon();
}

void UIMenuWeapons::onEnable() {
    UIItemGrid::onEnable();
    populateContextData("ctx_weapons");
    highlightCurrentWeapon();
}

void UIMenuWeapons::highlightCurrentWeapon() {
    const std::string& inHand = GameSave::GetSaveData()->GetWeaponId();
    for (std::size_t i = 0; i < grid.size(); ++i) {
        const auto* cell = dynamic_cast<const UIWeaponCell*>(grid[i].get());
        if (!cell || cell->itemId != inHand) continue;
        index = int(i);
        // Calls updateIndex and not moveTo, so opening the page makes no navigation sound. If no
        // cell matches, the choice stays as it was.
        return updateIndex();
    }
}

void UIMenuWeapons::onUpEvent() { moveTo(index < columnCount ? index : index - columnCount); }

void UIMenuWeapons::onDownEvent() {
    // Subtracting one keeps a full last row from counting as one more: 6 entries in rows of three
    // end in row 1. With 7 entries, down from 5 asks for 8, and moveTo clamps it to 6.
    const int count = int(grid.size()), lastRow = (count - 1) / columnCount;
    moveTo(index / columnCount == lastRow ? index : index + columnCount);
}

void UIMenuWeapons::onClickEvent() {
    if (UIButton* chosen = entry()) chosen->Clicked();
}

void UIMenuWeapons::ClearLockSelection(UIButton* equipped) {
    // With null as equipped, every entry is released.
    for (const Ref<UIButton>& one : grid)
        if (one != equipped) one->DisengageLock();
}

void UIMenuWeapons::SetWeaponStats(InventoryItem* item) {
    constexpr float staminaOfACombo = 3;
    if (statWindow) statWindow->setOn(item != nullptr);
    if (!item) return logInfo("stats: Item is void");
    const _Weapon* weapon = item->prefab ? item->prefab->getInChildren<_Weapon>(true) : nullptr;
    if (!weapon) return logInfo("stats: no weapon: ", item->id);
    const auto show = [](const Ref<Text>& text, float value) {
        if (text) text->text = DialogueManager::Decimal(value);
    };
    show(statDamage, weapon->baseDamage);
    // Whole swings only: a stamina of 0.7 gives 4. The lower bound avoids dividing by zero.
    show(statSwings, std::floor(staminaOfACombo / std::max(weapon->stamina, 0.01f)));
    show(statSpeed, weapon->slashTime);
    show(statRange, weapon->slashRadius);
}

// --- UIMenuInventory

UIButton* UIMenuInventory::soul(std::size_t number) const {
    // Null for a soul the scene hasn't set; go then does nothing.
    return number < bossSouls.size() ? bossSouls[number].get() : nullptr;
}

void UIMenuInventory::onStart() {
    UIItemPage::onStart();
    prevButton = currentObject;
    currentObject = soul(0);
    if (currentObject) currentObject->Highlight();
}

void UIMenuInventory::onEnable() {
    UIItemPage::onEnable();
    populateContextData("ctxt_inventory");
    // None before onStart; afterwards the last choice is kept from one opening to the next.
    if (currentObject) currentObject->Highlight();
}

void UIMenuInventory::GotClicked(UIButton& entry) {
    if (currentObject == &entry) return;
    // Remembers just one step back, which onUpEvent and onDownEvent use to choose the way.
    prevButton = currentObject;
    if (prevButton) prevButton->DeHighlight();
    currentObject = &entry;
    entry.Highlight();
    SoundEngine::Event("MenuNavigation", &object());
}

void UIMenuInventory::go(UIButton* from, UIButton* to) {
    // Moves only if the highlight is really on from, so callers can name a pair without checking
    // it themselves.
    if (from && to && currentObject == from) GotClicked(*to);
}

void UIMenuInventory::onLeftEvent() {
    if (currentObject == apTracker) return go(apTracker.get(), hpTracker.get());
    // No going round: from the leftmost soul neither pair fits and the highlight stays.
    currentObject == soul(2) ? go(soul(2), soul(1)) : go(soul(1), soul(0));
}

void UIMenuInventory::onRightEvent() {
    if (currentObject == hpTracker) return go(hpTracker.get(), apTracker.get());
    currentObject == soul(0) ? go(soul(0), soul(1)) : go(soul(1), soul(2));
}

/// From the middle soul there are two ways down, and two up to it: one goes back the way one came.
void UIMenuInventory::onDownEvent() {
    if (currentObject == soul(0)) return go(soul(0), hpTracker.get());
    if (currentObject == soul(2)) return go(soul(2), apTracker.get());
    // Reached from apTracker the middle soul leads back there, and in other cases to hpTracker.
    go(soul(1), prevButton == apTracker ? apTracker.get() : hpTracker.get());
}

void UIMenuInventory::onUpEvent() {
    // Only the last step counts: middle soul, down to hpTracker, right to apTracker, then up leads
    // to the third soul, since prevButton is now hpTracker.
    const bool fromMiddle = prevButton == soul(1);
    if (currentObject == hpTracker) return go(hpTracker.get(), soul(fromMiddle ? 1 : 0));
    go(apTracker.get(), soul(fromMiddle ? 1 : 2));
}
