/*
 * Counts smashed pots on a row of icons and opens the key when the row is full. On each step until
 * then, the key reads the count of its group from PotKey and passes it to the icons, which fade
 * their glow on their own frames.
 */
#include "game/world/objects/pots/pot_smash_counter_key.h"

#include "engine/render/mesh_renderer.h"
#include "game/core/sound_engine.h"
#include "game/world/objects/pots/pot_key.h"

COMPONENT(PotCounterIcon, Component, FIELDS(curve, unlocked))
COMPONENT(PotSmashCounterKey, BaseKey, FIELDS(requiredCount))

// --- PotCounterIcon

void PotCounterIcon::onStart() { mesh = object().getInChildren<MeshRenderer>(); }

void PotCounterIcon::Unlock(bool force) {
    // The key calls this again on each step, so without this check the sound would repeat.
    if (unlocked) return;
    unlocked = true;
    if (!force) return SoundEngine::Event("PotDoorNode", &object());
    glowAmount = 1;
    show();
}

void PotCounterIcon::Lock() { unlocked = false; }

void PotCounterIcon::onFrame() {
    const float goal = unlocked ? 1 : 0;
    if (glowAmount == goal) return;
    glowAmount = moveTowards(glowAmount, goal, Clock::frameTime());
    show();
}

void PotCounterIcon::show() {
    static const ValueName glow = "_RespawnGlow";
    constexpr float brightest = 40;
    if (mesh) mesh->properties.set(glow, curve(glowAmount) * brightest);
}

// --- PotSmashCounterKey

void PotSmashCounterKey::onStart() {
    for (PotCounterIcon* one : object().getAllInChildren<PotCounterIcon>()) iconList.push_back(one);
    // Replaces a value set in the scene: the icons alone decide the number.
    requiredCount = int(iconList.size());
    updateIcons(true);
}

void PotSmashCounterKey::onStep() {
    if (IsUnlocked()) return;
    updateIcons(false);
    if (PotKey::GetSmashCount(uniqueId) < requiredCount) return;
    SoundEngine::Event("PotDoorComplete", &object());
    Unlock();
}

void PotSmashCounterKey::updateIcons(bool force) {
    // One that is done stays lit, also when its pots are whole again after a save was loaded.
    const int count = IsUnlocked() ? int(iconList.size()) : PotKey::GetSmashCount(uniqueId);
    // With three icons and a count of 2, icons 0 and 1 light up and 2 goes dark.
    for (int i = 0; i < int(iconList.size()); ++i) {
        const Ref<PotCounterIcon>& icon = iconList[std::size_t(i)];
        if (!icon) continue;
        if (i < count)
            icon->Unlock(force);
        else
            icon->Lock();
    }
    if (count >= int(iconList.size())) PotKey::SmashedAll(uniqueId);
}
