// Components with a certain per-frame hook, in the order they were enabled.
#pragma once

#include "engine/scene/component.h"

class FrameList {
 public:
  void Add(std::uint64_t turn, Component& component) {
    auto place = entries_.end();
    while (place != entries_.begin() && std::prev(place)->turn > turn) --place;
    entries_.insert(place, {turn, &component});
  }
  void Remove(std::uint64_t turn) {
    const auto place = std::lower_bound(entries_.begin(), entries_.end(), turn,
                                        [](const Entry& entry, std::uint64_t t) { return entry.turn < t; });
    if (place == entries_.end() || place->turn != turn) return;
    place->component = nullptr;  // not erased, because Walk may be running
    hasGaps_ = true;
  }

  // Calls the function for each component. Components can be added and removed during the loop; new ones are
  // skipped.
  template <class Call>
  void Walk(Call call) {
    const std::size_t count = entries_.size();
    for (std::size_t i = 0; i < count; ++i) {
      // The components are scattered in memory. Fetching them in advance makes long lists faster.
      __builtin_prefetch(entries_[std::min(i + kFetchedAhead, count - 1)].component);
      if (Component* component = entries_[i].component) call(*component);
    }
    CloseGaps();
  }
  // Removes each component and then calls the function with it, including components added during the loop.
  template <class Call>
  void Empty(Call call) {
    for (std::size_t i = 0; i < entries_.size(); ++i) {
      if (Component* component = std::exchange(entries_[i].component, nullptr)) call(*component);
    }
    entries_.clear();
  }

 private:
  static constexpr std::size_t kFetchedAhead = 8;
  struct Entry {
    std::uint64_t turn;
    Component* component;
  };
  void CloseGaps() {
    if (hasGaps_) std::erase_if(entries_, [](const Entry& entry) { return !entry.component; });
    hasGaps_ = false;
  }
  std::vector<Entry> entries_;  // sorted by turn
  bool hasGaps_ = false;
};
