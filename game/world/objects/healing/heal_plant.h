#pragma once
#include "game/core/button_target.h"
#include "game/core/save_key.h"

class Animator;
class ButtonPromptArea;
class Light;

/// A place where the player can plant a seed. What grows there stays, and bears one healing fruit
/// each time its level is entered.
class HealPlant : public ButtonTarget {
public:
    // --- Set by the scene.
    SaveKey id;                                   // set once a seed is planted
    Ref<ButtonPromptArea> promptPlantSeed;        // where it is planted: its target is this plant
    Ref<SceneObject> fruitBone;                   // the fruit
    Ref<SceneObject> interactable;                // only seen before anything has grown here
    Ref<SceneObject> interactableConsume;         // where the ripe fruit is picked
    std::vector<Ref<SceneObject>> forestSpirits;  // come to what has grown
    Ref<Light> spotLight;                         // shows the place while a level is built
    Quat hitRotation = noTurn;                    // the sway, as far as `hitTimer` says: 1 to 0
    float hitTimer = 0;

    bool grown = false;       // a seed is planted
    bool fullyGrown = false;  // the fruit is ripe
    bool consumed = false;    // and eaten, in this visit

    void Trigger() override;  // a seed is planted
    /// The fruit has been eaten.
    void Consume();
    /// The clip says: the fruit is ripe.
    void Anim_FullyGrown();
    bool IsFullyGrown() const { return fullyGrown; }
    /// In the save record.
    static bool IsGrown(const HealPlant& plant);
    /// Counts a plant that has just grown, and takes the seed.
    static void UpdatePlant(const HealPlant& plant);

    void onStart() override;
    void onFrame() override;

private:
    void comeBackGrown();
    void showSpirits(bool on) const;
    Ref<Animator> anim;
    Quat startRotation = noTurn;
};

/// The fruit of the HealPlant on its object or above, as the player picks it.
class HealFruit : public ButtonTarget {
public:
    // Set by the scene.
    Colour flashColor{0.6f, 1, 0.6f, 0.6f};
    Ref<SceneObject> interactable;  // off once it is eaten

    void Trigger() override;

    void onStart() override;

private:
    Ref<HealPlant> plant;
};
