#pragma once
#include "game/world/objects/drop_item.h"

class Image;
class NPCCharacter;

/// A tablet of truth, or a shard of one: the third shard makes the seventh tablet whole.
class TruthTablet : public DropItem {
public:
    // Set by the scene.
    bool isShard = false;
    float maxFadeTime = 2;         // seconds
    Ref<NPCCharacter> pickupText;  // a shard's speech: says how many there are
    Ref<Image> fader;              // hides the picture behind its story
    Colour fadeColor = Colour::white;

    // Called by its scene.
    void doFadeIn(float seconds);
    void doFadeOut(float seconds);
    void startExposition() {}
    void updateDissolve() { dissolve = fadeColor.a; }
    void endAll();

    bool ended = false;
    float dissolve = 0;

    void onStart() override;
    void onFrame() override;

protected:
    void getPickedUp() override;

private:
    void countShard() const;
    void completeTablet() const;
    bool fadeIn = false, fadeOut = false;
    float fadeTime = 1;  // seconds
};
