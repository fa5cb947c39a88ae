#pragma once
#include <concepts>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// Java code in this program, by names alone. On a phone it is the app's; elsewhere a Java machine
/// is started on first use, one for the whole run. All of it may be used on any thread.
namespace java {

/// False in a build without a Java development kit: then everything below throws.
bool isAvailable();

/// Adds a library, a jar or a folder of classes, before anything else is used. False when it is
/// missing or comes too late.
bool addLibrary(const std::filesystem::path& library);

/// What Java code has thrown, or that it lacks what was named.
class Exception : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// A Java object, or null. Values of C++ turn into the objects that Java has for them.
class Object {
public:
    Object() = default;
    Object(std::same_as<bool> auto value) : Object(fromBool(value)) {}
    Object(std::int32_t value);
    Object(std::int64_t value);
    Object(const char* text) : Object(std::string_view(text)) {}
    Object(const std::string& text) : Object(std::string_view(text)) {}
    Object(std::string_view text);
    Object(const std::optional<std::string>& text) : Object(text ? Object(*text) : Object()) {}
    Object(const std::vector<std::string>& texts);  // String[]

    /// Made by its constructor without arguments.
    static Object make(const std::string& className);
    static Object staticField(const std::string& className, const std::string& name);

    using Listener = std::function<void(const std::string& method, const std::vector<Object>&)>;
    enum class Calls { one, many };
    /// An object whose class implements this Java interface: its calls reach the listener, on
    /// whatever thread they are made. What the listener throws is one line in the log.
    static Object implement(const std::string& interfaceName, Calls calls, Listener listener);

    explicit operator bool() const { return bool(reference); }

    template <class... Arguments>
    Object call(const std::string& method, const Arguments&... arguments) const {
        return callWith(method, {Object(arguments)...});
    }
    Object field(const std::string& name) const;

    // The value of the object that stands for it.
    bool isTrue() const;
    std::int64_t number() const;
    std::optional<std::string> text() const;  // none for null

private:
    friend class Visit;
    explicit Object(std::shared_ptr<void> reference) : reference(std::move(reference)) {}
    static Object fromBool(bool value);
    Object callWith(const std::string& method, const std::vector<Object>& arguments) const;

    std::shared_ptr<void> reference;
};

}  // namespace java
