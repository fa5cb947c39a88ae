/*
 * Builds a grid of spikes and tells them when to thrust. Each frame the keys are asked first, then
 * the delay and the pause run down one after the other, and fire() picks a wave or the whole
 * field. The spikes count their own waits, so a wave is only a longer wait for each further row.
 * forEach() works out x and z from the place in spikeList, so Generate() must keep z as its inner
 * loop.
 */
#include "game/world/objects/traps/spike_trap.h"

#include "game/core/base_key.h"
#include "game/core/sound_engine.h"
#include "game/world/objects/traps/single_spike.h"

COMPONENT(SpikeTrap, Component,
          FIELDS(spikeTemplate, xSize, zSize, spikeSpeed, spikeTime, delay, repeatTime, autoWaveX,
                 autoWaveZ, triggerKey, stopKey) CALLS(TriggerAll, TriggerWaveX, TriggerWaveZ))

/// They begin below the floor, none quite upright.
void SpikeTrap::Generate() {
    constexpr float lean = 1;  // degrees
    // The generator starts from the same number for each field, so the lean doesn't change from
    // one visit to the next.
    Random uneven(10);
    for (int x = 0; x < xSize; ++x)
        for (int z = 0; z < zSize; ++z) {
            const Ref<SingleSpike> spike = spawn(spikeTemplate, object().position(), noTurn);
            if (!spike) return;
            SceneObject& one = spike->object();
            one.setParent(&object());
            // SingleSpike::onStart() takes the place it finds as the sunk one. With a yMax of 1 it
            // lies at -1, and a full thrust in an upright field brings it to 0.
            one.setLocalPosition({float(x), -spike->yMax, float(z)});
            one.setLocalRotation(fromEuler(
                {uneven.range(-lean, lean), uneven.range(-lean, lean), uneven.range(-lean, lean)}));
            spike->timeToSpike = spikeTime;
            spikeList.push_back(spike);
        }
}

void SpikeTrap::onFrame() {
    // Comes before the check for dead, so that spikes still up when the trap ends are heard as
    // they sink.
    soundFall();
    if (dead) return;
    if (stopKey && stopKey->IsUnlocked()) {
        // This only drops the waits. A thrust under way runs to its end.
        stopAll();
        dead = true;
    } else if (triggerKey && triggerKey->IsLocked()) {
        // The timers stand still meanwhile and go on from there once the key is unlocked.
        stopAll();
    } else if (delay > 0) {
        countDown(delay, Clock::frameTime());
    } else if (triggerTimer > 0) {
        countDown(triggerTimer, Clock::frameTime());
    } else if (repeatTime > 0) {
        fire();
    }
}

void SpikeTrap::fire() {
    if (autoWaveX)
        TriggerWaveX();
    else if (autoWaveZ)
        TriggerWaveZ();
    else
        TriggerAll();
    // Counts from the start of a thrust. With 2 here and a spikeTime of 1, the half second of
    // warning and the thrust leave about half a second of rest.
    triggerTimer = repeatTime;
}

template <class Run>
void SpikeTrap::forEach(Run run) const {
    // With a zSize of 3, index 7 is x 2, z 1. Spikes that are gone are skipped but keep their
    // index, so the rest stay in their rows.
    for (std::size_t i = 0; i < spikeList.size(); ++i)
        if (spikeList[i]) run(*spikeList[i], int(i) / zSize, int(i) % zSize);
}

void SpikeTrap::stopAll() {
    forEach([](SingleSpike& spike, int, int) { spike.Stop(); });
}

void SpikeTrap::TriggerAll() {
    trackAll = true;
    SoundEngine::Event("SpikeGroupRise", &object());
    forEach([](SingleSpike& spike, int, int) { spike.Spike(0, false); });
}

void SpikeTrap::TriggerWaveX() {
    logInfo("TriggerWave X");
    // At 0.2 seconds a row, the row at x 3 waits 0.6. One spike in each row, at z 0, sounds for
    // all of it.
    forEach(
        [this](SingleSpike& spike, int x, int z) { spike.Spike(spikeSpeed * float(x), z == 0); });
}

void SpikeTrap::TriggerWaveZ() {
    logInfo("TriggerWave Z");
    forEach(
        [this](SingleSpike& spike, int x, int z) { spike.Spike(spikeSpeed * float(z), x == 0); });
}

void SpikeTrap::soundFall() {
    // The first spike stands for the whole field, as all of them thrust together.
    if (!trackAll || spikeList.empty() || !spikeList[0]) return;
    const bool isDropping = spikeList[0]->IsDropping();
    if (isDropping && !playedDropSound) SoundEngine::Event("SpikeGroupFall", &object());
    playedDropSound = isDropping;
}
