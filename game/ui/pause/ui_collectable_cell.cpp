/*
 * Shows one item of the inventory in a menu cell and lets the player bring it close. checkItem
 * finds the item, setIconVisible makes or switches its thing in the 3D layer, and updateText fills
 * the page's texts while the cell is highlighted. Each frame turn sets the rotation, then place
 * sets position and scale. Two flags drive the close view: isMagnified lasts from magnify to
 * endMagnify, didMag until the magnifier has closed, so the thing can travel back. Meanwhile focus
 * passes from masterMenu to the cell and back again.
 */
#include "game/ui/pause/ui_collectable_cell.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "game/core/dialogue_manager.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"
#include "game/ui/menu/copy_2d_pos.h"
#include "game/ui/menu/magnifier_ui_3d.h"
#include "game/ui/menu/ui_3d.h"
#include "game/ui/menu/ui_menu.h"
#include "game/weapons/inventory.h"

COMPONENT(UICollectableCell, UIButton,
          FIELDS(masterMenu, itemId, counter, contentRenderer, rotateWhenSelected, magnifier,
                 bgImage, collectedBgColor, disableOnActive, dontUpdateText,
                 dontUpdateTextOnActivation, restingDepth, magnifiedDepth))
COMPONENT(UICollectableCellLimited, UICollectableCell, FIELDS(showRegardlessOfCounter))
COMPONENT(UIBossSoulCell, UICollectableCell, FIELDS(bossKey))

namespace {

constexpr float easing = 10;  // share of the way a second

/// Degrees, along the shorter way round.
float easeAngle(float from, float to, float time) {
    // The remainder lies between -180 and 180, so from 350 to 10 the way is 20 and not -340; after
    // 0.05 s half of it is done and the result is 360. Results aren't wrapped, and clamp01 keeps a
    // long frame from overshooting.
    return from + std::remainder(to - from, 360.0f) * clamp01(easing * time);
}

}  // namespace

void UICollectableCell::onEnable() {
    UIButton::onEnable();
    checkItem();
}

void UICollectableCell::onDisable() {
    // Cleared before endMagnify, which then stops short of handing focus back to the page.
    hasControl = false;
    endMagnify();
    if (magnifier && didMag) magnifier->ForceClosed();
    // Called here because the usual call comes from onFrame, and the thing has to leave the
    // magnifier now.
    place();
    if (externalRenderer) externalRenderer->DoClose();
}

// --- The item and its texts

void UICollectableCell::checkItem() {
    if (!Inventory::instance) return;
    itemData = Inventory::instance->GetItem(itemId);
    setIconVisible(bool(itemData));
    if (itemData && counter) counter->text = std::to_string(itemData->stackCount);
    if (!dontUpdateTextOnActivation) updateText();
}

void UICollectableCell::setIconVisible(bool visible) {
    hasItem = visible;
    if (contentRenderer) contentRenderer->setOn(visible);
    // Made at the first showing and kept; later calls only switch it on and off.
    if (visible && !externalRenderer && itemData)
        externalRenderer = Ui3D::Place(itemData->uiImage, contentRenderer);
    if (externalRenderer) externalRenderer->object().setOn(visible);
    if (!visible) return;
    if (bgImage) bgImage->colour = collectedBgColor;
    for (SceneObject& sign : living(disableOnActive)) sign.setOn(false);
}

void UICollectableCell::clearText() {
    for (Text& area : living({itemInfoTextArea, itemNameTextArea})) area.text.clear();
}

void UICollectableCell::updateText() {
    // A page has one pair of texts for all its cells.
    if (!itemInfoTextArea || dontUpdateText || !isHighlighted()) return;
    // Emptied before the item is looked at, so an unowned cell shows blank texts and not those of
    // the cell chosen before.
    clearText();
    if (!hasItem || !itemData) return;
    const std::string id = itemData->GetItemDescription();
    const std::vector<std::string>* description = DialogueManager::GetLines(id);
    if (!description) return logError("ERROR: cant find lines for id: ", id);
    for (const std::string& line : *description) itemInfoTextArea->text += line + "\n";
    if (!itemNameTextArea) return;
    if (const auto* name = DialogueManager::GetLines(itemData->GetItemName()))
        for (const std::string& line : *name) itemNameTextArea->text += line;
}

// --- Choosing

bool UICollectableCell::isHighlighted() const { return highlighter && highlighter->isOn(); }

void UICollectableCell::Highlight() {
    // The base comes first, since updateText does nothing unless the highlighter is on.
    UIButton::Highlight();
    updateText();
}

void UICollectableCell::DeHighlight() {
    UIButton::DeHighlight();
    endMagnify();
}

void UICollectableCell::Clicked() {
    // A click closes a magnified item, magnifies an owned one that is already highlighted, and
    // otherwise only chooses the cell. So bringing a new item close takes two clicks.
    if (isMagnified) return endMagnify();
    if (isHighlighted() && hasItem && magnifier && !clickButton) {
        // Tells onStep that this press is spent; otherwise a confirm reported for the same press
        // would close the item at once.
        clickButton = true;
        return magnify();
    }
    Highlight();
    if (masterMenu) masterMenu->GotClicked(*this);
}

void UICollectableCell::PointedAt() {
    if (masterMenu) masterMenu->GotPointedAt(*this);
}

void UICollectableCell::onStep() {
    UIButton::onStep();
    if (isMagnified && UIMenu::takeTouchedBack()) return endMagnify();
    if (!magnifier || !isHighlighted() || !hasItem) return;
    const bool pressed = confirmTapped();  // the pointer's press comes by Clicked
    // Acts only in the first step of a press: clickButton takes the present state, and while the
    // former one was true nothing happens. The first step without a press arms it again.
    if (std::exchange(clickButton, pressed) || !pressed) return;
    isMagnified ? endMagnify() : magnify();
}

// --- Brought close

void UICollectableCell::magnify() {
    Rectangle* own = object().get<Rectangle>();
    if (!magnifier || magnifier->IsOpen() || !own) return;  // one thing at a time
    SoundEngine::Event("TrinketInspect", &object());
    // Both start from the present spin, so the thing doesn't jump when the player takes over.
    controlAngles = lerpControlAngles = {angle, 0};
    didMag = isMagnified = true;
    magnifier->Scale(*own);
    // The page lets go before the cell takes focus; endMagnify does the reverse in the same
    // manner.
    if (masterMenu) masterMenu->LoseFocus(false);
    GainFocus(false);
    showInHand(true);
}

/// A thing that opens does so.
void UICollectableCell::showInHand(bool on) const {
    Animator* thing = externalRenderer ? externalRenderer->object().get<Animator>() : nullptr;
    if (thing) thing->setBool("magnify", on);
}

void UICollectableCell::endMagnify() {
    // Several paths lead here, such as back, click, DeHighlight and onDisable; only the first call
    // after magnify has an effect. didMag stays set, as place still needs it for the way back.
    if (!std::exchange(isMagnified, false)) return;
    SoundEngine::Event("TrinketClose", &object());
    if (magnifier) magnifier->Close();
    showInHand(false);
    if (!hasControl) return;
    LoseFocus(false);
    if (masterMenu) masterMenu->GainFocus(false);  // deaf to this press
}

// --- How the thing turns

void UICollectableCell::onFrame() {
    UIButton::onFrame();
    // Unscaled time, so the thing turns even while the game's own time stands still.
    turn(Clock::unscaledFrameTime());
    place();
}

Vec2 UICollectableCell::dragged() {
    constexpr float acrossTheScreen = 360;  // for its whole height
    const std::vector<Touch>& touches = input::touches();
    if (touches.empty() && !input::isPressed(MouseButton::left)) {
        // Forgotten on release, so the next press starts with no movement instead of a leap from
        // the old place.
        dragPlace.reset();
        return Vec2(0);
    }
    const Vec2 place = touches.empty() ? input::pointer() : touches.front().place;
    // In the first frame of a press dragPlace is empty and value_or gives a way of zero.
    const Vec2 way = place - std::exchange(dragPlace, place).value_or(place);
    // Both directions are divided by the height, so equal ways turn equally: 270 pixels on a
    // screen 1080 high make 90 degrees.
    return way * acrossTheScreen / float(screen::height());
}

void UICollectableCell::turn(float time) {
    constexpr float spin = 50, steered = 200;  // degrees a second
    if (!contentRenderer) return;
    if (!isHighlighted()) {
        // The spin is never wrapped, but easeAngle goes to the nearest full turn: from -730 it
        // settles at -720.
        angle = easeAngle(angle, 0, time);
        controlAngles = lerpControlAngles = {angle, 0};
    } else if (didMag) {
        // The stick gives a speed and needs the time; the drag is already the way of this frame.
        // lerpControlAngles then follows smoothly.
        controlAngles += Buttons::Axis(false) * steered * time - dragged();
        for (int i : {0, 1})
            lerpControlAngles[i] = easeAngle(lerpControlAngles[i], controlAngles[i], time);
        return contentRenderer->setLocalRotation(
            fromEuler({-lerpControlAngles.y, lerpControlAngles.x, 0}));
    } else if (rotateWhenSelected) {
        angle -= spin * time;
    }
    contentRenderer->setLocalRotation(turnAbout(axis::up, angle));
}

void UICollectableCell::place() {
    constexpr float magnifiedScale = 4;  // beyond its own size
    if (!contentRenderer) return;
    // Dropped only once the magnifier has closed, and before it is read below; from then on the
    // cell's own position counts.
    if (didMag && !isMagnified && !magnifier->IsOpen()) didMag = false;
    const float tween = didMag ? clamp01(magnifier->GetCurveTween()) : 0;
    const Vec3 middle = didMag ? magnifier->GetCalcPos() : object().position();
    // Only x and y come from the middle; the depth is blended apart. Halfway, with depths 30 and
    // 10, the thing is at 20 and three times its size.
    contentRenderer->setPosition(Vec3(Vec2(middle), blend(restingDepth, magnifiedDepth, tween)));
    if (externalRenderer)
        externalRenderer->object().setLocalScale(Vec3(1 + magnifiedScale * tween));
}

// --- UICollectableCellLimited, UIBossSoulCell

void UICollectableCellLimited::checkItem() {
    constexpr int containers = 2;
    const auto save = GameSave::GetSaveData();
    if (counter && save->GetCountKey(itemId + "_complete") >= containers)
        counter->object().setOn(false);
    if (!Inventory::instance) return;
    // With showRegardlessOfCounter the item comes from the database, so here itemData doesn't
    // prove that the player owns it. Without a database the inventory decides.
    itemData = showRegardlessOfCounter && ItemDatabase::instance
                   ? ItemDatabase::instance->GetItem(itemId)
                   : Inventory::instance->GetItem(itemId);
    setIconVisible(bool(itemData));
    if (counter) counter->text = text::join(save->GetCountKey(itemId), "/4");
    if (!dontUpdateTextOnActivation) updateText();
}

void UIBossSoulCell::checkItem() {
    const bool taken = GameSave::GetSaveData()->IsKeyUnlocked(bossKey);
    // Ownership hangs on bossKey alone; the inventory isn't asked, and the counter isn't touched.
    itemData = taken && ItemDatabase::instance ? ItemDatabase::instance->GetItem(itemId) : nullptr;
    setIconVisible(bool(itemData));
    if (!dontUpdateTextOnActivation) updateText();
}
