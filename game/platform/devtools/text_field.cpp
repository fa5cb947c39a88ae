/*
 * Turns typed characters and editing keys into changes of one line of text. onFrame inserts what
 * was typed and then redraws, while onStep moves the caret and deletes. The caret counts
 * characters but strings count bytes, so byteOf converts between the two.
 */
#include "game/platform/devtools/text_field.h"

#include "engine/core/characters.h"
#include "engine/input/input.h"
#include "engine/input/raw_input.h"
#include "engine/ui/text.h"

COMPONENT(TextField, Component, FIELDS(text, shown) CALLS(Activate, SetText))

namespace {

/// The byte at which a character begins.
std::size_t byteOf(std::string_view text, int position) {
    std::size_t at = 0;
    for (int i = 0; i < position && at < text.size(); ++i) characters::next(text, at);
    return at;
}

}  // namespace

void TextField::SetText(std::string newText) {
    text = std::move(newText);
    caret = characters::count(text);
}

void TextField::onFrame() {
    // With time stopped the step is run from here, so that the editing keys work in a halted game
    // too.
    if (Clock::timeScale() <= 0) onStep();
    if (isActivated()) insert(input::takeTyped());
    show();
}

void TextField::insert(const std::string& typed) {
    std::string printable;
    // The cast matters: bytes of a character beyond ASCII may be negative as char and would be
    // dropped along with the control codes.
    for (const char c : typed)
        if (static_cast<unsigned char>(c) >= ' ') printable += c;
    text.insert(byteOf(text, caret), printable);
    caret += characters::count(printable);
}

void TextField::erase(int position) {
    if (position < 0 || position >= characters::count(text)) return;
    const std::size_t from = byteOf(text, position);
    text.erase(from, byteOf(text, position + 1) - from);
    caret = std::min(caret, characters::count(text));
}

/// The keys that write nothing.
void TextField::onStep() {
    constexpr float firstWait = 0.4f, nextWait = 0.04f;
    if (!isActivated()) return;
    const int length = characters::count(text);
    // True when the key goes down, again after 0.4 s, and then about every 0.04 s while it is
    // held.
    const auto pressed = [&](Key key) {
        if (input::wentDown(key)) {
            repeatTimer = firstWait;
            return true;
        }
        if (!input::isPressed(key)) return false;
        repeatTimer -= Clock::stepTime;
        if (repeatTimer > 0) return false;
        repeatTimer = nextWait;
        return true;
    };
    if (pressed(Key::backspace) && caret > 0) erase(--caret);
    if (pressed(Key::remove)) erase(caret);
    if (pressed(Key::leftArrow)) caret = std::max(caret - 1, 0);
    if (pressed(Key::rightArrow)) caret = std::min(caret + 1, length);
    if (input::wentDown(Key::home)) caret = 0;
    if (input::wentDown(Key::end)) caret = length;
}

void TextField::show() const {
    if (!shown) return;
    const std::size_t at = byteOf(text, caret);
    shown->text = isActivated() ? text.substr(0, at) + '|' + text.substr(at) : text;
}
