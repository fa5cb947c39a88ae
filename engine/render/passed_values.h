#pragma once
#include <string>

/// Changes the texts of a program so that the corners of each triangle pass on what all its pixels
/// read: uniforms, and what the block "Objects" says about the object.
///
/// For machines without a graphics card. There a pixel reads each number of a uniform by itself,
/// which takes longer than to count with it.
void passValuesOn(std::string& vertex, std::string& fragment);
