#pragma once
#include <string>
#include <unordered_map>

/// A pot that counts towards its group: when all of a group are smashed in time, a key opens.
class PotKey {
public:
    /// How many of each group are smashed; outlives the scenes.
    static inline std::unordered_map<std::string, int> smashList;

    static void ResetAll() { smashList.clear(); }
};
