#pragma once
#include "engine/engine.h"
#include "engine/render/drawable.h"

class Animator;
class Body;
class DamageableLordOfDoors;
class LodBoss2;
class LodSounds;
class ParticleSystem;
class SilenceEffect;

/// The lord of doors curled up. He turns to the player, comes down, and rolls ever faster until he
/// hits a wall, which throws him up and back. Where he touches the ground again he is himself: each of
/// the two forms is off while the other is there.
class LodRoller : public Component {
public:
    // --- Set by the scene
    Ref<LodBoss2> master;            // the lord
    Ref<DamageableLordOfDoors> dmg;  // his, whose cracks go on glowing
    Ref<LodSounds> soundObject;      // none: he is heard from here

    // --- Set by the template
    Ref<ParticleSystem> dustParticles, sparkParticles;
    Curve glowCurve;                        // over the second after the wall
    float maxRollSpeed = 75;                // units a second
    float rollAccel = 25;                   // share of what is missing to that, gained a second
    float dmgRadius = 2.8f;                 // of what hurts the player before him
    float bounceUp = 100, bounceBack = 15;  // units a second, off the wall

    /// The player is still slowed.
    void TrackSilence(SilenceEffect* effect);

    // --- Told by his clips
    void Anim_Land();
    void Anim_EndedRoll() { handBack(); }

    void onStart() override;
    void onCreate() override;
    void onEnable() override;
    void onStep() override;
    void onFrame() override;

private:
    void turn();
    void spinOnTheSpot();
    void roll();
    void hurtPlayer(Vec3 from);
    void hitWall();
    void fallBack();
    void handBack();
    void showRoll(float amount);
    void emit(int dust, int sparks) const;
    void rumble(float strength, float time) const;
    void sound(std::string_view name) const;

    Ref<Body> body;
    Ref<Animator> anim;
    std::vector<Ref<Drawable>> renderList;
    Ref<SilenceEffect> silenceEffect;
    Vec3 pDistN{0};  // to the player
    bool onGround = false;
    bool isRolling = false;  // has not met a wall yet
    Vec3 velocity{0};        // the way he rolls, 1 long
    float rollOnTheSpotTimer = 0;
    float speed = 0;
    Vec3 lastPlace{0};
    Quat startRot = noTurn;
    float rotTween = 0;      // of his turn to the player
    float endRollTimer = 0;  // what is left of the second after the wall
    bool didDamageThisRoll = false;
};

/// Lets go of a slowing effect once the player has broken free of it, which gives him back his speed
/// and answers true, or once he is nearly as fast as before.
bool brokeFree(Ref<SilenceEffect>& effect, std::string_view of);
