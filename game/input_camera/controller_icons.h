#pragma once
#include "engine/engine.h"
#include "engine/ui/font.h"

/// Texts name buttons by tags such as "BUTTON:ROLL". Each becomes the little picture of whatever
/// the player has to press for it on the device in use.
class ControllerIcons : public Component {
public:
    static inline Ref<ControllerIcons> instance;

    GlyphSheet spritesXbox, spritesPs, spritesSwitch, spritesDesktop, spritesTouch;

    static std::string ParseString(std::string_view text);
    static GlyphSheet GetSpriteAsset();
    /// The glyph of a binding; its name where the device has no pictures.
    static std::string getSpriteFromButtonName(const std::string& name);

    void onCreate() override { instance = this; }

private:
    static std::string actionToSprite(const std::string& id);
};
