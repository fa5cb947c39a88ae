#pragma once

// The programs behind the built-in screen effects, see ScreenPass.
namespace effectText {
extern const char* const head;
extern const char* const copy;
extern const char* const folds;  // how open each place is
extern const char* const foldsBlur;
extern const char* const foldsApply;  // over the light
extern const char* const distance;    // blurs what is out of focus
extern const char* const glowFirst;   // only what is bright
extern const char* const glowDown;
extern const char* const glowUp;
extern const char* const grade;
extern const char* const edges;  // anti-aliasing
}  // namespace effectText
