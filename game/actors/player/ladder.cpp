/*
 * Builds a ladder out of copies of one section, fits its two boxes to the height and sets the top
 * volume at the upper end. Contact with the ladder's trigger offers it to a LadderClimber, and
 * contact by the player also refills a short countdown. When contact ceases, onStep lets that
 * countdown run out, tells the climber that he has left and hides the prompt. The top volume sends
 * whoever is climbing on over the edge.
 */
#include "game/actors/player/ladder.h"

#include "engine/physics/collider.h"
#include "game/actors/player/ladder_climber.h"
#include "game/core/sound_engine.h"
#include "game/ui/hud/button_prompt.h"

COMPONENT(Ladder, Component,
          FIELDS(ladderPieceTemplate, height, heightParameter, climbable, buttonPromptTemplate,
                 buttonPos, prompt))
COMPONENT(LadderTop, Component)

// --- Its parts

void Ladder::onCreate() { Generate(); }

void Ladder::Generate() {
    logInfo("Generate Ladder: ", height);
    const SceneObject& foot = object();
    for (int i = 0; ladderPieceTemplate && i < height; ++i)
        sections.push_back(spawn(ladderPieceTemplate, foot.position() + axis::up * float(i),
                                 foot.rotation(), &object()));
    const std::vector<BoxCollider*> boxes = foot.getAll<BoxCollider>();
    // Two boxes are expected: the first is the room in which he can grab, the second the thin body
    // of the ladder. With a height of 4 both are 4 tall and centred at 2, so they reach from the
    // foot to the top.
    if (boxes.size() == 2) {
        const float tall = float(height);
        boxes[0]->isTrigger = true;
        boxes[0]->size = {1.8f, tall, 1.8f};
        boxes[0]->centre = {0, tall / 2, 0.8f};
        boxes[1]->size = {1.2f, tall, 0.3f};
        boxes[1]->centre = {0, tall / 2, 0.15f};
    }
    topPart = foot.getInChildren<LadderTop>();
    if (topPart) topPart->object().setLocalPosition(axis::up * float(height));
}

void Ladder::onFrame() {
    if (!button)
        button =
            ButtonPrompt::Make(buttonPromptTemplate, buttonPos ? buttonPos : &object(), prompt);
}

void Ladder::onDestroy() {
    if (button) button->object().destroy();
}

void Ladder::showPrompt(bool on) {
    if (button) button->SetVisible(on);
}

bool Ladder::IsPointInside(Vec3 point) const {
    const BoxCollider* box = object().get<BoxCollider>();
    return box && box->bounds().contains(point);
}

void Ladder::StartedToClimb() {
    logInfo("START CLIMB");
    showPrompt(false);
}

// --- Who stands before it

/// Who only brushes past, for a single step, counts as inside, too: else nobody would notice that he
/// has left.
void Ladder::onTriggerEnter(Collider& other) { onTriggerStay(other); }

void Ladder::onTriggerStay(Collider& other) {
    if (!unlocked) return;
    const bool isPlayer = other.object().tag == "Player";
    LadderClimber* climber = other.object().get<LadderClimber>();
    if (isPlayer) {
        // Each contact sets this to 2 and each onStep takes one away, so he counts as gone at the
        // second step without contact.
        insideCount = 2;
        lastLadderClimber = climber;
        // One unit up a ladder of 4, the sound parameter is 1 - 0.25 = 0.75.
        const float climbed = other.object().position().y - object().position().y;
        if (!heightParameter.empty() && height > 0)
            SoundEngine::SetFloat(heightParameter, 1 - clamp01(climbed / float(height)));
    }
    offer(climber, isPlayer);
}

void Ladder::offer(LadderClimber* climber, bool isPlayer) {
    constexpr float reach = 3.95f;  // who stands on a ledge 4 units above doesn't grab it
    // A climber who already has this ladder isn't told again, so lasting contact raises his count
    // of ladders once and not at every step.
    if (!climber || climber->IsClimbingOff() || climber->GetCurrentLadder() == this) return;
    if (climber->object().position().y - object().position().y >= reach) return;
    logInfo("Trigger EnterLadder");
    climber->SetLadder(this);
    if (isPlayer) showPrompt(true);
}

void Ladder::onStep() {
    if (insideCount > 0 && --insideCount == 0) playerLeft();
}

/// Its room is gone from around him.
void Ladder::onDisable() {
    // Cleared first, so that onStep doesn't report the same leaving again later.
    insideCount = 0;
    playerLeft();
}

void Ladder::playerLeft() {
    if (lastLadderClimber) lastLadderClimber->LeftLadderArea(this);
    showPrompt(false);
}

void LadderTop::onTriggerEnter(Collider& other) {
    LadderClimber* climber = other.object().get<LadderClimber>();
    if (climber && climber->IsClimbing()) climber->StartClimbOffTop();
}
