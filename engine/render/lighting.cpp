/*
 * Works out the lighting of one view before it is drawn. Suns go into the View itself, and the
 * first of them may bring a cookie and a shadow map. Lamps, the point and spot lights, go into a
 * uniform buffer, and a texture with one texel for each screen tile says which lamps reach it.
 * prepare() ends by making the view current, and bind() attaches the textures and the buffer for
 * the shaders. The shadow maps and the mark of their resting content last from one call to the
 * next.
 */
#include "engine/render/lighting.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/render/scenery.h"

using namespace shaderText;

namespace {

// It enlarges the map's texels and its width alike, so what is seen keeps its resolution: 2048
// texels become 2560, over 1.25 times the width.
constexpr float shadowRoom = 1.25f;  // the shadow map is so much wider than what is seen

Vec3 shiningColour(const Light& light) {
    const Colour colour = light.colour.linear();
    return Vec3(colour.r, colour.g, colour.b) * std::max(light.intensity, 0.0f);
}

float brightness(const Light& light) {
    return glm::dot(shiningColour(light), Vec3(0.3f, 0.6f, 0.1f));
}

/// Corners of the part of the view frustum between the lowest and the highest solid object.
void cutView(const View& view, const Bounds& solid, std::vector<Vec3>& points) {
    points.clear();
    for (Vec2 corner : {Vec2(-1, -1), Vec2(1, -1), Vec2(1, 1), Vec2(-1, 1)}) {
        const Vec4 a = view.clipToWorld * Vec4(corner, -1, 1);
        const Vec4 b = view.clipToWorld * Vec4(corner, 1, 1);
        const Vec3 from = Vec3(a) / a.w, way = Vec3(b) / b.w - from;
        float start = 0, end = 1;
        if (std::abs(way.y) > 1e-4f) {
            // An edge from height 10 to -10 with solid things between 0 and 5 gives low 0.5 and
            // high 0.25, so it is cut to 0.25 to 0.5. Looking down swaps the two, hence min and
            // max.
            const float low = (solid.min.y - from.y) / way.y, high = (solid.max.y - from.y) / way.y;
            start = std::clamp(std::min(low, high), 0.0f, 1.0f);
            end = std::clamp(std::max(low, high), 0.0f, 1.0f);
        }
        // Limited in length, else a view along the ground would leave the shadow map too coarse.
        constexpr float longest = 80;
        end = std::min(end, start + longest / std::max(glm::length(way), longest));
        points.push_back(from + way * start);
        points.push_back(from + way * end);
    }
}

}  // namespace

void Lighting::prepare(const Camera& camera, View& view, const DrawList& seen) {
    placeSuns(camera, view, seen);
    placeLamps(camera, view);
    // Comes last, as placeSuns() writes into the view and drawShadows() makes the sun's own view
    // current.
    useView(view);
}

void Lighting::placeSuns(const Camera& camera, View& view, const DrawList& seen) {
    suns.clear();
    for (const Light* light : scenery().lights)
        if (light->kind == Light::Kind::sun && brightness(*light) > 0) suns.push_back(light);
    // Shadows count before brightness, so a dim sun with shadows beats a bright one without and
    // takes place 0, the one that gets the cookie and the shadow map.
    sortFew(suns, [](const Light* a, const Light* b) {
        return std::pair(a->shadows, brightness(*a)) > std::pair(b->shadows, brightness(*b));
    });
    if (suns.size() > mostSuns) suns.resize(mostSuns);
    for (std::size_t i = 0; i < suns.size(); ++i) {
        view.suns[i * 2] = Vec4(-suns[i]->object().forward(), 0);
        view.suns[i * 2 + 1] = Vec4(shiningColour(*suns[i]), float(suns.size()));
    }
    cookie = 0;
    if (suns.empty()) return;

    const Light& sun = *suns[0];
    if (sun.cookie) {
        const SceneObject& place = sun.object();
        // Each axis is divided by the size, so a position's product with it grows by 1 per repeat:
        // with a size of 10, 30 units make 3.
        const float size = std::max(sun.cookieSize, 0.01f);
        view.cookieRight = Vec4(place.right() / size, 1);
        view.cookieUp = Vec4(place.up() / size, 0);
        cookie = sun.cookie.get()->picture();
    }
    if (sun.shadows && camera.shadows && sun.shadowStrength > 0 && seen.objectCount() > 0)
        drawShadows(sun, camera, view, seen);
}

void Lighting::makeShadowMap(int resolution) {
    if (shadowSize == resolution) return;
    shadowSize = resolution;
    // The new map is empty, so the mark of what it held is dropped and drawShadows() fills it.
    stillShadows = 0;
    for (const auto& [map, frame] :
         {std::pair(&shadowMap, &shadowFrame), {&stillMap, &stillFrame}}) {
        if (*map) glDeleteTextures(1, map);
        if (!*frame) glGenFramebuffers(1, frame);
        glGenTextures(1, map);
        glBindTexture(GL_TEXTURE_2D, *map);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, shadowSize, shadowSize);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
        glBindFramebuffer(GL_FRAMEBUFFER, *frame);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, *map, 0);
        const GLenum none = GL_NONE;
        glDrawBuffers(1, &none);
    }
    // With comparison on, GL_LINEAR blends the results of neighbouring comparisons. A sampler
    // overrides the settings of the texture in its unit, so the same map can also be read without
    // blending.
    if (sharpSampler) return;
    glGenSamplers(1, &sharpSampler);
    glSamplerParameteri(sharpSampler, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glSamplerParameteri(sharpSampler, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glSamplerParameteri(sharpSampler, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glSamplerParameteri(sharpSampler, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glSamplerParameteri(sharpSampler, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glSamplerParameteri(sharpSampler, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
}

void Lighting::drawShadows(const Light& sun, const Camera& camera, View& view,
                           const DrawList& seen) {
    // As fine as the picture: what a light has is meant for a screen of 1080 lines.
    const float share = std::clamp(view.pictureSize.y / 1080, 0.33f, 1.0f) * shadowRoom;
    makeShadowMap(std::clamp(int(float(sun.shadowResolution) * share), 64, 4096));
    static std::vector<Vec3> points;
    cutView(view, seen.solidBounds(), points);

    // A square around them in light space. Its measures are rounded and its position keeps to whole
    // texels, so that shadow edges don't shimmer while the camera moves. There is some room around,
    // so that the map can stay where it is for a while, and with it the shadows of what rests.
    const Mat4 toSun = glm::mat4_cast(glm::conjugate(sun.object().rotation()));
    Bounds box{Vec3(1e30f), Vec3(-1e30f)};
    for (Vec3 point : points) box.include(Vec3(toSun * Vec4(point, 1)));
    constexpr float deep = 16;
    // Depths 3 to 35 become 0 to 48. Steps this coarse keep the projection, and so the resting
    // shadows, the same over small movements.
    box.min.z = std::floor(box.min.z / deep) * deep;
    box.max.z = std::ceil(box.max.z / deep) * deep;
    float width = std::max(box.size().x, box.size().y) * 1.02f + 0.5f;
    // Rounded up to the next eighth of a power of two: 50 becomes 53.8, then 67.3 with the room.
    width = std::exp2(std::ceil(std::log2(width) * 8) / 8) * shadowRoom;
    const float texel = width / float(shadowSize);
    // In a map of 2560 texels the room is 256 on each side and the stride 358. Rounding to it
    // moves the centre by 179 at most, so what is seen stays inside.
    const float stride = std::floor(float(shadowSize) * (1 - 1 / shadowRoom) * 0.7f) * texel;
    const Vec2 centre = glm::round(Vec2(box.centre()) / stride) * stride;

    auto projection = [&](float near, float far) {
        return glm::orthoLH_NO(centre.x - width / 2, centre.x + width / 2, centre.y - width / 2,
                               centre.y + width / 2, near, far);
    };
    View sunView{};
    sunView.cameraPlace = view.cameraPlace;  // quads still face the camera
    sunView.cameraForward = view.cameraForward;
    casters.collect(DrawList::Purpose::shadow,
                    Frustum(projection(box.min.z, box.max.z) * toSun, false), camera.layers,
                    sunView);
    float near = box.min.z;
    const Bounds& thrown = casters.solidBounds();
    // Pulls the near plane towards the sun until all casters lie behind it. The three bits of `i`
    // choose a corner: 5 takes the largest x, the smallest y and the largest z.
    for (int i = 0; i < 8 && thrown.min.x <= thrown.max.x; ++i) {
        const Vec3 corner{(i & 1 ? thrown.max : thrown.min).x, (i & 2 ? thrown.max : thrown.min).y,
                          (i & 4 ? thrown.max : thrown.min).z};
        near = std::min(near, (toSun * Vec4(corner, 1)).z);
    }
    near = std::floor((near - 1) / deep) * deep;
    const float far = std::max(box.max.z, near) + 1;
    sunView.worldToClip = projection(near, far) * toSun;
    useView(sunView);

    glViewport(0, 0, shadowSize, shadowSize);
    // glClear leaves depth alone while depth writes are off, so this comes before it.
    glDepthMask(GL_TRUE);
    glFrontFace(GL_CW);
    // Shadows end on the lowest thing in view, or where the light's map does.
    const Vec3 down = sun.object().forward();
    const float drop = thrown.max.y - seen.solidBounds().min.y;
    // A drop of 20 with a `down.y` of -0.5 makes 40 units along the rays. For a level sun the
    // quotient gets huge, and the map's depth limits it.
    const float farthest = std::min(drop / std::max(-down.y, 1e-3f), far - near);
    std::uint64_t still =
        casters.takeOutMoving(Frustum(view.worldToClip).reachedOn(down * std::max(farthest, 0.0f)));
    // The mark covers the exact bits of the matrix as well as the resting casters, since a change
    // in either makes the still map outdated.
    for (int i = 0; i < 4; ++i)
        for (int k = 0; k < 4; ++k)
            still = still * 1000003 + std::bit_cast<std::uint32_t>(sunView.worldToClip[i][k]);
    if (std::exchange(stillShadows, still) != still) {
        glBindFramebuffer(GL_FRAMEBUFFER, stillFrame);
        glClear(GL_DEPTH_BUFFER_BIT);
        casters.drawSolid();
    }
    // The copy also wipes the moving casters of the last time, so no clear is needed. Depth can
    // only be copied with GL_NEAREST and between equal formats.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, stillFrame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, shadowFrame);
    glBlitFramebuffer(0, 0, shadowSize, shadowSize, 0, 0, shadowSize, shadowSize,
                      GL_DEPTH_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, shadowFrame);
    casters.drawMoving();

    const Mat4 toTexture = glm::translate(Mat4(1), Vec3(0.5f)) * glm::scale(Mat4(1), Vec3(0.5f));
    // Turned over, each row gives one texture coordinate as a dot product with the position. The
    // fourth isn't needed, as this projection leaves w at 1.
    const Mat4 rows = glm::transpose(toTexture * sunView.worldToClip);
    view.shadowX = rows[0];
    view.shadowY = rows[1];
    view.shadowZ = rows[2];
    // The bias covers the width of the soft edge, else slopes would shadow themselves.
    constexpr float softTexels = 2.5f;
    // The third number is a length in the world, the fourth a share of the map's depth. With a
    // texel of 0.026 and a normal bias of 0.4 the third is about 0.075.
    view.shadow = Vec4(clamp01(sun.shadowStrength), 1.0f / float(shadowSize),
                       texel * (softTexels + sun.shadowNormalBias),
                       texel * (1 + sun.shadowBias) / (far - near));
}

void Lighting::placeLamps(const Camera& camera, const View& view) {
    tilesAcross = (int(view.pictureSize.x) + tileSize - 1) / tileSize;
    tilesUp = (int(view.pictureSize.y) + tileSize - 1) / tileSize;
    // 0 marks a free place, which is why lamps are numbered from 1. With `pointLights` off the
    // empty tiles are still uploaded, else those of an earlier view would stay.
    tiles.assign(std::size_t(tilesAcross * tilesUp), glm::uvec4(0));
    numbers.clear();
    lamps.clear();
    if (camera.pointLights) {
        const Frustum frustum(view.worldToClip);
        const Vec3 eye = Vec3(view.cameraPlace);
        for (const Light* light : scenery().lights) {
            const Vec3 place = light->object().position(), reach(std::max(light->range, 0.0f));
            if (light->kind == Light::Kind::sun || brightness(*light) <= 0 ||
                !frustum.touches({place - reach, place + reach}))
                continue;
            // Distance to the edge of its light: 25 away with range 30 gives -5 and comes before
            // 15 away with range 10, which gives 5. This order decides which lamps are dropped,
            // here and in full tiles.
            lamps.push_back({light, distance(place, eye) - light->range});
        }
        std::sort(lamps.begin(), lamps.end(),
                  [](const Lamp& a, const Lamp& b) { return a.distance < b.distance; });
        if (lamps.size() > mostLights) lamps.resize(mostLights);
    }
    int number = 0;
    for (const Lamp& lamp : lamps) {
        const Light& light = *lamp.light;
        const Vec3 place = light.object().position();
        const bool isSpot = light.kind == Light::Kind::spot;
        // An angle of 30 gives the cosine of 15 degrees, 0.966, and a softness of 0.010. A point
        // light gets -2, below any cosine, so no direction is left out.
        const float edge = isSpot ? std::cos(glm::radians(light.angle * 0.5f)) : -2;
        const float softness = isSpot ? std::max((1 - edge) * 0.3f, 1e-3f) : 1;
        const float range = std::max(light.range, 0.01f);
        numbers.push_back(Vec4(place, 1 / (range * range)));
        numbers.push_back(Vec4(shiningColour(light), edge));
        numbers.push_back(Vec4(light.object().forward(), 1 / softness));
        enterTiles(++number, place, light.range, view);
    }

    if (!lampBuffer) glGenBuffers(1, &lampBuffer);
    glBindBuffer(GL_UNIFORM_BUFFER, lampBuffer);
    glBufferData(GL_UNIFORM_BUFFER, mostLights * 3 * sizeof(Vec4), nullptr, GL_STREAM_DRAW);
    glBufferSubData(GL_UNIFORM_BUFFER, 0, GLsizeiptr(numbers.size() * sizeof(Vec4)),
                    numbers.data());

    const Vec2 size(tilesAcross, tilesUp);
    if (!tileTexture || tileTextureSize != size) {
        if (tileTexture) glDeleteTextures(1, &tileTexture);
        glGenTextures(1, &tileTexture);
        glBindTexture(GL_TEXTURE_2D, tileTexture);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA32UI, tilesAcross, tilesUp);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
        tileTextureSize = size;
    }
    glBindTexture(GL_TEXTURE_2D, tileTexture);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, tilesAcross, tilesUp, GL_RGBA_INTEGER, GL_UNSIGNED_INT,
                    tiles.data());
}

/// Adds it to every tile that its range may reach.
void Lighting::enterTiles(int number, Vec3 place, float range, const View& view) {
    Vec2 low(1e9f), high(-1e9f);
    for (int i = 0; i < 8; ++i) {
        const Vec3 corner = place + range * Vec3(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1);
        const Vec4 clip = view.worldToClip * Vec4(corner, 1);
        if (clip.w <= 0.01f) {  // behind the camera: all of the screen
            low = Vec2(-1);
            high = Vec2(1);
            break;
        }
        low = glm::min(low, Vec2(clip) / clip.w);
        high = glm::max(high, Vec2(clip) / clip.w);
    }
    const Vec2 tilesPerUnit = Vec2(view.pictureSize) * 0.5f / float(tileSize);
    // With a picture 1280 wide and tiles of 64, say, one unit is 10 tiles, so -0.5 falls into tile
    // 5. A range off the screen leaves `last` below `first`, and nothing is entered.
    const glm::ivec2 first = glm::max(glm::ivec2(glm::floor((low + 1.0f) * tilesPerUnit)), 0);
    const glm::ivec2 last = glm::min(glm::ivec2(glm::floor((high + 1.0f) * tilesPerUnit)),
                                     glm::ivec2(tilesAcross, tilesUp) - 1);
    // A sphere is seen as a circle, which doesn't reach into the corners of its square.
    const Vec4 middle = view.worldToClip * Vec4(place, 1);
    const float nearest = middle.w - (view.cameraForward.w > 0 ? 0 : range);
    const bool isBeforeUs = nearest > 0.01f;
    const Mat4 rows = glm::transpose(view.worldToClip);
    // The row's length says how far one unit of the world moves things in y. Divided by w at the
    // near side of the sphere, it errs towards too large.
    const float radius =
        isBeforeUs ? range * glm::length(Vec3(rows[1])) / nearest * tilesPerUnit.y : 0;
    const Vec2 centre = (Vec2(middle) / middle.w + 1.0f) * tilesPerUnit;
    const auto reaches = [&](Vec2 tile) {
        // Distance from the centre to the tile's nearest point, 0 inside: tile 4 spans 4 to 5, so
        // a centre at 6.5 is 1.5 away.
        const Vec2 off = glm::max(glm::max(tile - centre, centre - tile - 1.0f), 0.0f);
        return !isBeforeUs || glm::dot(off, off) <= radius * radius;
    };
    for (int y = first.y; y <= last.y; ++y)
        for (int x = first.x; x <= last.x; ++x) {
            if (!reaches(Vec2(x, y))) continue;
            glm::uvec4& tile = tiles[std::size_t(y * tilesAcross + x)];
            for (int i = 0; i < 16; ++i) {
                // Sixteen places of one byte each: place 5 is the second byte of `tile[1]`. So
                // numbers must not exceed 255. Once a tile is full, further lamps are left out,
                // and as the nearer ones were entered first, these are the farther ones.
                if (tile[i / 4] >> i % 4 * 8 & 255) continue;
                tile[i / 4] |= std::uint32_t(number) << i % 4 * 8;
                break;
            }
        }
}

void Lighting::bind() const {
    static const Texture white = Texture::find("white");
    // White leaves the light as it is, so shaders can read a cookie in any case. The order here is
    // that of the units from `shadowUnit` on.
    const GLuint textures[] = {shadowMap, tileTexture, cookie ? cookie : white.get()->picture(),
                               shadowMap};
    for (int i = 0; i < 4; ++i) {
        glActiveTexture(GLenum(GL_TEXTURE0 + shadowUnit + i));
        glBindTexture(GL_TEXTURE_2D, textures[i]);
    }
    glBindSampler(sharpShadowUnit, sharpSampler);
    glBindBufferBase(GL_UNIFORM_BUFFER, lightBlock, lampBuffer);
}
