/*
 * Small displays for development, each a component that works without the others. They read the
 * game's state anew as frames pass, except DebugText, which other code feeds through Print.
 */
#include "game/platform/devtools/debug_displays.h"

#include <cstdio>

#include "engine/core/living.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/actors/player_global.h"
#include "game/core/touch_control_config.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/weapons/inventory.h"

COMPONENT(FPSDisplay, Component)
COMPONENT(DebugText, Component)
COMPONENT(StatDebug, Component, FIELDS(id))
COMPONENT(DebugLocks, Component, FIELDS(locks))
COMPONENT(DebugScript, Component, FIELDS(obj))

void FPSDisplay::onFrame() {
    constexpr float smoothing = 0.1f;
    // Goes a tenth of the way to the newest frame time: at 0.016, one frame of 0.116 seconds
    // raises it only to 0.026. It starts at 0, so the first readings are too fast.
    deltaTime += (Clock::unscaledFrameTime() - deltaTime) * smoothing;
    Text* shown = object().get<Text>();
    const auto& effects = PostprocessingControl::instance;
    // A time of zero would be divided by below.
    if (!shown || !effects || deltaTime <= 0) return;
    char times[64];
    // A smoothed time of 0.0167 seconds reads "16.7 ms (60 fps), ".
    std::snprintf(times, sizeof times, "%.1f ms (%.0f fps), ", deltaTime * 1000, 1 / deltaTime);
    shown->text =
        text::join(times, screen::width(), 'x', screen::height(), ", AA: ", effects->GetAAState(),
                   ", Forward, ", enumName(TouchControlConfig::touchConfig.graphicsMode));
}

void DebugText::Print(const std::string& line) {
    // Lines printed before there is an instance are dropped, not kept for later.
    if (!instance) return;
    instance->strings.push_back(line + '\n');
    // One line comes in and at most one goes out, so a ninth line pushes out the oldest.
    if (instance->strings.size() > mostLines) instance->strings.pop_front();
}

void DebugText::onLateFrame() {
    Text* shown = object().get<Text>();
    if (!shown) return;
    // Built anew in the late part of the frame, so lines printed during onFrame appear in the same
    // picture.
    shown->text.clear();
    for (const std::string& line : strings) shown->text += line;
}

void StatDebug::onFrame() {
    static const Colour missing{0.5f, 0.5f, 0.5f};
    const InventoryItem* item = Inventory::instance ? Inventory::instance->GetItem(id) : nullptr;
    int left = item ? item->stackCount : 0;
    // Counts down across the pictures: with 2 of the item and 4 pictures, the first two turn white
    // and the others grey. Without the item all are grey.
    for (Image* image : object().getAllInChildren<Image>())
        image->colour = left-- > 0 ? Colour::white : missing;
}

void DebugLocks::onStart() {
    // Lamps start dark and stay so until there is a player to ask.
    for (SceneObject& lamp : living(locks)) lamp.setOn(false);
}

void DebugLocks::onFrame() {
    const auto& player = PlayerGlobal::instance;
    if (!player) return;
    // The order must match that of the lamps in locks, which are paired with it by index; the loop
    // ends with the shorter of the two.
    const bool isLocked[] = {player->InputPaused(), player->IsInputPausedTalk(),
                             player->IsInputPausedCutscene()};
    for (std::size_t i = 0; i < locks.size() && i < std::size(isLocked); ++i)
        if (locks[i]) locks[i]->setOn(isLocked[i]);
}

void DebugScript::onFrame() {
    // Reacts to the press and not to the holding, so the object switches once for each press.
    if (obj && input::wentDownInFrame(Key::k)) obj->setOn(!obj->isOn());
}
