/*
 * Loads each shader, material and model that lies in assets/ and expects no errors in the log.
 * Shaders are also put to use, with none and with all of their parts.
 */
#include "engine/render/shader.h"
#include "tests/render/stage.h"

// Whatever lies in assets/ for the picture can be read, and the machine accepts it.

namespace {

std::vector<std::string> namesIn(const std::string& folder) {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator("assets/" + folder))
        names.push_back(file.path().stem().string());
    return names;
}

TEST(Files, OfThePictureAllWork) {
    Stage stage;
    for (const std::string& name : namesIn("shaders")) {
        const Shader& shader = Shader::find(name);
        const bool isSurface = shader.kind == Shader::Kind::surface;
        // One bit for each part, all of them set: three parts give (1 << 3) - 1 = 7.
        const int everyPart = (1 << shader.partCount()) - 1;
        for (int variant = 0; variant < (isSurface ? 8 : 1); ++variant)
            for (int parts : {0, everyPart}) shader.use(variant, parts);
    }
    for (const std::string& name : namesIn("materials")) EXPECT_TRUE(Material::find(name)) << name;
    for (const std::string& name : namesIn("models"))
        EXPECT_FALSE(Mesh::find(name).data().corners.empty()) << name;
    // Nothing that use() might return is looked at, so a shader's failure shows only here.
    EXPECT_EQ(stage.log.errors(), std::vector<std::string>{});
}

}  // namespace
