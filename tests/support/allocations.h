// Counts memory allocations.
#pragma once

long Allocations();  // since the program's start, by all threads

template <class F>
long AllocationsOf(F&& work) {
  const long before = Allocations();
  work();
  return Allocations() - before;
}
