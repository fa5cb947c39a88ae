// `film`: from here on looks at the picture four times a second, and says in the log where it shows
// nothing, loses the player or jumps. tools/film.sh films the journey.
#include "engine/render/camera.h"
#include "engine/render/drawable.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/ui/image.h"
#include "game/actors/player_global.h"
#include "game/core/screen_fade.h"
#include "game/input_camera/camera/fov_zoom.h"
#include "game/input_camera/screen_shake.h"
#include "game/playthroughs/scripted_player.h"
#include "game/rooms/game_room.h"

namespace scripted {
namespace {

void tell(const std::string& what) {
    logInfo("FILM ", Clock::unscaledTime(), " s, ", scenes::active().name, ", player at ",
            PlayerGlobal::instance ? here() : Vec3(0), ": ", what);
}

/// What may be so for a moment, but not for long.
class Spell {
public:
    Spell(const char* what, float longest) : what(what), longest(longest) {}
    void look(bool isSo) {
        const float now = Clock::unscaledTime();
        if (!isSo || since < 0) since = now;
        if (!isSo || now - since < longest)
            isTold = false;
        else if (!std::exchange(isTold, true))
            tell(what);
    }

private:
    const char* what;
    float longest, since = -1;  // seconds
    bool isTold = false;
};

bool isAlike(const std::uint8_t* a, const std::uint8_t* b) {
    constexpr int nearly = 12;
    return std::abs(a[0] - b[0]) < nearly && std::abs(a[1] - b[1]) < nearly &&
           std::abs(a[2] - b[2]) < nearly;
}

/// The marker's colour, also while it fades in from black.
bool isVoid(const std::uint8_t* p) {
    constexpr int dark = 50;
    const std::uint8_t marker[] = {p[0], 0, p[0]};
    return p[0] > dark && isAlike(p, marker);
}

/// The share of the pixels of which this is so.
template <class IsSo>
float share(const Renderer::Picture& picture, IsSo isSo) {
    std::size_t count = 0;
    for (std::size_t i = 0; i < picture.pixels.size(); i += 4) count += isSo(i);
    return float(count) * 4 / float(picture.pixels.size());
}

class Film final : public WorldPart {
public:
    void present() override {
        Camera* camera = Camera::main();
        if (!camera || !GameRoom::currentRoom) return;
        if (ScreenShake::instance) ScreenShake::instance->ShakeUnits = 0;  // shakes aren't jumps
        watchCamera(*camera);
        watchLens();
        if (Clock::unscaledTime() < next) return;
        next = Clock::unscaledTime() + lookEvery;
        look(*camera);
    }

private:
    static constexpr float lookEvery = 0.25f;

    /// Above or below the display: a cut in the dark isn't seen.
    static bool isCovered() {
        constexpr float nearly = 0.9f;
        const ScreenFade* fader = ScreenFade::instance.get();
        if (!fader) return false;
        const Ref<Image> covers[] = {fader->img, fader->underUI, ScreenFade::underDisplay};
        return std::ranges::any_of(covers, [](const Ref<Image>& one) {
            return one && one->isEnabled() && one->colour.a > nearly;
        });
    }

    /// Small, and without what takes long.
    static Renderer::Picture take() {
        Renderer& renderer = *Renderer::current();
        screen::setResolution(192, 108, false);
        renderer.drawsFrames = true;
        renderer.present();
        renderer.drawsFrames = false;
        return renderer.picture();
    }

    void look(Camera& camera) {
        const Colour background = std::exchange(camera.background, Colour(1, 0, 1));
        const bool effects = std::exchange(camera.effects, false);
        const bool shadows = std::exchange(camera.shadows, false);
        const Renderer::Picture seen = take();
        const std::uint8_t *pixels = seen.pixels.data(),
                           *middle = pixels + seen.pixels.size() / 8 * 4;
        empty.look(share(seen, [&](std::size_t i) { return isVoid(pixels + i); }) > 0.6f);
        plain.look(share(seen, [&](std::size_t i) { return isAlike(pixels + i, middle); }) > 0.95f);
        lookForPlayer(camera, seen);
        camera.background = background;
        camera.effects = effects;
        camera.shadows = shadows;
    }

    void lookForPlayer(const Camera& camera, const Renderer::Picture& seen) {
        const PlayerGlobal* player = PlayerGlobal::instance.get();
        const bool acts = player && player->object().isOn() && !player->InputPaused();
        const bool isInside = !acts || isSeenBy(camera);
        outside.look(!isInside && !isCovered());
        if (++looks % 4 == 0) hidden.look(acts && isInside && isHidden(seen));
    }

    /// The picture is the same without him.
    static bool isHidden(const Renderer::Picture& seen) {
        constexpr float fewPixels = 3;
        std::vector<Drawable*> his;
        for (Drawable* one : PlayerGlobal::instance->playerVisuals->getAllInChildren<Drawable>())
            if (one->isEnabled()) his.push_back(one);
        for (Drawable* one : his) one->setEnabled(false);
        const Renderer::Picture without = take();
        for (Drawable* one : his) one->setEnabled(true);
        const float changed = share(
            seen, [&](std::size_t i) { return !isAlike(&seen.pixels[i], &without.pixels[i]); });
        return changed * float(seen.pixels.size()) / 4 < fewPixels;
    }

    /// A cut shows another place. This is one step far longer than those before and after it, within
    /// the same view, and not because the player is elsewhere.
    void watchCamera(const Camera& camera) {
        constexpr float away = 108;  // units, from the camera to what it shows
        const Vec3 now = camera.object().position(), player = PlayerGlobal::instance ? here() : now;
        const float height = 2 * away * std::tan(glm::radians(camera.fieldOfView) / 2);
        const Vec3 before = std::exchange(last, now);
        const float step = distance(now, before);
        const float moved = distance(player, std::exchange(lastPlayer, player));
        const float own = std::max(moved, std::exchange(movedBefore, moved));  // it follows him
        if (jump > 3 * std::min(step, distance(now, from)))  // it stays there, or is back at once
            tell(text::join("the picture jumps by ", jump, " units"));
        const bool isJump = step > 0.12f * height && step < height && step > 3 * stepBefore &&
                            step > 2 * own && !isCovered();
        jump = isJump ? step : 0;
        from = before;
        stepBefore = step;
    }

    /// Not the pulses that a blow gives it, but where they go back to.
    void watchLens() {
        if (!FovZoom::instance) return;
        const float now = FovZoom::instance->currentBaseFov, before = std::exchange(lens, now);
        if (before > 0 && std::abs(now - before) > 0.1f * before && !isCovered())
            tell(text::join("the lens jumps from ", before, " to ", now, " degrees"));
    }

    float next = 0, lens = 0;
    int looks = 0;
    Vec3 last{0}, lastPlayer{0};
    float stepBefore = 0, movedBefore = 0, jump = 0;
    Vec3 from{0};  // the jump
    Spell empty{"hardly anything but void", 0.2f}, plain{"one colour for two seconds", 2};
    // The forest's beetle climbs down with him for two seconds before it gets dark.
    Spell outside{"he isn't in the picture", 2.5f}, hidden{"he is hidden", 3};
};

[[maybe_unused]] const bool told = [] {
    Playthrough::addCommand("film", [](const Words&) -> std::string {
        if (!Renderer::current() || Renderer::current()->mode() != Renderer::Mode::pictures)
            return "this run draws no pictures";
        world().add<Film>();
        return "";
    });
    return true;
}();

}  // namespace
}  // namespace scripted
