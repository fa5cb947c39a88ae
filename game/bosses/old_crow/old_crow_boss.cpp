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

COMPONENT(OldCrowBoss, AI_Brain,
          FIELDS(skipScreamKey, eggPrefab, spermAddPrefab, tinyCrowPrefab, eggSpawnBone,
                 turnParticles, screamParticles, particleTracker, landingSign, camFocus,
                 camStrength, camTweenCurve, timeBetweenCrows, flashColor, flashFadeTime,
                 dashBuildTime, skidTime, skidSpeed, rotationSpeedCurve, maxJumpTime, maxFallTime,
                 maxJumpHeight, jumpHeightCurve, jumpHomingCurve, jumpHomingCurveLong,
                 fallHeightCurve, fallHomingCurve, megaDashData, dashAtPlayerLine, maxMegaDashTime)
              CALLS(GetHit, OnDeath, Anim_StartScream, Anim_EndScream, Anim_StartScreamCrow,
                    Anim_EndScreamCrow, Anim_Dashing, Anim_StartJump, Anim_LandSlam, Anim_LaunchEgg,
                    Anim_Turning, Anim_TurnParticles, Anim_EndTurn, Anim_Bound, endEgg,
                    endPlayerDash1, endPlayerDashMulti))

namespace {

constexpr int dashesInARun = 3;
constexpr float laysEggsBelow = 0.6f;  // of his health

std::string_view nameOf(AI_Brain::AIState state) { return enumNames(state)[std::size_t(state)]; }

}  // namespace

void OldCrowBoss::onStart() {
    AI_Brain::onStart();
    need(*this, turnParticles, control, landingSign, lookIk, camFocus, dmg, eggSpawnBone, body,
         anim, dashAtPlayerLine, screamParticles);
    // These stay where they are when he moves.
    std::vector<Ref<SceneObject>> standing = megaDashData;
    standing.push_back(&dashAtPlayerLine->object());
    standing.push_back(particleTracker);
    for (SceneObject& one : living(standing)) one.setParent(object().parent());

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
    if (state == AIState::Dead) return false;
    logInfo("Setstate: ", nameOf(newState));
    if (!AI_Brain::SetState(newState)) return false;
    logInfo("SET STATE: ", nameOf(newState));
    enter(newState);
    return true;
}

void OldCrowBoss::enter(AIState newState) {
    // In a mega dash he hurts by his way alone: at that speed he would carry the player off.
    if (newState != AIState::Dead)
        object().setLayer(newState == AIState::MegaDash ? "Corpses" : "Enemy");
    const Vec3 here = object().position();
    switch (newState) {
        case AIState::Stunned:
            logInfo("MINI SCREAM STUNNED STATE");
            setBool("dash", false);
            miniScream = false;
            break;
        case AIState::Dash:
            oldPos = here - object().forward();
            timer = 2;
            dashTimer = dashBuildTime;
            control->AbsorbCurrentAngle();
            ++dashCount;
            break;
        case AIState::PrepJump:
            trigger("jump");
            jumpStartPos = here;
            break;
        case AIState::Jump:
            jumpTween = 0;
            longRange = playerDistance() > 40;
            logInfo("JUMP: range check ", playerDistance(), " longRange jump? ", longRange);
            break;
        case AIState::JumpSlam:
            jumpStartPos = here;
            jumpTween = 0;
            jumpSlam = false;
            break;
        case AIState::Land:
            slowDown = 0;
            turning = false;
            break;
        case AIState::Turn:
            slowDown = 0;
            turning = false;
            trigger("turn");
            setBool("dash", dashCount < dashesInARun);
            break;
        case LayEgg: layEgg(); break;
        case AIState::Scream: trigger("scream"); break;
        case SendPaperCrows: trigger("spawn_crows"); break;
        case AIState::MegaDashPrep:
            timer = 2;
            choosePattern();
            trigger("prep_mega_dash");
            break;
        case AIState::MegaDashAtPlayer:
            timer = 1;
            aimAtPlayer();
            trigger("prep_mega_dash");
            break;
        case AIState::MegaDash:
            // Only the chains hurt, not his way to the first one.
            if (const CrowDashLine* line = currentLine())
                object().setPosition(line->GetPosition(0));
            oldPos = object().position();
            setBool("mega_dash", true);
            sound("OldCrow_ChainDash");
            break;
        default: break;
    }
}

void OldCrowBoss::onStep() {
    constexpr float towards = 0.2f;
    if (!PlayerGlobal::instance) return;
    timer -= Clock::stepTime;
    playerInFront = dot(direction, unit(toPlayer())) > towards;
    logTrace("!!!!!!! playerInFront: ", playerInFront);
    setBool("side", dot(unit(toPlayer()), object().right()) > 0);
    if (state != AIState::Dead) showBossHealth(dmg.get());
    act();
}

void OldCrowBoss::act() {
    switch (state) {
        case AIState::Dead:
            if (deathTimer >= 1) return;
            deathTimer += Clock::stepTime * 0.25f;
            if (deathTimer >= 1) leaveArena();
            return;
        case AIState::Stunned:
        case AIState::Scream:
            releasePaperCrows();
            if (screaming) scream();
            return;
        case SendPaperCrows: return releasePaperCrows();
        case AIState::Dash: return dash();
        case AIState::Jump: return trackDirection();
        case AIState::Land:
        case AIState::Turn: return skid();
        case LayEgg:
            if (timer <= 0) SetState(AIState::PrepJump);
            return;
        case AIState::MegaDashPrep:
        case AIState::MegaDashAtPlayer: return drawLines();
        case AIState::MegaDash: return hitOnTheWay();
        default: return;
    }
}

void OldCrowBoss::onFrame() {
    const float time = Clock::frameTime();
    if (turning) quickTurn(time);
    lookAtPlayer(time);
    pullCamera(time);
    switch (state) {
        case AIState::Jump: rise(time); break;
        case AIState::JumpSlam: fall(time); break;
        case AIState::MegaDashPrep:
        case AIState::MegaDashAtPlayer:
            if (const CrowDashLine* line = currentLine())
                turnInFrame(line->GetDirection(), 0.05f, time);
            break;
        case AIState::MegaDash: followLine(time); break;
        default: break;
    }
    landingSign->setOn(state == AIState::Jump || state == AIState::JumpSlam);
    landingSign->setPosition(groundBelow() + axis::up * 0.05f);
}

Vec3 OldCrowBoss::groundBelow() const {
    const Vec3 here = object().position();
    return {here.x, spawnPoint.y, here.z};
}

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
    camFocus->strength = camTweenCurve(camTween) * camStrength;
    const Vec3 player = playerPosition(), way = groundBelow() - player;
    camFocus->object().setPosition(player + way * std::min(farthest / length(way), 1.0f));
}

/// What comes after his third dash.
void OldCrowBoss::endDashRun() {
    constexpr int half = 50, chained = 2;
    const bool isHurt = dmg->GetCurrentHealthPercent() < laysEggsBelow;
    justLaidEgg = isHurt && !egg && !justLaidEgg;
    if (justLaidEgg) {
        SetState(LayEgg);
        return;
    }
    justDidMegaDash = !justDidMegaDash;
    if (!justDidMegaDash) {
        SetState(AIState::PrepJump);
        return;
    }
    singleDash = chance().range(0, 100) <= half;
    fashDashChain = singleDash ? 0 : chained;
    SetState(AIState::MegaDashAtPlayer);
}

void OldCrowBoss::endPlayerDash1() {
    singleDash = false;
    SetState(AIState::MegaDashPrep);
}

// --- The egg

void OldCrowBoss::layEgg() {
    trigger("egg");
    timer = 10;
    egg = spawnPart<OldCrowEgg>(eggPrefab, eggSpawnBone->position(), noTurn, eggSpawnBone.get());
    if (egg) egg->SetMaster(this);
}

void OldCrowBoss::Anim_LaunchEgg() {
    constexpr float ahead = 20, beforeWall = 2;
    sound("OldCrow_EggFire");
    timer = 1;
    if (!egg) return;
    // Beyond a wall nobody could break it.
    const auto wall = physics::ray(object().position() + axis::up, object().forward(), ahead,
                                   LayerMask::of({"World", "NoArrows"}), physics::Triggers::ignore);
    const float way = wall ? std::max(wall->distance - beforeWall, 0.0f) : ahead;
    egg->ThrowAt(object().position() + object().forward() * way);
}

// --- Screams, and what comes out of his beak

void OldCrowBoss::Anim_StartScream() {
    constexpr float seconds = 1.5f;
    sound(std::exchange(doScreamMusic, false) ? "OldCrow_MusicStartNoText" : "OldCrow_Scream");
    screamParticles->Emit(seconds);
    screaming = true;
}

void OldCrowBoss::Anim_StartScreamCrow() {
    spawnCrows = true;
    Anim_StartScream();
}

void OldCrowBoss::Anim_EndScreamCrow() { spawnCrows = screaming = false; }

void OldCrowBoss::scream() {
    ScreenShake::Shake(5, 25, 0);
    rumble(0.6f, 0.45f);
    if (FovZoom::instance) FovZoom::instance->Shake(0.5f, 25, -1);
}

void OldCrowBoss::releasePaperCrows() {
    if (!spawnCrows) return;
    crowTimer -= Clock::stepTime;
    if (crowTimer > 0) return;
    crowTimer += timeBetweenCrows;
    auto* crow = spawnPart<TinyCrow>(tinyCrowPrefab, eggSpawnBone->position(), noTurn,
                                     GameRoom::GetCurrentContents());
    if (!crow) return;
    crow->Spawn(eggSpawnBone->forward(), this);
    ++tinyCrowCounter;
}

void OldCrowBoss::KillTinyCrow() {
    constexpr int some = 33, most = 17;
    sound("OldCrow_PaperHit");
    --tinyCrowCounter;
    if (tinyCrowCounter == some) sound("OldCrow_PaperSomeHit");
    if (tinyCrowCounter == most) sound("OldCrow_PaperMostHit");
    if (tinyCrowCounter <= 0) sound("OldCrow_PaperEnd");
}

// --- Hits

void OldCrowBoss::GetHit() {
    constexpr float outside = 5, power = 2;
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

    const bool runs = state == AIState::Dash || state == AIState::JumpSlam ||
                      state == AIState::Land || state == AIState::MegaDashAtPlayer ||
                      state == AIState::MegaDash || state == AIState::Jump;
    SetState(AIState::Dead);
    for (const char* name : {"scream", "egg", "turn", "prep_mega_dash", "jump", "slam", "full_slam",
                             "scream_mini", "spawn_crows"})
        setBool(name, false);
    trigger(runs ? "death_run" : "death");
    screaming = spawnCrows = turning = false;
    body->frozen = Frozen::rotation;  // he may have died in the air
    hideBossHealth();

    if (PlayerGlobal::instance && PlayerGlobal::instance->IsAlive()) {
        PlayerGlobal::instance->SetGodMode(true);
        protectsPlayer = true;
        if (auto* killKey = object().get<BaseKey>()) killKey->Unlock();
    }
    if (Inventory::instance) Inventory::GainSoul(souls);
}

void OldCrowBoss::leaveArena() {
    if (ScreenFade::instance) {
        ScreenFade::instance->SetColor(Colour::white, false);
        ScreenFade::instance->FadeOut(4, true);
    }
    GameSceneManager::LoadSceneFadeOut({.scene = "lvl_Graveyard", .fadeIn = 2});
}

void OldCrowBoss::onDisable() {
    AI_Brain::onDisable();
    hideBossHealth();
}

void OldCrowBoss::onDestroy() {
    AI_Brain::onDestroy();
    if (protectsPlayer && PlayerGlobal::instance) PlayerGlobal::instance->SetGodMode(false);
}
