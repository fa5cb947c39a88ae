#pragma once
#include "game/ai/ai_wanderer.h"

class AI_Hunter;
class Drawable;

/// Sits in a pot like any other, upside down, until the player comes near. Then it flips onto its
/// legs and runs at him; an explosive one ends its charge with a bang at the first thing in its way.
///
/// Its clips time the flip: assets/animators/pot_hermit.json.
class PotHermit : public AI_Wanderer {
public:
    // --- Set by the template
    bool explosive = true;
    Ref<Drawable> legs;     // shown while it stands on them
    Ref<Drawable> insides;  // of the pot; shown while it is upside down

    // --- How it is
    bool kamikaze = false;  // charges, until something ends it
    Vec3 explosionChargeDir{0};

    void WakeSibling() override;

    // --- Told by its clips
    void BeginFlipUpright();
    void FinishFlipToActive();
    void BeginFlipToTurtle();
    virtual void FinishFlipToTurtle();
    void Anim_HideLegs() { showLegs(false); }

    void onStart() override;
    void onStep() override;
    void onFrame() override;

protected:
    void flipAndEngage();
    /// On its legs; an explosive one charges.
    void chase();
    /// Where to, while it doesn't charge.
    virtual void run();
    void showLegs(bool on);
    void stop();
    Vec3 lastSeenPlayer() const;

private:
    bool isAtPlayersHeight() const;
    void charge();
    void detonate();

    Ref<AI_Hunter> hunter;
};
