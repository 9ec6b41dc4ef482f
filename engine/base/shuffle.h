/*
 * Shuffles a list in place; the order is repeatable after Random::Seed.
 */
#pragma once

#include "engine/base/random.h"

template <class List>
void Shuffle(List& list) {
  for (std::size_t i = list.size(); i > 1; --i)
    std::swap(list[i - 1], list[static_cast<std::size_t>(Random::Shared().Below(0, static_cast<int>(i)))]);
}
