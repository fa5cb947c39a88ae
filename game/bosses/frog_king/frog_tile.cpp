/*
 * Takes a floor tile from whole to shaking to broken and back again. Whether it is there is kept
 * in the mesh's enabled flag, which setEnable changes together with the collider and the node.
 * StartSuck and PrepForExplode only set a timer; onFrame runs it down in shake, which ends in
 * breakAway or in an explosion dealt to the tile itself. Reset brings a missing tile back and
 * starts the dissolve, and the shaking waits until that is over. The pieces from breakAway then
 * fly on their own as SuckShrapnel.
 */
#include "game/bosses/frog_king/frog_tile.h"

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/ai/game_node.h"
#include "game/core/sound_engine.h"
#include "game/effects/temporary_particles.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(FrogTile, Damageable,
          FIELDS(shakeTime, shakePower, destroyedTilePrefab, destroyedTilePrefabExp, suckCurve,
                 heightCurve, liftHeight, startEnabled, canBeDestroyedByPlayerExplosion)
              CALLS(Reset, PrepForExplode, startCollapse, CancelSuck))
COMPONENT(SuckShrapnel, Component, FIELDS(shrink))

void FrogTile::onStart() {
    constexpr float beyondTheFloor = 100;
    Damageable::onStart();
    findParts();
    need(*this, mesh, box, pSys);
    if (externallyUnlocked) return;
    if (!startEnabled) return setEnable(false);
    SetOrigin(object().position(), beyondTheFloor);
    // Returns at once if the mesh is already on, so a tile that is there from the start neither
    // grows in nor gets the half second of protection.
    Reset(false);
}

void FrogTile::findParts() {
    // Reset and SetOrigin can be called by the sceptre before this tile has started, so they
    // search for the parts too; the flag lets the search run once.
    if (std::exchange(initialised, true)) return;
    mesh = object().getInChildren<MeshRenderer>();
    pSys = object().getInChildren<TemporaryParticles>();
    box = object().get<BoxCollider>();
    node = object().getInChildren<GameNode>();
}

// --- There or not

bool FrogTile::IsActive() const { return mesh && mesh->isEnabled() && !sucked; }

void FrogTile::setEnable(bool on) {
    logInfo("Mesh Enable: ", on ? "True" : "False");
    mesh->setEnabled(on);
    box->setEnabled(on);
    if (node) on ? node->Unlock() : node->Lock();
}

void FrogTile::Reset(bool force) {
    constexpr float protection = 0.5f;
    findParts();
    logInfo("Reset FrogTile: ", IsActive(), " mesh? :", bool(mesh));
    // A tile that is being sucked doesn't count as active, so even an unforced call stops the suck
    // and grows it back.
    if (IsActive() && !force) return;
    CancelSuck();
    setEnable(true);
    dissolve = 1;
    spawnTimer = protection;
}

void FrogTile::SetOrigin(Vec3 point, float radius) {
    static const ValueName source = "_SourcePoint", ring = "_Radius";
    findParts();
    mesh->properties.set(source, Vec4(point, 0));
    mesh->properties.set(ring, radius);
}

// --- It shakes

void FrogTile::PrepForExplode(float seconds) {
    timer = seconds;
    forceExplosion = true;
    SoundEngine::Event("SwampKingPlatformRumble", &object());
}

void FrogTile::StartSuck(SceneObject* point) {
    suckTransform = point;
    // From here on IsActive is false, though the mesh and the collider stay on until breakAway.
    sucked = true;
    startCollapse();
}

void FrogTile::startCollapse() {
    timer = shakeTime;
    // Otherwise an earlier PrepForExplode would make this shaking end in a burst.
    forceExplosion = false;
}

void FrogTile::CancelSuck() {
    sucked = false;
    // Also stops an explosion that PrepForExplode has started.
    timer = 0;
    setOffset(Vec3(0));
}

void FrogTile::setOffset(Vec3 offset) {
    // When the mesh sits on the tile's own object, shaking it would move the tile itself off its
    // place, so it is left still.
    if (&mesh->object() != &object()) mesh->object().setLocalPosition(offset);
}

void FrogTile::onFrame() {
    countDown(spawnTimer, Clock::frameTime());
    // Growing goes first: a tile told to shake meanwhile keeps its full timer and begins once
    // dissolve is 0.
    if (dissolve > 0)
        growBack();
    else if (timer > 0)
        shake();
}

/// It holds from the first moment, but looks thin.
void FrogTile::growBack() {
    static const ValueName amount = "_DissolveAmount";
    constexpr float growth = 0.25f, thinnest = 0.55f;
    // From 1 at 0.25 a second this takes 4 seconds; after 2 of them the material gets 0.5 * 0.55 =
    // 0.275.
    countDown(dissolve, growth * Clock::frameTime());
    mesh->properties.set(amount, dissolve * thinnest);
}

void FrogTile::shake() {
    constexpr float dustTime = 0.8f, rumbleRange = 10;
    pSys->Emit(dustTime);
    rumbleFrom(object().position(), 0.1f, 0.2f, rumbleRange);
    const auto some = [this] { return chance().range(-shakePower, shakePower); };
    setOffset({some(), some(), some()});
    if (!countDown(timer, Clock::frameTime())) return;
    setOffset(Vec3(0));
    if (!forceExplosion) return breakAway();
    const Vec3 here = object().position();
    SoundEngine::Event("SwampKingEmerge", &object());
    ScreenShake::ShakeXY(10, 60, 16, 0);
    ReceiveDamage({.from = here, .type = DamageType::Explosion});
}

// --- It breaks

void FrogTile::breakAway() {
    const auto pieces = spawn(destroyedTilePrefab, object().position(), object().rotation());
    // After a bare startCollapse there may be no target; the pieces then destroy themselves in
    // their first fly.
    if (pieces)
        for (SuckShrapnel* piece : pieces->getAllInChildren<SuckShrapnel>())
            piece->StartSuck(suckTransform.get(), heightCurve, liftHeight, suckCurve);
    SoundEngine::Event("SwampKingPlatformSuckBreak", &object());
    setEnable(false);
}

bool FrogTile::ReceiveDamage(const Hit& hit) {
    if (playerBombPrep && !canBeDestroyedByPlayerExplosion) return false;
    logInfo("DMG");
    // Other kinds of damage, a tile just grown back and one already broken all end here: the hit
    // is taken but changes nothing.
    if (hit.type != DamageType::Explosion || spawnTimer > 0 || !mesh->isEnabled()) return true;
    flyApart();
    setEnable(false);
    SoundEngine::Event("SwampKingPlatformBreak", &object());
    return true;
}

void FrogTile::flyApart() {
    constexpr float slowest = 15, fastest = 30;
    constexpr int turning = 45;
    const Vec3 here = object().position();
    const auto pieces = spawn(destroyedTilePrefabExp, here + axis::up, object().rotation());
    if (!pieces) return;
    const auto turn = [] { return float(chance().range(-turning, turning)); };
    for (Body* piece : pieces->getAllInChildren<Body>()) {
        // One part outward to half a part up, so the pieces leave at about 27 degrees above the
        // floor.
        const Vec3 away = unit(flat(piece->object().position() - here)) + axis::up * 0.5f;
        piece->setVelocity(unit(away) * chance().range(slowest, fastest));
        piece->setAngularVelocity({turn(), turn(), turn()});
    }
}

// --- SuckShrapnel

void SuckShrapnel::StartSuck(SceneObject* target, const Curve& height, float lift,
                             const Curve& way) {
    constexpr float shortest = 0.3f;
    suckTransform = target;
    heightCurve = height;
    suckCurve = way;
    ripPos = object().position();
    moveTween = 0;
    // Each piece gets its own arc and pace: a lift of 3 becomes 3 to 6, and the flight lasts 0.3
    // to 0.6 seconds.
    liftHeight = lift + chance().range(0.0f, lift);
    maxTime = shortest + chance().range(0.0f, shortest);
}

void SuckShrapnel::onFrame() {
    constexpr float shrinking = 0.5f;  // a second
    if (moveTween < 1) return fly();
    // The idle value of 99 marks a piece that was never launched; being above 1, it also keeps
    // such a piece out of fly.
    if (!shrink || moveTween == idle) return;
    scale -= shrinking * Clock::frameTime();
    object().setLocalScale(Vec3(std::max(scale, 0.0f)));
    if (scale <= 0) object().destroy();
}

void SuckShrapnel::fly() {
    constexpr float turning = 5;
    if (!suckTransform) return object().destroy();
    moveTween = std::min(moveTween + Clock::frameTime() / maxTime, 1.0f);
    // Measured anew from ripPos each frame, so the piece follows a mouth that moves.
    const Vec3 way =
        suckTransform->position() - ripPos + axis::up * heightCurve(moveTween) * liftHeight;
    const Vec3 up = blend(object().up(), unit(way), turning * Clock::frameTime());
    object().setPose(ripPos + way * suckCurve(moveTween),
                     turnFrom(object().up(), up) * object().rotation());
    object().setLocalScale(Vec3((1 - moveTween) * 0.5f + 0.5f));
    // The exact comparison works because min above has cut the value to 1.
    if (moveTween == 1 && !shrink) object().destroy();
}
