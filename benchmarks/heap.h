// Counts the memory that a benchmark holds.
#pragma once

namespace Heap {

inline constinit thread_local int64_t current = 0, peak = 0;  // bytes that this thread took with new
inline constinit thread_local int64_t calls = 0;              // how often it asked

}  // namespace Heap
