#pragma once
#include "engine/engine.h"
#include "game/core/dialogue_manager.h"

class Rectangle;
class Text;

/// Says over a thing in the world what the player can do with it, and with which button.
///
/// Who owns the thing makes the prompt from its template. From then on SetVisible is enough.
class ButtonPrompt : public Component {
public:
    Ref<SceneObject> worldAnchor;  // the place that the prompt follows
    std::string prompt;            // text id
    std::string subject;  // text id of what it is about, said after the prompt; may be none

    // Set by the template. All that is seen lies below its first child.
    Ref<Text> textPrompt;
    Ref<Rectangle> bgTrans;         // the box: as wide as the text
    Curve tweenCurveX, tweenCurve;  // width and height while it appears
    float appearTime = 0.1f;        // seconds

    bool isVisible = false;
    bool tempHide = false;  // while the camera turns
    float visibleTween = 1;
    float reTriggerTimer = 0;  // no flicker at the edge of a zone
    float resize = 0;          // seconds in which a new text is measured

    /// None as long as the player's display isn't there: in a level that is tried by itself it comes
    /// some frames later.
    static Ref<ButtonPrompt> Make(const Ref<SceneObject>& from, const Ref<SceneObject>& anchor,
                                  const std::string& textId);
    void Init();
    void SetPrompt(const std::string& textId, const std::string& subjectId = "");
    void UpdateText(const std::string& text);
    /// The player has changed his keys.
    void Refresh();
    void SetCanvas(const Ref<SceneObject>& object) { canvas = object; }
    void SetVisible(bool visible);
    void ForceHide();
    bool IsResizing() const { return resize > 0; }
    /// Once it has appeared, in pixels.
    Vec2 sizeOnScreen() const;

    void onStart() override;
    void onFrame() override;
    void onLateFrame() override;
    void onDestroy() override;

private:
    /// A visible prompt goes for a while and appears again.
    void SetTempHide(bool hide);
    std::string words() const;
    void buildText();
    void measureBox();
    void showContents(bool on);
    void followAnchor();
    void animate(float time);
    Ref<SceneObject> canvas, contents;
    bool didInit = false;
    int deviceType = 0, deviceClass = 0;  // the text shows its buttons
    DialogueManager::Language currentLanguage = DialogueManager::Language::English;
};
