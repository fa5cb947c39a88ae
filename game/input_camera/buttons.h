#pragma once
#include <set>

#include "engine/engine.h"
#include "engine/input/input.h"

/// The one place where the game reads its controls: buttons by name, sampled once per physics step
/// and once per frame while time stands still. A tap lasts one sample. Keys, pads and on-screen
/// controls all arrive here as the same actions.
///
/// Without a living layer every question is answered with false, zero or none.
class Buttons : public Component {
public:
    struct PlayerActions : ActionSet {
        InputAction Left{*this, "Move Left", {PadControl::leftStickLeft, Key::leftArrow, Key::a}};
        InputAction Right{
            *this, "Move Right", {PadControl::leftStickRight, Key::rightArrow, Key::d}};
        InputAction Up{*this, "Move Up", {PadControl::leftStickUp, Key::upArrow, Key::w}};
        InputAction Down{*this, "Move Down", {PadControl::leftStickDown, Key::downArrow, Key::s}};
        InputAction D_Left{*this, "DPad Left", {PadControl::dPadLeft, Key::digit2}};
        InputAction D_Right{*this, "DPad Right", {PadControl::dPadRight, Key::digit3}};
        InputAction D_Up{*this, "DPad Up", {PadControl::dPadUp, Key::digit1}};
        InputAction D_Down{*this, "DPad Down", {PadControl::dPadDown, Key::digit4}};
        InputAction M_Left{*this, "MenuDPad Left", {PadControl::dPadLeft}};
        InputAction M_Right{*this, "MenuDPad Right", {PadControl::dPadRight}};
        InputAction M_Up{*this, "MenuDPad Up", {PadControl::dPadUp}};
        InputAction M_Down{*this, "MenuDPad Down", {PadControl::dPadDown}};
        InputAction AimLeft{*this, "Aim Left", {PadControl::rightStickLeft}};
        InputAction AimRight{*this, "Aim Right", {PadControl::rightStickRight}};
        InputAction AimUp{*this, "Aim Up", {PadControl::rightStickUp}};
        InputAction AimDown{*this, "Aim Down", {PadControl::rightStickDown}};
        InputAction Attack{*this, "Attack", {Key::v, PadControl::action3}};
        InputAction AttackHeavy{*this, "AttackHeavy", {Key::b, PadControl::rightTrigger}};
        InputAction Dodge{*this, "Dodge", {Key::space, Key::c, PadControl::action1}};
        InputAction Shoot{*this, "Shoot", {PadControl::action2, Key::q}};
        InputAction Action{*this, "Action", {Key::e, PadControl::action4}};
        InputAction SwitchWeapon{*this, "SwitchWeapon"};
        InputAction LockMoveAim{*this, "LockMoveAim", {Key::z, PadControl::leftTrigger}};
        TwoAxisAction Move{Left, Right, Down, Up};
        TwoAxisAction Aim{AimLeft, AimRight, AimDown, AimUp};
        InputAction Restart{*this, "Reset", {PadControl::back, Key::r}};
        InputAction Pause{*this,
                          "Pause",
                          {PadControl::menu, PadControl::start, PadControl::options,
                           PadControl::touchPadButton, Key::enter, Key::escape}};
        InputAction MenuLeft{*this, "MenuLeft", {Key::z, PadControl::leftBumper}};
        InputAction MenuRight{*this, "MenuRight", {Key::x, PadControl::rightBumper}};
        InputAction MouseSlash{*this, "MouseSlash", {MouseButton::left}};
        InputAction MouseSlashHeavy{*this, "MouseSlashHeavy"};
        InputAction MouseShoot{*this, "MouseShoot", {MouseButton::right}};
        InputAction MouseDodge{*this, "MouseDodge", {Key::space}};
        InputAction MouseLook{*this, "MouseLook"};
        InputAction MenuOk{*this, "MenuOk", {Key::space, Key::c, PadControl::action1}};
        InputAction MenuBack{*this, "MenuBack", {PadControl::action2, Key::q}};
        InputAction Esc{*this, "Esc", {Key::escape}};
        InputAction Enter{*this, "Enter", {Key::enter, Key::keypadEnter}};

        /// A changed binding must not leave the menus without their D-pad.
        void ForceMenuDpadBinds();
    };

    struct Button {
        std::string id;
        InputAction* action;
        std::string linkedBindId;  // its twin in the menus
        bool held = false;
        bool tapped = false;
        bool tappedExcludeMouse = false;

        /// The name of the binding that the player's present device has for it, or "none".
        std::string GetMainBinding() const;
    };

    static inline Ref<Buttons> instance;
    static inline bool inputPaused = false;  // the last sample stays
    static inline Vec2 axisOverride{0};
    static inline bool axisOverriden = false;

    // Of the action that was pressed last (see engine/input/device.h).
    int currentInputDeviceType = 0;
    int currentInputDeviceClass = 0;
    bool strikesWithMouse = false;  // until he strikes or shoots with a key again

    std::vector<Button> buttonList;
    Vec2 axis{0};   // movement
    Vec2 axis2{0};  // aim
    std::unique_ptr<PlayerActions> actions;
    std::vector<Binding> ignoreKeysList;  // core bindings: never offered, never taken
    bool initialised = false;
    Ref<InputDevice> lastUsed;

    // --- Reading the controls
    static bool Tapped(std::string_view id);
    static bool TappedExcludeMouse(std::string_view id);
    static bool Held(std::string_view id);
    static bool HeldAnyKey();

    /// The stick, or once whatever OverrideAxis said.
    static Vec2 Axis(bool rightAxis);
    /// The stick as a direction on the ground, not turned.
    static Vec3 Axis3(bool rightAxis);
    /// The same as the camera sees it, at most 1 long.
    static Vec3 LocalAxis3();
    static Vec3 LocalRightAxis3();
    static void OverrideAxis(Vec2 value);
    /// From a point in the world towards what lies under the mouse at the same height.
    static Vec3 GetMouseAxisFromPoint(Vec3 point);

    // --- Devices
    static int GetDeviceType();
    static int GetDeviceClass();
    static InputDevice* GetLastUsedDevice();
    /// Mouse and keyboard count as one device.
    static bool SameDevice(int a, int b);
    void Rumble(float strength);
    void DebugLogging() const;

    static void PauseInput(bool paused) { inputPaused = paused; }
    static bool IsInitialised();

    // --- Bindings
    const Button* FindButton(std::string_view id) const;
    /// Names the mouse's button to those who strike with it.
    std::string GetBindingName(std::string_view id) const;
    bool IgnoreBind(Binding binding) const;
    /// The first binding that may be shown and changed. Type 0 is any, 1 a pad control, 2 a key,
    /// 3 a mouse button (see Binding::Source).
    static Binding GetKey(std::string_view id, int bindType);
    /// Waits for the player to press what shall take the place of `oldBind`.
    void ListenForRebind(std::string_view id, Binding oldBind, int bindType);
    void StopListening();
    static bool IsListeningForBind();
    /// Also for three samples after the end, so that the press that was taken does nothing else.
    static bool WasListeningForBind();
    static void ResetBinds();
    void SwapSticks(bool value, bool saveBinds);
    bool IsSticksSwapped() const { return sticksSwapped; }
    void SaveBindings() const;
    void LoadBindings();

    void onCreate() override;
    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    void AddButton(std::string id, InputAction& action, std::string linkedBindId = {});
    void addButtons();
    void listenToDevices();
    void poll();
    bool isAnyPressed() const;
    void letGo();
    void checkInputDevices();
    void noteHand(const Button& pressed);
    void applyControlStyle(int deviceStyle);
    static const Button* liveButton(std::string_view id);
    static Vec3 asCameraSees(Vec3 stick);

    // What happens when a new binding is found; the four menu actions trade theirs.
    void listenToRebinds();
    bool bindingFound(InputAction& action, Binding binding);
    void bindingAdded(InputAction& action, Binding binding);
    static bool isMenuBind(const InputAction& action);
    void swapOldBind(InputAction& action, Binding newBind);
    void tryExecuteSwap();
    Binding getOldBind(const InputAction& action, Binding::Source source) const;

    // To the choice between two saves, which reads the devices itself; until all is let go again.
    bool blockedByConflictMenu = false;

    bool listeningForRebind = false;
    int wasListening = 0;
    const Button* listenButton = nullptr;
    Binding swapBind, oldSwapBind;
    InputAction* targetSwapAction = nullptr;
    InputAction* fromSwapAction = nullptr;
    bool sticksSwapped = false;

    std::set<std::string, std::less<>> unknownIds;  // reported once
};
