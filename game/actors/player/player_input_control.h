#pragma once
#include "game/core/holds.h"

class DamageableCharacter;
class DashPower;
class GroundSensor;
class IceController;
class InputLock;
class LadderClimber;
class PlayerAnimation;
class PlayerMovementControl;
class PlungingAttack;
class WeaponControl;
class WeaponOffhandControl;

/// Turns the buttons into what the player does, once a step: roll, attacks and walking. It also
/// walks for him where a cutscene or a door leads.
class PlayerInputControl : public Component {
public:
    // Actions, cutscenes, talks and menus each pause him on their own.
    Holds inputPaused;  // by what he does or suffers himself, as a plunge or drowning
    Holds cutscenePauses;
    Holds talkPauses;
    Holds menuPauses;
    float unpauseTalkTimer = 0;  // the press that ended a talk does nothing else

    bool canTakeInput = true;      // walks in this step; aiming clears it
    bool forceDash = false;        // rolls in the next step, whatever else
    float mobileChargeAttack = 0;  // seconds for which "Attack" has been held

    bool IsPaused() const { return inputPaused || hidesControls(); }
    bool IsPausedForTalk() const { return talkPauses || unpauseTalkTimer > 0; }
    bool IsInMenu() const;
    void SetCanTakeInput(bool value) { canTakeInput = value; }
    void ForceDash() { forceDash = true; }
    bool IsDashing() const;
    void EndRollAnim();
    /// Forgets what the player has pressed in advance.
    void ClearBuffers();
    /// The stick doesn't lead him this way until it has been let go or clearly turned.
    void KeepFrom(Vec3 way) { closedWay = unit(flat(way)); }

    // One step of a scripted walk or turn.
    void Cutscene_MoveTo(Vec3 pos, Vec3 lookAt, float speed);
    void Cutscene_RotateToward(Vec3 lookAt);

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onDestroy() override;

private:
    bool hidesControls() const { return cutscenePauses || IsPausedForTalk() || IsInMenu(); }
    bool controlsHidden = false;  // those on the touch screen
    bool enemiesPaused = false;
    void act();
    bool mayAct() const;
    void roll();
    void lightAttack();
    void mouseSlash();
    void strike();
    void heavyAttack();
    void walk();
    bool leadsClosedWay(Vec3 stick) const;
    void cancelAim();
    Vec3 towardsMouse() const;
    void letGoOfMouse();

    Ref<PlayerMovementControl> controller;
    Ref<InputLock> inputLock;
    Ref<WeaponControl> weaponControl;
    Ref<PlungingAttack> plungeControl;
    Ref<DashPower> dashPower;
    Ref<WeaponOffhandControl> arrowPower;
    Ref<DamageableCharacter> damageable;
    Ref<GroundSensor> groundSensor;
    Ref<PlayerAnimation> playerAnimation;
    Ref<IceController> iceControl;
    Ref<LadderClimber> climber;
    bool heavyChargeHeldLastFrame = false;
    Vec3 closedWay{0};
};
