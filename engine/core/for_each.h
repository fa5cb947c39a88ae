#pragma once

// EACH(DO, a, b, c) writes DO(a), DO(b), DO(c), for lists of up to some 300 names.

#define EACH(DO, ...) __VA_OPT__(EACH_PASS(EACH_STEP(DO, __VA_ARGS__)))
#define EACH_STEP(DO, first, ...) DO(first) __VA_OPT__(, EACH_AGAIN EACH_PARENS(DO, __VA_ARGS__))
#define EACH_AGAIN() EACH_STEP
#define EACH_PARENS ()

#define EACH_PASS(...) EACH_PASS4(EACH_PASS4(EACH_PASS4(EACH_PASS4(__VA_ARGS__))))
#define EACH_PASS4(...) EACH_PASS3(EACH_PASS3(EACH_PASS3(EACH_PASS3(__VA_ARGS__))))
#define EACH_PASS3(...) EACH_PASS2(EACH_PASS2(EACH_PASS2(EACH_PASS2(__VA_ARGS__))))
#define EACH_PASS2(...) EACH_PASS1(EACH_PASS1(EACH_PASS1(EACH_PASS1(__VA_ARGS__))))
#define EACH_PASS1(...) __VA_ARGS__
