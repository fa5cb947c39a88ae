#pragma once

// The programs behind the built-in screen effects, see ScreenPass.
namespace effectText {
extern const char* const corners;
extern const char* const head;
extern const char* const copy;
extern const char* const occlusion;  // how open each place is
extern const char* const occlusionBlur;
extern const char* const occlusionApply;  // over the light
extern const char* const depthOfField;    // blurs what is out of focus
extern const char* const bloomFirst;      // only what is bright
extern const char* const bloomDown;
extern const char* const bloomUp;
extern const char* const grade;
extern const char* const edges;  // anti-aliasing
}  // namespace effectText
