/*
 * Lets C++ make Java objects, call them, read their fields and be called back by them, through the
 * static methods of one Java class, veilgate.Bridge. An operation opens a Visit, which starts the
 * machine if need be, makes the thread known to Java and frees the local references at its end;
 * what shall last becomes a global reference inside an Object. Calls the other way arrive in
 * called(), which finds the listener by the number that addEar() gave it. What Java throws during
 * a bridge call becomes a java::Exception in check().
 */
#include "engine/java/java.h"

#include <jni.h>

#include <charconv>
#include <mutex>
#include <shared_mutex>
#include <unordered_map>

#include "engine/core/assets.h"
#include "engine/core/log.h"

// JNI only reaches the static methods of veilgate/Bridge.java; these do the rest by reflection.

namespace java {
namespace {

// Held by start() and addLibrary() while they work on the three below. Once start() has succeeded,
// machine and bridge stay as they are, so they are read without it.
std::mutex starting;
std::string classPath;
JavaVM* machine = nullptr;
jclass bridge = nullptr;

/// Of the thread that asks. One that is new to Java stays known there until it ends.
JNIEnv* environment() {
    void* found = nullptr;
    // Java's own threads and those attached earlier end here, so they are never detached by Leave.
    if (machine->GetEnv(&found, JNI_VERSION_1_6) == JNI_OK) return static_cast<JNIEnv*>(found);
    struct Leave {
        ~Leave() { machine->DetachCurrentThread(); }
    };
    // As a daemon, since Java does not wait for such threads when it shuts down.
    if (machine->AttachCurrentThreadAsDaemon(&found, nullptr) != JNI_OK)
        throw Exception("Java takes in no more threads");
    // Made only on threads that were attached here, when they first pass this line; its destructor
    // detaches them as they end.
    static thread_local Leave whenTheThreadEnds;
    return static_cast<JNIEnv*>(found);
}

// --- Who listens to Java

struct Ear {
    Object::Listener listener;
    Object::Calls calls;
};

// Two locks with different spans: guard is held briefly, for the map and the counter, while inUse
// is held shared for as long as a listener runs. So listeners may run side by side, and one may
// itself call implement().
struct Ears {
    std::mutex guard;
    std::unordered_map<jlong, std::shared_ptr<const Ear>> all;
    jlong last = 0;
    std::shared_mutex inUse;
    bool closed = false;
};

/// Never destroyed: Java's threads go on while the program ends.
Ears& ears() {
    static Ears& all = *new Ears;
    return all;
}

/// The program ends: waits for who is listening, and then nobody listens any more.
struct CloseEars {
    ~CloseEars() {
        // Exclusive, so it is granted only when no call is inside called(). Calls that come later
        // see closed and return.
        const std::lock_guard lock(ears().inUse);
        ears().closed = true;
    }
};

jlong addEar(Object::Calls calls, Object::Listener listener) {
    const std::lock_guard lock(ears().guard);
    ears().all[++ears().last] = std::make_shared<const Ear>(Ear{std::move(listener), calls});
    return ears().last;
}

std::shared_ptr<const Ear> findEar(jlong id) {
    const std::lock_guard lock(ears().guard);
    const auto found = ears().all.find(id);
    if (found == ears().all.end()) return nullptr;
    const auto ear = found->second;
    // Removed under the same lock that found it, so two threads can't both get an ear meant for
    // one call. The shared pointer keeps it alive while it listens.
    if (ear->calls == Object::Calls::one) ears().all.erase(found);
    return ear;
}

void called(JNIEnv* from, jclass, jlong listener, jstring method, jobjectArray arguments);

// --- The machine

void startMachine() {
    jsize running = 0;  // a phone's app already runs in one
    if (JNI_GetCreatedJavaVMs(&machine, 1, &running) == JNI_OK && running > 0) return;
    std::string words[] = {
        "-Djava.class.path=" + (assets::programFolder() / "java/bridge.jar").string() + classPath,
        "-Xrs",              // the signals that end the game stay the game's
        "-XX:-UsePerfData",  // would leave a file behind
    };
    // These point into words, which must live until the machine has been created.
    JavaVMOption options[std::size(words)];
    for (std::size_t i = 0; i < std::size(words); ++i) options[i] = {words[i].data(), nullptr};
    JavaVMInitArgs arguments{JNI_VERSION_1_6, jint(std::size(words)), options, JNI_FALSE};
    void* made = nullptr;
    if (JNI_CreateJavaVM(&machine, &made, &arguments) == JNI_OK) return;
    // start() goes by this pointer, so the next use tries again.
    machine = nullptr;
    throw Exception("no Java machine could be started");
}

void start() {
    const std::lock_guard lock(starting);
    // Set last, as the sign that everything before it worked. After a failure the next call tries
    // again with the machine that is already there.
    if (bridge) return;
    if (!machine) startMachine();
    JNIEnv* java = environment();
    const jclass found = java->FindClass("veilgate/Bridge");
    // The signature must agree with the parameters of called() behind the first two: a long, a
    // String and an array of Object.
    JNINativeMethod native{const_cast<char*>("called"),
                           const_cast<char*>("(JLjava/lang/String;[Ljava/lang/Object;)V"),
                           reinterpret_cast<void*>(called)};
    if (!found || java->RegisterNatives(found, &native, 1) != JNI_OK) {
        // With an exception pending, hardly any JNI function may be called on this thread.
        java->ExceptionClear();
        throw Exception("the game's own Java class, veilgate.Bridge, is missing");
    }
    // FindClass() gives a local reference, which is good for this thread only; the global one
    // serves all threads.
    bridge = static_cast<jclass>(java->NewGlobalRef(found));
    // Made here, so that a program that never got Java running has nothing to wait for at its end.
    static CloseEars atTheEnd;
}

}  // namespace

/// One way into Java and back. What Java hands over goes with it, but for what is kept.
class Visit {
public:
    // The comma makes start() come first: environment() needs the machine.
    Visit() : Visit((start(), environment())) {}
    // A thread of C++ does not return to Java, which would free its local references, so the frame
    // does it. 16 is the room asked for in advance, not a limit.
    explicit Visit(JNIEnv* java) : java(java) { java->PushLocalFrame(16); }
    ~Visit() { java->PopLocalFrame(nullptr); }
    Visit(const Visit&) = delete;

    /// A static method of the bridge, which answers with an object.
    template <class... Arguments>
    jobject call(const char* method, const char* signature, Arguments... arguments) {
        // An unknown name or signature leaves an exception pending, which must be taken away by
        // check() before the next call.
        const jmethodID id = java->GetStaticMethodID(bridge, method, signature);
        check();
        const jobject answer = java->CallStaticObjectMethod(bridge, id, arguments...);
        check();
        return answer;
    }

    // Only lent: the Object must live as long as the result is used. An empty Object gives null.
    static jobject toJava(const Object& object) {
        return static_cast<jobject>(object.reference.get());
    }
    // Must be called before the visit ends, as the local reference goes with it. The last copy may
    // die on any thread, so the deleter asks for the environment anew instead of using this one.
    Object keep(jobject object) {
        if (!object) return {};
        return Object(std::shared_ptr<void>(java->NewGlobalRef(object), [](void* reference) {
            environment()->DeleteGlobalRef(static_cast<jobject>(reference));
        }));
    }

    // NewStringUTF() reads Java's modified UTF-8 up to the first zero, which does for the names of
    // classes and methods. Texts travel as bytes instead.
    jstring name(const std::string& name) { return java->NewStringUTF(name.c_str()); }
    jbyteArray toBytes(std::string_view text) {
        const jbyteArray bytes = java->NewByteArray(jsize(text.size()));
        check();
        java->SetByteArrayRegion(bytes, 0, jsize(text.size()),
                                 reinterpret_cast<const jbyte*>(text.data()));
        return bytes;
    }
    std::string textOf(jobject object) {
        const auto bytes = static_cast<jbyteArray>(call("text", "(Ljava/lang/Object;)[B", object));
        std::string text(std::size_t(java->GetArrayLength(bytes)), ' ');
        java->GetByteArrayRegion(bytes, 0, jsize(text.size()),
                                 reinterpret_cast<jbyte*>(text.data()));
        return text;
    }

    jobjectArray toArray(const char* elementClass, const std::vector<Object>& elements) {
        const jobjectArray array =
            java->NewObjectArray(jsize(elements.size()), java->FindClass(elementClass), nullptr);
        check();
        for (std::size_t i = 0; i < elements.size(); ++i)
            java->SetObjectArrayElement(array, jsize(i), toJava(elements[i]));
        return array;
    }
    // Each element gets a global reference, so a listener may keep what it was given.
    std::vector<Object> elementsOf(jobjectArray array) {
        std::vector<Object> elements(std::size_t(java->GetArrayLength(array)));
        for (std::size_t i = 0; i < elements.size(); ++i)
            elements[i] = keep(java->GetObjectArrayElement(array, jsize(i)));
        return elements;
    }

private:
    void check() {
        const jthrowable thrown = java->ExceptionOccurred();
        if (!thrown) return;
        // Cleared first, because textOf() calls Java again to get the message.
        java->ExceptionClear();
        throw Exception(textOf(thrown));
    }

    JNIEnv* java;
};

namespace {

/// From any of Java's threads. Nothing that is thrown may leave: Java could not go on.
void called(JNIEnv* from, jclass, jlong id, jstring method, jobjectArray arguments) {
    // Held until the listener has returned, which is what CloseEars waits for.
    const std::shared_lock lock(ears().inUse);
    if (ears().closed) return;
    try {
        Visit visit(from);
        const auto ear = findEar(id);
        // A number whose single call is used up finds no ear, and the call is passed over.
        if (ear) ear->listener(visit.textOf(method), visit.elementsOf(arguments));
    } catch (const std::exception& failure) {
        logError("A call from Java failed: ", failure.what());
    }
}

}  // namespace

bool isAvailable() { return true; }

bool addLibrary(const std::filesystem::path& library) {
    const std::lock_guard lock(starting);
    const std::string entry = ":" + library.string();
    if (classPath.find(entry) != classPath.npos) return true;
    std::error_code ignored;
    // The class path is only read when the machine starts, so nothing new can be added afterwards.
    // What was added before still answers true above.
    if (machine || !std::filesystem::exists(library, ignored)) return false;
    classPath += entry;
    return true;
}

// --- Objects

Object Object::make(const std::string& className) {
    Visit visit;
    return visit.keep(
        visit.call("make", "(Ljava/lang/String;)Ljava/lang/Object;", visit.name(className)));
}

Object Object::staticField(const std::string& className, const std::string& name) {
    Visit visit;
    return visit.keep(visit.call("staticField",
                                 "(Ljava/lang/String;Ljava/lang/String;)Ljava/lang/Object;",
                                 visit.name(className), visit.name(name)));
}

// The listener stays on this side; Java gets only its number, as a long, and hands it back with
// each call.
Object Object::implement(const std::string& interfaceName, Calls calls, Listener listener) {
    Visit visit;
    return visit.keep(visit.call("implement", "(Ljava/lang/String;J)Ljava/lang/Object;",
                                 visit.name(interfaceName), addEar(calls, std::move(listener))));
}

Object Object::callWith(const std::string& method, const std::vector<Object>& arguments) const {
    // Asked before the visit, so that the message can name the method.
    if (!reference) throw Exception(method + " was called on null");
    Visit visit;
    return visit.keep(visit.call(
        "call", "(Ljava/lang/Object;Ljava/lang/String;[Ljava/lang/Object;)Ljava/lang/Object;",
        visit.toJava(*this), visit.name(method), visit.toArray("java/lang/Object", arguments)));
}

Object Object::field(const std::string& name) const {
    if (!reference) throw Exception("the field " + name + " was read from null");
    Visit visit;
    return visit.keep(visit.call("field",
                                 "(Ljava/lang/Object;Ljava/lang/String;)Ljava/lang/Object;",
                                 visit.toJava(*this), visit.name(name)));
}

// --- Values

Object Object::fromBool(bool value) {
    Visit visit;
    return visit.keep(visit.call("of", "(Z)Ljava/lang/Object;", jboolean(value)));
}
Object::Object(std::int32_t value) {
    Visit visit;
    *this = visit.keep(visit.call("of", "(I)Ljava/lang/Object;", jint(value)));
}
Object::Object(std::int64_t value) {
    Visit visit;
    *this = visit.keep(visit.call("of", "(J)Ljava/lang/Object;", jlong(value)));
}
Object::Object(std::string_view text) {
    Visit visit;
    *this = visit.keep(visit.call("of", "([B)Ljava/lang/Object;", visit.toBytes(text)));
}
// Each text first becomes an Object of its own, and the array is filled from these.
Object::Object(const std::vector<std::string>& texts) {
    Visit visit;
    *this = visit.keep(visit.toArray("java/lang/String", {texts.begin(), texts.end()}));
}

std::optional<std::string> Object::text() const {
    if (!reference) return std::nullopt;
    // The temporary visit lasts until the text has been copied out.
    return Visit().textOf(Visit::toJava(*this));
}
// Goes by the object's text, the whole of which must be a decimal integer: "12" gives 12, while
// "12.5" stops at the point and throws. Null is read as "null" and throws, too.
std::int64_t Object::number() const {
    const std::string digits = text().value_or("null");
    const char* end = digits.data() + digits.size();
    std::int64_t value = 0;
    const auto [stop, error] = std::from_chars(digits.data(), end, value);
    if (error != std::errc() || stop != end) throw Exception("\"" + digits + "\" is no number");
    return value;
}
// Null has no text and so counts as false, without an exception.
bool Object::isTrue() const { return text() == "true"; }

}  // namespace java
