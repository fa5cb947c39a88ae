/*
 * Runs the boss fight as a state machine in which a change of state also starts the move, a
 * coroutine, that plays that state out. SetState does both, while enter changes the state alone,
 * so that a running move can pass from one phase to the next. Moves wait for events from the
 * clips; other clip events call methods here, which set flags that the waiting moves read. Moves
 * advance in onStep while he is on the ground and in onFrame while he flies. Death is final: once
 * the state is Dead, every later change is refused.
 */
#include "game/bosses/old_crow/old_crow_boss.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/physics/physics.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/bosses/boss.h"
#include "game/bosses/old_crow/crow_dash_line.h"
#include "game/bosses/old_crow/old_crow_egg.h"
#include "game/bosses/old_crow/sperm_bullet.h"
#include "game/bosses/old_crow/tiny_crow.h"
#include "game/core/base_key.h"
#include "game/core/globals.h"
#include "game/core/screen_fade.h"
#include "game/core/spawn_part.h"
#include "game/effects/temporary_particles.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/input_camera/camera/fov_zoom.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/places/game_scene_manager.h"
#include "game/rooms/game_room.h"
#include "game/weapons/inventory.h"

// The names under CALLS are methods that a clip runs directly; those under HEARS have no method
// and are what the moves wait for with clip(). Renaming one here means renaming it in the clips
// and in the moves too.
COMPONENT(OldCrowBoss, AI_Brain,
          FIELDS(skipScreamKey, eggPrefab, spermAddPrefab, tinyCrowPrefab, eggSpawnBone,
                 turnParticles, screamParticles, particleTracker, landingSign, camFocus,
                 camStrength, camTweenCurve, timeBetweenCrows, flashColor, flashFadeTime,
                 dashBuildTime, skidTime, skidSpeed, rotationSpeedCurve, maxJumpTime, maxFallTime,
                 maxJumpHeight, jumpHeightCurve, jumpHomingCurve, jumpHomingCurveLong,
                 fallHeightCurve, fallHomingCurve, megaDashData, dashAtPlayerLine, maxMegaDashTime)
              CALLS(GetHit, OnDeath, Anim_StartScream, Anim_EndScream, Anim_StartScreamCrow,
                    Anim_EndScreamCrow, Anim_Bound, endEgg, endPlayerDash1)
                  HEARS(Anim_StartJump, Anim_LandSlam, Anim_TurnParticles, Anim_Turning,
                        Anim_EndTurn, Anim_Dashing, Anim_LaunchEgg, endPlayerDashMulti))

void OldCrowBoss::onStart() {
    AI_Brain::onStart();
    need(*this, turnParticles, control, landingSign, lookIk, camFocus, dmg, eggSpawnBone, body,
         anim, dashAtPlayerLine);
    // These stay where they are when he moves.
    std::vector<Ref<SceneObject>> standing = megaDashData;
    standing.push_back(&dashAtPlayerLine->object());
    standing.push_back(particleTracker);
    for (SceneObject& one : living(standing)) one.setParent(object().parent());

    // With the key locked he opens with the scream, and doScreamMusic makes that first scream
    // start the music. Otherwise he leaps at once.
    if (skipScreamKey && skipScreamKey->IsLocked()) {
        logInfo("CROW BEGIN");
        doScreamMusic = true;
        SetState(AIState::Scream);
    } else {
        SetState(AIState::PrepJump);
    }
}

void OldCrowBoss::emitDust(int count) const { turnParticles->emit(count); }

// --- From state to state

bool OldCrowBoss::SetState(AIState newState) {
    // A refused change leaves the running move alone, so callers may ask at any time and look at
    // the result.
    if (!enter(newState)) return false;
    moves.begin(moveOf(newState));
    return true;
}

bool OldCrowBoss::enter(AIState newState) {
    // This keeps late clip events such as endEgg or endPlayerDash1 from waking a dead crow.
    if (state == AIState::Dead) return false;
    logInfo("Setstate: ", enumName(newState));
    if (!AI_Brain::SetState(newState)) return false;
    logInfo("SET STATE: ", enumName(newState));
    // In a mega dash he hurts by his way alone: at that speed he would carry the player off.
    if (newState != AIState::Dead)
        object().setLayer(newState == AIState::MegaDash ? "Corpses" : "Enemy");
    return true;
}

// Jump, JumpSlam and MegaDash have no move of their own here: leap(), fallOn() and megaDash()
// enter them midway and carry on. A state without a case gets an empty move.
Move OldCrowBoss::moveOf(AIState newState) {
    switch (newState) {
        case AIState::Scream: return scream("scream");
        case SendPaperCrows: return scream("spawn_crows");
        case AIState::Stunned: return screamAfterTurn();
        case AIState::PrepJump: return leap();
        case AIState::Dash: return dash();
        case AIState::Land:
        case AIState::Turn: return turn();
        case LayEgg: return layEgg();
        case AIState::MegaDashPrep:
        case AIState::MegaDashAtPlayer: return megaDash();
        case AIState::Dead: return leaveArena();
        default: return {};
    }
}

void OldCrowBoss::breakOff() {
    // An egg not yet thrown still hangs in his beak and would stay there, since the move that was
    // to throw it is gone. A thrown egg is left to itself.
    if (SetState(AIState::PrepJump) && egg && !egg->thrown) egg->object().destroy();
}

void OldCrowBoss::onStep() {
    constexpr float towards = 0.2f;
    // Without a player nothing below runs, and that includes the moves that go by steps, even the
    // one that leaves the arena.
    if (!PlayerGlobal::instance) return;
    // The direction is not of unit length, so speed counts as well as angle: a crow who stands
    // still, or who crosses at a right angle, does not have the player in front.
    playerInFront = dot(direction, unit(toPlayer())) > towards;
    logTrace("!!!!!!! playerInFront: ", playerInFront);
    setBool("side", dot(unit(toPlayer()), object().right()) > 0);
    if (state != AIState::Dead) showBossHealth(dmg.get());
    // The leap goes by frames and doesn't track its own direction, so it is measured here. In
    // JumpSlam the last value stays, and land() decides by it whether to dash. A dash calls
    // trackDirection() itself.
    if (state == AIState::Jump) trackDirection();
    if (!isFlying()) moves.step();
}

void OldCrowBoss::onFrame() {
    const float time = Clock::frameTime();
    lookAtPlayer(time);
    pullCamera(time);
    // The counterpart of the test in onStep: whichever state he is in, one of the two drives his
    // moves, not both.
    if (isFlying()) moves.step();
    landingSign->setOn(state == AIState::Jump || state == AIState::JumpSlam);
    landingSign->setPosition(groundBelow() + axis::up * 0.05f);
}

/// Then his moves go by frames: the picture shows nobody between two steps who is that fast.
bool OldCrowBoss::isFlying() const {
    return state == AIState::Jump || state == AIState::JumpSlam || state == AIState::MegaDash;
}

// The floor's height is taken from his spawn point without a ray, which holds because the arena is
// flat. It also gives an answer where there is no floor.
Vec3 OldCrowBoss::groundBelow() const {
    const Vec3 here = object().position();
    return {here.x, spawnPoint.y, here.z};
}

// The weight fades in or out over a second. It can step past 1 or below 0 by a frame's time; below
// 0 LookAt is no longer called.
void OldCrowBoss::lookAtPlayer(float time) {
    if (state == AIState::Dash || state == AIState::Land || state == AIState::Turn) {
        if (ikWeight < 1) ikWeight += time;
    } else if (ikWeight > 0) {
        ikWeight -= time;
    }
    if (ikWeight > 0) lookIk->LookAt(playerPosition(), ikWeight);
}

/// Neither up with him nor so far away that the player leaves the picture.
void OldCrowBoss::pullCamera(float time) {
    constexpr float ease = 0.5f;  // a second
    constexpr float farthest = 18;
    if (!isMegaDashing()) {
        if (camTween < 1) camTween += time * ease;
    } else if (camTween > 0) {
        camTween -= time * ease;
    }
    // The tween needs two seconds from end to end, so the pull fades out when a mega dash begins
    // and returns gradually afterwards.
    camFocus->strength = camTweenCurve(camTween) * camStrength;
    const Vec3 player = playerPosition(), way = groundBelow() - player;
    // The focus lies on the line from the player to the crow, at most 18 units out. With the crow
    // 30 away the factor is 0.6, which gives 18; with him 10 away it is capped at 1 and the focus
    // is right below him.
    camFocus->object().setPosition(player + way * std::min(farthest / length(way), 1.0f));
}

bool OldCrowBoss::isMegaDashing() const {
    return state == AIState::MegaDashPrep || state == AIState::MegaDashAtPlayer ||
           state == AIState::MegaDash;
}

void OldCrowBoss::endPlayerDash1() {
    // Cleared first, or megaDash() would see it at the end of the coming pattern and start a
    // second one.
    singleDash = false;
    SetState(AIState::MegaDashPrep);
}

// --- Screams, and what comes out of his beak

void OldCrowBoss::Anim_StartScream() {
    constexpr float seconds = 1.5f;
    // The exchange clears the flag as it is read, so the music starts with one scream and later
    // ones get the plain sound.
    sound(std::exchange(doScreamMusic, false) ? "OldCrow_MusicStartNoText" : "OldCrow_Scream");
    if (screamParticles) screamParticles->Emit(seconds);
    screaming = true;
}

void OldCrowBoss::Anim_StartScreamCrow() {
    spawnCrows = true;
    Anim_StartScream();
}

// Both flags go together here, while Anim_EndScream leaves spawnCrows as it is.
void OldCrowBoss::Anim_EndScreamCrow() { spawnCrows = screaming = false; }

Move OldCrowBoss::scream(const char* how) {
    trigger(how);
    co_await screamToTheEnd();
}

/// The turn after his landing has led into the clip already.
Move OldCrowBoss::screamAfterTurn() {
    logInfo("MINI SCREAM STUNNED STATE");
    // turn() may have set "dash" for a further dash, which this scream replaces. Clearing
    // miniScream lets the next skid end in a dash again.
    setBool("dash", false);
    miniScream = false;
    co_await screamToTheEnd();
}

Move OldCrowBoss::screamToTheEnd() {
    // The clip's events switch the two flags on and off while this waits, so crows and shaking
    // cover just their part of the clip.
    co_await clip("endPlayerDashMulti", [&] {
        if (spawnCrows) releasePaperCrows();
        if (screaming) shakeAll();
    });
    SetState(AIState::PrepJump);
}

void OldCrowBoss::shakeAll() {
    ScreenShake::Shake(5, 25, 0);
    rumble(0.6f, 0.45f);
    if (FovZoom::instance) FovZoom::instance->Shake(0.5f, 25, -1);
}

void OldCrowBoss::releasePaperCrows() {
    crowTimer -= Clock::stepTime;
    if (crowTimer > 0) return;
    // Adding the interval instead of setting it keeps the remainder, so the average rate holds. At
    // 0.06 and a step of 0.02 seconds a crow comes every third step. No more than one comes in a
    // step.
    crowTimer += timeBetweenCrows;
    auto* crow = spawnPart<TinyCrow>(tinyCrowPrefab, eggSpawnBone->position(), noTurn,
                                     GameRoom::GetCurrentContents());
    // A crow that failed to spawn must not be counted, as nothing would ever count it down again.
    if (!crow) return;
    crow->Spawn(eggSpawnBone->forward(), this);
    ++tinyCrowCounter;
}

void OldCrowBoss::KillTinyCrow() {
    constexpr int some = 33, most = 17;
    sound("OldCrow_PaperHit");
    --tinyCrowCounter;
    // The tests are for equality, so each of these sounds comes as the count falls onto its
    // number, not on every hit below it.
    if (tinyCrowCounter == some) sound("OldCrow_PaperSomeHit");
    if (tinyCrowCounter == most) sound("OldCrow_PaperMostHit");
    if (tinyCrowCounter <= 0) sound("OldCrow_PaperEnd");
}

// --- Hits

void OldCrowBoss::GetHit() {
    constexpr float outside = 5, power = 2;
    // The upward part is 1 and the sideways parts are at most 1 each, so the shot leaves no
    // flatter than about 35 degrees above the ground.
    const Vec3 way = unit(Vec3(chance().range(-1.0f, 1.0f), 1, chance().range(-1.0f, 1.0f)));
    auto* shot = spawnPart<SpermBullet>(spermAddPrefab, object().position() + way * outside, noTurn,
                                        GameRoom::GetCurrentContents());
    if (!shot) return;
    shot->SetMaster(this);
    shot->Shoot(way, power);
}

void OldCrowBoss::hurt(Damageable& player) const {
    player.ReceiveDamage({.from = object().position(), .at = player.object().position()});
}

void OldCrowBoss::onCollisionEnter(const Collision& collision) {
    // Touching him hurts in these three states; in the others contact does nothing.
    if (state != AIState::Dash && state != AIState::JumpSlam && state != AIState::MegaDash) return;
    Damageable* player = Damageable::of(&collision.other);
    if (player && collision.object().tag == "Player") hurt(*player);
}

// --- His end

void OldCrowBoss::OnDeath() {
    constexpr int souls = 500;
    if (state == AIState::Dead) return;
    ScreenFade::Flash(flashColor, flashFadeTime);
    logInfo("DIE");
    for (CrowDashLine& line : living(dashLineData)) line.object().destroy();
    dashLineData.clear();

    // This has to be read before SetState overwrites the state; it picks the clip of a death on
    // the move.
    const bool runs = state == AIState::Dash || state == AIState::JumpSlam ||
                      state == AIState::Land || state == AIState::MegaDashAtPlayer ||
                      state == AIState::MegaDash || state == AIState::Jump;
    SetState(AIState::Dead);
    // A request still pending could otherwise lead the animator into another clip in place of his
    // death.
    for (const char* name : {"scream", "egg", "turn", "prep_mega_dash", "jump", "slam", "full_slam",
                             "scream_mini", "spawn_crows"})
        setBool(name, false);
    trigger(runs ? "death_run" : "death");
    screaming = spawnCrows = false;
    body->frozen = Frozen::rotation;  // he may have died in the air
    comeBackToFloor();
    hideBossHealth();

    if (PlayerGlobal::instance && PlayerGlobal::instance->IsAlive()) {
        // The player can't die while the scene fades out. protectsPlayer remembers who gave this,
        // so that onDestroy takes it back.
        PlayerGlobal::instance->SetGodMode(true);
        protectsPlayer = true;
        if (auto* killKey = object().get<BaseKey>()) killKey->Unlock();
    }
    if (Inventory::instance) Inventory::GainSoul(souls);
}

/// Where he turns for his next dash there is none: he would fall for ever, and the picture after him.
/// The flash hides his way.
void OldCrowBoss::comeBackToFloor() {
    constexpr float depth = 2;
    // The ray runs from one unit above the floor's height to one below. Over floor he keeps his
    // place, even high in the air.
    if (!physics::ray(groundBelow() + axis::up, -axis::up, depth, Globals::instance->floorLayers))
        object().setPosition(spawnPoint);
}

Move OldCrowBoss::leaveArena() {
    co_await wait(4);
    if (ScreenFade::instance) {
        ScreenFade::instance->SetColor(Colour::white, false);
        ScreenFade::instance->FadeOut(4, true);
    }
    // The load is requested right after the fade has been started, without waiting for it, and
    // also when there is no ScreenFade.
    GameSceneManager::LoadSceneFadeOut({.scene = "lvl_Graveyard", .fadeIn = 2});
}

void OldCrowBoss::onDisable() {
    AI_Brain::onDisable();
    hideBossHealth();
}

void OldCrowBoss::onDestroy() {
    AI_Brain::onDestroy();
    // He takes back only a protection that he gave himself.
    if (protectsPlayer && PlayerGlobal::instance) PlayerGlobal::instance->SetGodMode(false);
}
