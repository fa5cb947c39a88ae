#include "game/ui/title/credits_roll.h"

#include "engine/animation/timeline.h"
#include "engine/core/living.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/core/ui_control.h"
#include "game/input_camera/buttons.h"
#include "game/places/game_scene_manager.h"
#include "game/platform/achievement_control.h"
#include "game/ui/hud/ui_count.h"
#include "game/ui/pause/ui_menu_pause_controller.h"

COMPONENT(CreditsRoll, Component,
          FIELDS(screens, scrollTextBox, textColor, fadeTime, scrollSpeed, scrollDelay, index,
                 finishedScroll) CALLS(ShowText, HideText, FadeOut, PlaySound, LoadRespawnScene))

void CreditsRoll::onStart() {
    need(*this, scrollTextBox);
    for (const Ref<SceneObject>& one : screens) {
        Screen& screen = shown.emplace_back();
        if (!one) continue;
        for (Text* text : one->getAllInChildren<Text>(true)) screen.texts.push_back(text);
        fade(screen, 0);
    }
    hideGame();
    if (Camera* camera = PlayerGlobal::GetCamera()) camera->background = Colour::black;
    if (PlayerGlobal::instance) PlayerGlobal::instance->PlayAnim("Idle_Blend");
}

/// In every frame, whoever else wants it back.
void CreditsRoll::hideGame() {
    UI_Control::HideUI();
    UICount::ForceHideAll();  // who comes back from the title sees what he owns
    if (!PlayerGlobal::instance) return;
    PlayerGlobal::instance->PauseInput_Cutscene(*this);
    PlayerGlobal::instance->ShowMesh(false);
}

void CreditsRoll::onDisable() {
    UI_Control::ShowUI();
    if (!PlayerGlobal::instance) return;
    PlayerGlobal::instance->UnPauseInput_Cutscene(*this);
    PlayerGlobal::instance->ShowMesh(true);
}

void CreditsRoll::onFrame() {
    const float time = Clock::frameTime();
    hideGame();
    for (Screen& screen : shown) fade(screen, time);
    const bool isLast = index + 1 == int(shown.size());
    const bool rolls = isLast && shown.back().alpha >= 1 && !finishedScroll;
    logTrace("Scroll credits ", rolls ? "TRUE" : "FALSE");
    if (rolls) roll(time);
}

void CreditsRoll::fade(Screen& screen, float time) const {
    const float way = time / fadeTime;
    screen.alpha = clamp01(screen.alpha + (screen.isShown ? way : -way));
    for (Text& text : living(screen.texts))
        text.colour = {textColor.r, textColor.g, textColor.b, screen.alpha};
}

void CreditsRoll::roll(float time) {
    constexpr float faster = 5, frames = 60, lines = 720;
    if (scrollDelay > 0) {
        scrollDelay -= time;
        return;
    }
    const Ref<SceneObject>& screen = screens.back();
    Rectangle* box = screen ? screen->get<Rectangle>() : nullptr;
    if (!box) return;
    const float pace = Buttons::HeldAnyKey() ? faster : 1;
    const float step = scrollSpeed * pace * time * frames * float(screen::size().y) / lines;
    screen->setPosition(screen->position() + axis::up * step);

    const float textHeight = scrollTextBox->height();
    logTrace("Scroll: ", screen->position().y, " prefHeight: ", textHeight,
             " sizeDelta: ", box->height(), " rtPosY: ", screen->position().y,
             " rtAposY: ", box->place().y);
    if (box->place().y <= textHeight + box->height()) return;
    logInfo("FIN");
    finishedScroll = true;
    if (Timeline* timeline = object().get<Timeline>()) timeline->play();
}

// --- The timeline's signals

void CreditsRoll::ShowText() {
    if (index < int(shown.size())) shown[std::size_t(index)].isShown = true;
}

void CreditsRoll::HideText() {
    if (index < int(shown.size())) shown[std::size_t(index)].isShown = false;
    ++index;
}

void CreditsRoll::FadeOut(float seconds) {
    if (ScreenFade::instance) ScreenFade::instance->FadeOut(seconds, true);
}

void CreditsRoll::PlaySound(std::string_view id) { SoundEngine::Event(id, &object()); }

void CreditsRoll::LoadRespawnScene() {
    constexpr const char* level = "lvlConnect_Fortress_Mountaintops";
    GameSave::GetSaveData()->SetSpawnPoint(level, wakesAt);
    GameSceneManager::LoadScene({.scene = level, .spawnId = wakesAt, .fadeIn = 4});
    if (ScreenFade::instance) ScreenFade::instance->SetColor(Colour::black, false);
    setEnabled(false);
    if (UIMenuPauseController::instance) UIMenuPauseController::instance->canPause = true;
    AchievementControl::UnlockAchievement(seenKey);
    GameSave::SaveGameState();
}
