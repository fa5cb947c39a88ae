#pragma once

/// How often this program has taken memory from the heap so far. A test that asks for it shows
/// that something happens without.
long allocationCount();
