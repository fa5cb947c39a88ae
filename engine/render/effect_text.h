#pragma once

// Shader texts of the built-in screen effects, see ScreenPass.
namespace effectText {
extern const char* const corners;
extern const char* const head;
extern const char* const copy;
extern const char* const occlusion;  // 1: nothing near hides the sky
extern const char* const occlusionBlur;
extern const char* const occlusionApply;  // multiplies the picture
extern const char* const depthOfField;
extern const char* const bloomFirst;  // threshold and first downsampling
extern const char* const bloomDown;
extern const char* const bloomUp;
extern const char* const grade;
extern const char* const edges;  // anti-aliasing
}  // namespace effectText
