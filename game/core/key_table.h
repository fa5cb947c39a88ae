#pragma once
#include <cstddef>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

/// Values by name that keep the order in which their names were first added. Names never leave
/// one by one.
template <class T>
class KeyTable {
public:
    /// None when the name was never added.
    const T* find(std::string_view name) const {
        const auto place = places.find(name);
        return place == places.end() ? nullptr : &entries[place->second].second;
    }
    /// Adds the name when it is new.
    T& operator[](std::string_view name) {
        const auto place = places.find(name);
        if (place != places.end()) return entries[place->second].second;
        places.emplace(name, entries.size());
        return entries.emplace_back(name, T{}).second;
    }
    void clear() {
        entries.clear();
        places.clear();
    }

    std::size_t size() const { return entries.size(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

private:
    struct Hash {
        using is_transparent = void;
        std::size_t operator()(std::string_view name) const {
            return std::hash<std::string_view>{}(name);
        }
    };
    std::vector<std::pair<std::string, T>> entries;
    std::unordered_map<std::string, std::size_t, Hash, std::equal_to<>> places;
};
