#pragma once
#include "engine/engine.h"

class FlowerBase;
class ForestMother;

/// Stands beside the forest mother's animator, and hands on to her and to her base what her clips
/// tell. Several vines tell the same: what sounds for all of them is heard once.
class ForestMotherAnimReceiver : public Component {
public:
    // --- Set by her clips
    bool animate = false;  // while it is true, she dissolves
    float dissolve = 0;

    void Anim_StartSpin();
    void Anim_HyperStart();
    void Anim_EndSpin();
    void Anim_StartSlowSpin();
    void Anim_VineLifting();
    void Anim_VineOffFloor();
    void Anim_Land();
    void Anim_VineSlam();
    void Anim_StartSlamDamage();
    void Anim_EndSlamDamage();
    void Anim_Shoot();

    void Anim_SlamPrep();
    void Anim_SlowSlam(int value);
    void Anim_PrepSmallSpin() { once(didSmallSpin, "PlantBossSmallSpin"); }
    void Anim_StartHyperSpin() { once(didHyperSpin, "PlantBossSpinAttackStart"); }
    void Anim_LiftUpStart() { once(didLiftUp, "PlantBossStandUpPhase"); }
    void Anim_BombCharge() { once(bombCharge, "PlantBossBombCharge"); }
    void Anim_EndHyper();
    void Anim_PlaySound(std::string_view name);

    void onStart() override;
    void onFrame() override;

private:
    void once(bool& done, std::string_view name);
    void sound(std::string_view name);
    void forgetSounds();

    Ref<ForestMother> master;
    Ref<FlowerBase> flowerBase;
    float vineResetTimer = 0;  // until all may be heard again
    float endHyperTimer = 0;
    int slamPrepCount = 0;
    bool playedSlam = false, playedDrop = false, playedPrep = false;
    bool didSmallSpin = false, didHyperSpin = false, didLiftUp = false, bombCharge = false;
};
