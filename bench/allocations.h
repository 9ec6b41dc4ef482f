// Counts all allocations of a benchmark. Include it once per program.
#pragma once

#include <new>

inline std::int64_t allocations = 0;

// If these were inlined, the compiler would report a mismatch between new and free.
[[gnu::noinline]] void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
  std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept {
  std::free(memory);
}
