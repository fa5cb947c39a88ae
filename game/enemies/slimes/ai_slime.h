#pragma once
#include "game/ai/ai_brain.h"

class Drawable;

/// Hops after the player, and every few hops, or where it lands beside him, thrusts out its spikes.
/// A large one that dies becomes two smaller ones.
///
/// Its clips carry it and tell when it hops and strikes: assets/animators/slime.json.
class AI_Slime : public AI_Brain {
public:
    enum class SlimeSize { Large, Medium, Small };

    // --- Set by the template
    SlimeSize size = SlimeSize::Large;  // decides how it sounds
    Ref<SceneObject> subSlimePrefab;    // what it becomes two of; may be none
    Ref<Drawable> shrapnelMesh;         // its spikes; they glow before they hurt
    Colour dangerColor, baseColor = Colour::black;
    int minHopSpike = 3, maxHopSpike = 5;     // hops from one attack to the next, the last excluded
    float minHopWait = 0.3f, maxHopWait = 1;  // seconds between two hops
    float attackRange = 2;                    // after a hop it strikes who is so near
    float turnLerpSpeed = 10;                 // share of the way a second, in the air
    int slimeAmount = 1;                      // what a SlimeSpawn counts it for

    // --- How it is
    int hopSpikeCounter = 0;  // hops until the next attack
    float scale = 1;          // share of its full size, grows to 1
    float mainScale = 0;
    float backupAttackTimer = 0;
    bool inAir = false;  // thrown, and not on the ground yet
    bool onGround = false;
    float angle = 0;
    float hopTimer = 0, hopFixTimer = 0, hopStartTimer = 0;
    bool checkAttack = false;  // it has landed from a hop
    bool isHopping = false, isAttacking = false;
    Ref<EnemyWave> enemyWave;  // its young belong to it, too

    /// Out of a pipe.
    void PipeSpawn(Vec3 velocity);
    /// Out of a larger one that was struck from there.
    void Spawn(Vec3 impactPos);
    void SetWave(EnemyWave* wave) override;
    bool SetState(AIState newState) override;

    // --- Sent to its object
    void OnDeath();

    // --- Told by its clips
    void Anim_StartHop() { checkAttack = false; }
    void Anim_IsHopping(bool value);
    void Anim_DidHop();
    void Anim_BeginAttack();
    void Anim_AttackActive(bool value);
    void Anim_EndAttack();
    void Anim_PlaySlimeSound(std::string_view word) { slimeSound(word); }
    void Anim_Danger(float /*value*/) {}

    void onEnable() override;
    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onTriggerStay(Collider& other) override;

private:
    void act();
    void feelGround();
    void land();
    void hopChase(Vec3 goal);
    void steer(Vec3 goal);
    void hop();
    void drawHopSpikeCounter();
    void fly(Vec3 velocity);
    void updateGlow();
    void grow();
    AI_Slime* spawnHalf(Vec3 aside, Vec3 impact, const char* clip);
    void slimeSound(std::string_view word);

    bool damageThisFrame = false;  // these spikes have hurt him
    float shrapnelGlow = 0, shrapnelGlowMod = 1;
    bool shrapnelShouldGlow = false;
};
ENUM_NAMES(AI_Slime::SlimeSize, "Large", "Medium", "Small")
