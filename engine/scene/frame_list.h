// Components with one per-frame hook, in the order in which they were enabled.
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
    place->component = nullptr;  // the list may be being walked
    hasGaps_ = true;
  }

  // Components may come and go meanwhile; newcomers wait for the next walk.
  template <class Call>
  void Walk(Call call) {
    const std::size_t count = entries_.size();
    for (std::size_t i = 0; i < count; ++i) {
      // The components lie scattered in memory: a long list waits less when they are fetched ahead.
      __builtin_prefetch(entries_[std::min(i + kFetchedAhead, count - 1)].component);
      if (Component* component = entries_[i].component) call(*component);
    }
    CloseGaps();
  }
  // Takes the components out one by one, newcomers too.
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
  std::vector<Entry> entries_;  // by turn
  bool hasGaps_ = false;
};
