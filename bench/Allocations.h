#pragma once

#include <cstdint>

/// How often memory was asked for since the program began.
int64_t allocations();
