#include "game/ui/menu/ui_3d.h"

#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/image.h"

COMPONENT(Ui3D, Component, FIELDS(showTexture, debugOn))

void Ui3D::Show(bool show) {
    if (!instance) return;
    if (instance->camera) instance->camera->setEnabled(show);
    if (instance->showTexture) instance->showTexture->setEnabled(show);
}

void Ui3D::onStart() {
    camera = object().get<Camera>();
    makeTexture();
    Show(false);
}

void Ui3D::onFrame() {
    if (screen::width() != rTexture.width() || screen::height() != rTexture.height()) makeTexture();
    if (std::exchange(debugOn, false)) Show(camera && !camera->isEnabled());
}

void Ui3D::makeTexture() {
    rTexture = Texture::makeTarget(screen::width(), screen::height());
    if (camera) camera->target = rTexture;
    if (showTexture) showTexture->texture = rTexture;
    logInfo("UI3D rTex: ", rTexture.width(), " x ", rTexture.height());
}
