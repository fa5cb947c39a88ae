#pragma once
#include "game/actors/movement/character_movement_control.h"

class DashPower;
class WeaponControl;

/// The player's movement: reads the stick, and lets blows and rolls be faster than walking.
class PlayerMovementControl : public CharacterMovementControl {
public:
    bool mouseControlled = false;  // faces the mouse: the stick doesn't count
    bool mouseHeavySlash = false;  // charges a heavy attack that the mouse aims

    void SetMouseHeavySlash(bool value) { mouseHeavySlash = value; }
    bool IsDoingMouseHeavySlash() const { return mouseHeavySlash; }

    /// Somebody has turned him: without the stick he rolls and strikes where he looks now.
    void TakeFacingAsInput();

    bool CanLimitVelocity() override;
    void FlipAngle() override { flipAngle(); }
    Vec3 GetInputVector() override;
    float GetSlipFactor() override;
    Vec3 GetSlipVelocity() override;

    void onCreate() override;  // he may be asked while he is off
    void onStart() override;
    void onStep() override;

private:
    Ref<WeaponControl> weapon;
    Ref<DashPower> dashPower;
};
