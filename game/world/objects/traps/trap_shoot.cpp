/*
 * Fires a bullet for each shot that SalvoTrap calls for. The counter that keeps the shot sound
 * from piling up is shared by all guns, and each gun's step lowers it before it may fire.
 */
#include "game/world/objects/traps/trap_shoot.h"

#include "game/actors/bullet.h"
#include "game/core/sound_engine.h"
#include "game/core/spawn_part.h"

COMPONENT(TrapShoot, SalvoTrap, FIELDS(bulletTemplate, timeBetweenShots))

void TrapShoot::onStep() {
    if (bulletTrapFireSoundFlag > 0) --bulletTrapFireSoundFlag;
    SalvoTrap::onStep();
}

void TrapShoot::doShot() {
    constexpr float muzzle = 2;  // ahead of its place
    constexpr int silence = 3;   // steps
    if (bulletTrapFireSoundFlag <= 0) {
        SoundEngine::Event("BulletTrapFire", &object());
        bulletTrapFireSoundFlag = silence;
    }
    // Timer and count are set before the bullet is made, so a shot whose bullet fails to appear is
    // still used up.
    timer = timeBetweenShots;
    ++shotCount;
    const Vec3 ahead = object().forward();
    if (Bullet* bullet = spawnPart<Bullet>(bulletTemplate, object().position() + ahead * muzzle,
                                           object().rotation()))
        bullet->Shoot(ahead, 1);
}
