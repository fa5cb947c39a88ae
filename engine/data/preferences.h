#pragma once
#include <string>
#include <string_view>

/// Small values by name that outlive the game, in one file of the data folder. Every change is on
/// the disk when the call returns.
namespace preferences {

bool has(std::string_view name);
int getInt(std::string_view name, int fallback = 0);
float getFloat(std::string_view name, float fallback = 0);
std::string getText(std::string_view name, std::string_view fallback = {});

void set(std::string_view name, int value);
void set(std::string_view name, float value);
void set(std::string_view name, std::string_view value);
void remove(std::string_view name);

}  // namespace preferences
