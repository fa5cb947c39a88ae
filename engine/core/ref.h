#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <type_traits>

/// The base of everything that a Ref can point at. Gives each living thing a slot whose
/// generation number changes when the thing is gone, so that old references can tell.
class Tracked {
public:
    Tracked(const Tracked&) = delete;
    Tracked& operator=(const Tracked&) = delete;
    /// "Room/Gate (Door)": for log lines.
    virtual std::string path() const { return "(no path)"; }

protected:
    Tracked();
    virtual ~Tracked();

private:
    template <class T>
    friend class Ref;

    static constexpr std::uint32_t slotCount = 1u << 22;
    static std::uint32_t generations[slotCount];

    std::uint32_t slot;
};

[[noreturn]] void followedEmptyReference();

/// A checked handle. It tests as none once its object or component is gone, wherever it is kept:
/// in fields, statics, lists or as a key of a table. Copying it is as cheap as copying a pointer,
/// and the type may still be incomplete where it is declared. Following an empty one throws,
/// which ends the hook that did it and leaves a line in the log.
template <class T>
class Ref {
public:
    constexpr Ref() = default;
    constexpr Ref(std::nullptr_t) {}
    Ref(T* thing) : pointer(thing) {
        if (!thing) return;
        slot = static_cast<const Tracked*>(thing)->slot;
        generation = Tracked::generations[slot];
    }
    template <class Derived>
    requires(!std::is_same_v<Derived, T> && std::is_convertible_v<Derived*, T*>)
        Ref(const Ref<Derived>& other)
        : Ref(static_cast<T*>(other.get())) {}

    /// The thing, or nullptr when it is gone.
    T* get() const { return Tracked::generations[slot] == generation ? pointer : nullptr; }
    explicit operator bool() const { return get() != nullptr; }
    T* operator->() const {
        T* thing = get();
        if (!thing) [[unlikely]]
            followedEmptyReference();
        return thing;
    }
    T& operator*() const { return *operator->(); }

    friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

    /// For scene data, which knows by name what a thing is: `thing` must be a T, and T must have
    /// Tracked as its first base (every object and component has).
    static Ref known(Tracked* thing) {
        Ref ref;
        if (!thing) return ref;
        ref.pointer = reinterpret_cast<T*>(thing);
        ref.slot = thing->slot;
        ref.generation = Tracked::generations[ref.slot];
        return ref;
    }

    /// Stays the same after the thing is gone, so a table keyed by references keeps working.
    std::uint64_t key() const { return std::uint64_t(generation) << 32 | slot; }

private:
    T* pointer = nullptr;
    std::uint32_t slot = 0;
    std::uint32_t generation = 0;
};

/// Orders and hashes references by identity, also after their things are gone.
struct RefKey {
    template <class T>
    std::size_t operator()(const Ref<T>& ref) const {
        return std::hash<std::uint64_t>{}(ref.key());
    }
    template <class T>
    bool operator()(const Ref<T>& a, const Ref<T>& b) const {
        return a.key() == b.key();
    }
};
