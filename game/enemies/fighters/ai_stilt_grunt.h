#pragma once
#include "game/actors/damageable_character.h"
#include "game/ai/ai_wanderer.h"

class SphereCollider;

/// A grunt on two stilts. He walks his round and throws at whoever comes near. Without one stilt he
/// only totters, without both he is a common grunt.
class AI_StiltGrunt : public AI_Wanderer {
public:
    // --- Set by the template
    Ref<SceneObject> throwTemplate;  // a HurlPot
    Ref<SceneObject> handBone;
    float attackDistance = 4;
    std::vector<Ref<SceneObject>> leftStilt, rightStilt;  // what belongs to each
    Ref<SceneObject> gruntTemplate;                       // who is left without stilts

    // --- Set by the scene
    std::vector<Ref<SceneObject>> patrolTransforms;  // his round

    int patrolIndex = 0;
    bool oneStilt = false;

    bool SetState(AIState newState) override;
    void SetWave(EnemyWave* wave) override;
    void BreakStilt(bool right);
    /// Told by his clip.
    void Shoot();

    void onStart() override;
    void onStep() override;

protected:
    /// The round, as it is when he starts.
    virtual std::vector<Vec3> readRound() const;
    virtual int nextPoint() const;
    std::vector<Vec3> patrolPoints;

private:
    void act();
    void patrolRound();
    void chase();
    bool canThrow() const { return length(flat(toPlayer())) < attackDistance && timer <= 0; }
    bool isOnHisLevel() const;

    Ref<SphereCollider> baseCollider;
    Ref<EnemyWave> wave;  // counts the grunt who is left of him, too
};

/// Knows where to wait: his next place is the one nearest to the player. His round is one object and
/// those below it.
class AI_StiltGruntBig : public AI_StiltGrunt {
protected:
    std::vector<Vec3> readRound() const override;
    int nextPoint() const override;
};

/// One of his stilts.
class DamageableStilt : public DamageableCharacter {
public:
    Ref<AI_StiltGrunt> stiltMaster;
    bool right = false;

    void Die() override;
};
