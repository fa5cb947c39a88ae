/*
 * Fills a text from its id in the current language, with the button signs of the device in hand,
 * and fits font and scale to the script. While done is set, steps only look for another device; a
 * change clears it, and the next step builds the text again. A change of language is caught in
 * onFrame and builds at once. The adjusters below work apart from this: they note an object's
 * first state, then change size, scale, place or visibility with the language.
 */
#include "game/ui/hud/loc_text_mesh.h"

#include "engine/core/characters.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/controller_icons.h"

using Language = DialogueManager::Language;

COMPONENT(LocTextMesh, Component,
          FIELDS(locId, forceOneLine, forceCaps, addInLineEnds, isBossFont,
                 shouldForceNonLatinScale, nonLatinScale, latinScale, nonLatinXScaler,
                 doNotReplaceFont))

// --- LocTextMesh

void LocTextMesh::onStart() {
    need(*this, text);
    // Must come before check, which may change the scale and takes the width to return to from
    // here.
    startScale = object().localScale();
    check();
}

void LocTextMesh::onFrame() {
    if (DialogueManager::instance && currentLanguage != DialogueManager::GetCurrentLanguage())
        check();
    if (Clock::timeScale() <= 0) onStep();  // the menus of a paused game name the device in hand
}

void LocTextMesh::onStep() {
    if (done)
        waitForChange();
    else
        check();
}

void LocTextMesh::waitForChange() {
    const bool sameClass = Buttons::SameDevice(deviceClass, Buttons::GetDeviceClass());
    // Without a Buttons instance there is nothing to compare, and the hand counts as unchanged.
    const bool sameHand =
        !Buttons::instance || strikesWithMouse == Buttons::instance->strikesWithMouse;
    if (deviceType != Buttons::GetDeviceType() || !sameClass || !sameHand) done = false;
}

// An empty id switches the component off. Without a dialogue manager done stays unset, so the next
// step tries again.
void LocTextMesh::check() {
    if (locId.empty()) return setEnabled(false);
    if (!DialogueManager::instance) return;
    currentLanguage = DialogueManager::GetCurrentLanguage();
    scaleForScript();
    chooseFont();
    deviceType = Buttons::GetDeviceType();
    deviceClass = Buttons::GetDeviceClass();
    strikesWithMouse = Buttons::instance && Buttons::instance->strikesWithMouse;

    text->text.clear();
    // Set before the lookup, so a missing text is logged once for each build and not on every
    // step.
    done = true;
    const std::vector<std::string>* lines = DialogueManager::GetLines(locId);
    if (!lines) return logError("Text missing: ", locId);
    std::string whole;
    for (const std::string& line : *lines) {
        // Comparing addresses finds the first line, even if a later one has the same words: "A"
        // and "B" become "A\nB".
        if (addInLineEnds && &line != &lines->front()) whole += '\n';
        whole += line;
    }
    if (forceOneLine && !whole.empty())
        whole.erase(std::remove(whole.begin() + 1, whole.end(), '\n'), whole.end());
    UpdateText(whole);
}

void LocTextMesh::UpdateText(std::string_view s) {
    text->glyphs = ControllerIcons::GetSpriteAsset();
    text->text = ControllerIcons::ParseString(s);
    // Capitals come after the parsing, so ParseString still gets the text as it was written.
    if (forceCaps) text->text = characters::upper(text->text);
}

// The height is replaced in both cases, the width only if nonLatinXScaler is above 0. With a
// scaler of 0.8 and a first width of 1, a change to a non-Latin script gives 0.8, and Latin brings
// back the 1.
void LocTextMesh::scaleForScript() {
    if (!shouldForceNonLatinScale) return;
    Vec3 scale = object().localScale();
    if (DialogueManager::IsLatin()) {
        logInfo("IS LATIN");
        scale.y = latinScale;
        if (nonLatinXScaler > 0) scale.x = startScale.x;
    } else {
        logInfo("NOT LATIN");
        scale.y = nonLatinScale;
        if (nonLatinXScaler > 0) scale.x = nonLatinXScaler;
    }
    object().setLocalScale(scale);
}

// The first match decides: a boss font goes before the special ids.
void LocTextMesh::chooseFont() {
    if (doNotReplaceFont) return;
    if (isBossFont)
        text->font = DialogueManager::GetCurrentBossFont();
    else if (locId.starts_with("ui_mobile_conflict"))
        text->font = DialogueManager::GetCurrentDialogueFont();
    else if (locId == "ui_mobile_confirm" || locId == "ui_mobile_default")
        text->font = DialogueManager::GetCurrentDialogueNPCNameFont();
    else
        text->font = DialogueManager::GetCurrentFont();
}

// --- Adjusters

COMPONENT(LanguageAdjuster, Component)
COMPONENT(LanguageFontSize, LanguageAdjuster, FIELDS(fontSize))
COMPONENT(LanguageScaler, LanguageAdjuster, FIELDS(scale))
COMPONENT(LanguageRepositioner, LanguageAdjuster, FIELDS(newLocalPos))
COMPONENT(LanguageObjectSwitch, LanguageAdjuster,
          FIELDS(objEnglish, objNonEnglish, objNonEnglishSpecific))

void LanguageAdjuster::onCreate() {
    init();
    currentLanguage = DialogueManager::GetCurrentLanguage();
    apply(currentLanguage);
}

void LanguageAdjuster::onFrame() {
    if (currentLanguage == DialogueManager::GetCurrentLanguage()) return;
    currentLanguage = DialogueManager::GetCurrentLanguage();
    apply(currentLanguage);
}

namespace {

/// None when the list is too short for the language.
template <class T>
const T* entry(const std::vector<T>& list, Language language) {
    // The language's number is the place in the list, so the lists must keep the order of the
    // enum.
    const auto index = std::size_t(language);
    return index < list.size() ? &list[index] : nullptr;
}

void switchObject(const Ref<SceneObject>& object, bool on) {
    if (object) object->setOn(on);
}

}  // namespace

void LanguageFontSize::init() {
    text = object().get<Text>();
    if (text) baseSize = text->size;
}

void LanguageFontSize::apply(Language language) {
    const float* size = entry(fontSize, language);
    // An entry of 0 or less means the size that the text had at first.
    if (text && size) text->size = *size > 0 ? *size : baseSize;
}

void LanguageScaler::init() { baseScale = object().localScale(); }

void LanguageScaler::apply(Language language) {
    if (const float* s = entry(scale, language))
        object().setLocalScale(*s > 0 ? Vec3(*s) : baseScale);
}

void LanguageRepositioner::init() {
    if (const Rectangle* rectangle = object().get<Rectangle>()) startLocalPos = rectangle->place();
}

void LanguageRepositioner::apply(Language language) {
    constexpr float shortestMove = 0.01f;
    Rectangle* rectangle = object().get<Rectangle>();
    const Vec3* move = entry(newLocalPos, language);
    if (!rectangle || !move) return;
    // Each move counts from the first place, so moves don't add up: from (10, 20) a move of (5, 0)
    // gives (15, 20), and a zero entry leads back to (10, 20).
    const bool moves = glm::length(*move) > shortestMove;
    rectangle->setPlace(startLocalPos + (moves ? Vec2(*move) : Vec2(0)));
}

// An object of the language's own replaces both general ones. It is switched on last, so it stays
// on even if it is also named as one of those switched off before.
void LanguageObjectSwitch::apply(Language language) {
    for (const Ref<SceneObject>& object : objNonEnglishSpecific) switchObject(object, false);
    const Ref<SceneObject>* own = entry(objNonEnglishSpecific, language);
    const bool hasOwn = own && *own;
    switchObject(objEnglish, !hasOwn && language == Language::English);
    switchObject(objNonEnglish, !hasOwn && language != Language::English);
    if (hasOwn) switchObject(*own, true);
}
