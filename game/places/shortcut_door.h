#pragma once
#include "engine/audio/sound_name.h"
#include "game/core/button_target.h"
#include "game/core/save_key.h"
#include "game/places/arrival_place.h"

class Animator;
class BaseKey;
class BoxCollider;
class ButtonPromptArea;
class DoorTrigger;
class Drawable;
class Light;
class MeshRenderer;
class Pulser;
class TextSlammer;

/// The door that links levels, and the place to which death leads back. At first only its outline
/// stands there. Once the player has worked it, it takes shape, drops and slams into place for
/// good; from then on he can open it and walk through. Who arrives through it walks out of it.
class ShortcutDoor : public ButtonTarget, public ArrivalPlace {
public:
    // --- Set by the scene.
    SaveKey keyId;         // also its spawn id; empty: the door is forgotten
    bool hubDoor = false;  // there only once its key is set; heals who arrives
    bool startOpen = false;
    bool lockMaterialQueue = false;  // stands there from the start, as if it had been unlocked
    bool oneWay = false;             // never opened from this side
    bool automated = false;          // opened and closed by others, who need no walk through it
    bool canSaveGameState = true;
    bool canRespawnHere = true;
    Ref<BaseKey> canOpenDoorKey;  // none: it can always be opened
    Ref<ButtonPromptArea> unlockPrompt, openPrompt;
    Ref<SceneObject> walkStartPos, walkEnd;  // the way through
    Ref<SceneObject> playerWalkEmerge;       // the way out of it
    Ref<BoxCollider> stopCollider;           // fills the doorway while the door is shut

    // How it looks and sounds
    std::vector<Ref<Drawable>> doorMeshes;
    Ref<Drawable> keyholeMesh;
    Ref<SceneObject> interals;  // the inside, seen while it is open
    Ref<SceneObject> shadowCaster, shadowCasterBlocker;
    Ref<SceneObject> dofFixer, mask;
    Ref<Drawable> rimRend;
    Ref<Light> externalLight;
    float maxGlow = 5;
    float unlockMaxTime = 0.5f;  // seconds in which it takes shape
    float glowFadeTime = 2;
    Colour flashColor;
    SoundName activateSoundEvent = "ShortCutDoorActivate", enterSoundEvent = "ShortCutDoorEnter";

    // --- State
    bool unlocked = false;
    bool slammed = false;  // stands in its place
    bool open = false;
    bool usingDoor = false;  // the player walks through it

    /// Unlocks the door, or opens an unlocked one.
    void Trigger() override;
    /// The player comes out of it, from another door of this level.
    void StartOpen();
    void Close() { resetAndClose(); }
    void SetAsRespawnDoor();
    /// The player starts here instead of at another door.
    void SetThisDoorAsSaveSpawn();
    void CancelEmerge();
    void dissolveRim();
    /// By the save record.
    bool IsUnlockedImmediate() const;
    bool IsUnlocked() const { return unlocked; }
    bool IsOpen() const { return open; }

    // Called by the door's clips.
    void Anim_DoorOpen();
    void Anim_DoorClosed();
    void Anim_DoorDropSlam();

    Claim claim(const Arrival& arrival) const override;
    void takeIn(const Arrival& arrival) override;

    void onCreate() override;
    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    void findParts();
    void standLocked();
    void standUnlocked();
    void standOpen();
    void showFloored();
    void receivePlayer();
    void dropBeforePlayer();
    void welcomePlayer();
    void startOpened();
    void showOpened();
    void emerge();
    void writeSpawnPoint();
    void unlock();
    void openUp();
    void resetAndClose();
    void letThrough(bool on);
    bool canBeOpened() const;
    bool offersToOpen() const;
    void hidePrompts();
    void feelSlam();
    void takeShape(float time);
    void drop();
    void updateLight(float time);
    void setDissolve(float value);
    void materialQueue(int order);
    void setGlowValue(float value);
    void updateWalk();
    void updateEmerge();

    Ref<Animator> anim;
    Ref<DoorTrigger> doorTrigger;
    Ref<Pulser> keyHolePulse;
    Ref<TextSlammer> tSlam;  // shows the door's name when it is unlocked
    Ref<Light> theLight;
    float maxLightIntensity = 0;
    std::vector<Ref<MeshRenderer>> shadowMeshes;

    float unlockTween = 0, glowTween = 1, rimDissolve = 1;  // each goes to the other end
    float openTimer = 0;         // seconds since the player has begun to walk through
    float walkTimer = 0;         // without his wait for the door
    bool hitStartPoint = false;  // he stands before the door
    float emergeTimer = 0;       // seconds left of his walk out of it
    bool cancelEmerge = false;
    int playDelayedExitDoorSound = 0;  // steps until then
    bool hubSlam = false;              // the player waits, unseen, until it has landed
};
