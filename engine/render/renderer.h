#pragma once
#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/render/camera_drawing.h"
#include "engine/scene/world.h"

/// Draws the world. Add it after the parts that move objects.
class Renderer final : public WorldPart, private CameraDrawing {
public:
    enum class Mode {
        window,
        pictures,  // off-screen, for files and tests
        headless,  // draws nothing; everything else works as usual
    };
    struct Start {
        Mode mode = Mode::window;
        int width = 1280, height = 720;  // 0: a window as large as suits the display
        std::string title = "Veilgate";
        bool fullScreen = false, maximised = false;
    };

    /// Falls back to the next mode when the machine lacks something, and logs what: see mode().
    explicit Renderer(const Start& start);
    ~Renderer() override;
    Mode mode() const { return presentMode; }
    /// The one that runs, or none.
    static Renderer* current();

    /// false: frames are simulated but not drawn, until `present` is called with true. For long
    /// runs of which only some pictures are wanted.
    bool drawsFrames = true;

    void takeEvents() override;
    void present() override;

    /// The last frame: RGBA, from the upper left corner. Empty when headless.
    struct Picture {
        int width = 0, height = 0;
        std::vector<std::uint8_t> pixels;
    };
    Picture picture() const;
    /// Writes it as PNG. On failure logs why and returns false.
    bool savePicture(const std::filesystem::path& file) const;

    /// Statistics of the last frame.
    struct Counts {
        int drawCalls = 0;
        int objects = 0;
        int triangles = 0;
    };
    const Counts& counts() const;
    /// Waits for the driver, for measurements.
    void waitUntilDrawn() const;

private:
    class GlRenderer;
    void draw(Camera& camera) override;
    void take(Camera& camera, bool draws);

    Mode presentMode;
    std::vector<Ref<Camera>> camerasOfFrame;
    std::vector<Ref<Camera>> waiting;  // asked for while another one was drawn
    const Camera* atWork = nullptr;    // whose picture is being drawn
    GlRenderer* gl = nullptr;          // none when headless
};
