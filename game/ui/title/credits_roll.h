#pragma once
#include "engine/engine.h"

class Rectangle;
class Text;
class Timeline;

/// The end credits: screens that fade in and out one after the other, as the timeline beside this
/// says. The last one rolls up the picture, faster while any button is held; the timeline waits for
/// it. Then the player is back in the world.
class CreditsRoll : public Component {
public:
    static constexpr const char* wakesAt = "credit_spawn";  // where the player is afterwards
    static constexpr const char* seenKey = "ach_game";

    // --- Set by the scene
    std::vector<Ref<SceneObject>> screens;  // with their texts; the last one rolls
    Ref<Rectangle> scrollTextBox;           // whose height ends the roll
    Colour textColor = Colour::white;
    float fadeTime = 1.5f;  // seconds
    float scrollSpeed = 1;  // pixels a frame, at 60 frames a second and 720 lines
    float scrollDelay = 0;  // seconds before it rolls

    int index = 0;  // the present screen
    bool finishedScroll = false;

    // --- For the timeline's signals
    void ShowText();
    void HideText();
    void FadeOut(float seconds);
    void PlaySound(std::string_view id);
    void LoadRespawnScene();

    void onStart() override;
    void onFrame() override;
    void onDisable() override;

private:
    struct Screen {
        std::vector<Ref<Text>> texts;
        bool isShown = false;
        float alpha = 0;
    };
    void hideGame();
    void fade(Screen& screen, float time) const;
    void roll(float time);
    std::vector<Screen> shown;
};
