/*
 * Three independent helpers: one sets an element's width once at creation, the other two keep
 * writing a material's numbers and a text's font while they run.
 */
#include "game/ui/hud/text_helpers.h"

#include "engine/core/looks.h"
#include "engine/render/screen.h"
#include "engine/ui/text.h"
#include "game/core/dialogue_manager.h"

COMPONENT(UISquishAspectMobile, Component, FIELDS(aspectThreshold1, aspectThreshold2))
COMPONENT(TextNoise, Component, FIELDS(mat, frameCount))
COMPONENT(OverrideShortcutDoorFont, Component, FIELDS(text))

void UISquishAspectMobile::onCreate() {
    constexpr float narrowest = 0.7f, narrow = 0.85f;
    const float aspect = float(screen::height()) / float(screen::width());
    if (aspect <= aspectThreshold2) return;
    const Vec3 scale = object().localScale();
    // By the default thresholds a 4:3 screen (0.75) gets 0.7 and a 16:9 screen (0.5625) gets 0.85.
    // The value replaces the x scale and doesn't multiply it.
    object().setLocalScale({aspect > aspectThreshold1 ? narrowest : narrow, scale.y, scale.z});
}

void TextNoise::onFrame() {
    constexpr float most = 1000;
    if (counter <= 0) {
        const auto any = [] { return looks().range(0.0f, most); };
        mat.set("_RandomNum", Vec4(any(), any(), any(), any()));
        // With 3, new numbers come on frames 1, 4 and 7; with 0 they come on every frame.
        counter = frameCount;
    }
    --counter;
}

void OverrideShortcutDoorFont::onFrame() {
    if (text && DialogueManager::instance)
        text->font = DialogueManager::GetCurrentDialogueNPCNameFont();
}
