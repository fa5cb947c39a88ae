/*
 * Answers a blow with a spore. ReceiveDamage makes it angry and starts the clip, Anim_ShootSpore
 * throws at where the player then is and calms it, and onFrame lets the glow follow the anger up
 * and down.
 */
#include "game/enemies/plants/spore_bomber.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/core/spawn_part.h"
#include "game/input_camera/screen_shake.h"
#include "game/world/objects/pots/hurl_pot.h"

COMPONENT(SporeBomber, DamageableCharacter,
          FIELDS(sporePrefab, fadeInTime, fadeOutTime) CALLS(Anim_ShootSpore))

void SporeBomber::onStart() {
    DamageableCharacter::onStart();
    need(*this, anim);
    for (SkinnedMeshRenderer* one : object().getAllInChildren<SkinnedMeshRenderer>())
        renderers.push_back(one);
}

// Never hands the blow on to the base class, so no health is lost here. It counts only if the
// player is within 36 units and no spore is already on its way.
bool SporeBomber::ReceiveDamage(const Hit&) {
    constexpr float nearby = 36, flashTime = 0.05f;
    if (angry || !PlayerGlobal::instance) return false;
    if (distance(PlayerGlobal::instance->object().position(), object().position()) >= nearby)
        return false;
    SoundEngine::Event("SporeBomberHit", &object());
    angry = true;
    anim->setTrigger("explode");
    flash(flashTime, maxFlashes);
    return true;
}

void SporeBomber::Anim_ShootSpore() {
    SoundEngine::Event("SporeBomberFire");
    ScreenShake::ShakeXY(4, 10, 8, 0);
    // Calmed before the throw, so that it can be struck again even if no spore comes of it.
    angry = false;
    auto* thrown = spawnPart<HurlPot>(sporePrefab, object().position() + axis::up);
    if (thrown && PlayerGlobal::instance)
        thrown->ThrowAt(PlayerGlobal::instance->object().position());
}

void SporeBomber::onFrame() {
    static const ValueName glow = "_Fade";
    DamageableCharacter::onFrame();
    // The frame in which the glow runs out still gets past this and writes the last value to the
    // meshes; after that they are left alone.
    if (!angry && fade <= 0) return;
    if (angry)
        fade = std::min(fade + Clock::frameTime() / fadeInTime, 1.0f);
    else
        countDown(fade, Clock::frameTime() / fadeOutTime);
    for (Drawable& one : living(renderers)) one.properties.set(glow, fade);
}
