/*
 * Runs a boss fight as a chain of states, each with a coroutine as its move. onStep counts down to
 * the start; from then on it shows the health, raises the phase, advances the move and turns her.
 * A move ends by going on to the next state, directly or through chooseNextMove; hide alone waits
 * for EndParty to be called. DamageableWitch feeds damageCounter, which the moves read when a
 * change of form is due. On death the move is dropped and burst takes over, frame by frame.
 */
#include "game/bosses/witch/witch_boss.h"

#include "engine/physics/body.h"
#include "game/actors/bullet.h"
#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/bosses/witch/witch_pot_party.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/spawn_part.h"
#include "game/input_camera/screen_shake.h"
#include "game/world/objects/pots/hurl_pot.h"

COMPONENT(WitchBoss, _BOSS,
          FIELDS(roomCenter, roomWidth, roomDepth, accel, maxSpeed, dashPauseTime, orbitSpeed,
                 hurlPotPrefab, hurlPotPrefabAlt, transformExplosionPrefab, endPrefab, normalModel,
                 potFormModel, cannonBulletPrefab) CALLS(EndParty, OnDeath))
COMPONENT(DamageableWitch, DamageableBoss)

namespace {

constexpr float damageForChange = 5;
constexpr float hidden = 0.01f;  // her size inside a pot

}  // namespace

void WitchBoss::onStart() {
    _BOSS::onStart();
    need(*this, potParty, body, collider, normalModel, potFormModel);
    diagonalMax = std::hypot(roomWidth, roomDepth);
    // Begun directly and not through SetState, so no pose is triggered. onStep does not advance it
    // until startTimer has run out.
    moves.begin(keepAway());
}

void WitchBoss::onStep() {
    if (state == AIState::Dead || !roomCenter) return;
    if (startTimer > 0) {
        logTrace("Start timer: ", startTimer);
        if (countDown(startTimer, Clock::stepTime)) {
            StartFight();
            sound("WitchBossStart");
        }
        return;
    }
    showBossHealth(dmg.get());
    updatePhase();
    moves.step();
    facePlayer();
}

void WitchBoss::onDisable() {
    _BOSS::onDisable();
    if (HasFightStarted()) hideBossHealth();
}

void WitchBoss::updatePhase() {
    constexpr float faster = 1.5f;
    const float health = GetHealthPercent();
    // Each limit counts once, as phase only rises: orbitSpeed goes from 15 to 22.5 below 60 % and
    // to 33.75 below 20 %. A blow that takes her from 70 % to 10 % passes both in one step.
    for (const float limit : {0.6f, 0.2f}) {
        const int next = limit > 0.5f ? 1 : 2;
        if (health >= limit || phase >= next) continue;
        phase = next;
        orbitSpeed *= faster;
    }
}

void WitchBoss::TakeDmg(float damage) {
    damageCounter += damage;
    logInfo("DAMAGE COUNTER: ", damageCounter);
}

void WitchBoss::OnDeath() {
    // Dead gets an empty move and makes onStep return, so neither a move nor facePlayer works
    // against burst.
    if (!SetState(AIState::Dead)) return;
    potParty->EndParty();
    clearShots();
    hideBossHealth();
    body->setVelocity(Vec3(0));
    // She may die while she is shrunk for a pot.
    object().setLocalScale(Vec3(1));
    if (const auto* beaten = object().get<BaseKey>()) GameSave::rememberVictory(beaten->uniqueId);
    startRoutine(burst());
}

/// She whirls into the arena, faster and faster, until nothing but her hat is left.
Routine WitchBoss::burst() {
    constexpr float whirl = 1.8f, puffEvery = 0.3f, flashTime = 0.4f;  // seconds
    constexpr float fastest = 1500, rise = 1.6f;                       // degrees a second; units
    constexpr float inwards = 0.6f;                                    // of the way to the middle
    const Vec3 from = object().position(), to = blend(from, roomCenter->position(), inwards);
    float untilPuff = 0;
    for (float tween = 0; tween < 1; co_await nextFrame()) {
        const float time = Clock::frameTime();
        tween = std::min(tween + time / whirl, 1.0f);
        // The turn is added to her last rotation: 750 degrees a second halfway, about 1350 in all,
        // or 3.75 turns. Her height grows with the square of tween, so she lifts off slowly.
        object().setPose(blend(from, to, tween) + axis::up * rise * tween * tween,
                         turnAbout(axis::up, fastest * tween * time) * object().rotation());
        countDown(untilPuff, time);
        // This still waits for the next frame, as the co_await stands in the head of the loop.
        if (untilPuff > 0) continue;
        untilPuff = puffEvery;
        const Vec3 aside = direction(chance().range(0.0f, 360.0f));
        spawn(transformExplosionPrefab, object().position() + aside + axis::up);
    }
    spawn(endPrefab, object().position() + axis::up);
    sound("BossDead");
    ScreenShake::ShakeXY(10, 30, 20, 0);
    ScreenFade::Flash(Colour{1, 0.92f, 1, 0.5f}, flashTime);
    if (auto* beaten = object().get<BaseKey>()) beaten->Unlock();
    object().setOn(false);
}

// --- From move to move

bool WitchBoss::SetState(AIState newState) {
    // A refused state leaves collider, pose and move as they were. Otherwise begin replaces the
    // running move, often the very one that called, so a move has to end right after it has set a
    // state.
    if (!_BOSS::SetState(newState)) return false;
    collider->setEnabled(newState != InPot);  // the pot takes the blows
    trigger(poseOf(newState));
    moves.begin(moveOf(newState));
    return true;
}

const char* WitchBoss::poseOf(AIState newState) {
    switch (newState) {
        case AIState::Throw: return "throw";
        case AIState::PrepDash: return "lean";
        case AIState::Dash: return "fly";
        default: return "hover";
    }
}

Move WitchBoss::moveOf(AIState newState) {
    switch (newState) {
        case AIState::Idle: return keepAway();
        case AIState::Throw: return throwPots();
        case AIState::PrepDash: return hoverBeforeDash();
        case AIState::Dash: return dash();
        case ChangeForm: return changeForm();
        case ShootCannon: return shootCannon();
        case FlyUp: return flyUp();
        case FlyIntoPot: return flyIntoPot();
        case InPot: return hide();
        case ComeOut: return comeOut();
        default: return {};
    }
}

void WitchBoss::chooseNextMove() {
    constexpr int throwsInARow = 2, dashesInARow = 3;
    // As a pot she chooses nothing here; shootCannon sets the next state itself.
    if (transformedState) return;
    logInfo("choose state, dmg counter: ", damageCounter);
    // Damage goes before throws and dashes. Exactly 5 is not enough here, while shootCannon ends
    // at 5.
    if (damageCounter > damageForChange) {
        logInfo("Dmg counter");
        damageCounter = 0;
        SetState(ChangeForm);
    } else if (throwCount > throwsInARow) {
        prepareDashes(dashesInARow);
    } else {
        SetState(AIState::Throw);
    }
}

// --- Around the arena

/// Her path has the arena's corners: it runs along the side walls.
void WitchBoss::orbit() {
    constexpr float corner = 1.41f, outside = 1.1f, speed = 10;  // a share of the way a second
    orbitAngle = repeat(orbitAngle + orbitSpeed * Clock::stepTime, 360);
    // The circle reaches the corners of a square of half size roomDepth: 9 * 1.41 is 12.69. Where
    // x is beyond 9 it is set to the side wall at 12, so (12.69, 0) becomes (12, 0), and 13.2 once
    // outside is applied. The blend below smooths the leap from 9 to 12.
    Vec3 place = direction(orbitAngle) * roomDepth * corner;
    place.z = std::clamp(place.z, -roomDepth, roomDepth);
    if (std::abs(place.x) > roomDepth) place.x = std::copysign(roomWidth, place.x);
    object().setPosition(blend(object().position(), roomCenter->position() + place * outside,
                               Clock::stepTime * speed));
}

Move WitchBoss::orbitFor(float seconds) {
    for (; seconds > 0; countDown(seconds, Clock::stepTime)) {
        co_await nextStep;
        orbit();
    }
}

void WitchBoss::facePlayer() {
    constexpr float speed = 10;  // a share of the way a second
    // In a dash she looks where she flies and not at the player.
    const Vec3 way = state == AIState::Dash ? dashTarget - object().position() : toPlayer();
    const float yaw = blendAngle(object().eulerAngles().y, heading(way), Clock::stepTime * speed);
    object().setRotation(turnAbout(axis::up, yaw));
}

// orbit and the flights set her position directly, but speed left from a dash would still push
// her. A factor of 0.5 brings 22 below 1 in five steps; 0 stops her at once.
void WitchBoss::slowDown(float factor) { body->setVelocity(body->velocity() * factor); }

Move WitchBoss::keepAway() {
    constexpr float pause = 2, tooNear = 12;
    for (float left = pause; left > 0; countDown(left, Clock::stepTime)) {
        co_await nextStep;
        orbit();
        slowDown(0.5f);
        if (length(flat(toPlayer())) < tooNear) {
            prepareDashes(1);
            // The dash is already set up; going on would let chooseNextMove replace it.
            co_return;
        }
    }
    chooseNextMove();
}

// --- Pots

/// Once she is hurt, two more follow the first.
Move WitchBoss::throwPots() {
    constexpr float aMoment = 0.5f, untilLast = 1;
    ++throwCount;
    throwPot();
    sound("WitchThrow");
    co_await orbitFor(aMoment);
    // Pots leave at 0, 0.5 and 1.5 seconds. They count as one throw, since throwCount is raised
    // once above.
    if (phase > 0) {
        throwPot();
        co_await orbitFor(untilLast);
        throwPot();
    }
    SetState(AIState::Idle);
}

/// Those of the third throw are of the other kind.
void WitchBoss::throwPot() {
    constexpr float above = 6;
    // Without a prefab of the other kind, the third throw uses the usual one.
    const auto& pot = throwCount > 2 && hurlPotPrefabAlt ? hurlPotPrefabAlt : hurlPotPrefab;
    auto* flight = spawnPart<HurlPot>(pot, object().position() + axis::up * above);
    if (flight) flight->ThrowAt(playerPosition());
}

// --- Dashes

void WitchBoss::prepareDashes(int count) {
    // Without this, chooseNextMove would pick dashes again after each row.
    throwCount = 0;
    dashesLeft = count;
    SetState(AIState::PrepDash);
}

Move WitchBoss::hoverBeforeDash() {
    sound("WitchPrepDash");
    for (float left = dashPauseTime; left > 0; countDown(left, Clock::stepTime)) {
        co_await nextStep;
        slowDown(0.5f);
    }
    SetState(AIState::Dash);
}

/// Somewhere on the other side.
Vec3 WitchBoss::roomEdge() const {
    constexpr float widest = 50;  // degrees
    const Vec3 centre = roomCenter->position();
    Vec3 way = flat(centre - object().position());
    // Exactly in the middle there is no other side, and a zero vector has no direction to turn, so
    // a random one is taken.
    if (way == Vec3(0)) way = {chance().range(-1.0f, 1.0f), 0, chance().range(-1.0f, 1.0f)};
    // diagonalMax is 15 for half sizes 12 and 9, long enough to reach a wall in any direction.
    // Clamping then puts the goal on it: (15, 0) becomes (12, 0), and (10.6, 10.6) becomes (10.6,
    // 9).
    way = unit(turnAbout(axis::up, chance().range(-widest, widest)) * way) * diagonalMax;
    return centre + Vec3(std::clamp(way.x, -roomWidth, roomWidth), 0,
                         std::clamp(way.z, -roomDepth, roomDepth));
}

Move WitchBoss::dash() {
    constexpr float friction = 0.98f, arrived = 2, touch = 1.2f;
    dashTarget = roomEdge();
    Vec3 way;
    do {
        co_await nextStep;
        way = dashTarget - object().position();
        // She steers towards the goal anew in each step. The limit comes before friction, so her
        // real top speed is 22 * 0.98, or 21.56.
        Vec3 speed = body->velocity() + unit(way) * accel;
        if (length(speed) > maxSpeed) speed = unit(speed) * maxSpeed;
        body->setVelocity(speed * friction);
        strikePlayer(object(), object().position() + axis::up, touch);
    } while (length(way) > arrived);
    // orbit goes on from the side on which she has arrived; with the old angle it would pull her
    // back across the arena.
    orbitAngle = heading(object().position() - roomCenter->position());
    // A row of 3 leaves 2, then 1, each with a new hover before the next dash, then 0 and Idle.
    SetState(--dashesLeft > 0 ? AIState::PrepDash : AIState::Idle);
}

// --- She is a pot

Move WitchBoss::changeForm() {
    constexpr float delay = 1, middle = 3;
    co_await wait(delay);
    spawn(transformExplosionPrefab, object().position() + axis::up * middle);
    transformedState = !transformedState;
    damageCounter = 0;  // blows of the last second don't make her change once more
    normalModel->setOn(!transformedState);
    potFormModel->setOn(transformedState);
    // The same move serves both ways. Turning back leads to FlyUp, so she hides among the pots
    // only after her time as a cannon.
    SetState(transformedState ? ShootCannon : FlyUp);
}

Move WitchBoss::shootCannon() {
    constexpr float firstPause = 1, pause = 2;
    float untilShot = firstPause;
    do {
        co_await nextStep;
        orbit();
        countDown(untilShot, Clock::stepTime);
        // In a do loop this jumps to the condition, so damage is checked in every step and not
        // just after a shot.
        if (untilShot > 0) continue;
        untilShot = pause;
        shootBall();
    } while (damageCounter < damageForChange);
    damageCounter = 0;
    SetState(ChangeForm);
}

void WitchBoss::shootBall() {
    constexpr float height = 3;
    sound("WitchShot");
    const Vec3 muzzle = object().position() + axis::up * height + object().forward();
    if (auto* ball = spawnPart<Bullet>(cannonBulletPrefab, muzzle))
        ball->Shoot(unit(toPlayer()), 1);
}

// --- She hides in a pot

Move WitchBoss::flyUp() {
    constexpr float time = 2, height = 12;
    const Vec3 from = object().position();
    // The party starts before she rises, which leaves it two seconds until she asks for her pot.
    potParty->StartParty();
    for (float left = time; left > 0;) {
        co_await nextStep;
        countDown(left, Clock::stepTime);
        slowDown(0);
        object().setPosition(
            blend(from, roomCenter->position() + axis::up * height, 1 - left / time));
    }
    SetState(FlyIntoPot);
}

/// She shrinks on her way.
Move WitchBoss::flyIntoPot() {
    const Vec3 from = object().position();
    targetPot = potParty->GetTargetPot();
    for (float left = 1; left > 0;) {
        co_await nextStep;
        countDown(left, Clock::stepTime);
        slowDown(0);
        // Read anew in each step, so she follows a pot that moves. If it is gone, she makes for
        // the middle. With 0.4 left she is 60 % of the way there and 0.4 in size.
        const Vec3 goal = targetPot ? targetPot->position() : roomCenter->position();
        object().setPosition(blend(from, goal, 1 - left));
        object().setLocalScale(Vec3(std::max(left, hidden)));
    }
    SetState(InPot);
}

Move WitchBoss::hide() {
    potParty->InsidePot();
    co_await nextStep;
    // Ends without a next state when the pot is gone. EndParty has to bring her out, and SetState
    // then switches her collider on again.
    while (targetPot) {
        object().setPosition(targetPot->position());
        co_await nextStep;
    }
}

Move WitchBoss::comeOut() {
    for (float left = 1; left > 0;) {
        co_await nextStep;
        countDown(left, Clock::stepTime);
        orbit();
        // The reverse of flyIntoPot: she grows while orbit already draws her back to her path.
        object().setLocalScale(Vec3(std::max(1 - left, hidden)));
    }
    chooseNextMove();
}

// --- DamageableWitch

void DamageableWitch::onStart() {
    DamageableBoss::onStart();
    need(*this, boss);
}

/// What she can't feel makes her change all the same.
bool DamageableWitch::ReceiveDamage(const Hit& hit) {
    // The result of the base class is ignored: the blow counts towards the change of form and is
    // reported as received either way.
    DamageableBoss::ReceiveDamage(hit);
    boss->TakeDmg(hit.damage);
    return true;
}
