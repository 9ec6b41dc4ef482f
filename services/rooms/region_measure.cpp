/*
 * Pings once the link opens, answers each message with another ping until four are out, then takes
 * the link's estimate from the next message. Dropping the link ends the measurement, with or
 * without a result.
 */
#include "services/rooms/region_measure.h"

#include "services/rooms/messages.h"

namespace {

constexpr int kQuestions = 4;       // each improves the link's own estimate
constexpr double kLongestWait = 3;  // seconds

}

void RegionMeasure::Start(std::unique_ptr<ClientLink> link) {
  link_ = std::move(link);
  startedAt_ = clock_.RealSeconds();
  asked_ = 0;
  milliseconds_ = 0;
}

void RegionMeasure::Turn() {
  if (!link_) return;
  if (asked_ == 0 && link_->GetState() == ClientLink::State::Open) Ask();
  while (link_->Next()) {
    if (asked_ < kQuestions) {
      Ask();
      continue;
    }
    // Even an immediate response counts as 1, because 0 means no response.
    milliseconds_ = std::max(1, link_->RoundTrip());
    return link_.reset();
  }
  const bool isOver = clock_.RealSeconds() - startedAt_ >= kLongestWait;
  if (isOver || link_->GetState() == ClientLink::State::Closed) link_.reset();
}

void RegionMeasure::Ask() {
  ++asked_;
  link_->Send(Delivery::Reliable, wire::Write(wire::Ping{static_cast<std::uint32_t>(asked_)}));
}
