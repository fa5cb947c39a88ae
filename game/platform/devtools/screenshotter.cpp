/*
 * Takes the game's camera away from its usual control, holds game time and moves the camera by
 * mouse until F3 is pressed again. startCamMode remembers the pose and endCamMode gives control,
 * time and UI back, so the two must stay mirrored. While the mode is on, onFrame sets the speed of
 * time and calls fly; onStep ends a single step that was asked for.
 */
#include "game/platform/devtools/screenshotter.h"

#include <ctime>

#include "engine/data/data_folder.h"
#include "engine/input/input.h"
#include "engine/input/raw_input.h"
#include "engine/render/camera.h"
#include "engine/render/screenshot.h"
#include "engine/render/virtual_camera.h"
#include "game/core/game_time.h"
#include "game/core/ui_control.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(Screenshotter, Component, FIELDS(mouseSpeed, shiftModifier, zoomSpeed))

void Screenshotter::onFrame() {
    if (input::wentDownInFrame(Key::f3)) return camModeOn ? endCamMode() : startCamMode();
    if (!camModeOn || !realCam || !mainCam) return;
    if (input::wentDownInFrame(Key::digit9)) takePicture();
    constexpr float slowly = 0.1f;
    stepFrame = stepFrame || input::wentDownInFrame(Key::digit0);  // not every frame brings a step
    // Set anew in every frame: full speed while a step is awaited, a tenth with minus held,
    // otherwise 0.
    GameTime::Slow(*this, stepFrame ? 1 : input::isPressed(Key::minus) ? slowly : 0);
    fly(input::isPressed(Key::leftShift) ? shiftModifier : 1);
}

void Screenshotter::onStep() {
    // The wish is used up by the first step that comes, and time is held again at once, so one
    // press lets one step pass.
    if (std::exchange(stepFrame, false)) GameTime::Hold(*this);
}

void Screenshotter::startCamMode() {
    realCam = Camera::main();
    mainCam = realCam ? realCam->object().parent() : nullptr;
    // Without a camera that has a parent the mode doesn't begin, and nothing has been changed yet.
    if (!mainCam) return;
    logInfo("START camera mode");
    camModeOn = true;
    GameTime::Hold(*this);
    // fly applies its offsets to this starting pose and not to the last frame's, so they have to
    // start at zero.
    camRot = mainCam->rotation();
    camPos = mainCam->position();
    mouseOffset = mouseOffset2 = Vec3(0);
    oldMousePos = input::pointer();
    if (auto* brain = realCam->object().get<CameraBrain>()) brain->setEnabled(false);
    if (const auto& rig = CameraMovementControl::instance) rig->setEnabled(false);
    UI_Control::HideUI();
}

void Screenshotter::endCamMode() {
    logInfo("END camera mode");
    camModeOn = false;
    GameTime::Release(*this);
    if (mainCam) mainCam->setRotation(camRot);
    // Both objects may have gone since the mode began, hence the new checks.
    if (realCam)
        if (auto* brain = realCam->object().get<CameraBrain>()) brain->setEnabled(true);
    if (const auto& rig = CameraMovementControl::instance) rig->setEnabled(true);
    UI_Control::ShowUI();
}

void Screenshotter::fly(float speed) {
    const Vec2 mouse = input::pointer();
    // Read in every frame, even with no button held; otherwise the next press would jump by all
    // the movement since the last drag.
    const Vec3 moved(mouse - std::exchange(oldMousePos, mouse), 0);
    if (input::isPressed(MouseButton::right)) {
        // Dragging 50 units with the default 0.1 adds 5, or 0.5 with shift.
        mouseOffset += moved * mouseSpeed * speed;
        mainCam->setRotation(camRot * fromEuler({-mouseOffset.y, mouseOffset.x, 0}));
    } else if (input::isPressed(MouseButton::left)) {
        // The movement is turned into the camera's own axes and later subtracted, so the view is
        // dragged along with the pointer.
        mouseOffset2 += realCam->object().rotation() * moved * mouseSpeed * speed;
        mainCam->setPosition(camPos - mouseOffset2);
    }
    realCam->fieldOfView -= input::takeWheel() * zoomSpeed * speed;
}

void Screenshotter::takePicture() const {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    // The name takes 30 characters and the closing zero, well within 48.
    char name[48];
    std::strftime(name, sizeof name, "ScreenShot_%m%d%Y_%H%M%S.png", &local);
    const auto file = data::folder() / name;
    if (screen::savePicture(file)) logInfo("SCREENSHOT SAVED TO: ", file.string());
}
