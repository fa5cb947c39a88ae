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
    /// What the player's language calls a key or mouse button.
    static std::string LocalName(const std::string& name);
    /// The player has no buttons but those on the screen.
    static bool IsTouch();

    /// The glyph of a pad's binding, whatever device is in use, and the sheet that has it.
    static std::string getSpriteFromButtonName(const std::string& name);
    static GlyphSheet GetPadSprites();

    void onCreate() override { instance = this; }

private:
    static std::string actionToSprite(const std::string& id);
};
