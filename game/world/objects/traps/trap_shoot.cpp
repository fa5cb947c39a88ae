#include "game/world/objects/traps/trap_shoot.h"

#include "game/actors/bullet.h"
#include "game/core/sound_engine.h"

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
    timer = timeBetweenShots;
    ++shotCount;
    const Vec3 ahead = object().forward();
    const Ref<SceneObject> shot =
        spawn(bulletTemplate, object().position() + ahead * muzzle, object().rotation());
    if (Bullet* bullet = shot ? shot->get<Bullet>() : nullptr) bullet->Shoot(ahead, 1);
}
