/*
 * Turns button tags in texts into sprite markup for the device in use. ParseString swaps each tag
 * for an id; actionToSprite picks the device family, asks Buttons for the binding and looks that
 * up among the family's glyphs. An index means something only on the sheet of its own family, so a
 * text from ParseString belongs with GetSpriteAsset, and a glyph from getSpriteFromButtonName with
 * GetPadSprites, which go by the pad even while another device is in use.
 */
#include "game/input_camera/controller_icons.h"

#include "engine/input/input.h"
#include "game/input_camera/buttons.h"

COMPONENT(ControllerIcons, Component,
          FIELDS(spritesXbox, spritesPs, spritesSwitch, spritesDesktop, spritesTouch))

namespace {

enum class Family { touch, desktop, xbox, ps, switchPad, none };

// Whatever has no family here comes out as none, and each caller picks its own fallback.
Family familyOf(DeviceStyle style) {
    switch (style) {
        case DeviceStyle::unknown: break;
        case DeviceStyle::xbox360:
        case DeviceStyle::xboxOne:
        case DeviceStyle::xboxSeries: return Family::xbox;
        case DeviceStyle::playStation2:
        case DeviceStyle::playStation3:
        case DeviceStyle::playStation4:
        case DeviceStyle::playStation5: return Family::ps;
        case DeviceStyle::nintendoSwitch: return Family::switchPad;
    }
    return Family::none;
}

/// Of the device in use.
Family family() {
    // The type is read as a pad style first. Only when that is unknown does the device class
    // decide, and whatever isn't the mouse counts as touch.
    const auto style = DeviceStyle(Buttons::GetDeviceType());
    if (style != DeviceStyle::unknown) return familyOf(style);
    const bool atDesk = Buttons::SameDevice(Buttons::GetDeviceClass(), int(DeviceClass::mouse));
    return atDesk ? Family::desktop : Family::touch;
}

/// Of the pad, whatever is in use; the commonest where it doesn't say or there is none.
Family padFamily() {
    const InputDevice* pad = input::padInUse();
    const Family known = pad ? familyOf(pad->style) : Family::none;
    return known == Family::none ? Family::xbox : known;
}

GlyphSheet sheetOf(Family family) {
    const auto& icons = ControllerIcons::instance;
    // Without the component there is an empty sheet, so callers needn't check for it.
    if (!icons) return {};
    switch (family) {
        case Family::touch: return icons->spritesTouch;
        case Family::xbox: return icons->spritesXbox;
        case Family::ps: return icons->spritesPs;
        case Family::switchPad: return icons->spritesSwitch;
        // none has no sheet of its own and shares the desktop's.
        case Family::desktop:
        case Family::none: break;
    }
    return icons->spritesDesktop;
}

/// What a glyph sheet shows at an index, and the names that stand for it.
struct Glyph {
    int index;
    std::vector<std::string_view> names;
};
using Glyphs = std::vector<Glyph>;

// Named because sprite() exchanges the two when the player has swapped the sticks.
constexpr int leftStick = 4, rightStick = 5;

// Shared by the touch and pad families. It is searched after the family's own table, so a name
// that stood in both would take the family's index.
const Glyphs& sticksAndShoulders() {
    static const Glyphs table{
        {leftStick,
         {"leftstick", "LeftStickLeft", "LeftStickDown", "LeftStickRight", "LeftStickUp"}},
        {rightStick,
         {"rightstick", "RightStickLeft", "RightStickDown", "RightStickRight", "RightStickUp"}},
        {6, {"lb", "LeftBumper", "Left Bumper"}},
        {7, {"lt", "Left Trigger", "LeftTrigger"}},
        {8, {"rt", "Right Trigger", "RightTrigger"}},
        {9, {"rb", "RightBumper", "Right Bumper"}},
        {10, {"lr"}},
        {11, {"DPad Left", "DPadLeft"}},
        {12, {"DPad Right", "DPadRight"}},
        {13, {"DPad Up", "DPadUp"}},
        {14, {"DPad Down", "DPadDown"}},
    };
    return table;
}

// Indices follow each family's sheet: X is 9 here, 2 on the Xbox sheet and 3 on the Switch one.
// Names can't be moved from table to table without checking the index.
const Glyphs touchGlyphs{{9, {"Z", "X"}},
                         {0, {"A", "Action1"}},
                         {1, {"B", "Action2"}},
                         {2, {"Action3"}},
                         {3, {"Y", "Action4", "E"}}};
const Glyphs xboxGlyphs{
    {0, {"A", "Action1"}}, {1, {"B", "Action2"}}, {2, {"X", "Action3"}}, {3, {"Y", "Action4"}}};
const Glyphs psGlyphs{{0, {"Cross"}}, {1, {"Circle"}}, {2, {"Square"}},   {3, {"Triangle"}},
                      {9, {"R1"}},    {6, {"L1"}},     {15, {"Options"}}, {16, {"TouchPad Button"}},
                      {17, {"Share"}}};
// Against xboxGlyphs, A and B trade places, and so do X and Y: Action1 is index 1 here and 0
// there.
const Glyphs switchGlyphs{{0, {"B", "Action2", "MenuBack", "NintendoSwitchBack"}},
                          {1, {"A", "Action1", "NintendoSwitchAccept", "MenuOk", "Confirm"}},
                          {2, {"Y", "Action4"}},
                          {3, {"X", "Action3"}},
                          {6, {"L"}},
                          {9, {"R"}}};

// Names must match exactly, upper and lower case included. The first glyph that has the name wins;
// -1 means there is none.
int find(const Glyphs& table, std::string_view name) {
    for (const Glyph& glyph : table)
        if (std::find(glyph.names.begin(), glyph.names.end(), name) != glyph.names.end())
            return glyph.index;
    return -1;
}

// When neither table has the name, `unknown` comes back as it is: the touch family passes a ready
// sprite, the pads pass the name itself, which then shows as plain text.
std::string sprite(const Glyphs& own, const std::string& name, const std::string& unknown) {
    int index = find(own, name);
    if (index < 0) index = find(sticksAndShoulders(), name);
    if (index < 0) return unknown;
    // The tables are told apart by address, so a caller must pass touchGlyphs itself, not a copy,
    // to keep the sticks on a touch screen unswapped.
    const bool swapped =
        &own != &touchGlyphs && Buttons::instance && Buttons::instance->IsSticksSwapped();
    if (swapped && (index == leftStick || index == rightStick))
        index = leftStick + rightStick - index;
    return text::join("<sprite=", index, ">");
}

// Without Buttons the id stands in for its binding and may still match a table.
std::string bindingName(const std::string& id) {
    return Buttons::instance ? Buttons::instance->GetBindingName(id) : id;
}

/// The button behind what a text calls it.
std::string buttonOf(const std::string& id) {
    if (id == "Arrow") return "Shoot";
    if (id == "Back") return "MenuBack";
    if (id == "Confirm") return "MenuOk";
    return id;
}

/// The same at keys and pads, where the triggers' actions may lie elsewhere.
std::string boundButtonOf(const std::string& id) {
    // The triggers go through their actions, so the glyph is that of the key or button bound to
    // the action, not of the trigger itself.
    return id == "lt" ? "LockMoveAim" : id == "rt" ? "AttackHeavy" : buttonOf(id);
}

}  // namespace

std::string ControllerIcons::ParseString(std::string_view text) {
    // Each tag is replaced throughout the text before the next is looked for. None of these is the
    // beginning of another; a new one that is must stand after the longer tag, or it would eat its
    // first part.
    static constexpr std::pair<std::string_view, const char*> tags[] = {
        {"BUTTON:ROLL", "Dodge"},
        {"BUTTON:BACK", "Back"},
        {"BUTTON:CONFIRM", "Confirm"},
        {"BUTTON:ARROW", "Arrow"},
        {"BUTTON:ATTACK", "Attack"},
        {"BUTTON:INTERACT", "Action"},
        {"BUTTON:LEFTRIGHT", "lr"},
        {"BUTTON:LEFTSTICK", "leftstick"},
        {"BUTTON:RIGHTSTICK", "rightstick"},
        {"BUTTON:LT", "lt"},
        {"BUTTON:LB", "MenuLeft"},
        {"BUTTON:RT", "rt"},
        {"BUTTON:RB", "MenuRight"},
        {"BUTTON:WEAPON1", "D_Up"},
        {"BUTTON:WEAPON2", "D_Left"},
        {"BUTTON:WEAPON3", "D_Right"},
        {"BUTTON:WEAPON4", "D_Down"}};
    std::string result(text);
    for (const auto& [tag, id] : tags)
        for (std::size_t at = result.find(tag); at != result.npos; at = result.find(tag, at)) {
            const std::string glyph = actionToSprite(id);
            result.replace(at, tag.size(), glyph);
            at += glyph.size();
        }
    return result;
}

std::string ControllerIcons::actionToSprite(const std::string& id) {
    switch (family()) {
        case Family::touch: {
            // On a touch screen lt is looked up as the left stick, before any binding is asked
            // for. A name that no table has shows sprite 9, the one for Z and X.
            const std::string name = bindingName(id == "lt" ? "leftstick" : buttonOf(id));
            logTrace("[BRQX] getButtonSpriteTouch - ", name);
            return sprite(touchGlyphs, name, "<sprite=9>");
        }
        case Family::desktop: {
            const std::string name = bindingName(boundButtonOf(id));
            // The desktop has no glyph table: the sheet itself is asked for the key's name. A key
            // without a picture is written out in the player's language.
            const int number = GetSpriteAsset().numberOf(name);
            return number < 0 ? LocalName(name) : text::join("<sprite=", number, ">");
        }
        case Family::xbox:
        case Family::ps: return getSpriteFromButtonName(bindingName(boundButtonOf(id)));
        case Family::switchPad: {
            // Back and Confirm skip the bindings. MenuBack and MenuOk stand in switchGlyphs
            // themselves, as 0 and 1.
            const std::string name = id == "Back"      ? "MenuBack"
                                     : id == "Confirm" ? "MenuOk"
                                                       : bindingName(boundButtonOf(id));
            logInfo("Getting sprite for actionID: ", id, " binding: ", name, " control: switch");
            logInfo("GetSWITCH: ", name);
            return sprite(switchGlyphs, name, name);
        }
        case Family::none: break;
    }
    // Reached for a pad whose style is known but belongs to no family.
    return "NONE";
}

std::string ControllerIcons::getSpriteFromButtonName(const std::string& name) {
    // padFamily never gives none, so the default case is the Xbox pad, also when no pad is there.
    switch (padFamily()) {
        case Family::ps: return sprite(psGlyphs, name, name);
        case Family::switchPad: return sprite(switchGlyphs, name, name);
        default: return sprite(xboxGlyphs, name, name);
    }
}

std::string ControllerIcons::LocalName(const std::string& name) {
    // translated may be unset, and an empty answer counts as no translation; either way the name
    // itself is shown.
    const std::string local = GlyphSheet::translated ? GlyphSheet::translated(name) : "";
    return local.empty() ? name : local;
}

GlyphSheet ControllerIcons::GetSpriteAsset() { return sheetOf(family()); }
GlyphSheet ControllerIcons::GetPadSprites() { return sheetOf(padFamily()); }
bool ControllerIcons::IsTouch() { return family() == Family::touch; }
