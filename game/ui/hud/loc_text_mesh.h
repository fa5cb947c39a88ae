#pragma once
#include "engine/engine.h"
#include "game/core/dialogue_manager.h"
#include "game/core/text_id.h"

class Text;

/// Fills the text on its object from the text table, and keeps it right when the language or the
/// player's device changes.
class LocTextMesh : public Component {
public:
    TextId locId;
    bool forceOneLine = false;
    bool forceCaps = false;
    bool addInLineEnds = false;
    bool isBossFont = false;
    bool shouldForceNonLatinScale = false;
    float nonLatinScale = 1;
    float latinScale = 1;
    float nonLatinXScaler = 0;  // 0 keeps the width
    bool doNotReplaceFont = false;

    Ref<Text> text;
    int deviceType = 0, deviceClass = 0;  // that the text was built for
    bool strikesWithMouse = false;        // the same
    DialogueManager::Language currentLanguage = DialogueManager::Language::English;
    Vec3 startScale{0};
    bool done = false;

    /// Builds the text anew.
    void check();
    void UpdateText(std::string_view s);
    void waitForChange();
    /// The buttons that it tells of may have other names now.
    void Refresh() { done = false; }

    void onStart() override;
    void onFrame() override;
    void onStep() override;

private:
    void scaleForScript();
    void chooseFont();
};

/// The base of what adapts an object to the language.
class LanguageAdjuster : public Component {
public:
    void onCreate() override;
    void onFrame() override;

protected:
    /// Remembers how the object was placed in the scene.
    virtual void init() {}
    virtual void apply(DialogueManager::Language language) = 0;

private:
    DialogueManager::Language currentLanguage = DialogueManager::Language::English;
};

/// Another size of the letters for some languages; 0 is the text's own.
class LanguageFontSize : public LanguageAdjuster {
public:
    std::vector<float> fontSize;

protected:
    void init() override;
    void apply(DialogueManager::Language language) override;

private:
    Ref<Text> text;
    float baseSize = 0;
};

class LanguageScaler : public LanguageAdjuster {
public:
    std::vector<float> scale;

protected:
    void init() override;
    void apply(DialogueManager::Language language) override;

private:
    Vec3 baseScale{1};
};

class LanguageRepositioner : public LanguageAdjuster {
public:
    std::vector<Vec3> newLocalPos;  // how far the object moves

protected:
    void init() override;
    void apply(DialogueManager::Language language) override;

private:
    Vec2 startLocalPos{0};
};

/// Shows one of several objects. A language with an object of its own gets that one.
class LanguageObjectSwitch : public LanguageAdjuster {
public:
    Ref<SceneObject> objEnglish;
    Ref<SceneObject> objNonEnglish;
    std::vector<Ref<SceneObject>> objNonEnglishSpecific;

protected:
    void apply(DialogueManager::Language language) override;
};
