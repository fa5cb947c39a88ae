/*
 * Turns one camera's light target into the finished picture by a chain of full-screen passes, in
 * which the output of one pass is the input of the next. Ambient occlusion comes first and darkens
 * the light itself; in quick mode it leaves an openness picture in the chain, which `finish`
 * applies and then drops. `finish` runs the early image effects, depth of field, bloom, grading,
 * edge smoothing and the late image effects, in this order. Effect components enter themselves in
 * the scenery's list, where the passes look them up per camera. Image effects run code that may
 * destroy the camera, so it is checked after them.
 */
#include "engine/render/effect_chain.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/render/effect_text.h"
#include "engine/render/passed_values.h"
#include "engine/render/resources.h"
#include "engine/render/scenery.h"
#include "engine/render/screen_state.h"
#include "engine/render/shader.h"
#include "engine/render/shader_text.h"

using graphics::Target;
using graphics::TargetLoan;

// --- Passes

void ScreenPass::begin(const Target& to) {
    // Building waits for the first use, because the constructor only stores the text. So passes
    // can be static objects.
    if (!program) {
        std::string problem;
        std::string vertex = std::string(shaderText::common) + effectText::corners;
        std::string fragment = std::string(shaderText::common) + effectText::head + text;
        if (graphics::isDrawnByProcessor()) passValuesOn(vertex, fragment);
        program = graphics::buildProgram(vertex, fragment, problem);
        if (!program) logError("A screen effect can't be drawn here: ", problem);
        view = ViewPlace(program);
    }
    glUseProgram(program);
    view.send();
    glBindFramebuffer(GL_FRAMEBUFFER, to.frame);
    glViewport(0, 0, to.width, to.height);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    setBlending(Shader::Blend::none);
    // Texture units are counted anew for each use of the pass: the first `setPicture` after
    // `begin` gets unit 0, the next one unit 1.
    unit = 0;
}
void ScreenPass::set(const char* name, float value) {
    glUniform1f(glGetUniformLocation(program, name), value);
}
void ScreenPass::set(const char* name, Vec2 value) {
    glUniform2f(glGetUniformLocation(program, name), value.x, value.y);
}
void ScreenPass::set(const char* name, Vec4 value) {
    glUniform4fv(glGetUniformLocation(program, name), 1, &value.x);
}
void ScreenPass::setPicture(const char* name, GLuint picture) {
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(GL_TEXTURE_2D, picture);
    glUniform1i(glGetUniformLocation(program, name), unit++);
}

void copyPicture(const Target& from, GLuint frame, int width, int height, bool over) {
    if (!over) {  // in software rendering a blit is far cheaper than a pass
        glBindFramebuffer(GL_READ_FRAMEBUFFER, from.frame);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
        // At equal size each pixel is copied exactly; otherwise linear filtering smooths the
        // scaling.
        const bool sameSize = from.width == width && from.height == height;
        glBlitFramebuffer(0, 0, from.width, from.height, 0, 0, width, height, GL_COLOR_BUFFER_BIT,
                          sameSize ? GL_NEAREST : GL_LINEAR);
        return;
    }
    static ScreenPass copy(effectText::copy);
    Target to;
    to.frame = frame;
    to.width = width;
    to.height = height;
    copy.begin(to);
    copy.setPicture("picture", from.picture);
    // Has to follow `begin`, which turns blending off. The source factor is one because the
    // grading pass has already multiplied the colours by alpha.
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    copy.draw();
}

// --- Finding effects

namespace {

/// The effects that change this camera's picture, in the order of their joining.
template <class Effect, class Visit>
void forEachEffect(const Camera& camera, Visit visit) {
    if (!camera.effects) return;
    // An effect counts for the cameras below its object in the scene, so one effect can serve
    // several cameras.
    for (ScreenEffect* effect : scenery().effects)
        if (effect->inUse && effect->type().isA(typeOf<Effect>()) &&
            camera.object().isBelow(effect->object()))
            visit(static_cast<Effect&>(*effect));
}

/// The last one that joined counts.
template <class Effect>
const Effect* find(const Camera& camera) {
    const Effect* found = nullptr;
    forEachEffect<Effect>(camera, [&](const Effect& effect) { found = &effect; });
    return found;
}

Vec4 asVector(Colour colour) { return {colour.r, colour.g, colour.b, colour.a}; }

}  // namespace

// --- The chain

void EffectChain::drawAmbientOcclusion(const Camera& camera, const Target& light) {
    const auto* occlusion = find<AmbientOcclusion>(camera);
    if (!occlusion || occlusion->settings.strength <= 0) return;
    static ScreenPass look(effectText::occlusion), blur(effectText::occlusionBlur),
        apply(effectText::occlusionApply);
    // For light of 1280 by 720 pixels, the openness is computed at 640 by 360, or at 320 by 180 in
    // quick mode.
    const int part = screenState().quick ? 4 : 2;
    const TargetLoan open(light.width / part, light.height / part, GL_R8, false);
    TargetLoan soft(light.width / part, light.height / part, GL_R8, false);
    const Mat4 back = glm::inverse(camera.projection());
    look.begin(*open);
    look.setPicture("depth", light.depth);
    // Scale and offset that lead from `uv` straight to view space. Clip x is 2u - 1, so x =
    // back[0][0] * (2u - 1) + back[3][0], which is 2 * back[0][0] * u + (back[3][0] - back[0][0]);
    // y works alike.
    look.set("lens", Vec4(2 * back[0][0], 2 * back[1][1], back[3][0] - back[0][0],
                          back[3][1] - back[1][1]));
    // The parts of the inverse that make z and w out of clip depth. The shader divides by that w.
    look.set("depthLens", Vec4(back[2][2], back[3][2], back[2][3], back[3][3]));
    look.set("radius", std::max(occlusion->settings.radius, 0.01f));
    // How many pixels of the light one unit covers at distance 1. With a projection scale of 1 and
    // a height of 720 these are 360 pixels, and 36 at distance 10.
    look.set("pixelsPerUnit", camera.projection()[1][1] * float(light.height) * 0.5f);
    look.draw();

    blur.begin(*soft);
    blur.setPicture("openness", open->picture);
    blur.draw();

    if (screenState().quick) {  // a pass less: the last one applies it
        // The loan moves into the member because `finish` needs the picture after this method has
        // returned.
        openness = std::move(soft);
        return;
    }
    apply.begin(light);
    apply.setPicture("openness", soft->picture);
    apply.set("baseColour", asVector(occlusion->settings.baseColour.linear()));
    apply.set("strength", clamp01(occlusion->settings.strength));
    // Has to follow `begin`, which turns blending off. The pass puts out a factor, not a colour,
    // and blending multiplies the light by it.
    setBlending(Shader::Blend::multiply);
    glDepthMask(GL_FALSE);
    apply.draw();
}

TargetLoan EffectChain::drawDepthOfField(const Camera& camera, const Target& light, GLuint depth) {
    const auto* blur = find<DepthOfField>(camera);
    if (!blur || camera.orthographic) return {};
    static ScreenPass pass(effectText::depthOfField);
    // Circle of confusion of a thin lens and a film 24 millimetres high.
    const float length = std::max(blur->focalLength, 1.0f) / 1000;
    // Keeps the focus beyond the focal length, so that the divisor in the next line stays
    // positive.
    const float focus = std::max(blur->focusDistance, length * 1.1f);
    const float circle = length * length / (std::max(blur->aperture, 0.1f) * (focus - length));
    TargetLoan blurred(light.width, light.height, light.format, false);
    pass.begin(*blurred);
    pass.setPicture("light", light.picture);
    pass.setPicture("depth", depth);
    pass.set("focus", focus);
    // The circle's diameter on the film becomes a radius in pixels. A 50 mm lens at aperture 2,
    // focused at 10, gives a circle of 0.0025 / (2 * 9.95) = 0.000126; at 1080 pixels of height
    // that is a radius of about 2.8 pixels.
    pass.set("opening", circle / 0.024f * float(light.height) * 0.5f);
    pass.draw();
    return blurred;
}

TargetLoan EffectChain::drawBloom(const Camera& camera, const Target& light) {
    const auto* bloom = find<Bloom>(camera);
    if (!bloom || bloom->strength <= 0) return {};
    static ScreenPass first(effectText::bloomFirst), down(effectText::bloomDown),
        up(effectText::bloomUp);
    constexpr int most = 6;
    TargetLoan steps[most];
    int count = 0;
    // Each step reads the one before it. A height of 1080 gives steps of 540, 270, 135, 67, 33 and
    // 16 and ends at the limit of six; a height of 100 gives 50, 25 and 12 and ends there, as 12
    // is not above 12.
    for (const Target* from = &light; count < most && from->height > 12; from = &*steps[count++]) {
        const int part = count == 0 && screenState().quick ? 4 : 2;
        steps[count] = TargetLoan(from->width / part, from->height / part, light.format, false);
        ScreenPass& pass = count == 0 ? first : down;
        pass.begin(*steps[count]);
        pass.setPicture("light", from->picture);
        if (count == 0) pass.set("threshold", bloom->threshold);
        pass.draw();
    }
    // The light was at most 12 pixels high. `finish` then treats the picture as one without bloom.
    if (count == 0) return {};
    TargetLoan sum = std::move(steps[count - 1]);
    // Goes back from the smallest step to the largest, mixing the sum so far into the next sharper
    // step. With a single step the loop doesn't run and that step is the result.
    for (int i = count - 2; i >= 0; --i) {
        // The former sum is read while the new one is drawn, so both loans must be held during the
        // pass.
        TargetLoan wider = std::move(sum);
        sum = TargetLoan(steps[i]->width, steps[i]->height, light.format, false);
        up.begin(*sum);
        up.setPicture("light", steps[i]->picture);
        up.setPicture("wider", wider->picture);
        up.set("spread", clamp01(bloom->spread));
        up.draw();
    }
    return sum;
}

TargetLoan EffectChain::finish(Camera& camera, const Target& light) {
    // Tells after the image effects whether the camera still exists; `camera` must not be touched
    // before that check.
    const Ref<Camera> still = &camera;
    glDepthMask(GL_FALSE);
    const Target* now = &light;
    const TargetLoan changed = runImageEffects(camera, true, *now, light.depth);
    if (!still) return {};
    // `now` points into the loans `changed` and `blurred`, which therefore live until the end of
    // the method. Depth is taken from `light` throughout.
    if (changed) now = &*changed;
    const TargetLoan blurred = drawDepthOfField(camera, *now, light.depth);
    if (blurred) now = &*blurred;
    const TargetLoan glow = drawBloom(camera, *now);

    const auto* grading = find<ColourGrading>(camera);
    const auto* bloom = find<Bloom>(camera);
    const auto* fringe = screenState().quick ? nullptr : find<ChromaticAberration>(camera);
    const auto* vignette = find<Vignette>(camera);
    const auto* grain = find<Grain>(camera);

    // Values that change nothing: white as a factor, and 0.5 as a tint, since the shader subtracts
    // 0.5 from tints.
    const Vec4 white(1), grey(0.5f);
    static ScreenPass grade(effectText::grade);
    TargetLoan picture(now->width, now->height, GL_RGBA8, false);
    grade.begin(*picture);
    grade.setPicture("light", now->picture);
    // A missing glow or openness is replaced by the current picture, so that the sampler has a
    // texture of this frame. The strength of 0 set below keeps it from showing.
    grade.setPicture("glow", glow ? glow->picture : now->picture);
    // `openness` is only filled in quick mode. Otherwise the light has been darkened already and
    // must not be darkened twice.
    const auto* occlusion = openness ? find<AmbientOcclusion>(camera) : nullptr;
    grade.setPicture("openness", occlusion ? openness->picture : now->picture);
    grade.set("closedColour",
              occlusion ? asVector(occlusion->settings.baseColour.linear()) : white);
    grade.set("occlusion", occlusion ? clamp01(occlusion->settings.strength) : 0);
    grade.set("glowStrength", glow ? bloom->strength : 0);
    grade.set("fringe", fringe ? fringe->intensity : 0);
    grade.set("exposure", grading ? grading->exposure : 1);
    grade.set("filmic", grading && grading->filmic ? 1.0f : 0.0f);
    grade.set("contrast", grading ? grading->contrast : 1);
    grade.set("saturation", grading ? grading->saturation : 1);
    grade.set("filterColour", grading ? asVector(grading->filter.linear()) : white);
    grade.set("shadowTint", grading ? asVector(grading->shadows) : grey);
    grade.set("highlightTint", grading ? asVector(grading->highlights) : grey);
    grade.set("vignetteColour", asVector(vignette ? vignette->colour : Colour::black));
    grade.set("vignetteShape",
              vignette ? Vec4(vignette->intensity, vignette->smoothness, vignette->roundness, 0)
                       : Vec4(0, 1, 0, 0));
    grade.set("grain", grain ? grain->intensity : 0);
    // Moves the noise from frame to frame. The remainder is at most 60, which keeps the shader's
    // offset of 97 times this value at 5820 or less.
    grade.set("chance", grain ? float(Clock::frameCount() % 61) : 0);
    grade.draw();
    // Gives the target back. If it were kept, a later `finish` for a camera without occlusion
    // drawing could still find this openness.
    openness = {};

    const auto* smoothing = find<AntiAliasing>(camera);
    if (smoothing && smoothing->mode == AntiAliasing::Mode::fast) {
        static ScreenPass edges(effectText::edges);
        TargetLoan smooth(picture->width, picture->height, GL_RGBA8, false);
        edges.begin(*smooth);
        edges.setPicture("picture", picture->picture);
        // It is about to be enlarged.
        edges.set("sharpness", screenState().quick ? 0.35f : 0);
        edges.draw();
        picture = std::move(smooth);
    }
    // The late effects get the graded and smoothed picture, the early ones above got the light
    // before grading.
    TargetLoan last = runImageEffects(camera, false, *picture, light.depth);
    if (!still) return {};
    return last ? std::move(last) : std::move(picture);
}

// --- Image effects

namespace {

// Set by `runImageEffects` while its effects draw and read by `drawThrough`. It is 0 at other
// times, which binds no depth texture.
GLuint depthOfPicture = 0;

/// Two texture handles that refer to the chain's targets while an image effect draws.
struct Lent {
    Texture from = Texture::makeTarget(1, 1), to = Texture::makeTarget(1, 1);
    // With a null target the loan ends, but width and height keep their last values.
    static void lend(Texture& texture, const Target* target) {
        texture.get()->lent = target;
        if (!target) return;
        texture.get()->width = target->width;
        texture.get()->height = target->height;
    }
};

/// Visits the early or the late ones. An effect's code may switch effects on and off, and destroy
/// them or the camera.
template <class Visit>
void forEachImageEffect(Camera& camera, bool early, Visit visit) {
    static std::vector<Ref<ImageEffect>> now;  // kept for its memory
    now.clear();
    // Collects the effects before calling any, since their code may change the scenery's list,
    // which must not happen during a loop over it.
    forEachEffect<ImageEffect>(camera, [&](ImageEffect& effect) {
        if (effect.early == early) now.push_back(&effect);
    });
    // The references are tested again right before each visit, so an effect that an earlier one
    // destroyed or switched off is left out, and after the camera's end no more are called.
    const Ref<Camera> still = &camera;
    for (const Ref<ImageEffect>& effect : now)
        if (still && effect && effect->isActive()) visit(*effect);
}

void drawGuarded(ImageEffect& effect, Camera& camera, const Texture& from, const Texture& to) {
    guarded(effect, [&](Component&) { effect.draw(camera, from, to); });
}

}  // namespace

TargetLoan EffectChain::runImageEffects(Camera& camera, bool early, const Target& picture,
                                        GLuint depth) {
    // Holds the newest result. It stays empty if no effect runs, which tells the caller to go on
    // with its own picture.
    TargetLoan last;
    depthOfPicture = depth;
    forEachImageEffect(camera, early, [&](ImageEffect& effect) {
        static Lent lent;
        TargetLoan next(picture.width, picture.height, picture.format, false);
        // The first effect reads the given picture, each later one the result of its predecessor.
        Lent::lend(lent.from, last ? &*last : &picture);
        Lent::lend(lent.to, &*next);
        drawGuarded(effect, camera, lent.from, lent.to);
        // Both handles must let go before `last` is replaced, because that ends the loan of the
        // target `from` refers to.
        Lent::lend(lent.from, nullptr);
        Lent::lend(lent.to, nullptr);
        last = std::move(next);
    });
    depthOfPicture = 0;
    return last;
}

void EffectChain::callImageEffects(Camera& camera) {
    static Lent lent;
    const Vec2 size = camera.pictureSize();
    // Nothing is lent here, but the handles report the camera's picture size, so that effect code
    // can calculate with it.
    for (Texture* texture : {&lent.from, &lent.to}) {
        texture->get()->width = int(size.x);
        texture->get()->height = int(size.y);
    }
    const Ref<Camera> still = &camera;
    for (bool early : {true, false})
        if (still)
            forEachImageEffect(camera, early, [&](ImageEffect& effect) {
                drawGuarded(effect, camera, lent.from, lent.to);
            });
}

void ImageEffect::draw(Camera&, const Texture& from, const Texture& to) {
    drawThrough(nullptr, from, to);
}

void drawThrough(const Material& material, const Texture& from, const Texture& to) {
    if (!graphics::inUse || !to) return;
    static const Material plain = Material::make("copy");
    static GLuint buffer = 0;
    // An empty material, or one whose shader isn't of the screen kind, is replaced by the plain
    // copy.
    const bool fits = material && material.get()->isFor(int(Shader::Kind::screen));
    Material::Data& data = *(fits ? material : plain).get();
    const Shader& shader = data.shader();
    if (!buffer) glGenBuffers(1, &buffer);
    glBindBuffer(GL_UNIFORM_BUFFER, buffer);
    // Allocates the whole block, even if the material fills less of it. New storage on every call
    // also spares the driver from waiting for earlier draws that still read the old values.
    glBufferData(GL_UNIFORM_BUFFER, shaderText::objectVectors * sizeof(Vec4), nullptr,
                 GL_STREAM_DRAW);
    glBufferSubData(GL_UNIFORM_BUFFER, 0, GLsizeiptr(data.packed().size() * sizeof(Vec4)),
                    data.packed().data());
    glBindBufferBase(GL_UNIFORM_BUFFER, shaderText::objectBlock, buffer);

    glBindFramebuffer(GL_FRAMEBUFFER, to.get()->frame());
    glViewport(0, 0, to.width(), to.height());
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    setBlending(shader.blend);
    shader.use(Shader::plain, data.parts());
    static const ValueName main = "_MainTex";
    for (const Shader::Value& value : shader.textures()) {
        const Texture own = data.properties.texture(value.name);
        // The incoming picture takes the place of `_MainTex`. Other textures come from the
        // material, or from the shader's default if the material sets none.
        const Texture& texture = value.name == main && from ? from : own ? own : value.texture;
        glActiveTexture(GLenum(GL_TEXTURE0 + value.slot));
        glBindTexture(GL_TEXTURE_2D, texture.get()->picture());
    }
    glActiveTexture(GL_TEXTURE0 + shaderText::depthUnit);
    glBindTexture(GL_TEXTURE_2D, depthOfPicture);
    graphics::drawOverAll();
}

// --- Components

COMPONENT(ScreenEffect, Component, FIELDS(inUse))
COMPONENT(ImageEffect, ScreenEffect, FIELDS(early))
RECORD(AmbientOcclusion::Settings, FIELDS(radius, strength, baseColour))
COMPONENT(AmbientOcclusion, ScreenEffect, FIELDS(settings))
COMPONENT(DepthOfField, ScreenEffect, FIELDS(focusDistance, focalLength, aperture))
COMPONENT(Bloom, ScreenEffect, FIELDS(strength, threshold, spread))
COMPONENT(ChromaticAberration, ScreenEffect, FIELDS(intensity))
COMPONENT(ColourGrading, ScreenEffect,
          FIELDS(filmic, exposure, contrast, saturation, filter, shadows, highlights))
COMPONENT(Vignette, ScreenEffect, FIELDS(colour, intensity, smoothness, roundness))
COMPONENT(Grain, ScreenEffect, FIELDS(intensity))
COMPONENT(AntiAliasing, ScreenEffect, FIELDS(mode))

void ScreenEffect::joinWorld() { scenery().effects.push_back(this); }
// The list holds plain pointers, so an effect must be out of it before it is destroyed.
void ScreenEffect::leaveWorld() { std::erase(scenery().effects, this); }
