/*
 * Helpers for boss fights that keep no state of their own, and two components. The functions
 * protect a sleeping boss, pass his health on to the music and the bar, and clear away shots;
 * those meant for every step work only as long as they are called again. WeakSpot turns a hit into
 * the boss's final one, and BossText shakes a title around the place it had in its first frame.
 */
#include "game/bosses/boss.h"

#include "engine/render/screen.h"
#include "game/actors/bullet.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"
#include "game/places/area_name.h"
#include "game/ui/hud/ui_boss_health_bar.h"
#include "game/world/objects/pots/hurl_pot.h"

COMPONENT(WeakSpot, Damageable, FIELDS(boss))
COMPONENT(BossText, Component, FIELDS(textObj, shakeIntensity, textShakeIntensity, titleEvent))

void guardSleep(Damageable* boss) {
    constexpr float aMoment = 0.2f;
    // Nothing here takes the protection back; it is merely short, so calls must follow each other
    // within 0.2 seconds.
    if (boss) boss->invulTimer = boss->explosionInvulTimer = aMoment;
}

void tellBossHealth(const Damageable* boss) {
    constexpr float lastThird = 1.0f / 3;
    // A share of 0.3 counts, 0.34 does not. Without a boss the result is that of a healthy one.
    const bool isBadlyHurt = boss && boss->GetCurrentHealthPercent() <= lastThird;
    SoundEngine::SetState("BossHealth", isBadlyHurt ? "LastThird" : "");
}

/// The fight has the picture. That name may only be about to come.
static void stopAreaName() {
    if (AreaName::lastShown) AreaName::lastShown->ForceStop(0.5f);
}

void showBossHealth(const Damageable* boss) {
    tellBossHealth(boss);
    stopAreaName();
    const Ref<UIBossHealthBar>& bar = UIBossHealthBar::instance;
    // Without a boss the music and the area name have been dealt with by now, but the bar stays as
    // it was.
    if (!bar || !boss) return;
    bar->object().setOn(true);
    bar->SetPercent(boss->GetCurrentHealthPercent());
}

void hideBossHealth() {
    if (UIBossHealthBar::instance) UIBossHealthBar::instance->object().setOn(false);
}

void clearShots() {
    for (Bullet* shot : world().all<Bullet>())
        if (!shot->isFromPlayer) shot->object().destroy();
    // Pots go whoever threw them, whereas the player's bullets are spared above.
    for (HurlPot* thrown : world().all<HurlPot>()) thrown->object().destroy();
}

bool WeakSpot::ReceiveDamage(const Hit&) {
    if (!boss) {
        logError(path(), ": this weak spot has no boss");
        return false;
    }
    // The strength of the hit plays no part.
    boss->FinalHit();
    return true;
}

void BossText::onStart() { need(*this, textObj); }

void BossText::onFrame() {
    if (!std::exchange(active, true)) {
        textObj->setOn(true);
        if (!titleEvent.empty()) SoundEngine::Event(titleEvent, &object());
        basePosition = textObj->position();
    }
    stopAreaName();
    if (shakeIntensity > 0) ScreenShake::Shake(shakeIntensity, 16, shakeIntensity);
    // With an intensity of 5 and a width of 1920 this gives up to 9.6 to either side.
    const auto some = [this] { return chance().range(-1.0f, 1.0f) * textShakeIntensity / 1000; };
    const Vec2 size = screen::size();
    // Counted from the fixed base, as steps from the current place would let the title wander off.
    textObj->setPosition(basePosition + Vec3(some() * size.x, some() * size.y, 0));
}
