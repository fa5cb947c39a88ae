/*
 * Shows the shared charges as a row of icons that grow, shrink and light up. Gains, losses and a
 * new row change the number in the bar, then checkCharges caps it and hands the nodes their
 * targets. A node only stores its target and tweens towards it in its own onFrame. CreateBar has
 * to run first, since gains and losses are ignored while the row is empty.
 */
#include "game/weapons/powers/ui_arrow_charge_bar.h"

#include "engine/core/living.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"

COMPONENT(UIArrowChargeNode, Component, FIELDS(icon, highlightedIcon, color, curve, tweenTime))
COMPONENT(UIArrowChargeBar, Component, FIELDS(node, spacing))

// --- A node

void UIArrowChargeNode::change(float charge) {
    prevCharge = std::exchange(currentCharge, charge);
    tween = 0;
}

// A node already on its way to 1 is left alone: another change would set prevCharge to 1 and make
// it jump to full size.
void UIArrowChargeNode::SetFullCharge() {
    if (currentCharge < 1) change(1);
}

void UIArrowChargeNode::SetHalfCharge() {
    if (currentCharge != 0.5f) change(0.5f);
}

void UIArrowChargeNode::UseCharge() { change(0); }

void UIArrowChargeNode::SetHighlighted(bool value) {
    constexpr float growth = 10;
    grownBefore = std::exchange(grown, value ? growth : 0);
    if (icon) icon->setEnabled(!value);
    if (highlightedIcon) highlightedIcon->setEnabled(value);
}

void UIArrowChargeNode::onFrame() {
    constexpr float dimmest = 0.7f;
    tween = std::min(tween + Clock::frameTime() / tweenTime, 1.0f);
    const float share = curve(tween);
    // A curve that swings below 0 must not give a negative scale.
    const float size = std::max(prevCharge + (currentCharge - prevCharge) * share, 0.0f);
    for (Image& image : living({icon, highlightedIcon})) {
        image.object().setLocalScale(Vec3(size));
        image.colour = color * (dimmest + (1 - dimmest) * size);
        Rectangle* rectangle = image.object().get<Rectangle>();
        if (!rectangle) continue;
        // Taken once, before the first write: the next line overwrites size.y, so reading it again
        // later would add the growth over and over.
        if (height == 0) height = rectangle->size.y;
        rectangle->size.y = height + 2 * (grownBefore + (grown - grownBefore) * share);
    }
}

// --- The row

void UIArrowChargeBar::CreateBar(int nodes, float reqCharges, bool /*half*/) {
    requiredChargesPerShot = reqCharges;
    // The share of the old row that was full: 2 charges of 4 become 3 in a row of 6.
    const float filled = nodeList.empty() ? 1 : currentCharge / float(nodeList.size());
    for (UIArrowChargeNode& old : living(nodeList)) {
        old.object().setOn(false);
        old.object().destroy();
    }
    nodeList.clear();
    for (int i = 0; i < nodes; ++i) {
        const Ref<SceneObject> made = spawn(node, &object());
        UIArrowChargeNode* next = made ? made->get<UIArrowChargeNode>() : nullptr;
        if (!next) return logError("A charge bar's template has no UIArrowChargeNode: ", path());
        if (Rectangle* rectangle = made->get<Rectangle>())
            rectangle->setPlace({spacing * (float(i) + 0.5f), 0});
        nodeList.push_back(next);
    }
    currentCharge = std::min(filled, 1.0f) * float(nodes);
    checkCharges();
}

void UIArrowChargeBar::GainCharge(int charges) {
    constexpr float pause = 0.15f;
    // The pause runs from the last gain that was let through; ignored ones don't prolong it.
    if (cooldown > 0 || nodeList.empty()) return;
    cooldown = pause;
    currentCharge += float(charges);
    checkCharges();
}

void UIArrowChargeBar::LoseCharge(int charges) {
    if (nodeList.empty() || currentCharge < float(charges)) return;
    currentCharge -= float(charges);
    checkCharges();
}

void UIArrowChargeBar::SetMaxChargeDelayed() {
    constexpr int steps = 5;
    maxDelay = steps;
}

void UIArrowChargeBar::onStep() {
    constexpr int more = 10;  // than any row holds
    countDown(cooldown, Clock::stepTime);
    // Overshoots on purpose: a row of 4 that holds 2 gets 12, which checkCharges cuts to 4.
    if (maxDelay > 0 && --maxDelay == 0) GainCharge(more);
}

void UIArrowChargeBar::checkCharges() {
    const int count = int(nodeList.size());
    currentCharge = std::min(currentCharge, float(count));
    const int whole = int(currentCharge);
    const bool canShoot = currentCharge >= requiredChargesPerShot;
    for (int i = 0; i < count; ++i) {
        UIArrowChargeNode& one = *nodeList[std::size_t(i)];
        currentCharge > float(i) ? one.SetFullCharge() : one.UseCharge();
        // Counted back from the last whole charge: with 3 charges and 2 a shot, nodes 2 and 1
        // light up and node 0 doesn't. With 1 charge none does, because canShoot is false.
        const bool isNext = float(whole - 1 - i) < requiredChargesPerShot;
        if (i < whole) one.SetHighlighted(canShoot && isNext);
    }
}
