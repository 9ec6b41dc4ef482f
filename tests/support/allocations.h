// Counts how often memory is asked for.
#pragma once

long Allocations();  // since the program's start, on all threads

template <class F>
long AllocationsOf(F&& work) {
  const long before = Allocations();
  work();
  return Allocations() - before;
}
