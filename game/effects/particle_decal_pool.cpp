/*
 * Leaves lasting marks where particles hit. The colliding side goes through its contacts, finds a
 * pool and hands over place, colour and size; the pool writes the mark straight into the particle
 * list of its own system, which serves as a ring. A shared reference names the current pool, which
 * launchers use when they have none of their own. Pools enter and leave that reference as they are
 * enabled and disabled.
 */
#include "game/effects/particle_decal_pool.h"

#include "game/core/sound_engine.h"

COMPONENT(ParticleDecalPool, Component, FIELDS(maxDecals, nonBlood))
COMPONENT(SplatOnCollision, Component, FIELDS(particleColor, minParticleSize, maxParticleSize))
COMPONENT(ParticleLauncher, SplatOnCollision,
          FIELDS(pool, splatterParticles, particleCountMin, particleCountMax))

// --- The marks

void ParticleDecalPool::onStart() {
    need(*this, decalParticleSystem);
    // Lets each mark lie as its own angles say.
    decalParticleSystem->facing = ParticleSystem::Facing::own;
    // A negative limit would turn into a huge size when converted.
    decalParticleSystem->particles.reserve(std::size_t(std::max(0, maxDecals)));
    // The player's pool goes with him from level to level, the marks don't.
    scenes::loaded.join(this, [this](Scene&) { decalParticleSystem->clear(); });
}

void ParticleDecalPool::onEnable() {
    // The blood pool enabled last takes over, even from another that is still on.
    if (!nonBlood) currentDecalPoolInstance = this;
}

void ParticleDecalPool::onStep() {
    // Fills an empty place, also after the current pool has gone. Here a pool with `nonBlood` may
    // step in too.
    if (!currentDecalPoolInstance) currentDecalPoolInstance = this;
}

void ParticleDecalPool::onDisable() {
    // A pool that has been replaced must not clear its successor.
    if (currentDecalPoolInstance == this) currentDecalPoolInstance = nullptr;
}

void ParticleDecalPool::ParticleHit(const ParticleSystem::Contact& contact, Colour colour,
                                    float size) {
    constexpr float forever = 1e9f;
    if (maxDecals <= 0) return;
    // Turns the mark to face into the surface; the random roll below keeps marks from looking
    // alike.
    Vec3 angles = toEuler(lookAlong(-contact.normal));
    angles.z = float(chance().range(0, 360));
    const ParticleSystem::Particle mark{.place = contact.place,
                                        .angles = angles,
                                        .size = size,
                                        .colour = colour,
                                        .lifetime = forever};

    auto& marks = decalParticleSystem->particles;
    // With `maxDecals` 100, the 101st mark finds the index at 100 and goes back to 0, over the
    // oldest.
    if (particleDecalDataIndex >= std::size_t(maxDecals)) particleDecalDataIndex = 0;
    // After a level change the list is empty but the index goes on, so it may lie beyond the end;
    // then the mark is appended. That happens only while the list is shorter than `maxDecals`.
    if (particleDecalDataIndex < marks.size())
        marks[particleDecalDataIndex] = mark;
    else
        marks.push_back(mark);
    ++particleDecalDataIndex;
    if (!nonBlood) SoundEngine::Event("BloodSplash", &object());
}

// --- Those who leave them

ParticleDecalPool* SplatOnCollision::marks() const {
    return ParticleDecalPool::currentDecalPoolInstance.get();
}

void SplatOnCollision::onParticleCollision(SceneObject&) {
    const auto* particles = object().get<ParticleSystem>();
    if (!particles) return;
    for (const ParticleSystem::Contact& contact : particles->contacts()) {
        // Looked up for each contact; without a pool there is no mark, but still a splash.
        if (ParticleDecalPool* pool = marks())
            pool->ParticleHit(contact, particleColor,
                              chance().range(minParticleSize, maxParticleSize));
        splash(contact);
    }
}

ParticleDecalPool* ParticleLauncher::marks() const {
    return pool ? pool.get() : SplatOnCollision::marks();
}

void ParticleLauncher::splash(const ParticleSystem::Contact& contact) {
    if (!splatterParticles) return;
    const Vec3 way = unit(contact.velocity);
    // Mirrors the flight at the surface: (0.6, -0.8, 0) on a floor with normal (0, 1, 0) becomes
    // (0.6, 0.8, 0). The up added below makes the splash steeper.
    const Vec3 mirrored = way - 2 * glm::dot(way, contact.normal) * contact.normal;
    splatterParticles->object().setPose(contact.place, lookAlong(unit(mirrored + axis::up)));
    splatterParticles->startColour = splatterParticles->otherStartColour = particleColor;
    // One system serves all contacts, so it has to emit before the next contact moves and
    // recolours it.
    splatterParticles->emit(chance().range(particleCountMin, particleCountMax));
}
