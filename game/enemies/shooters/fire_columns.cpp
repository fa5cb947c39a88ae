/*
 * Lays a trail of fire behind a shot that gathers speed, with columns borrowed from a shared pool
 * instead of made for each shot. The pool fills its list once with switched-off columns. After
 * each step the bullet measures how far it is from its last mark, seeks the ground below and
 * lights a free column there. From then on the column runs by its own timer, shapes itself by two
 * curves and switches itself off, which makes it free again. If no column is free, the bullet
 * flies on and leaves a gap.
 */
#include "game/enemies/shooters/fire_columns.h"

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/particle_system.h"
#include "game/actors/player/damageable_player.h"
#include "game/actors/player_global.h"
#include "game/core/globals.h"
#include "game/core/sound_engine.h"
#include "game/weapons/enchants/enchant_controller.h"

COMPONENT(FireColumn, Component, FIELDS(maxActiveTime, curveXZ, curveY, maxHeight, maxWidth))
COMPONENT(FireColumnPool, Component, FIELDS(fireColumnTemplate, baseCount))
COMPONENT(FireColumnBullet, Bullet,
          FIELDS(distPerColumn, shootSpeedMax, shootSpeedCurve, maxAccelTime, homingValue,
                 sineOffset, sineOffsetSpeed, fireBulletSpawnSound))

void FireColumn::onStart() { need(*this, pSystem); }

void FireColumn::SpawnAt(Vec3 position, float height) {
    // Stored before On(), which already works out the first shape with it.
    heightMulti = height;
    object().setPosition(position);
    On();
}

void FireColumn::On() {
    timer = 1;
    isActive = true;
    // Drawn anew at each lighting, so neighbours in a trail differ in height by up to a tenth
    // either way.
    randomModifier = chance().range(0.9f, 1.1f);
    updateShape();  // before anybody touches it
    object().setOn(true);
    if (!pSystem) pSystem = object().getInChildren<ParticleSystem>();
    if (pSystem) pSystem->play();
}

void FireColumn::Off() {
    isActive = false;
    pSystem->stop();
    object().setOn(false);
}

void FireColumn::onFrame() {
    if (!isActive) return;
    if (countDown(timer, Clock::frameTime() / maxActiveTime)) Off();
    updateShape();
}

void FireColumn::updateShape() {
    const float age = 1 - timer, width = curveXZ(age) * maxWidth;
    // Only the height takes the random factor and the caller's: maxHeight 4, curve 0.5, random 1.1
    // and heightMulti 0.5 give 1.1.
    object().setLocalScale({width, curveY(age) * maxHeight * randomModifier * heightMulti, width});
}

void FireColumn::onTriggerEnter(Collider& other) {
    if (other.object().tag != "Player" || EnchantController::IsFireproof()) return;
    const Vec3 here = object().position();
    if (auto* player = other.object().get<DamageablePlayer>())
        player->ReceiveDamage({.from = here});
}

// --- FireColumnPool

void FireColumnPool::onStart() {
    if (!pool) pool = this;
    for (int i = 0; i < baseCount; ++i) {
        const Ref<FireColumn> column =
            spawn(fireColumnTemplate, object().position(), noTurn, &object());
        if (!column) return;
        column->object().setOn(false);
        list.push_back(column);
    }
}

// Searches in a ring from the slot of the last find and looks at each slot at most once; an empty
// list skips the loop, so the modulo never meets zero. The index stays on the column handed out,
// so the caller has to light it before asking again, or gets the same one.
FireColumn* FireColumnPool::GetFireColumn() {
    for (std::size_t i = 0; i < list.size(); ++i) {
        FireColumn* column = list[index].get();
        if (column && !column->IsActive()) return column;
        index = (index + 1) % list.size();
    }
    return nullptr;
}

// --- FireColumnBullet

void FireColumnBullet::onStart() {
    Bullet::onStart();
    lastSpawnPoint = object().position();
    // accelerate() overwrites shootSpeed, so the start of the blend is kept apart.
    startShootSpeed = shootSpeed;
    if (!fireBulletSpawnSound.empty()) SoundEngine::Event(fireBulletSpawnSound, &object());
}

void FireColumnBullet::onStep() {
    Bullet::onStep();
    if (!alive) return;
    if (sineOffset > 0) sinVal += Clock::stepTime * sineOffsetSpeed * (shootSpeed / shootSpeedMax);
    if (timer < 1) accelerate();
    checkSpawn();
}

void FireColumnBullet::accelerate() {
    timer += Clock::stepTime / maxAccelTime;
    shootSpeed = glm::mix(startShootSpeed, shootSpeedMax, shootSpeedCurve(clamp01(timer)));
    if (homingValue > 0 && PlayerGlobal::instance) {
        const Vec3 way = PlayerGlobal::instance->object().position() - object().position();
        // Flattened and made unit length again, so homing changes the heading and not the speed.
        shootVector = unit(flat(shootVector + unit(flat(way)) * homingValue));
    }
    setLevelFlight(shootVector * shootSpeed);
}

void FireColumnBullet::checkSpawn() {
    const Vec3 way = object().position() - lastSpawnPoint;
    // The mark moves by exactly one spacing, so the rest carries over: with spacing 1 and 1.3
    // flown, 0.3 count towards the next column.
    if (glm::length(way) >= distPerColumn) addColumn(lastSpawnPoint + unit(way) * distPerColumn);
}

void FireColumnBullet::addColumn(Vec3 point) {
    constexpr float depth = 6, smallest = 0.5f;
    // Moved before the checks, so a hole in the ground costs one column but doesn't shift the
    // later ones.
    lastSpawnPoint = point;
    if (!FireColumnPool::pool || !Globals::instance) return;
    const auto ground = physics::ray(object().position(), -axis::up, depth,
                                     Globals::instance->solidLayers, physics::Triggers::ignore);
    FireColumn* column = ground ? FireColumnPool::pool->GetFireColumn() : nullptr;
    if (!column) return;
    if (sineOffset <= 0) return column->SpawnAt(ground->point, 1);
    const Vec3 aside = turnAbout(axis::up, 90) * shootVector;
    // The weave widens with the speed: sineOffset 2 at half of shootSpeedMax reaches 1 to each
    // side.
    const float offset = sineOffset * std::sin(sinVal) * (shootSpeed / shootSpeedMax);
    column->SpawnAt(ground->point + aside * offset, glm::mix(smallest, 1.0f, clamp01(timer)));
}
