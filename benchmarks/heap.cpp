/*
 * Makes the global new and delete keep the calling thread's counters in Heap, by the usable size
 * that both can read from a block.
 */
#include "benchmarks/heap.h"

#include <malloc.h>

void* operator new(size_t size) {
  void* memory = std::malloc(size);
  if (!memory) throw std::bad_alloc();
  Heap::current += static_cast<int64_t>(malloc_usable_size(memory));
  ++Heap::calls;
  Heap::peak = std::max(Heap::peak, Heap::current);
  return memory;
}

void operator delete(void* memory) noexcept {
  // Must come before the free, after which the block can't be asked for its size.
  Heap::current -= static_cast<int64_t>(malloc_usable_size(memory));
  std::free(memory);
}

void operator delete(void* memory, size_t) noexcept { operator delete(memory); }
