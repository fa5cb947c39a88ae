#include "engine/core/looks.h"

// Hands every caller the same generator, made on first use.
Random& looks() {
    static Random shared;
    return shared;
}
