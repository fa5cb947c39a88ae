#pragma once
#include "engine/engine.h"

class AI_Brain;
class ParticleSystem;

/// Shows above an enemy's head what he feels: so far only his fear. Its object stands below his.
class Emotes : public Component {
public:
    enum class State { None, Attention, Feared, Rage, Puzzled };

    Ref<SceneObject> exclaimationMark;
    Ref<ParticleSystem> fearParticles;
    State currentState = State::None;

    void SetState(State s);

    void onStart() override;
    void onStep() override;

private:
    void show(bool fear);
    Ref<AI_Brain> brain;
};
ENUM_NAMES(Emotes::State, "None", "Attention", "Feared", "Rage", "Puzzled")
