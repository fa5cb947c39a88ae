/*
 * Shows the possible answers as one text and reports the chosen one through responseValue. Show
 * fills the one instance and opens it; onStep then turns the stick and buttons into select and
 * take, while TakePointed does so for a press on the text. Taking an answer stores its index and
 * starts closeTimer, during which onFrame shrinks the answer and finally closes the bubble.
 */
#include "game/story/dialogue/player_response_bubble.h"

#include "engine/render/camera.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "game/core/dialogue_manager.h"
#include "game/input_camera/buttons.h"

COMPONENT(PlayerResponseBubble, NPCSpeechBubble,
          FIELDS(selectedIndex) CALLS(SetPosition, TakePointed))

namespace {
constexpr float usualSize = 60, flashSize = 140;
constexpr float threshold = 0.1f;  // of the stick
}  // namespace

void PlayerResponseBubble::onCreate() {
    NPCSpeechBubble::onCreate();
    instance = this;
}

bool PlayerResponseBubble::Show(const std::vector<TextId>& responseList,
                                const Ref<NPCSpeechBubble>& from) {
    constexpr float timeToRead = 0.5f;
    // Cleared before the check for an instance, so that a failed call doesn't leave the previous
    // answer behind.
    responseValue = -1;
    if (!instance) return false;
    instance->responseIdList = responseList;
    instance->fromBubble = from;
    instance->closeTimer = 0;
    // A stick already pushed when the list opens has to come back to rest before it moves the
    // highlight.
    instance->buttonDown = instance->stickHeld = true;  // of who still walks
    instance->parseResponses();
    if (instance->responses.empty()) return false;
    instance->Open(true);
    instance->defoOpenTimer = timeToRead;
    return true;
}

void PlayerResponseBubble::Hide() {
    if (instance && instance->open) instance->Close();
}

void PlayerResponseBubble::SetPosition(SceneObject* place) {
    const Camera* camera = Camera::main();
    if (place && camera)
        object().setPosition(Vec3(Vec2(camera->worldToScreen(place->position())), 0));
}

// --- The list

void PlayerResponseBubble::parseResponses() {
    responses.clear();
    responseSize = usualSize;
    selectedIndex = 0;
    for (const TextId& id : responseIdList) {
        const std::vector<std::string>* lines = DialogueManager::GetLines(id);
        // An answer without a text keeps its place: the others are known by theirs.
        responses.push_back(lines && !lines->empty() ? lines->front() : std::string(id));
    }
    showText();
}

// ShowText makes the letters transparent and starts the typing over. Without the skip, each move
// of the highlight would type the whole list again.
void PlayerResponseBubble::showText() {
    ShowText(showResponses(responseSize));
    SkipTextAhead();
}

// While closeTimer runs, just the chosen answer is left, without line breaks; before that, one
// line break stands between two answers.
std::string PlayerResponseBubble::showResponses(float size) const {
    std::string all;
    for (int i = 0; i < int(responses.size()); ++i) {
        const std::string& one = responses[std::size_t(i)];
        if (i > 0 && closeTimer <= 0) all += '\n';
        if (i == selectedIndex)
            all += text::join("<size=", size, "><b>", one, "</b></size>");
        else if (closeTimer <= 0)
            all += one;
    }
    return all;
}

void PlayerResponseBubble::select(int index) {
    const int count = int(responses.size());
    // Adding the count keeps the remainder from going negative: with three answers, -1 becomes 2
    // and 3 becomes 0. The count must not be zero.
    selectedIndex = (index + count) % count;
    showText();
}

// --- Choosing

bool PlayerResponseBubble::moveUp() {
    return Buttons::Axis(false).y > threshold || Buttons::Held("M_Up");
}
bool PlayerResponseBubble::moveDown() {
    return Buttons::Axis(false).y < -threshold || Buttons::Held("M_Down");
}
bool PlayerResponseBubble::selectedOption() {
    return Buttons::Held("Action") || Buttons::Held("MenuOk");
}

void PlayerResponseBubble::onStep() {
    if (!open) return;
    countDown(defoOpenTimer, Clock::frameTime());
    if (closeTimer > 0) return;
    const int way = moveUp() ? -1 : moveDown() ? 1 : 0;
    if (!std::exchange(stickHeld, way != 0) && way) select(selectedIndex + way);
    // Held since before the list was ready, it counts as soon as it is.
    const bool isHeld = defoOpenTimer <= 0 && FullyOpen() && selectedOption();
    if (!std::exchange(buttonDown, isHeld) && isHeld) take();
}

void PlayerResponseBubble::take() {
    constexpr float flashTime = 0.25f;
    // Checked here as well, since TakePointed comes without the checks of onStep. If the asking
    // bubble is still typing, the press is spent: the button has to be released and pressed again.
    const bool isReady = defoOpenTimer <= 0 && FullyOpen() && closeTimer <= 0;
    if (!isReady || (fromBubble && !fromBubble->IsFinished())) return;
    logInfo("SELECTED OPTION: ", selectedIndex);
    responseSize = flashSize;
    responseValue = selectedIndex;
    // Must be set before showText, because showResponses drops the other answers by it.
    closeTimer = flashTime;
    showText();
}

void PlayerResponseBubble::TakePointed() {
    const Button* button = object().getInChildren<Button>(true);
    if (!open || closeTimer > 0 || !button || !text) return;
    const Vec3 place = text->object().pointToLocal(Vec3(button->lastPress.position, 0));
    int answer = 0, nearest = selectedIndex;
    float least = std::numeric_limits<float>::max();
    for (int i = 0; i < text->characterCount(); ++i) {
        const TextCharacter& letter = text->character(i);
        // The number of line breaks passed is the answer's index, so a letter after two of them
        // belongs to answer 2. Just the vertical distance decides, and a press beside a short
        // answer still finds it.
        if (letter.code == U'\n') ++answer;
        const float way = std::abs(letter.place.y + letter.size / 3 - place.y);
        if (!letter.isVisible || way >= least) continue;
        least = way;
        nearest = answer;
    }
    select(nearest);
    take();
}

void PlayerResponseBubble::onFrame() {
    constexpr float shrinksPerSecond = 90, smallest = 8;
    const float time = Clock::frameTime();
    NPCSpeechBubble::onFrame();
    if (!open || closeTimer <= 0) return;
    // Over the flash of 0.25 seconds the size falls by about 22, from 140 to roughly 117.
    responseSize = std::max(responseSize - shrinksPerSecond * time, smallest);
    showText();
    if (countDown(closeTimer, time)) Close();
}
