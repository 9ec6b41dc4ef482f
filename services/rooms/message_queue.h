// Received messages, in order of arrival. When the queue is full, the oldest streams are dropped first.
#pragma once

#include "services/rooms/link.h"

class MessageQueue {
 public:
  explicit MessageQueue(std::size_t mostBytes) : mostBytes_(mostBytes) {}

  // Returns false if there isn't enough space even without any streams.
  bool Push(Delivery delivery, std::span<const std::byte> message, double time) {
    bytes_ += message.size();
    while (bytes_ > mostBytes_ && !streams_.empty()) bytes_ -= Take(streams_).message.size();
    if (bytes_ > mostBytes_) return bytes_ -= message.size(), false;
    auto& queue = delivery == Delivery::Newest ? streams_ : others_;
    queue.push_back({next_++, {{message.begin(), message.end()}, time}});
    return true;
  }
  std::optional<ClientLink::Arrived> Pop() {
    if (streams_.empty() && others_.empty()) return {};
    const bool isStream =
        others_.empty() || (!streams_.empty() && streams_.front().place < others_.front().place);
    ClientLink::Arrived first = Take(isStream ? streams_ : others_);
    bytes_ -= first.message.size();
    return first;
  }

 private:
  struct Item {
    std::uint64_t place = 0;
    ClientLink::Arrived arrived;
  };
  static ClientLink::Arrived Take(std::deque<Item>& queue) {
    ClientLink::Arrived first = std::move(queue.front().arrived);
    queue.pop_front();
    return first;
  }

  const std::size_t mostBytes_;
  std::size_t bytes_ = 0;
  std::uint64_t next_ = 0;
  std::deque<Item> streams_, others_;
};
