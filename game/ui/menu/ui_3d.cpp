#include "game/ui/menu/ui_3d.h"

COMPONENT(Ui3D, Component, FIELDS(content))

void Ui3D::Show(bool show) {
    if (instance && instance->content) instance->content->setOn(show);
}
