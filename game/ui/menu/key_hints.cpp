/*
 * Switches the text off after a touch and on again after a key or a clear push of the stick; with
 * no input the last state holds.
 */
#include "game/ui/menu/key_hints.h"

#include "engine/input/input.h"
#include "engine/ui/text.h"
#include "game/input_camera/buttons.h"

COMPONENT(KeyHints, Component)

void KeyHints::onFrame() {
    constexpr float meant = 0.5f;  // of a stick
    if (!input::touches().empty())
        isTouched = true;
    else if (Buttons::HeldAnyKey() || glm::length(Buttons::Axis(false)) > meant)
        isTouched = false;
    if (Text* text = object().get<Text>()) text->setEnabled(!isTouched);
}
