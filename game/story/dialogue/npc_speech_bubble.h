#pragma once
#include "engine/engine.h"
#include "game/story/dialogue/speech_markup.h"

class Canvas;
class NPCAnimator;
class NPCCameraControl;
class Rectangle;
class SoundEventList;
class Text;

/// Shows one line of a talk at a time: pops open, then types the line letter by letter or word by
/// word. The canvas stands on its parent, all that is seen lies below its first child. What the
/// line's marks ask for is done by the components beside it (see SpeechMarkup). A canvas in the world
/// faces the camera, in front of all that would hide it, and stays within the picture.
class NPCSpeechBubble : public Component {
public:
    // --- Set by the scene
    Curve openCurve;  // its size while it opens
    float timeToOpen = 0.2f;
    float lettersPerSecond = 5;  // for whole words, and with overrideLocalSpeed
    bool overrideLocalSpeed = false;
    bool fullWords = false;
    bool mute = false;
    Ref<Text> text;
    Ref<Text> nameText;     // the speaker's name; may be none
    Ref<Rectangle> box;     // what must stay within the picture
    Ref<SceneObject> tail;  // points at the speaker; may be none
    Ref<SceneObject> next;  // the sign with the button that reads on; may be none

    // --- State
    bool open = false;
    bool hushed = false;            // away while somebody else has the word
    float tween = 0;                // 1: fully open
    int charId = 0;                 // letters that are there
    int integerInjectionValue = 0;  // what "[number]" says

    /// With `forceReset` it opens from nothing.
    void Open(bool forceReset);
    void Close();
    void ForceClose();
    /// Its letters come once the bubble is open.
    void ShowText(std::string_view line);
    /// All of it at once.
    void SkipTextAhead();
    bool IsFinished() const;
    bool FullyOpen() const { return open && IsFullyOpen(); }
    bool IsFullyOpen() const { return tween >= 1; }
    /// The player is to press a button.
    void ShowNext(bool on);
    void SetIntegerInjectionValue(int value) { integerInjectionValue = value; }

    void onCreate() override;
    void onStart() override;
    void onFrame() override;
    void onLateFrame() override;

private:
    void findParts();
    void setScale(float size);
    void updateShowText(float time);
    void animateOpening(float time);
    void pointAt(float aside) const;
    void type(float time);
    void setLetters(float alpha) const;
    void addLetter();
    void addWord();
    void moveLetters(float time);
    void act(std::string_view what);

    Ref<Canvas> parentCanvas;
    Ref<SceneObject> subObj;
    Vec3 place{0}, size{1};  // of the canvas, as the scene has it
    Ref<NPCAnimator> animator;
    Ref<SoundEventList> sounds;
    Ref<NPCCameraControl> cameraControl;
    SpeechMarkup speech;
    bool didPlayFirstSound = false;
    float textTimer = 0;
    float sineTime = 0;
};
