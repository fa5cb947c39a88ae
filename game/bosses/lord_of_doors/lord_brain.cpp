/*
 * Holds the moves that the brains of the lord of doors build on, while those brains decide when to
 * use them. look() merely stores a goal that onFrame() approaches, and onLateFrame() stores the
 * places of the hands for slam(). A leap runs from startLeap() through leap() on each step until
 * slam() ends it. Bulls need shuffleBulls() before callBull(), which walks the shuffled places
 * with bullIndex and collects what it spawns in bullList, and callOff() clears the field.
 */
#include "game/bosses/lord_of_doors/lord_brain.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/bosses/boss.h"
#include "game/bosses/lord_of_doors/bullknocker.h"
#include "game/bosses/lord_of_doors/chromatic_pulse.h"
#include "game/bosses/lord_of_doors/damageable_lord_of_doors.h"
#include "game/bosses/lord_of_doors/shooter_door.h"
#include "game/core/screen_fade.h"
#include "game/input_camera/screen_shake.h"
#include "game/places/shortcut_door.h"

COMPONENT(LodBrain, AI_Brain,
          FIELDS(doorList, lodSpaghetti, bullKnockerSpawns, timeBetweenBulls, leftHand, rightHand,
                 slamImpactPrefab, bullKnockerPrefab, chromaPulse, doorIndex))

void showLordsGlow(const std::vector<Ref<Drawable>>& renderers, float glow) {
    static const ValueName glowing = "_Glow";
    for (Drawable& one : living(renderers)) one.properties.set(glowing, clamp01(glow));
}

void LodBrain::onStart() {
    AI_Brain::onStart();
    need(*this, health, lookIk, leftHand, rightHand, anim, movement, chromaPulse);
    // Gathered once, so a part that is added to him later neither glows nor fades.
    for (Drawable* one : object().getAllInChildren<Drawable>(true)) renderers.push_back(one);
}

void LodBrain::onDisable() {
    AI_Brain::onDisable();
    hideBossHealth();
}

float LodBrain::healthShare() const { return health->GetCurrentHealthPercent(); }

// --- The player

void LodBrain::look(float speed, float target) {
    ikLerpSpeed = speed;
    ikTarget = target;
}

void LodBrain::onFrame() {
    constexpr float lookingAway = 2;  // a second
    float& weight = lookIk->masterWeight;
    const float time = Clock::frameTime();
    // Looking towards the player eases in with ikLerpSpeed; looking away ignores that speed and
    // takes a steady 2 a second, half a second from 1 to 0. The max keeps it from passing the
    // target.
    weight = weight < ikTarget ? blend(weight, ikTarget, time * ikLerpSpeed)
                               : std::max(weight - lookingAway * time, ikTarget);
    lookIk->SetMasterWeight(weight);
}

void LodBrain::onLateFrame() {
    leftHandPos = leftHand->position();
    rightHandPos = rightHand->position();
}

float LodBrain::showSide() {
    constexpr float clearlyBeside = 0.5f;
    // This is the sine of the angle off his forward axis, so 0.5 means 30 degrees: a player within
    // 30 degrees of straight ahead, or straight behind, gives 0.
    const float beside = dot(object().right(), unit(flat(toPlayer())));
    const float side = beside > clearlyBeside ? 1.0f : beside < -clearlyBeside ? -1.0f : 0.0f;
    anim->setFloat("side", side);
    return side;
}

void LodBrain::faceAgainst(Vec3 away, float speed) {
    constexpr float turnedRound = 180;
    movement->UpdateRotation(speed * Clock::stepTime, away, turnedRound);
}

// --- Leaps and slams

void LodBrain::startLeap(Vec3 target) {
    inAir = true;
    airAimPos = target;
    // Fixed at the start, so he doesn't follow a player who moves during the leap. From (10, 0, 0)
    // to a target at (0, 0, 0) it is (1, 0, 0), and he aims for a point one unit short.
    airAimPosNormal = unit(object().position() - target);
}

/// He comes down just before the player, not on him.
void LodBrain::leap(float pace) {
    if (!inAir) return;
    const Vec3 goal = airAimPos + airAimPosNormal;
    // Covers a share of what is left: a pace of 5 and a step of 0.02 give a tenth. He slows down
    // and never quite arrives, so it takes slam() to end the leap.
    object().setPosition(blend(object().position(), goal, pace * Clock::stepTime));
    faceAgainst(airAimPosNormal, 5);
}

void LodBrain::slam(int hand) {
    constexpr float oneHand = 0.8f;  // the size of its impact
    inAir = false;
    ScreenShake::ShakeXY(8, 20, 14, 0);
    const float ground = object().position().y;
    // A number that is neither left nor both counts as right.
    slamPos = hand == both   ? (leftHandPos + rightHandPos) * 0.5f
              : hand == left ? leftHandPos
                             : rightHandPos;
    // The hands may be above the ground at this moment; the impact has to lie at the height of his
    // feet.
    slamPos.y = ground;
    strikeGround(slamPos, hand == both ? 1 : oneHand);
    showSide();
}

void LodBrain::strikeGround(Vec3 place, float scale) const {
    const Ref<SceneObject> impact = spawn(slamImpactPrefab, place, fromEuler({-90, 0, 0}));
    if (impact) impact->setLocalScale(impact->localScale() * scale);
}

// --- Snaps

void LodBrain::openNextDoor() {
    if (doorIndex >= int(doorList.size())) return;
    // The index moves on even if the door is gone, so that one snap is lost but the next opens the
    // door after it.
    const Ref<ShortcutDoor>& door = doorList[std::size_t(doorIndex++)];
    if (!door) return;
    door->object().setOn(true);
    door->Trigger();
}

void LodBrain::flashSnap() {
    ScreenFade::Flash({1, 1, 1, 0.1f}, 0.2f);
    chromaPulse->Pulse(1, 3.5f, 0.1f, 20);
}

void LodBrain::becomeSpaghetti() {
    if (lodSpaghetti) {
        // Placed before it is switched on, so it appears where he stands. He himself goes last,
        // and goes even if there is no such form.
        lodSpaghetti->setPose(object().position(), object().rotation());
        lodSpaghetti->setOn(true);
        health->ApplyCracksExternal(*lodSpaghetti);
    }
    sound("Lord_SpaghettiLord");
    object().setOn(false);
}

// --- Bulls

void LodBrain::shuffleBulls() {
    randBullPosList = bullKnockerSpawns;
    // Swaps each slot, from the last down, with one at or before it, so every place stays in the
    // list exactly once. bullIndex isn't touched: callBull() goes on from wherever it stands.
    for (int n = int(randBullPosList.size()); n > 0; --n)
        std::swap(randBullPosList[std::size_t(n - 1)],
                  randBullPosList[std::size_t(chance().range(0, n))]);
}

Bullknocker* LodBrain::callBull() {
    if (bullIndex >= int(randBullPosList.size())) return nullptr;
    // The index passes a missing place too, so null doesn't prove that all have come; compare
    // bullIndex with the size of the list for that.
    const Ref<SceneObject>& place = randBullPosList[std::size_t(bullIndex++)];
    if (!place) return nullptr;
    const Ref<Bullknocker> bull = spawn(bullKnockerPrefab, place->position(), place->rotation());
    if (bull) bullList.push_back(bull);
    return bull.get();
}

void LodBrain::callOff() {
    for (Bullknocker& bull : living(bullList)) bull.object().destroy();
    bullList.clear();
    // Takes in every shooter door in the world, not just those he has called.
    for (ShooterDoor* door : world().all<ShooterDoor>()) door->CallOff();
    for (const ShortcutDoor& door : living(doorList))
        for (DamageableCharacter* guest : door.object().getAllInChildren<DamageableCharacter>())
            guest->DieWithRagDoll();
    clearShots();
}
