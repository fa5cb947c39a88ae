#pragma once
#include "engine/engine.h"

class LineRenderer;

/// Shows where a gun aims: a line backwards from its object to the first surface, thrown back by
/// what is tagged "Bumper".
class GenericLaserSight : public Component {
public:
    void onStart() override;
    void onStep() override;

private:
    Ref<LineRenderer> lines;
};
