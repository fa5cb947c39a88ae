/*
 * Gives the functions that java.h only declares a body that needs no Java: isAvailable() and
 * addLibrary() answer false and the others throw, so callers link unchanged and can ask first.
 */
#include "engine/java/java.h"

// In place of java.cpp in a build without a Java development kit.

namespace java {
namespace {
// Being noreturn, it lets the functions below promise a result without a return statement.
[[noreturn]] void fail() { throw Exception("this build of the game can't run Java code"); }
}  // namespace

bool isAvailable() { return false; }
bool addLibrary(const std::filesystem::path&) { return false; }

Object::Object(std::int32_t) { fail(); }
Object::Object(std::int64_t) { fail(); }
Object::Object(std::string_view) { fail(); }
Object::Object(const std::vector<std::string>&) { fail(); }
Object Object::fromBool(bool) { fail(); }
Object Object::make(const std::string&) { fail(); }
Object Object::staticField(const std::string&, const std::string&) { fail(); }
Object Object::implement(const std::string&, Calls, Listener) { fail(); }
Object Object::callWith(const std::string&, const std::vector<Object>&) const { fail(); }
Object Object::field(const std::string&) const { fail(); }
std::optional<std::string> Object::text() const { fail(); }
std::int64_t Object::number() const { fail(); }
bool Object::isTrue() const { fail(); }

}  // namespace java
