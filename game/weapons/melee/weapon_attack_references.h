#pragma once
#include "engine/audio/sound_name.h"
#include "engine/engine.h"

class _Weapon;

/// The root of a weapon's template: its four attacks, its models, and how the player carries it.
class WeaponAttackReferences : public Component {
public:
    enum class WalkType { Normal, Heavy };  // heavy ones stay in the hand

    // Set by the scene.
    std::string soundWeaponType = "Sword";
    Ref<_Weapon> lightAttack, heavyAttack, rollAttack, hookshotAttack;
    bool showWeapons = false;  // always, whatever ShowWeapons says
    WalkType walk = WalkType::Normal;
    float plungeOffset = 0;
    Ref<SceneObject> mainWeaponModel;
    Ref<SceneObject> offhandWeaponModel;  // the second one of a pair
    Ref<SceneObject> ragdollPrefab;       // falls when the player dies

    bool IsDualWield() const { return bool(offhandWeaponModel); }
    void UpdateVisuals(const SceneObject* mainBone, const SceneObject* offhandBone);
    void ShowWeapons(bool on);
    void SetUpgraded();
    void SetModelColor(Colour c);
    void BecomeRagdoll(Vec3 dir);
    /// None of the attacks is in its first steps.
    bool CanFinishSlash() const;
    float GetPlungingDamage() const;
    void DidDamageWithWeapon();

    void onStart() override;

private:
    Vec3 coreModelScale{1};
    bool upgraded = false;
};
ENUM_NAMES(WeaponAttackReferences::WalkType, "Normal", "Heavy")
