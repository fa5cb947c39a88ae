#include "game/ui/hud/ui_count.h"

COMPONENT(UICount, Component)

void UICount::UpdateCount(int newCount, float timeToShow) {
    realCount = newCount;
    showTimer = std::max(showTimer, timeToShow);
}
