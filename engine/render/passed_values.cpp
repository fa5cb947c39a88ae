/*
 * Edits the source text of two shaders so that the vertex shader reads the fragment shader's plain
 * uniforms and object slots and hands each on in a flat varying with the prefix passed_.
 * Declarations and assignments are gathered in strings first and inserted at the end.
 */
#include "engine/render/passed_values.h"

#include <regex>
#include <set>
#include <sstream>

namespace {

using Found = std::sregex_iterator;

/// Every name in the text's plain uniforms: `uniform vec4 fogColour, fogPlaces;`
template <class Visit>
void forEachUniform(const std::string& text, Visit visit) {
    // A declaration with a `[` doesn't match, so array uniforms stay as they are.
    static const std::regex uniforms(R"(uniform (float|vec[234]) ([^;\[]+);)");
    for (Found one(text.begin(), text.end(), uniforms); one != Found(); ++one) {
        std::istringstream names((*one)[2]);
        for (std::string name; std::getline(names >> std::ws, name, ',');) visit((*one)[1], name);
    }
}

}  // namespace

void passValuesOn(std::string& vertex, std::string& fragment) {
    std::set<std::string> known;
    forEachUniform(vertex,
                   [&](const std::string&, const std::string& name) { known.insert(name); });

    std::string out, in, passing;
    const auto pass = [&](const std::string& type, const std::string& name,
                          const std::string& from) {
        out += "flat out " + type + " passed_" + name + ";\n";
        in += "flat in " + type + " passed_" + name + ";\n";
        passing += "    passed_" + name + " = " + from + ";\n";
    };
    forEachUniform(fragment, [&](const std::string& type, const std::string& name) {
        if (!known.contains(name)) out += "uniform " + type + ' ' + name + ";\n";
        pass(type, name, name);
        in += "#define " + name + " passed_" + name + '\n';
    });
    static const std::regex uniforms(R"(uniform (float|vec[234]) [^;\[]+;)");
    fragment = std::regex_replace(fragment, uniforms, "");

    // `objects[objectAt]` becomes passed_object, `objects[objectAt + 2]` becomes passed_object2.
    // The set keeps a slot that is read twice from being declared twice.
    static const std::regex slots(R"(objects\[objectAt(?: \+ (\d+))?\])");
    std::set<std::string> places;
    for (Found one(fragment.begin(), fragment.end(), slots); one != Found(); ++one)
        if (places.insert((*one)[1]).second) pass("vec4", "object" + (*one)[1].str(), one->str());
    fragment = std::regex_replace(fragment, slots, "passed_object$1");

    vertex.insert(vertex.rfind("void main()"), out);
    // The last brace has to be the one that closes main().
    vertex.insert(vertex.rfind('}'), passing);
    // 28 is the length of the searched line, which the fragment shader must contain.
    fragment.insert(fragment.find("precision highp usampler2D;\n") + 28, in);
}
