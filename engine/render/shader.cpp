#include "engine/render/shader.h"

#include <deque>
#include <set>
#include <sstream>

#include "engine/core/assets.h"
#include "engine/render/passed_values.h"
#include "engine/render/resources.h"
#include "engine/render/shader_text.h"

namespace {

// Writes a value where finish() placed it. A number touches only its own component, because up to
// four share a vector; other types overwrite the whole vector. Defaults and set values both come
// through here, which lets partsFor compare them exactly.
void packValue(const Shader& shader, const Shader::Value& value, Vec4 numbers, Vec4* slots) {
    if (value.type == Shader::Value::Type::number) {
        slots[value.slot][value.component] = numbers.x;
        return;
    }
    // Colours of canvas and screen shaders are packed as they were written.
    const bool countsLight =
        shader.kind == Shader::Kind::surface || shader.kind == Shader::Kind::decal;
    if (value.type == Shader::Value::Type::colour && countsLight) {
        const Colour linear = Colour(numbers.x, numbers.y, numbers.z, numbers.w).linear();
        numbers = {linear.r, linear.g, linear.b, linear.a};
    }
    slots[value.slot] = numbers;
}

}  // namespace

/// Reads a shader file:
///
///     like standard                       all that stands there; the rest changes it
///     blend alpha                         none, alpha, add, multiply
///     value colour _Color 1 0.5 0.2 1     number, vector, colour, texture, matrix
///     same _Color _Tint                   another name for a value
///     global vec4 _Positions[100]
///     part HOLES _Cutoff                  #ifdef HOLES: only where _Cutoff isn't as it stands here
///     [surface]
///     void paint(inout Surface s) { … }
class ShaderReader {
public:
    explicit ShaderReader(std::string fileName) : file(std::move(fileName)) {}

    /// None after one line in the log.
    std::unique_ptr<Shader> read(const std::string& text) {
        shader = std::make_unique<Shader>();
        std::istringstream lines(text);
        std::string line;
        std::string* section = nullptr;
        for (number = 1; std::getline(lines, line) && problem.empty(); ++number) {
            if (line == "[points]" || line == "[surface]") {
                const bool isPoints = line == "[points]";
                section = isPoints ? &shader->pointsText : &shader->surfaceText;
                // Replaces a section that came with like, instead of adding to it.
                section->clear();
                (isPoints ? shader->pointsLine : shader->surfaceLine) = number + 1;
            } else if (section) {
                *section += line + '\n';
            } else {
                // Only the head loses its comments here. Sections are kept line for line, so that
                // the compiler's line numbers fit the file.
                readHead(line.substr(0, line.find("//")));
            }
        }
        if (problem.empty() && shader->surfaceText.find("void paint(") == std::string::npos)
            problem = "expected void paint(inout Surface s) after a line [surface]";
        if (!problem.empty()) {
            logError(file, ": ", problem);
            return nullptr;
        }
        finish();
        return std::move(shader);
    }

private:
    void wrong(std::string_view expected, std::string_view found) {
        problem = text::join("line ", number, ": expected ", expected, ", found ",
                             found.empty() ? "nothing" : found);
    }

    // Gives the index of the word. Callers cast it to an enum or compare it with a number, so the
    // order of the list matters. The 0 for an unknown word does no harm: problem is set, and
    // read() gives up the shader.
    int oneOf(std::string_view word, std::initializer_list<std::string_view> words) {
        std::string list;
        int index = 0;
        for (std::string_view one : words) {
            if (one == word) return index;
            list += (index++ ? ", " : "") + std::string(one);
        }
        wrong("one of " + list, word);
        return 0;
    }

    void readHead(const std::string& line) {
        std::istringstream words(line);
        std::string what, word;
        if (!(words >> what)) return;
        words >> word;
        if (what == "like") {
            // The copy overwrites what earlier lines of the head have set in the shader, so like
            // belongs first. The lookup may read another file, with a reader of its own.
            const Shader& other = Shader::find(word);
            *shader = other;
            // The copied programs were built from the other shader's text and slots.
            shader->programs.clear();
            if (other.isStandIn) problem = text::join("line ", number, ": there is no ", word);
        } else if (what == "kind") {
            shader->kind = Shader::Kind(oneOf(word, {"surface", "decal", "canvas", "screen"}));
        } else if (what == "blend") {
            shader->blend = Shader::Blend(oneOf(word, {"none", "alpha", "add", "multiply"}));
        } else if (what == "sides") {
            shader->bothSides = oneOf(word, {"front", "both"}) == 1;
        } else if (what == "light") {
            shader->lit = oneOf(word, {"off", "on"}) == 1;
        } else if (what == "depth") {
            // always: shows through everything that is nearer; behind: only there
            const int depth = oneOf(word, {"write", "read", "always", "behind"});
            depthWasTold = true;
            // So write tests and writes, read only tests, always does neither, and behind tests
            // with isSeenBehind set.
            shader->writesDepth = depth == 0;
            shader->readsDepth = depth != 2;
            shader->isSeenBehind = depth == 3;
        } else if (what == "value") {
            readValue(word, words);
        } else if (what == "global") {
            readGlobal(word, words);
        } else if (what == "same") {
            // The other name comes first in the pair: same _Color _Tint stores (_Tint, _Color).
            for (std::string other; words >> other;) shader->otherNames.emplace_back(other, word);
        } else if (what == "part") {
            auto& parts = shader->parts;
            auto part = std::find_if(parts.begin(), parts.end(),
                                     [&](const Shader::Part& one) { return one.name == word; });
            // Part i is bit 1 << i in partsFor and writtenOut. A known name, perhaps from like,
            // gets further values; a new one goes to the end, so the bits of the others stay the
            // same.
            if (part == parts.end()) part = parts.insert(part, {word, {}});
            while (words >> word) part->values.emplace_back(word);
        } else {
            wrong("like, kind, blend, sides, light, depth, value, same, global, part or [surface]",
                  what);
        }
    }

    void readValue(const std::string& type, std::istringstream& words) {
        using Type = Shader::Value::Type;
        std::string name;
        words >> name;
        constexpr int matrix = 4;
        const int index = oneOf(type, {"number", "vector", "colour", "texture", "matrix"});
        if (!problem.empty()) return;
        if (name.empty()) return wrong("the name of the value", name);
        for (auto* list : {&shader->values, &shader->textureValues})
            std::erase_if(*list, [&](const Shader::Value& one) { return one.name == name; });
        if (index == matrix) {
            // Vectors pushed in a row get slots in a row from finish(), and writtenOut relies on
            // that when it joins them to a mat4. With the 1 of column i at index i, the default is
            // the identity.
            for (int i = 0; i < 4; ++i) {
                Vec4 column(0);
                column[i] = 1;
                shader->values.push_back({columnName(name, i), Type::vector, 0, 0, column, {}});
            }
            return;
        }
        const auto kind = Type(index);
        Shader::Value value{ValueName(name), kind, 0, 0, Vec4(0), {}};
        if (kind == Type::texture) {
            std::string picture = "white";
            words >> picture;
            value.texture = Texture::find(picture);
            shader->textureValues.push_back(value);
            if (shader->textureValues.size() > shaderText::ownUnits)
                wrong("at most 8 textures", name);
            return;
        }
        // For a colour with only three numbers the loop below stops at the end of the line and
        // alpha stays 1. Other missing numbers stay 0.
        if (kind == Type::colour) value.numbers.w = 1;
        for (int i = 0; i < 4 && words >> value.numbers[i]; ++i) continue;
        shader->values.push_back(value);
    }

    void readGlobal(const std::string& type, std::istringstream& words) {
        std::string name;
        words >> name;
        oneOf(type, {"float", "vec3", "vec4", "sampler2D"});
        const auto bracket = name.find('[');
        // _Positions[100] gives the count 100 and the name _Positions, while the declaration keeps
        // the brackets. A plain name gives 0, which sendGlobals treats as one.
        const int count = bracket == name.npos ? 0 : std::atoi(name.c_str() + bracket + 1);
        if (name.empty() || count < 0 || count > 200)
            return wrong("a name, or a name[1 to 200]", name);
        shader->globals.push_back({ValueName(std::string_view(name).substr(0, bracket)),
                                   "uniform " + type + ' ' + name + ";\n", count,
                                   type == "sampler2D"});
    }

    /// Numbers share vectors; the rest takes one each.
    void finish() {
        // Places inherited values anew as well. With the first slot f, the values number a, colour
        // b, number c get f.x, f + 1 and f.y. A component of 4 means that the shared vector is
        // full, so the first and the fifth number each open another.
        shader->slotCount = shader->firstValueSlot();
        int component = 4;
        int shared = 0;
        for (Shader::Value& value : shader->values) {
            if (value.type != Shader::Value::Type::number) {
                value.slot = shader->slotCount++;
                continue;
            }
            if (component == 4) {
                shared = shader->slotCount++;
                component = 0;
            }
            value.slot = shared;
            value.component = component++;
        }
        for (std::size_t i = 0; i < shader->textureValues.size(); ++i)
            shader->textureValues[i].slot = int(i);
        if (!depthWasTold) shader->writesDepth = shader->blend == Shader::Blend::none;
        shader->movesPoints = !shader->pointsText.empty();
        // When no value switches part 0, a material can't show that the surface discards. The bit
        // must then be on for good, or writtenOut would leave paint() out of the shadows.
        shader->alwaysHasHoles = shader->parts[0].values.empty() &&
                                 shader->surfaceText.find("discard") != std::string::npos;
        // Has to wait until here: packValue needs the slots and the final kind, and a kind line
        // may follow the values.
        shader->defaults.assign(std::size_t(shader->slotCount), Vec4(0));
        for (const Shader::Value& value : shader->values)
            packValue(*shader, value, value.numbers, shader->defaults.data());
    }

    std::string file;
    std::unique_ptr<Shader> shader;
    int number = 0;
    bool depthWasTold = false;
    std::string problem;
};

const Shader& Shader::plainShadow() {
    static const std::unique_ptr<Shader> shader =
        ShaderReader("plain shadow").read("[surface]\nvoid paint(inout Surface s) {}\n");
    return *shader;
}

const Shader& Shader::find(std::string_view name) {
    static std::map<std::string, std::unique_ptr<Shader>, std::less<>> known;
    const auto found = known.find(name);
    if (found != known.end()) return *found->second;

    std::unique_ptr<Shader> shader;
    const auto file = assets::find("shaders", name, ".glsl");
    if (const auto text = file.empty() ? std::nullopt : assets::read(file))
        shader = ShaderReader(assets::shortName(file)).read(*text);
    else if (name != missing)
        logError("There is no shader shaders/", name, ".glsl");
    const bool isStandIn = !shader;
    if (isStandIn) shader = ShaderReader("stand-in").read(shaderText::standIn);
    shader->isStandIn = isStandIn;
    shader->name = name;
    // Counted after the reading, since a like line calls find() again and may have added shaders
    // meanwhile.
    shader->number = int(known.size());
    return *known.emplace(std::string(name), std::move(shader)).first->second;
}

// Goes through the other names once and carries the replacement on, so a name can lead to a second
// one only if that pair stands later in the list. Null if the shader has no such value.
const Shader::Value* Shader::value(ValueName name) const {
    for (const auto& [other, meant] : otherNames)
        if (other == name) name = meant;
    for (const auto* list : {&values, &textureValues})
        for (const Value& value : *list)
            if (value.name == name) return &value;
    return nullptr;
}

// Writes what the block sets and the shader knows; the rest keeps its contents. The caller
// therefore provides slotCount vectors that are already filled, for instance with the defaults.
// Textures are left out, as their slot is a texture unit.
void Shader::pack(const PropertyBlock& block, Vec4* slots) const {
    for (const PropertyBlock::Value& given : block.all())
        if (const Value* known = value(given.name); known && known->type != Value::Type::texture)
            packValue(*this, *known, given.numbers, slots);
}

void Shader::expect(ValueName wanted, std::string_view setOn) const {
    static std::set<std::pair<int, int>> logged;
    if (isStandIn || knows(wanted) || !logged.emplace(number, wanted.id()).second) return;
    logInfo("The shader ", name, " has no value ", wanted.text(), ", which is set on ",
            setOn.empty() ? "a material" : setOn);
}

// One changed value is enough for its part. If _Cutoff is 0 in the file and 0.5 in the slots, and
// its part has index 2, the result gains 1 << 2 = 4. Names that the shader doesn't know count as
// unchanged.
int Shader::partsFor(const Vec4* slots) const {
    const auto isOwn = [&](const Value& one) {
        if (one.type != Value::Type::number) return slots[one.slot] == defaults[one.slot];
        return slots[one.slot][one.component] == defaults[one.slot][one.component];
    };
    int wanted = alwaysHasHoles ? holes : none;
    for (std::size_t i = 0; i < parts.size(); ++i)
        for (ValueName name : parts[i].values)
            if (const Value* one = value(name);
                one && one->type != Value::Type::texture && !isOwn(*one))
                wanted |= 1 << i;
    return wanted;
}

// Uses the same bits as the overload for numbers, so both results can be joined with |. Only that
// one adds alwaysHasHoles.
int Shader::partsFor(const PropertyBlock& textures) const {
    int wanted = none;
    for (std::size_t i = 0; i < parts.size(); ++i)
        for (ValueName name : parts[i].values)
            if (const Texture given = textures.texture(name);
                given && given != value(name)->texture)
                wanted |= 1 << i;
    return wanted;
}

/// Offset of the line numbers of the file's own text, to tell its errors from those of the text
/// around it.
static constexpr int fileLines = 10'000;

std::string Shader::writtenOut(int variant, int wanted, GLenum stage) const {
    const bool isShadow = variant & shadow;
    const bool isVertex = stage == GL_VERTEX_SHADER;
    const bool isFlat = kind == Kind::canvas || kind == Kind::screen;

    std::string text = shaderText::common;
    auto define = [&](std::string_view what, int value) {
        text += text::join("#define ", what, ' ', value, '\n');
    };
    define("SLOTS", slotCount);
    define("BLEND", int(blend));
    if (variant & skinned) define("SKINNED", 1);
    if (variant & quick) define("QUICK", 1);
    // Plants have as many points as pixels.
    if (variant & quick && kind == Kind::surface && !movesPoints) define("PLACED_BY_POINTS", 1);
    for (std::size_t i = 0; i < parts.size(); ++i)
        if (wanted & 1 << i) define(parts[i].name, 1);
    if (lit) define("LIT", 1);
    if (kind == Kind::canvas) define("CANVAS", 1);
    // Decals keep two numbers of their own in vector 3 of the object, so no value may be placed
    // there.
    if (kind == Kind::decal)
        text +=
            "#define DECAL_STRENGTH objects[objectAt + 3].x\n"
            "#define DECAL_FACING objects[objectAt + 3].y\n";
    if (movesPoints) define("HAS_SHAPE", 1);
    text += isVertex ? "flat out int objectAt;\n" : "flat in int objectAt;\n";
    text += shaderText::object;
    for (const Value& value : values) {
        const std::string& name = value.name.text();
        if (const auto dot = name.find('.'); dot != name.npos) {
            // The first column writes the whole matrix and the other three are skipped. From slot
            // 6 it takes objects[objectAt + 6] to objects[objectAt + 9].
            if (name.back() != '0') continue;
            text += "#define " + name.substr(0, dot) + " mat4(";
            for (int i = 0; i < 4; ++i)
                text += text::join("objects[objectAt + ", value.slot + i, i < 3 ? "], " : "])\n");
            continue;
        }
        // A number in slot 5 with component 1 becomes objects[objectAt + 5].y.
        text += text::join("#define ", name, " objects[objectAt + ", value.slot, ']');
        if (value.type == Value::Type::number)
            text += text::join('.', "xyzw"[std::size_t(value.component)]);
        text += '\n';
    }
    for (const Value& value : textureValues)
        text += "uniform sampler2D " + value.name.text() + ";\n";
    for (const Global& global : globals) text += global.declaration;

    if (isVertex) {
        if (isFlat) return text + shaderText::screenPoints;
        if (movesPoints) text += text::join("#line ", fileLines + pointsLine, '\n', pointsText);
        return text + "#line 1\n" + shaderText::points;
    }
    if (isFlat) text += shaderText::depth;
    if (lit && !isFlat && !isShadow) text += shaderText::light;
    // A shadow needs paint() only to learn where the holes are; without that bit the file's
    // surface text stays out.
    if (!isShadow || wanted & holes)
        text += text::join("#line ", fileLines + surfaceLine, '\n', surfaceText);
    text += "#line 1\n";
    if (isShadow) return text + shaderText::shadow;
    if (isFlat) return text + shaderText::flat;
    return text + (kind == Kind::decal ? shaderText::decal : shaderText::surface);
}

namespace {

/// Drivers write "0:10012(5): error: `x' undeclared" or the like: "line 12: `x' undeclared".
std::string readable(const std::string& complaint) {
    std::string first = complaint.substr(0, complaint.find('\n'));
    const auto number = first.find(std::to_string(fileLines).substr(0, 2));
    const int line = number == first.npos ? 0 : std::atoi(first.c_str() + number) - fileLines;
    if (line <= 0) return first;
    const auto message = first.find("error: ");
    return text::join("line ", line, ": ",
                      message == first.npos ? first : first.substr(message + 7));
}

void place(GLuint program, const char* name, int unit) {
    // Needs the program in use, because glUniform1i sets the current one. The location is -1 for a
    // uniform that the compiler dropped as unused.
    const GLint at = glGetUniformLocation(program, name);
    if (at >= 0) glUniform1i(at, unit);
}

void place(GLuint program, const char* name, shaderText::Block block) {
    const GLuint at = glGetUniformBlockIndex(program, name);
    if (at != GL_INVALID_INDEX) glUniformBlockBinding(program, at, GLuint(block));
}

}  // namespace

Shader::Program Shader::build(int variant, int wanted) const {
    using namespace shaderText;
    std::string problem;
    Program made;
    std::string vertex = writtenOut(variant, wanted, GL_VERTEX_SHADER);
    std::string fragment = writtenOut(variant, wanted, GL_FRAGMENT_SHADER);
    // Changes both stages together, as their interfaces must match. If that doesn't build, the
    // call below tries once more without this bit, and only an error of the plain text gets
    // logged.
    if (variant & passing) passValuesOn(vertex, fragment);
    made.program = graphics::buildProgram(vertex, fragment, problem);
    // There may be more values than varyings.
    if (!made.program && variant & passing) return build(variant & ~passing, wanted);
    if (!made.program) {
        logError("shaders/", name, ".glsl: ", readable(problem));
        static const std::unique_ptr<Shader> loud = ShaderReader("stand-in").read(standIn);
        // The copy takes over kind and slotCount, so that it reads objects laid out for this
        // shader. Since use() keeps the result, a broken file is logged once for each combination
        // and not in each frame.
        Shader stand = *loud;
        stand.kind = kind;
        stand.slotCount = slotCount;
        if (stand.kind == Kind::canvas || stand.kind == Kind::screen)
            stand.textureValues = {{"_MainTex", Value::Type::texture, 0, 0, Vec4(0), {}}};
        made.program =
            graphics::buildProgram(stand.writtenOut(variant, wanted, GL_VERTEX_SHADER),
                                   stand.writtenOut(variant, wanted, GL_FRAGMENT_SHADER), problem);
    }
    made.view = ViewPlace(made.program);
    glUseProgram(made.program);
    place(made.program, "Objects", objectBlock);
    place(made.program, "Bones", boneBlock);
    place(made.program, "Lights", lightBlock);
    place(made.program, "shadowMap", shadowUnit);
    place(made.program, "sharpShadowMap", sharpShadowUnit);
    place(made.program, "lightTiles", tileUnit);
    place(made.program, "sunCookie", cookieUnit);
    place(made.program, "sceneDepth", depthUnit);
    for (const Value& value : textureValues)
        place(made.program, value.name.text().c_str(), value.slot);
    // Units go to the textures among the globals in their order. sendGlobals counts the same way,
    // so change both together. made.globals gets an entry for each global, textures too, to keep
    // the indices of both lists equal.
    int unit = globalUnit;
    for (const Global& global : globals) {
        made.globals.push_back(glGetUniformLocation(made.program, global.name.text().c_str()));
        if (global.isTexture) place(made.program, global.name.text().c_str(), unit++);
    }
    return made;
}

void Shader::use(int variant, int wanted) const {
    // Has to exceed the highest variant, or two combinations would share a key. Wanted 3 and
    // variant 5 give 3 * 16 + 5 = 53.
    constexpr int variants = 16;
    const int key = wanted * variants + variant;
    auto found = programs.find(key);
    if (found == programs.end()) found = programs.emplace(key, build(variant, wanted)).first;
    Program& program = found->second;
    glUseProgram(program.program);
    program.view.send();
    if (!globals.empty()) sendGlobals(program);
}

void Shader::sendGlobals(Program& to) const {
    int unit = shaderText::globalUnit;
    // A program keeps its uniforms, so numbers are sent only after a change of the shader-wide
    // values. Textures are bound at each use, because all programs share the units.
    const bool isNews = to.globalsVersion != shaderWideVersion();
    for (std::size_t i = 0; i < globals.size(); ++i) {
        const Global& global = globals[i];
        const ShaderWideValue* value = findShaderWide(global.name);
        if (global.isTexture) {
            static const Texture white = Texture::find("white");
            const Texture& texture = value && value->texture ? value->texture : white;
            glActiveTexture(GLenum(GL_TEXTURE0 + unit++));
            glBindTexture(GL_TEXTURE_2D, texture.get()->picture());
        } else if (isNews && value && to.globals[i] >= 0 && !value->numbers.empty()) {
            // Stays within what was declared and what was given: if 3 vectors are set for
            // _Positions[100], 3 are sent and the other elements keep their contents.
            const int count = std::min(std::max(global.count, 1), int(value->numbers.size()));
            const float* numbers = &value->numbers[0].x;
            if (global.declaration.find(" vec4 ") != std::string::npos)
                glUniform4fv(to.globals[i], count, numbers);
            else if (global.declaration.find(" vec3 ") != std::string::npos)
                glUniform3fv(to.globals[i], 1, numbers);
            else
                glUniform1fv(to.globals[i], 1, numbers);
        }
    }
    to.globalsVersion = shaderWideVersion();
}

void setBlending(Shader::Blend blend) {
    if (blend == Shader::Blend::none) return glDisable(GL_BLEND);
    glEnable(GL_BLEND);
    // Alpha adds up as coverage: 0.5 over 0.5 gives 0.5 + 0.5 * 0.5 = 0.75. With GL_SRC_ALPHA
    // there too it would be 0.25 + 0.25 = 0.5.
    if (blend == Shader::Blend::alpha)
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    // Here and for multiply, the factors GL_ZERO and GL_ONE leave the alpha of the target as it
    // was.
    if (blend == Shader::Blend::add) glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
    if (blend == Shader::Blend::multiply)
        glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
}
