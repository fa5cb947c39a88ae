#pragma once
#include "game/enemies/pots/pot_hermit.h"

class ChaserBullet;

/// A hermit that runs about near the player, turns back into a pot and sends ghosts after him until
/// it is struck or loses sight of him. Without its pot it only runs away.
class PotMimic : public PotHermit {
public:
    // --- Set by the template
    float runDistance = 8;          // to each side of the player
    float maxRunTime = 3;           // seconds from one hiding place to the next
    float timeBetweenShots = 1.5f;  // seconds after the last ghost has ended
    Ref<SceneObject> shotPrefab;    // with a ChaserBullet
    float toleranceDistance = 2;    // at which it has arrived

    bool hasPot = true;
    Ref<ChaserBullet> currentBullet;

    void FinishFlipToTurtle() override;

    void onStart() override;
    void onStep() override;

protected:
    void run() override;

private:
    void loseThePot();
    bool wasHit() const;
    void pickRunPoint();
    void turtle();
    void shoot();

    float runTimer = 0, shotTimer = 0;  // seconds since it began to run, since the last shot
    float startHP = 0;                  // its health when it hid
    bool hasRunPoint = false;
    Vec3 targetRunPoint{0};
};
