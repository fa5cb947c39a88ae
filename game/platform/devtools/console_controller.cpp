/*
 * Moves a selection over seven columns of console buttons with a pad, clicks the selected one, and
 * changes the shadow values of a chosen light. The work is done in onStep; onFrame calls it while
 * the time scale is zero or less, so that the console also answers in a stopped game. Moving sets
 * buttonDown, which blocks further input until the stick is back near its centre.
 */
#include "game/platform/devtools/console_controller.h"

#include "engine/input/device.h"
#include "engine/render/light.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "game/input_camera/buttons.h"
#include "game/platform/devtools/game_console.h"

COMPONENT(ConsoleController, Component,
          FIELDS(selector, column1, column2, column3, column4, column5, column6, column7, lightText)
              CALLS(DoGetLightSource, ClearLight))

static constexpr int columnCount = 7;

// Takes 0 to 6, one less than the number in the field's name, and doesn't check it; move keeps
// currColumn in that range.
const std::vector<Ref<Button>>& ConsoleController::column(int number) const {
    const std::vector<Ref<Button>>* all[columnCount] = {&column1, &column2, &column3, &column4,
                                                        &column5, &column6, &column7};
    return *all[number];
}

void ConsoleController::onFrame() {
    if (Clock::timeScale() <= 0) onStep();
}

void ConsoleController::onStep() {
    constexpr float threshold = 0.2f;
    if (!GameConsole::instance || !GameConsole::instance->show) return;
    // Stands before the test of the device, so the light can be tuned without a pad as well.
    tuneLight();
    if (Buttons::GetDeviceClass() != int(DeviceClass::controller)) return;  // the others write
    const Vec2 stick = Buttons::Axis(false);
    const bool isHeld = std::max(std::abs(stick.x), std::abs(stick.y)) > threshold;
    // The step that notices the release also ends here; the next one can move again.
    if (buttonDown) {
        buttonDown = isHeld;
        return;
    }
    const auto tapped = Buttons::TappedExcludeMouse;
    // Sideways is tested first, so a diagonal push changes the column and not the row.
    if (stick.x > threshold || tapped("M_Right")) return move(1, 0);
    if (stick.x < -threshold || tapped("M_Left")) return move(-1, 0);
    if (stick.y < -threshold || tapped("M_Down")) return move(0, 1);
    if (stick.y > threshold || tapped("M_Up")) return move(0, -1);
    const auto& buttons = column(currColumn);
    if (tapped("MenuOk") && index < int(buttons.size()) && buttons[std::size_t(index)])
        buttons[std::size_t(index)]->Click();
}

/// Past an end it goes on at the other one.
void ConsoleController::move(int columns, int rows) {
    buttonDown = true;
    // Adding the count keeps the left side from going negative: from column 0 to the left gives (0
    // - 1 + 7) % 7 = 6.
    currColumn = (currColumn + columns + columnCount) % columnCount;
    const auto& buttons = column(currColumn);
    const int count = int(buttons.size());
    // The row is kept when the column changes. Going from row 5 into a column of 3 buttons starts
    // at row 0, and going up from row 0 there leads to row 2.
    index += rows;
    if (index < 0) index = count - 1;
    if (index >= count) index = 0;
    if (selector && count > 0 && buttons[std::size_t(index)])
        selector->setPosition(buttons[std::size_t(index)]->object().position());
}

// --- The sun

void ConsoleController::DoGetLightSource() {
    sourceLight = nullptr;
    // The first active sun is kept; the test of sourceLight makes the loop pass over later ones.
    for (Light* light : world().all<Light>())
        if (!sourceLight && light->kind == Light::Kind::sun && light->isActive())
            sourceLight = light;
    if (lightText)
        lightText->text =
            sourceLight ? "Light: " + sourceLight->object().name : std::string("Get Light: NULL");
}

// The label keeps its last text, since tuneLight returns early without a light.
void ConsoleController::ClearLight() { sourceLight = nullptr; }

void ConsoleController::tuneLight() {
    constexpr float change = 0.1f;  // a step
    if (!sourceLight) return;
    Light& light = *sourceLight;
    // Added once per step for as long as a button is held, so ten steps change a value by about 1.
    const float way = Buttons::Held("LockMoveAim") ? -change : change;
    if (Buttons::Held("M_Right")) light.shadowBias += way;
    if (Buttons::Held("M_Up")) light.shadowNormalBias += way;
    if (Buttons::Held("M_Down")) light.shadowNearPlane += way;
    if (lightText)
        lightText->text = text::join(light.object().name, ' ', light.shadowBias, ' ',
                                     light.shadowNormalBias, ' ', light.shadowNearPlane);
}
