/*
 * Spawns a shop from the template when triggered and then watches it in onStep(). Once the shop
 * has switched its object off, or if none could be spawned, what is left is destroyed and the
 * trigger reset, so the next use starts afresh.
 */
#include "game/ui/shops/shopkeeper.h"

#include "game/ui/hud/ui_canvas.h"
#include "game/ui/shops/ui_shop_menu.h"

COMPONENT(Shopkeeper, ButtonTarget, FIELDS(shopMenuTemplate))

void Shopkeeper::Trigger() {
    if (IsTriggered()) return;
    ButtonTarget::Trigger();
    const auto& display = UI_Canvas::instance;
    shopMenuInstance = spawn(shopMenuTemplate, display ? display->GetCanvas() : nullptr);
    if (!shopMenuInstance) return;
    if (UIShopMenu* shop = shopMenuInstance->getInChildren<UIShopMenu>(true)) shop->GainFocus(true);
}

void Shopkeeper::onStep() {
    if (!IsTriggered()) return;
    const UIShopMenu* shop =
        shopMenuInstance ? shopMenuInstance->getInChildren<UIShopMenu>(true) : nullptr;
    if (shop && shop->object().isOnInScene()) return;
    logInfo("NO SHOP INSTANCE");
    if (shopMenuInstance) shopMenuInstance->destroy();
    Reset();
}
