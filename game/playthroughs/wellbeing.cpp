/*
 * Tries out whether the player is still fit to play, by watching him and by pressing his buttons.
 * The check first gets him out of whatever holds him, waits for a list of signs to come true, then
 * has him walk, roll, strike and shoot, and looks once more at the end. All of it runs as routines
 * that go on frame by frame in unscaled time, so that stopped time can't hang them. One shared
 * test of whether he may act decides when a step counts and when he must be freed again; a failure
 * throws.
 */
#include "game/playthroughs/wellbeing.h"

#include <stdexcept>

#include "engine/animation/animator.h"
#include "engine/input/scripted_input.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"
#include "game/core/screen_fade.h"
#include "game/core/ui_control.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/ui/menu/ui_prompt.h"
#include "game/ui/pause/ui_menu_pause_controller.h"
#include "game/weapons/inventory_item.h"
#include "game/weapons/melee/weapon_attack_references.h"
#include "game/weapons/melee/weapon_control.h"
#include "game/weapons/player_equipment.h"
#include "game/weapons/powers/ui_arrow_charge_bar.h"

namespace scripted {
namespace {

const WeaponControl& weapons() { return *player().object().get<WeaponControl>(); }

[[noreturn]] void fail(const std::string& what) {
    throw std::runtime_error(PlayerGlobal::instance ? text::join(what, ", at ", here()) : what);
}

bool mayAct() {
    // The player's existence comes first, as the other tests ask him. Stopped time counts as not
    // being free, even if his input is open.
    return PlayerGlobal::instance && player().IsAlive() && player().object().isOnInScene() &&
           !player().InputPaused() && Clock::timeScale() > 0;
}

// --- What must be so

bool hasWeapon() {
    const SceneObject* weapon = weapons().currentWeaponReference.get();
    // Those switched off are counted, too: a second weapon left on him is as wrong as none, and
    // the one in his hand must be the one that his equipment names.
    return weapon && weapon->isOnInScene() && weapon->isBelow(player().object()) &&
           player().object().getAllInChildren<WeaponAttackReferences>(true).size() == 1 &&
           weapons().GetCurentWeaponId() == PlayerEquipment::instance->GetRightHandWeapon()->id;
}

bool isInPicture() {
    const Camera* camera = PlayerGlobal::GetCamera();
    return camera && camera->isEnabled() && camera->object().isOnInScene() && isSeenBy(*camera);
}

bool stands() {
    constexpr float still = 0.3f;
    const std::string_view pose = player().GetAnimator()->currentState();
    return player().IsOnLadder() ||
           ((pose == "Stand" || pose == "Idle_Blend" || pose == "Heavy_Blend") &&
            (length(flat(player().GetVelocity())) < still || player().IsOnMovingPlatform()));
}

bool noMenuIsOpen() {
    return !UIMenuPauseController::instance->IsPaused() &&
           std::ranges::none_of(world().all<UIPrompt>(), &UIPrompt::isPromptAwake);
}

bool enemiesAct() {
    return !AI_Brain::brainsPaused &&
           std::ranges::none_of(AI_Brain::brainList, [](const Ref<AI_Brain>& one) {
               // Only one that is there, alive and paused is a fault, so a place without enemies
               // passes.
               return one && one->object().isOnInScene() && one->IsAlive() && one->IsPaused();
           });
}

struct Sign {
    const char* fault;
    bool (*holds)();
};
// The order matters for the message: when several never hold, the first of them is reported.
constexpr Sign signs[] = {
    {"his weapon is missing", hasWeapon},
    {"he isn't in the picture", isInPicture},
    {"he doesn't just stand there", stands},
    {"blows pass through him", [] { return player().object().layer() == layers::find("Player"); }},
    {"a menu is open", noMenuIsOpen},
    {"time has another pace", [] { return Clock::timeScale() == 1; }},
    {"enemies stand still", enemiesAct},
    {"the display is hidden", [] { return !UI_Control::IsHidden(); }},
    {"the picture is dark", [] { return !ScreenFade::instance->IsFaderVisible(); }},
    {"the camera is held", [] { return !CameraMovementControl::instance->IsInCutscene(); }}};

/// Each holds at least for a moment. Without a body only the signs count.
Routine look(std::string bodyBefore = "") {
    constexpr float patience = 6;
    // Each sign is struck off once it has held, so they needn't hold together: standing in one
    // frame and a bright picture in a later one will do. The body, however, must match in a frame
    // in which none is left open.
    std::vector<Sign> open(std::begin(signs), std::end(signs));
    for (float left = patience; left > 0; left -= Clock::unscaledFrameTime()) {
        co_await nextFrame();
        // The time that this takes isn't taken off the patience, save for one frame.
        if (!mayAct()) co_await getFree();
        std::erase_if(open, [](const Sign& one) { return one.holds(); });
        if (open.empty() && (bodyBefore.empty() || describeBody() == bodyBefore)) co_return;
    }
    if (!open.empty()) fail(open.front().fault);
    fail("he was " + bodyBefore + " and is " + describeBody());
}

// --- What he must be able to do

Routine wait(float seconds) {
    for (; seconds > 0; seconds -= Clock::unscaledFrameTime()) co_await nextFrame();
}

/// Some way is free, and be it only out of a corner.
Routine walkAbout() {
    constexpr float far = 1.2f, seconds = 0.5f, climbs = 4;
    // On a ladder the ways below may lead nowhere, so he first climbs forward, back and forward
    // again, until he is off it.
    for (const float way : {1.0f, -1.0f, 1.0f}) {
        if (!mayAct() || !player().IsOnLadder()) break;
        steer(player().object().forward() * way);
        co_await wait(climbs);
    }
    // Three full turns in steps of 45 degrees. Each try is measured from where it began: more than
    // 1.2 in half a second, with no sum over several tries.
    for (int eighth = 0; eighth < 24; ++eighth) {
        co_await getFree();
        const Vec3 from = here();
        steer(direction(45.0f * float(eighth)));
        co_await wait(seconds);
        steer(Vec3(0));
        // Being moved while he may not act, as by a cutscene, is no walking.
        if (mayAct() && length(flat(here() - from)) > far) co_return;
    }
    fail("he can't walk");
}

struct Deed {
    const char* name;
    // The second stays empty where one is enough, and is passed over for press and release.
    std::array<std::string_view, 2> buttons;  // one after the other
    bool (*runs)();
};
constexpr Deed deeds[] = {
    {"roll", {"Dodge"}, [] { return player().IsDashing(); }},
    {"blow", {"Attack"}, [] { return weapons().IsStriking(); }},
    {"shot", {"LockMoveAim", "Shoot"}, [] { return player().IsChargingArrow(); }}};

/// Who is disturbed tries again.
Routine tryTo(Deed deed) {
    constexpr int most = 5;
    constexpr float turns = 0.2f, begins = 0.8f, longest = 4, rests = 0.4f;  // seconds
    bool wasSeen = false;
    for (int tries = 0; tries < most && !wasSeen; ++tries) {
        co_await getFree();
        UIArrowChargeBar::instance->currentCharge = 2;  // enough for a shot, and not full
        for (const std::string_view button : deed.buttons) {
            if (button.empty()) continue;
            Playthrough::hands().press(button);
            co_await wait(turns);
        }
        // The buttons stay down while he is watched, as a shot is only charging for as long as it
        // is held.
        for (float left = begins; left > 0 && !wasSeen; left -= Clock::unscaledFrameTime()) {
            wasSeen = mayAct() && deed.runs();
            co_await nextFrame();
        }
        for (const std::string_view button : deed.buttons)
            if (!button.empty()) Playthrough::hands().release(button);
        // Once the buttons are up, the deed has to end by itself. If something else interrupts
        // him, that is no fault, and a deed seen before still counts.
        float left = longest;
        for (; left > 0 && mayAct() && deed.runs(); left -= Clock::unscaledFrameTime())
            co_await nextFrame();
        if (left <= 0) fail(text::join("his ", deed.name, " doesn't end"));
        co_await wait(rests);
    }
    if (!wasSeen) fail(text::join("he has no ", deed.name));
}

/// What holds him now is a fault.
void sendEnemiesAway() {
    // Goes through a copy, in case switching one off changes the list itself.
    for (const Ref<AI_Brain>& one : std::vector(AI_Brain::brainList))
        if (one) one->object().setOn(false);
}

}  // namespace

Routine getFree() {
    constexpr const char* ways[] = {"MenuBack", "Action", "MenuBack", "MenuOk"};
    constexpr float patience = 60, isSure = 0.6f, pressEvery = 0.45f;  // seconds
    float free = 0, untilPress = 0, passed = 0;
    for (int presses = 0; free < isSure; passed += Clock::unscaledFrameTime()) {
        co_await nextFrame();
        // Freedom has to last 0.6 seconds without a break; a single frame in which he may not act
        // starts the count again.
        free = mayAct() ? free + Clock::unscaledFrameTime() : 0;
        untilPress -= Clock::unscaledFrameTime();
        if (passed > patience) fail("he never gets free again");
        // Nothing is pressed while he is free, or the press itself could start something new.
        // Otherwise one comes every 0.45 seconds, so all four ways take about 1.8 seconds.
        if (free > 0 || untilPress > 0) continue;
        const auto* menu = UIMenuPauseController::instance.get();
        Buttons::ResetBinds();  // a menu may have asked for others
        press(menu && menu->IsPaused() ? "MenuBack" : ways[presses++ % 4]);
        untilPress = pressEvery;
    }
    Buttons::ResetBinds();
}

std::string describeBody() {
    // The text is compared as a whole, so a change of one radius, height, switch, mesh count or
    // size makes another body of him.
    std::string all;
    for (const SphereCollider* one : player().object().getAll<SphereCollider>())
        all += text::join(one->radius, " at ", one->centre.y, one->isEnabled() ? ", " : " off, ");
    const auto meshes = player().playerVisuals->getAllInChildren<SkinnedMeshRenderer>();
    return text::join(all, std::ranges::count_if(meshes, &Component::isEnabled), " meshes, size ",
                      player().playerVisuals->worldScale());
}

Routine checkWellbeing(std::string bodyBefore) {
    co_await getFree();
    player().SetGodMode(true);
    co_await look();  // in a tight corner he is slim
    // Not before the first look: enemies that are switched off no longer count as standing still,
    // and that sign would hold by itself.
    sendEnemiesAway();
    co_await walkAbout();
    co_await look(bodyBefore);
    for (const Deed& deed : deeds) co_await tryTo(deed);
    co_await look(bodyBefore);
}

}  // namespace scripted
