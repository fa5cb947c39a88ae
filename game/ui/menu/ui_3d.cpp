/*
 * Draws things through a camera of their own into a texture that an interface image shows. Show
 * switches camera and image together, and Place spawns a thing under this object and makes it
 * follow an interface element. onFrame makes the texture anew when the screen changes size.
 */
#include "game/ui/menu/ui_3d.h"

#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "game/core/spawn_part.h"
#include "game/ui/menu/copy_2d_pos.h"

COMPONENT(Ui3D, Component, FIELDS(showTexture, unitsPerMetre, debugOn))

void Ui3D::Show(bool show) {
    if (!instance) return;
    instance->isShown = show;
    instance->show();
}

void Ui3D::show() {
    // The camera is looked up in onStart, and Show can come earlier; onStart then applies the
    // state that was kept.
    if (camera) camera->setEnabled(isShown);
    showTexture->setEnabled(isShown);
}

Copy2DPos* Ui3D::Place(const Ref<SceneObject>& thing, const Ref<SceneObject>& element) {
    if (!instance || !thing) return nullptr;
    Copy2DPos* follower = spawnPart<Copy2DPos>(thing, &instance->object());
    if (!follower) return nullptr;
    // Has to come before SetTarget, which places the thing at once and can't do so without a
    // camera.
    follower->cam = instance->object().get<Camera>();
    follower->SetTarget(element);
    return follower;
}

void Ui3D::onStart() {
    need(*this, showTexture);
    camera = object().get<Camera>();
    makeTexture();
    show();  // a page may have asked for it already
}

void Ui3D::onFrame() {
    if (screen::width() != rTexture.width() || screen::height() != rTexture.height()) makeTexture();
    if (std::exchange(debugOn, false)) Show(!isShown);
}

void Ui3D::makeTexture() {
    rTexture = Texture::makeTarget(screen::width(), screen::height());
    if (camera) {
        const Canvas* canvas = showTexture ? Canvas::of(showTexture->object()) : nullptr;
        const float scale = canvas ? canvas->scale() : 1;
        camera->target = rTexture;
        // Half the height of the view, in metres: 1080 pixels at a canvas scale of 2 are 540
        // units, and at 100 units per metre that gives 2.7.
        camera->orthographicSize = float(screen::height()) / scale / unitsPerMetre / 2;
    }
    showTexture->texture = rTexture;
    logInfo("UI3D rTex: ", rTexture.width(), " x ", rTexture.height());
}
