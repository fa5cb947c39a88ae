#include "game/bosses/witch/witch_boss.h"

#include "engine/physics/body.h"
#include "game/actors/bullet.h"
#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/bosses/witch/witch_pot_party.h"
#include "game/core/base_key.h"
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
    timer = 2;  // before her first pot, as in every pause
    diagonalMax = std::hypot(roomWidth, roomDepth);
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
    countDown(timer, Clock::stepTime);
    act();
    facePlayer();
}

void WitchBoss::onDisable() {
    _BOSS::onDisable();
    if (HasFightStarted()) hideBossHealth();
}

void WitchBoss::updatePhase() {
    constexpr float faster = 1.5f;
    const float health = GetHealthPercent();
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
    if (!SetState(AIState::Dead)) return;
    potParty->EndParty();
    clearShots();
    hideBossHealth();
    body->setVelocity(Vec3(0));
    object().setLocalScale(Vec3(1));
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
        object().setPose(blend(from, to, tween) + axis::up * rise * tween * tween,
                         turnAbout(axis::up, fastest * tween * time) * object().rotation());
        countDown(untilPuff, time);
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

// --- From state to state

bool WitchBoss::SetState(AIState newState) {
    if (!_BOSS::SetState(newState)) return false;
    enter(newState);
    return true;
}

void WitchBoss::enter(AIState newState) {
    const char* pose = "hover";
    collider->setEnabled(newState != InPot);  // the pot takes the blows
    switch (newState) {
        case AIState::Idle: timer = 2; break;
        case AIState::Throw:
            ++throwCount;
            throwPot(nextPot());
            sound("WitchThrow");
            timer = 0.5f;
            pose = "throw";
            break;
        case AIState::PrepDash:
            findOrbitAngle();
            pose = "lean";
            sound("WitchPrepDash");
            break;
        case AIState::Dash: pose = "fly"; break;
        case ChangeForm:
        case ShootCannon:
        case ComeOut: timer = 1; break;
        case FlyUp:
            timer = 2;
            startPos = object().position();
            potParty->StartParty();
            break;
        case FlyIntoPot:
            targetPot = potParty->GetTargetPot();
            timer = 1;
            startPos = object().position();
            break;
        case InPot: potParty->InsidePot(); break;
        default: break;
    }
    trigger(pose);
}

void WitchBoss::act() {
    switch (state) {
        case AIState::Idle: return keepAway();
        case AIState::Throw: return throwOn();
        case AIState::PrepDash: return beginDash();
        case AIState::Dash: return dash();
        case ChangeForm:
            if (timer <= 0) changeForm();
            return;
        case ShootCannon: return shootCannon();
        case FlyUp: return flyUp();
        case FlyIntoPot: return flyIntoPot();
        case InPot:
            if (targetPot) object().setPosition(targetPot->position());
            return;
        case ComeOut: return comeOut();
        default: return;
    }
}

void WitchBoss::chooseNextMove() {
    constexpr int throwsInARow = 2, dashesInARow = 3;
    if (transformedState) return;
    logInfo("choose state, dmg counter: ", damageCounter);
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
    Vec3 place = direction(orbitAngle) * roomDepth * corner;
    place.z = std::clamp(place.z, -roomDepth, roomDepth);
    if (std::abs(place.x) > roomDepth) place.x = std::copysign(roomWidth, place.x);
    arenaOrbitPos = place * outside;
    object().setPosition(blend(object().position(), roomCenter->position() + arenaOrbitPos,
                               Clock::stepTime * speed));
}

void WitchBoss::findOrbitAngle() {
    if (roomCenter) orbitAngle = heading(object().position() - roomCenter->position());
}

void WitchBoss::facePlayer() {
    constexpr float speed = 10;  // a share of the way a second
    const Vec3 way = state == AIState::Dash ? dashTarget - object().position() : toPlayer();
    const float yaw = blendAngle(object().eulerAngles().y, heading(way), Clock::stepTime * speed);
    object().setRotation(turnAbout(axis::up, yaw));
}

void WitchBoss::slowDown(float factor) { body->setVelocity(body->velocity() * factor); }

void WitchBoss::keepAway() {
    constexpr float tooNear = 12;
    orbit();
    slowDown(0.5f);
    if (length(flat(toPlayer())) < tooNear)
        prepareDashes(1);
    else if (timer <= 0)
        chooseNextMove();
}

// --- Pots

/// The third one is of the other kind.
const Ref<SceneObject>& WitchBoss::nextPot() const {
    return throwCount > 2 && hurlPotPrefabAlt ? hurlPotPrefabAlt : hurlPotPrefab;
}

void WitchBoss::throwPot(const Ref<SceneObject>& pot) {
    constexpr float above = 6;
    auto* flight = spawnPart<HurlPot>(pot, object().position() + axis::up * above);
    if (flight) flight->ThrowAt(playerPosition());
}

/// Once she is hurt, two more follow the first.
void WitchBoss::throwOn() {
    constexpr int more = 2;
    orbit();
    if (timer > 0) return;
    if (phase > 0) {
        timer = 1;
        throwPot(nextPot());
        if (++phaseThrowCount < more) return;
        phaseThrowCount = 0;
    }
    SetState(AIState::Idle);
}

// --- Dashes

void WitchBoss::prepareDashes(int count) {
    throwCount = 0;
    consecutiveDashCount = 0;
    maxConsecutiveDashes = count;
    timer = dashPauseTime;
    SetState(AIState::PrepDash);
}

void WitchBoss::beginDash() {
    slowDown(0.5f);
    if (timer > 0) return;
    dashTarget = roomEdge();
    ++consecutiveDashCount;
    SetState(AIState::Dash);
}

/// Somewhere on the other side.
Vec3 WitchBoss::roomEdge() const {
    constexpr float widest = 50;  // degrees
    const Vec3 centre = roomCenter->position();
    Vec3 way = flat(centre - object().position());
    if (way == Vec3(0)) way = {chance().range(-1.0f, 1.0f), 0, chance().range(-1.0f, 1.0f)};
    way = unit(turnAbout(axis::up, chance().range(-widest, widest)) * way) * diagonalMax;
    return centre + Vec3(std::clamp(way.x, -roomWidth, roomWidth), 0,
                         std::clamp(way.z, -roomDepth, roomDepth));
}

void WitchBoss::dash() {
    constexpr float friction = 0.98f, arrived = 2, touch = 1.2f;
    const Vec3 way = dashTarget - object().position();
    Vec3 speed = body->velocity() + unit(way) * accel;
    if (length(speed) > maxSpeed) speed = unit(speed) * maxSpeed;
    body->setVelocity(speed * friction);
    strikePlayer(object(), object().position() + axis::up, touch);
    if (length(way) > arrived) return;
    if (consecutiveDashCount < maxConsecutiveDashes) {
        timer = dashPauseTime;
        SetState(AIState::PrepDash);
    } else {
        findOrbitAngle();
        SetState(AIState::Idle);
    }
}

// --- She is a pot

void WitchBoss::changeForm() {
    constexpr float middle = 3;
    spawn(transformExplosionPrefab, object().position() + axis::up * middle);
    transformedState = !transformedState;
    damageCounter = 0;  // blows of the last second don't make her change once more
    normalModel->setOn(!transformedState);
    potFormModel->setOn(transformedState);
    SetState(transformedState ? ShootCannon : FlyUp);
}

void WitchBoss::shootCannon() {
    constexpr float pause = 2, height = 3;
    orbit();
    if (timer <= 0) {
        timer = pause;
        sound("WitchShot");
        const Vec3 muzzle = object().position() + axis::up * height + object().forward();
        if (auto* bullet = spawnPart<Bullet>(cannonBulletPrefab, muzzle))
            bullet->Shoot(unit(toPlayer()), 1);
    }
    if (damageCounter < damageForChange) return;
    damageCounter = 0;
    SetState(ChangeForm);
}

// --- She hides in a pot

void WitchBoss::flyUp() {
    constexpr float time = 2, height = 12;
    const float part = 1 - timer / time;
    slowDown(0);
    object().setPosition(blend(startPos, roomCenter->position() + axis::up * height, part));
    if (part >= 1) SetState(FlyIntoPot);
}

void WitchBoss::flyIntoPot() {
    slowDown(0);
    const Vec3 goal = targetPot ? targetPot->position() : roomCenter->position();
    object().setPosition(blend(startPos, goal, 1 - timer));
    object().setLocalScale(Vec3(std::max(timer, hidden)));
    if (timer <= 0) SetState(InPot);
}

void WitchBoss::comeOut() {
    orbit();
    object().setLocalScale(Vec3(std::max(1 - timer, hidden)));
    if (timer <= 0) chooseNextMove();
}

// --- DamageableWitch

void DamageableWitch::onStart() {
    DamageableBoss::onStart();
    need(*this, boss);
}

/// What she can't feel makes her change all the same.
bool DamageableWitch::ReceiveDamage(const Hit& hit) {
    DamageableBoss::ReceiveDamage(hit);
    boss->TakeDmg(hit.damage);
    return true;
}
