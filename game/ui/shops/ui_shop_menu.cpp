/*
 * Runs a shop from its opening until it switches itself off. onEnable() takes the player's hands,
 * the pause and the camera; select() moves the highlight and refreshes price and hints; confirming
 * hands the focus to the prompt, whose answer comes back through Close(), and a yes leads to
 * purchase(). leave() returns the control at once, but the object stays on until animate() has
 * shrunk the panels and camTimer has run out. The flag open divides the two phases and lets
 * letGo() run once for an opening, be it from leave() or from onDisable().
 */
#include "game/ui/shops/ui_shop_menu.h"

#include "engine/core/living.h"
#include "engine/render/virtual_camera.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/core/ui_control.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/input_camera/swap_control_scheme.h"
#include "game/ui/hud/ui_count.h"
#include "game/ui/menu/ui_prompt.h"
#include "game/ui/pause/ui_menu_pause_controller.h"
#include "game/ui/shops/ui_offers.h"
#include "game/weapons/inventory.h"

COMPONENT(UIShopMenu, UIMenu,
          FIELDS(grid, columnCount, panels, scaleCurve, tweenTime, bg, bgColor, soulCount,
                 currencyCost, priceColor, tooDearColor, costDisplay, soldOutText, playerLevel,
                 promptConfirm, cam, backButton) CALLS(ForceMenuBack))
COMPONENT(UIMenuStatUpgrades, UIShopMenu)
COMPONENT(UIMenuUpgrades, UIShopMenu)

// --- Opening and closing

void UIShopMenu::onEnable() {
    UIMenu::onEnable();
    open = true;
    scaleTween = shakeTimer = 0;
    backButton->setOn(true);
    panelsX = panels->place().x;
    // A key that is already held while the shop opens doesn't count as a press.
    escapeDown = Buttons::Held("Esc");
    SoundEngine::Event("MenuOpen", &object());
    UI_Control::HideUI();
    if (const auto& player = PlayerGlobal::instance) player->PauseInput_Cutscene(*this);
    if (const auto& pause = UIMenuPauseController::instance) pause->SetCanPause(false);
    focusCamera(true);
    select(0);
}

void UIShopMenu::onStart() {
    UIMenu::onStart();
    need(*this, backButton, bg, costDisplay, panels, soldOutText, soulCount);
    select(index);  // the offers were made after the shop had opened
}

void UIShopMenu::leave() {
    // While the question is open, going back answers it with no; the shop itself closes on the
    // next press.
    if (currentPrompt) return Close("confirm", false);
    if (!open) return;
    open = false;
    backButton->setOn(false);
    logInfo("CLOSE UPGRADE MENU");
    SoundEngine::Event("MenuClose", &object());
    LoseFocus(false);
    letGo();
    focusCamera(false);
}

/// The player has his hands again.
void UIShopMenu::letGo() {
    UI_Control::ShowUI();
    if (const auto& pause = UIMenuPauseController::instance) {
        pause->SetCanPause(true);
        pause->ForceEscPressed();  // the key that closed the shop doesn't open the menu
    }
    if (const auto& player = PlayerGlobal::instance) player->UnPauseInput_Cutscene(*this);
}

void UIShopMenu::onDisable() {
    UIMenu::onDisable();
    if (std::exchange(open, false)) letGo();  // gone with its level
}

void UIShopMenu::focusCamera(bool on) {
    constexpr float wayBack = 1, speed = 100;
    if (!cam) return;
    cam->priority = on ? 100 : 0;
    // Keeps the object on for a second after closing; without a camera camTimer stays 0 and just
    // the panels are waited for.
    camTimer = on ? 0 : wayBack;
    const auto& effects = PostprocessingControl::instance;
    // On the way back the focus is cleared just if it is still the shop's, so that a focus point
    // set by someone else meanwhile survives.
    if (!effects || !cam->lookAt) return;
    if (on)
        effects->SetFocusPoint(cam->lookAt, speed);
    else if (cam->lookAt == effects->GetFocusPoint())
        effects->SetFocusPoint(nullptr, speed);
}

// --- Choosing

UIOffer* UIShopMenu::offer() const {
    return index >= 0 && index < int(grid.size()) ? grid[std::size_t(index)].get() : nullptr;
}

void UIShopMenu::select(int newIndex) {
    if (newIndex < 0 || newIndex >= int(grid.size())) return;
    index = newIndex;
    for (UIOffer& one : living(grid))
        if (&one != offer()) one.DeHighlight();
    if (UIOffer* chosen = offer()) chosen->Highlight();
    checkCurrency();
}

void UIShopMenu::move(int distance) {
    const int wanted = index + distance;
    // No wrapping: with 3 columns and 6 offers, up from 4 leads to 1, while up from 1 would be -2
    // and is ignored.
    if (wanted < 0 || wanted >= int(grid.size())) return;
    select(wanted);
    SoundEngine::Event("MenuNavigation", &object());
}

void UIShopMenu::checkCurrency() {
    const UIOffer* chosen = offer();
    if (!chosen) return;
    const bool isForSale = chosen->IsForSale();
    costDisplay->setOn(isForSale);
    if (currencyCost) {
        currencyCost->text = std::to_string(chosen->GetCost());
        currencyCost->colour = chosen->CanAfford() ? priceColor : tooDearColor;
    }
    const auto* upgrade = dynamic_cast<const UI_UpgradeCell*>(chosen);
    // A locked upgrade isn't for sale either, but it isn't sold out, so it shows neither the price
    // nor this text.
    soldOutText->setOn(!isForSale && !(upgrade && upgrade->IsLocked()));
    if (playerLevel) playerLevel->text = std::to_string(Inventory::GetPlayerLevel());
    populateContextData(isForSale ? "ctx_upgrades_buy" : "ctx_upgrades_none");
}

void UIShopMenu::GotPointedAt(UIButton& entry) {
    const auto found = std::find(grid.begin(), grid.end(), dynamic_cast<UIOffer*>(&entry));
    if (hasControl && found != grid.end() && offer() != &entry) select(int(found - grid.begin()));
}

// The first click on an offer selects it and the next one asks. A mouse that has pointed at the
// offer has selected it already, so one click suffices.
void UIShopMenu::GotClicked(UIButton& entry) {
    if (offer() == &entry)
        OpenPrompt_Confirm();
    else
        GotPointedAt(entry);
}

void UIShopMenu::onClickEvent() {
    // Presses are ignored until the panels have grown fully.
    if (scaleTween >= 1) OpenPrompt_Confirm();
}

// --- Buying

void UIShopMenu::OpenPrompt_Confirm() {
    const UIOffer* chosen = offer();
    if (!hasControl || !chosen) return;
    logInfo("OPEN CONFIRM");
    if (!chosen->IsForSale() || !chosen->CanAfford() || !promptConfirm) return ShakeMenu();
    SoundEngine::Event("MenuSelect", &object());
    LoseFocus(false);  // the answer is the prompt's
    currentPrompt = promptConfirm;
    promptConfirm->GainFocus(true);
    populateContextData("ctx_upgrades_confirm");
}

void UIShopMenu::ShakeMenu() {
    constexpr float time = 0.25f;
    SoundEngine::Event("MenuSelectNotPossible", &object());
    shakeTimer = time;
}

void UIShopMenu::Close(const std::string& id, bool yes) {
    if (id != "confirm" || !currentPrompt) return;
    currentPrompt = nullptr;
    promptConfirm->LoseFocus(true);
    if (open) GainFocus(false);  // deaf to the press that answered
    if (yes)
        purchase();
    else
        logInfo("CANCEL PURCHASE");
    // The purchase may have changed the price or ended the sale, and the hints are still those of
    // the question.
    checkCurrency();
}

void UIShopMenu::purchase() {
    logInfo("PURCHASED UPGRADE");
    UIOffer* chosen = offer();
    if (!chosen || !chosen->IsForSale()) return;
    if (!chosen->CanAfford()) return logInfo("Not enough money");
    logInfo("Enough money, can buy");
    chosen->Purchase();
    if (const auto& player = PlayerGlobal::instance) player->CheckUpgrades();
}

// --- Each step and frame

void UIShopMenu::onStep() {
    if (const auto& controls = SwapControlScheme::instance)
        controls->DisableFullScreenInteractButton();
    UIMenu::onStep();
    const bool escape = Buttons::Held("Esc");
    // True on the step in which the key goes down, false while it stays down. It doesn't ask for
    // hasControl, so Esc also reaches leave() while the prompt has the focus.
    const bool pressedEscape = !std::exchange(escapeDown, escape) && escape;
    if (pressedEscape || (hasControl && pressedBack())) leave();
}

void UIShopMenu::onFrame() {
    constexpr float soulsShowTime = 1;
    UIMenu::onFrame();
    if (open) {
        UICount::ForceHideAll();
        soulCount->Show(soulsShowTime);
    }
    animate(Clock::unscaledFrameTime());
}

void UIShopMenu::animate(float time) {
    constexpr float shake = 80;  // units of the interface a second that it has left to shake
    // With a tweenTime of 0.2 a frame of 0.02 seconds adds 0.1 on opening and takes 0.2 on
    // closing: 0.2 seconds to grow, 0.1 to shrink.
    scaleTween = clamp01(scaleTween + (open ? 1 : -2) * time / tweenTime);
    countDown(shakeTimer, time);
    shakeSide = -shakeSide;
    bg->colour = bgColor.withAlpha(bgColor.a * scaleTween);
    if (panels) {
        panels->object().setLocalScale(Vec3(open ? scaleCurve(scaleTween) : scaleTween));
        // The side changes with the frame and the width follows the time left: 20 units at 0.25
        // seconds, 8 at 0.1.
        panels->setPlace({panelsX + shake * shakeTimer * shakeSide, panels->place().y});
    }
    if (open) return;
    countDown(camTimer, time);
    if (scaleTween <= 0 && camTimer <= 0) object().setOn(false);
}
