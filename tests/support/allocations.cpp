#include "tests/support/allocations.h"

#include <new>

namespace {

std::atomic<long> count{0};

void* Allocate(std::size_t size) {
  ++count;
  return std::malloc(size > 0 ? size : 1);
}

}

long Allocations() {
  return count;
}

// These replace the standard library's operators in all test programs that link this file.
void* operator new(std::size_t size) {
  if (void* memory = Allocate(size)) return memory;
  throw std::bad_alloc();
}
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
  return Allocate(size);
}
void operator delete(void* memory) noexcept {
  std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
  std::free(memory);
}
