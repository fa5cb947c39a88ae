// `mash 17`: the player presses whatever comes under his fingers; the number decides what. Then he must be
// able to go on as before. `mash 17 Ladder` begins beside a ladder of this level, `mash 17 any` beside
// anything. tools/mash.sh plays many rounds.
#include <stdexcept>

#include "engine/core/random.h"
#include "engine/input/scripted_input.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/screen.h"
#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/input_camera/buttons.h"
#include "game/playthroughs/wellbeing.h"
#include "game/weapons/inventory.h"
#include "game/weapons/player_equipment.h"
#include "game/weapons/weapon_switcher.h"
#include "game/world/plan/level_plan.h"

namespace scripted {
namespace {

template <class List>
auto& any(Random& dice, List& list) {
    return list[std::size_t(dice.range(0, int(std::size(list))))];
}

Vec2 somewhere(Random& dice) { return screen::size() * Vec2(dice.value(), dice.value()); }

// --- Where he begins, and with what

bool isFree(Vec3 ground) {
    constexpr float width = 0.6f, waist = 0.9f;
    std::array<physics::Hit, 16> hits;
    const auto count = physics::sphereOverlap(ground + axis::up * waist, width, hits);
    return std::none_of(hits.begin(), hits.begin() + std::ptrdiff_t(count),
                        [](const physics::Hit& hit) { return !hit.collider->isTrigger; });
}

/// The nearest free ground, if there is some near enough.
std::optional<Vec3> beside(Vec3 thing) {
    std::optional<Vec3> nearest;
    float least = 4;
    for (const LevelPlan* plan : world().all<LevelPlan>())
        for (const Vec3& ground : plan->ground())
            if (distance(ground, thing) < least && isFree(ground))
                nearest = ground, least = distance(ground, thing);
    return nearest;
}

/// First a kind and then one of it, or there would be hardly anything but walls. He stands beside it.
Vec3 goToOne(Random& dice, std::string_view wanted) {
    std::map<std::string_view, std::vector<Vec3>> kinds;
    for (const Component* one : world().all<Component>(true))
        if ((wanted == "any" || one->type().name == wanted) &&
            !one->object().isBelow(player().object()))
            kinds[one->type().name].push_back(one->object().position());
    while (!kinds.empty()) {
        const auto kind = std::next(kinds.begin(), dice.range(0, int(kinds.size())));
        const Vec3 thing = any(dice, kind->second);
        if (const auto place = beside(thing)) {
            logInfo("mash: beside a ", kind->first);
            player().SetPosition(*place, true);
            player().OverrideSafePos(*place);
            return thing;
        }
        kinds.erase(kind);
    }
    throw std::runtime_error(text::join("there is no ", wanted, " that he could stand beside"));
}

/// As from the pause menu.
void chooseWeapon(Random& dice) {
    const auto all =
        ItemDatabase::instance->GetItemsOfType(InventoryItem::Type::EquipRightHand, true);
    const InventoryItem& weapon = *any(dice, all);
    if (Inventory::instance->GetItemCount(weapon.id) == 0)
        Inventory::instance->AddItem(weapon.id, 1);
    PlayerEquipment::instance->SetRightHandWeapon(weapon.id, false);
}

// --- What he does there

// What stands here more than once is pressed more often.
constexpr const char* buttons[] = {
    "Move Up",    "Move Up",     "Move Down",     "Move Down",  "Move Left",   "Move Left",
    "Move Right", "Move Right",  "Attack",        "Attack",     "Attack",      "MouseSlash",
    "MouseSlash", "MouseSlash",  "AttackHeavy",   "Dodge",      "Dodge",       "Dodge",
    "Shoot",      "Shoot",       "MouseShoot",    "MouseShoot", "LockMoveAim", "Action",
    "Action",     "Action",      "DPad Left",     "DPad Right", "Pause",       "MenuRight",
    "MenuLeft",   "MenuDPad Up", "MenuDPad Down", "AttackHeavy"};

enum class Device { pad, keys, mouse, touch };
ENUM_NAMES(Device, "pad", "keys", "mouse", "touch")

/// Presses something now and then, for a moment or for longer.
class Fingers {
public:
    Fingers(Random& dice, Device device) : dice(dice), device(device) {}
    ~Fingers() { letGo(std::numeric_limits<float>::max()); }

    /// Once a frame; whether something was pressed.
    bool move(float now) {
        letGo(now);
        if (now < next) return false;
        constexpr float longest = 1.5f;  // seconds
        const float share = dice.value();
        down.push_back(device == Device::touch ? touch() : press());
        down.back().until = now + longest * share * share * share;
        next = now + (dice.chance(0.3f) ? dice.range(0.3f, 0.9f) : dice.range(0.02f, 0.3f));
        return true;
    }

private:
    struct Finger {
        Binding control;
        int number = 0;  // on the screen
        float until = 0;
    };

    void letGo(float now) {
        std::erase_if(down, [now](const Finger& one) {
            if (one.until > now) return false;
            if (one.control) Playthrough::hands().release(one.control);
            Playthrough::hands().lift(one.number);
            return true;
        });
    }
    /// One thumb for the stick, one for the buttons, and neither always hits.
    Finger touch() {
        const bool isStick = dice.chance(0.4f);
        const Vec2 corner = screen::size() * Vec2(isStick ? 0.1f : 0.7f, 0);
        const Vec2 place = somewhere(dice);
        Playthrough::hands().touch(1 + isStick, dice.chance(0.1f) ? place : corner + 0.3f * place);
        return {{}, 1 + isStick};
    }
    Finger press() {
        const char* const action = any(dice, buttons);
        for (const Binding one : Buttons::instance->actions->find(action)->bindings()) {
            const bool isMouse = one.source == Binding::Source::mouse;
            if ((one.source == Binding::Source::pad) != (device == Device::pad)) continue;
            if (isMouse && device != Device::mouse) continue;
            if (isMouse) Playthrough::hands().movePointer(somewhere(dice));
            Playthrough::hands().press(one);
            logInfo("mash: ", action);
            return {one};
        }
        return {};
    }

    Random& dice;
    const Device device;
    std::vector<Finger> down;
    float next = 0;
};

/// Up to it, and often he uses it.
Routine approach(Random& dice, Vec3 thing) {
    const Vec3 way = flat(thing - here());
    for (float left = 0.4f; left > 0 && way != Vec3(0); left -= Clock::unscaledFrameTime()) {
        steer(unit(way));
        co_await nextFrame();
    }
    steer(Vec3(0));
    if (dice.chance(0.6f)) press("Action");
}

/// Another weapon, or a blow. Some kill him.
void disturb(Random& dice) {
    using Type = Damageable::DamageType;
    constexpr Type types[] = {Type::Standard, Type::Standard, Type::Fire, Type::Explosion};
    if (!PlayerGlobal::instance || !player().IsAlive()) return;
    if (dice.chance(0.5f)) return chooseWeapon(dice);
    Damageable& body = *player().object().get<Damageable>();
    body.HealToFull();
    if (dice.chance(0.25f)) body.currentHealth = 1;
    body.ReceiveDamage({.from = here() + dice.insideSphere(), .type = any(dice, types)});
}

Routine pressAtRandom(Random& dice, Device device) {
    constexpr float longest = 9, soon = 0.4f;  // seconds
    Fingers fingers(dice, device);
    float disturbed = longest;  // in the middle of what he does
    for (float now = 0; now < longest; now += Clock::unscaledFrameTime()) {
        if (fingers.move(now) && dice.chance(0.12f)) disturbed = now + dice.range(0.0f, soon);
        co_await nextFrame();
        if (now < disturbed) continue;
        disturbed = longest;
        disturb(dice);
    }
}

Routine mash(Words words) {
    const auto seed = std::uint64_t(number(words, 0));
    Random dice(seed);
    chance().seed(seed);
    co_await getFree();
    const Vec3 place = words.size() > 1 ? goToOne(dice, words[1]) : here();
    WeaponSwitcher::instance->_unlockAll();
    WeaponSwitcher::instance->TrySwitchWeapon(dice.range(0, 4));
    chooseWeapon(dice);
    co_await until([end = Clock::time() + 1] { return Clock::time() > end; });
    co_await getFree();
    const std::string body = describeBody();
    const Device device = Device(dice.range(0, int(enumNames(Device{}).size())));
    logInfo("mash: by ", enumName(device));
    co_await approach(dice, place);
    co_await pressAtRandom(dice, device);
    if (!scenes::isOpen("TitleScreen")) co_await checkWellbeing(body);
}

[[maybe_unused]] const bool told = [] {
    Playthrough::addTask("mash", mash);
    return true;
}();

}  // namespace
}  // namespace scripted
