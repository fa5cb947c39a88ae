/*
 * Sends a widening ring over the floor that brings missing tiles back. A blow, or a floor that has
 * nearly run out of tiles, goes through sendPulse to ForceQuietPulse, which sets the ring to
 * radius 0; onFrame then widens it. The radius is also the state: a pulse is running as long as it
 * is below maxRadius. Each frame updates the glow before saveLastTiles, which relies on the fresh
 * isOnAlready.
 */
#include "game/bosses/frog_king/frog_septre.h"

#include "engine/core/living.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/player_global.h"
#include "game/bosses/frog_king/frog_floor_hinge.h"
#include "game/bosses/frog_king/frog_tile.h"
#include "game/core/base_key.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"

COMPONENT(FrogSeptre, DamageableCharacter,
          FIELDS(floor, tileList, pulse, speed, maxRadius, glowMesh, onGlow, offGlow)
              CALLS(ForceQuietPulse))

void FrogSeptre::onStart() {
    DamageableCharacter::onStart();
    need(*this, floor, pulse);
    findTiles();
    // At maxRadius no pulse is running, so the sceptre starts at rest unless bringBackTiles sets
    // the radius to 0 below.
    radius = maxRadius;
    startHeight = pulse->object().position().y;
    pulse->setEnabled(false);
    pulse->object().setOn(true);
    if (const SceneObject* parent = object().parent()) key = parent->get<BaseKey>();
    if (key && key->IsUnlocked(true)) bringBackTiles();
    // Forced, because isOnAlready starts as false: with no tile missing, nothing would count as a
    // change and the meshes would never get offGlow.
    updateGlow(true);
}

void FrogSeptre::findTiles() {
    if (!tileList.empty() || !floor->tileRoot) return;
    for (FrogTile* tile : floor->tileRoot->getAllInChildren<FrogTile>())
        tileList.emplace_back(tile);
}

/// It has pulsed on an earlier visit.
void FrogSeptre::bringBackTiles() {
    logInfo("LOADED SPETRE KEY!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!");
    startPulse();
    for (FrogTile& tile : living(tileList)) {
        logInfo("UNLOCK TILE: ", tile.object().name);
        tile.Reset(true);
        tile.SetOrigin(pulseOrigin, 0);
        // Makes the tile's own onStart return early; otherwise a tile with startEnabled off would
        // be hidden again if it started after the sceptre.
        tile.externallyUnlocked = true;
    }
}

// --- A blow

bool FrogSeptre::ReceiveDamage(const Hit& hit) {
    constexpr float leastRange = 55;
    logInfo("Septre Damage: ", enumName(hit.type));
    if (hit.type == DamageType::Fire || hit.type == DamageType::Explosion) return false;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    // The reach is the larger of maxRadius and 55: a ring of 100 can be set off from 100 away, one
    // of 30 still from 55. A blow that sets nothing off still returns true.
    if (!player || isPulsing() || !isOnAlready ||
        distance(player->object().position(), object().position()) >
            std::max(maxRadius, leastRange))
        return true;
    sendPulse();
    return true;
}

void FrogSeptre::sendPulse() {
    constexpr float flashTime = 0.07f;
    ScreenFade::Flash(flashColor, flashTime);
    SoundEngine::Event("SwampKingScepterPulse", &object());
    ForceQuietPulse();
}

/// From so few tiles nobody might reach it.
void FrogSeptre::saveLastTiles() {
    constexpr int fewest = 4;
    const auto isThere = [](const Ref<FrogTile>& tile) { return tile && tile->IsActive(); };
    // Three tiles left set it off, four don't. Without the test of isOnAlready, a floor that has
    // fewer than four tiles in all would pulse again and again.
    if (isOnAlready && !isPulsing() && std::ranges::count_if(tileList, isThere) < fewest)
        sendPulse();
}

void FrogSeptre::ForceQuietPulse() {
    if (key) key->Unlock();
    // Has to come before the loop, which hands the new pulseOrigin and the radius of 0 to the
    // tiles.
    startPulse();
    for (FrogTile& tile : living(tileList)) {
        tile.Reset(false);
        tile.SetOrigin(pulseOrigin, radius);
    }
}

// --- The ring

void FrogSeptre::startPulse() {
    const Vec3 here = object().position();
    pulseOrigin = {here.x, startHeight, here.z};
    emit = true;
    radius = 0;
    pulse->setEnabled(true);
    showRing();
}

void FrogSeptre::showRing() {
    static const ValueName source = "_SourcePoint", size = "_Radius", width = "_RimWidth";
    constexpr float widest = 0.1f;
    pulse->object().setPose(pulseOrigin, noTurn);
    pulse->properties.set(source, Vec4(pulseOrigin, 0));
    pulse->properties.set(size, radius);
    pulse->properties.set(width, (1 - radius / maxRadius) * widest);
}

void FrogSeptre::onFrame() {
    DamageableCharacter::onFrame();
    updateGlow(false);
    saveLastTiles();
    if (isPulsing()) growPulse();
    constexpr float aheadOfIt = 5;
    // Asks for tiles 5 units ahead of the ring. This can outlast the ring itself, since emit ends
    // only when the floor reports that none was missing.
    if (emit) emit = !floor->RegenerateTiles(object().position(), radius + aheadOfIt);
}

void FrogSeptre::growPulse() {
    logTrace("IS PULSING: ", radius);
    radius += speed * Clock::frameTime();
    for (FrogTile& tile : living(tileList)) tile.SetOrigin(pulseOrigin, radius);
    showRing();
    if (!isPulsing()) pulse->setEnabled(false);
}

void FrogSeptre::updateGlow(bool force) {
    static const ValueName glow = "_Glow";
    const bool isMissingOne = std::any_of(tileList.begin(), tileList.end(), [](const auto& tile) {
        return tile && !tile->IsActive();
    });
    if (std::exchange(isOnAlready, isMissingOne) == isMissingOne && !force) return;
    for (MeshRenderer& mesh : living(glowMesh))
        mesh.properties.set(glow, isMissingOne ? onGlow : offGlow);
}

Vec3 FrogSeptre::GetValidTilePos() const {
    std::vector<const FrogTile*> there;
    for (FrogTile& tile : living(tileList))
        if (tile.IsActive()) there.push_back(&tile);
    if (there.empty()) return object().position();
    return there[std::size_t(chance().range(0, int(there.size())))]->object().position();
}
