#pragma once
#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/render/camera_drawing.h"
#include "engine/scene/world.h"

/// Draws the world. Whoever starts the program adds it after the parts that move things.
class Renderer final : public WorldPart, private CameraDrawing {
public:
    enum class Mode {
        window,
        pictures,  // drawn without a display, for files and tests
        headless,  // keeps every state and draws nothing; the game can't tell the difference
    };
    struct Start {
        Mode mode = Mode::window;
        int width = 1280, height = 720;
        std::string title = "Veilgate";
        bool fullScreen = false;
    };

    /// What the machine can't do falls back to the next mode, with one line that says what is
    /// missing: see mode().
    explicit Renderer(const Start& start);
    ~Renderer() override;
    Mode mode() const { return presentMode; }

    /// Off: frames keep every state, as without pictures, and `present` draws the present one when
    /// it is called with this on again. For long runs of which somebody wants a few pictures.
    bool drawsFrames = true;

    void takeEvents() override;
    void present() override;

    /// The last finished frame, four bytes a pixel from the upper left corner. Empty when headless.
    struct Picture {
        int width = 0, height = 0;
        std::vector<std::uint8_t> pixels;
    };
    Picture picture() const;
    /// Writes it as PNG. When that isn't possible, one line says why.
    bool savePicture(const std::filesystem::path& file) const;

    /// What the last frame took.
    struct Counts {
        int drawCalls = 0;
        int objects = 0;
        int triangles = 0;
    };
    const Counts& counts() const;
    /// Drawing goes on beside the game; whoever measures it has to wait.
    void waitUntilDrawn() const;

private:
    class GlRenderer;
    void draw(Camera& camera) override;
    void take(Camera& camera, bool draws);
    void followWindow();

    Mode presentMode;
    std::vector<Ref<Camera>> camerasOfFrame;
    std::vector<Ref<Camera>> waiting;  // asked for while another one was drawn
    const Camera* atWork = nullptr;    // whose picture is being drawn
    GlRenderer* gl = nullptr;          // none when headless
};
