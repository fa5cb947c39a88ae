#pragma once
#include "engine/engine.h"

/// Decides when a character staggers: its poise falls with every hit and comes back as a whole
/// some time after the last one.
class PoiseControl : public Component {
public:
    float maxPoise = 0;
    float recoveryDelayTime = 0;  // seconds
    float maxInvulTime = 0;       // after a stagger no poise is lost for so long
    float currentPoise = 0;
    float timer = 0;
    float invulTimer = 0;

    void ReceivePoiseDamage(float pDamage);
    void recover();

    void onStart() override { recover(); }
    void onFrame() override;
};
