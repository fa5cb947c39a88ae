#pragma once
#include "engine/engine.h"

class Camera;
class Light;
class ShortcutDoor;

/// A room of a level: trigger colliders that cover it, and contents that matter only while the
/// player is inside. One room is the current one; with it come its lights, its air and its sound.
/// The change to another room hides behind a short black fade.
class GameRoom : public Component {
public:
    static inline Ref<GameRoom> currentRoom;
    static inline Ref<GameRoom> currentTargetRoom;  // the one that is being entered
    static inline bool startedFade = false;         // and waits for the fade-out
    static inline float overrideFadeTime = 0;       // seconds of a room's fade; 0: the usual
    static inline Event<const GameRoom&> entering;

    // --- Set by the scene.
    bool outSideRoom = false;  // the fallback when no room contains the player
    Ref<SceneObject> contents;
    std::vector<Ref<GameRoom>> connectingRooms;  // stay visible from here, unless outside
    Ref<SceneObject> bloodDecalsPool;
    Ref<ShortcutDoor> shortcutDoor;  // the player comes back to it once it is unlocked

    // What is on only inside, and what only hides the room from outside.
    std::vector<Ref<Component>> activateObjects;
    std::vector<Ref<SceneObject>> activateSceneObjects;
    std::vector<Ref<SceneObject>> voidHiders;
    bool alwaysKeepLightsOn = false;

    // Colours count while their alpha is above 0. A room without one has the level's.
    Colour ambientLightColor, ambientLightNightColor;
    Colour voidColor, voidColorNight;  // behind everything; none: as it was in the last room
    Colour fogColor;    // of all haze, and of clouds in the depths if the two below are given
    float fogNear = 0;  // from the camera down to where the fog begins, when its rig is on height 0
    float fogRange = 0;  // from there to where it is thickest
    float roomBaseCameraFov = 7;
    Vec3 windVector{0};  // none: (-1, 0, 0)

    // Audio states, for rooms with a sound of their own.
    std::string soundLevelStateName = "LevelArea", soundLevelArea;
    std::string soundLevelStateName2, soundLevelArea2;

    // --- Going in
    /// Makes this room the current one at once.
    void ActivateRoom();
    /// The same behind a fade.
    void EnterRoom();
    bool IsCurrentRoom() const { return currentRoom == this; }
    /// Where spawned things belong, so that they vanish with the room. May be none.
    static SceneObject* GetCurrentContents();

    // --- Who is inside
    /// By contact; holds for a moment after the last one.
    bool PlayerIsInRoom() const { return insideThisRoom > 0; }
    /// By place, so that it answers before any contact.
    bool CollisionCheckPlayerInside() const;
    /// Everything is inside a room without colliders.
    bool PointInsideRoom(Vec3 point) const;
    void setInsideRoomCount(int count) { insideThisRoom = count; }
    void debugForceExitRoom() { setInsideRoomCount(0); }

    // --- Lights
    /// All of the room's lights off, or as the scene has them.
    void LightSwitch(bool active);
    /// Fades them to this share of their own intensity.
    void DimLights(float target, float speed);
    void resetLightDimming();

    // --- For GameRoomManager
    void ClearOnFadeActivationFlag() { activateOnFade = false; }
    /// With `softOff` the contents stay visible.
    void DeactivateRoom(bool softOff);

    // --- For building levels
    void AddObjectsToRoom(const std::vector<Ref<SceneObject>>& objects);
    /// One trigger box around all meshes below instead of the present boxes.
    void RecalcBoxTrigger();
    /// All lights on, to see what stands there.
    void Editor_Activate();

    void onCreate() override;
    void onStart() override;
    void onStep() override;
    /// Of the clouds in the depths, as they are at this time of day.
    void ShowFogBelow() const;

    void onFrame() override;
    void onTriggerStay(Collider& other) override;
    void onDisable() override { insideThisRoom = 0; }

private:
    struct RoomLight {
        Ref<Light> light;
        bool isOn = true;
        float intensity = 1;
    };

    void init();
    void countPlayer();
    static float fadeTime();
    void fadeOutForThis();
    void fadeBackIn();
    void becomeActive();
    void setSound() const;
    void setAir();
    void surroundPlayer();
    Colour fogNow(Colour levels) const;
    bool hasOwnNight() const;
    bool hasFogBelow() const { return fogColor.a > 0 && fogRange > 0; }
    void liftFog() const;
    void switchContents(bool on);
    void switchParts(bool active);
    void useInternalCamera(bool use);
    void applyDimming();

    bool doneInit = false;
    std::vector<RoomLight> lights;
    Ref<Camera> internalCamera;  // looks at this room instead of the player's camera
    Ref<Camera> paintedCamera;   // has this room's colour behind everything
    Ref<Component> cutSceneCam;  // shows the room when he comes in
    int insideThisRoom = 0;      // steps for which the player still counts as inside
    bool activateOnFade = false;
    bool dimLights = false;
    float currentLightIntensity = 1, targetLightIntensity = 1;
    float dimSpeed = 1;
};

/// The rooms of the open level, in the order of their creation.
class GameRoomManager {
public:
    static inline std::vector<Ref<GameRoom>> roomList;

    static void Init();
    static void Add(GameRoom& room) { roomList.push_back(&room); }

    /// The one that is being entered, or else the current one.
    static GameRoom* enteredRoom();
    /// The player has left the room; another one takes over if there is one.
    static void ExitRoom(const GameRoom& room);
    /// False while the player stands in more than one.
    static bool CheckIfShouldTransitionBetweenRooms();
    static void ClearOnFadeActivationFlag(const GameRoom& source);
    static void DeactivateAllRooms(const GameRoom& source);

    /// By contact; the outside one when there is none.
    static GameRoom* findActiveRoom();
    /// The same by the player's place.
    static GameRoom* CollisionCheckToFindActiveRoom();
    static void CreateOutsideRoom();
    static void InitialiseFromOutsideRoom();
};
