#pragma once
#include <string>

/// Rewrites a program so that the fragment shader reads uniforms and the block "Objects" as flat
/// varyings, which the vertex shader passes on.
///
/// For software rendering: llvmpipe loads each component of a uniform separately for every pixel,
/// while flat varyings cost nothing.
void passValuesOn(std::string& vertex, std::string& fragment);
