#pragma once
#include "game/core/button_target.h"
#include "game/core/save_key.h"

class ButtonPromptArea;
class MeshRenderer;

/// Has an eye for each tablet of truth. Those whose tablet was found glow when the player comes
/// near. Once all are, he can open the way that it keeps shut.
class TruthShrine : public ButtonTarget {
public:
    // --- Set by the scene. One place in each list belongs to one tablet.
    std::vector<Ref<SceneObject>> eyes;
    std::vector<SaveKey> keylist;  // ids of the tablets
    std::vector<Colour> colorList;
    float glowDelay = 0.3f;                              // seconds from one eye to the next
    float glowPower = 1;                                 // of the eyes, beside the shimmer
    float sineSpeed = 1, maxSine = 1, sineDelay = 0.1f;  // of the shimmer; seconds between eyes
    Curve sineCurve;
    Ref<SceneObject> movingDoor;
    std::vector<Ref<SceneObject>> endDoorTransform;  // where it goes, and how large it is there
    std::vector<float> doorOpenMaxTime;              // seconds to each
    Curve doorOpenCurve;
    Curve rumblePower;  // on each way
    Ref<ButtonPromptArea> promptArea;

    // --- State
    bool open = false;
    int glowIndex = 0;  // eyes lit so far
    int unlockedCounter = 0;

    void Trigger() override;

    void onStart() override;
    void onFrame() override;

private:
    struct Eye {
        bool unlocked = false;
        float glowValue = 0, sineGlowValue = 0;
        Colour colour;
        std::vector<Ref<MeshRenderer>> renderers;
    };
    void findEyes();
    void countEyes();
    bool isComplete() const { return unlockedCounter == int(eyeList.size()); }
    void openDoor();
    void reachStage();
    void wake();
    void shine(Eye& eye, bool lit) const;

    std::vector<Eye> eyeList;
    bool doGlow = false;
    float glowTween = 0;
    std::size_t doorPosIndex = 0;
    float doorOpenTween = 0;
    Vec3 startDoorPos{0}, startScale{1};  // of the present way
    Vec3 doorPlace{0};                    // at the start
};
