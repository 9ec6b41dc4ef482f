/*
 * Matches answered pings to their questions and stores how far the clocks differ; At applies the
 * difference from the quickest answer, which leaves the least room for error.
 */
#include "services/rooms/service_time.h"

std::uint32_t ServiceTime::Asked(double now) {
  if (questions_.size() == kRemembered) questions_.pop_front();
  questions_.push_back({nextNumber_, now});
  return nextNumber_++;
}

void ServiceTime::Answered(std::uint32_t number, double serviceTime, double now) {
  const auto question = std::find_if(questions_.begin(), questions_.end(),
                                     [&](const Question& one) { return one.number == number; });
  if (question == questions_.end()) return;
  const double roundTrip = std::max(0.0, now - question->askedAt);
  questions_.erase(question);
  if (answers_.size() == kRemembered) answers_.pop_front();
  // Takes the answer to be made halfway: asked at 100, answered at 100.2 with 500 gives 500 + 0.1
  // - 100.2 = 399.9 ahead.
  answers_.push_back({roundTrip, serviceTime + roundTrip / 2 - now});
}

double ServiceTime::At(double now) const {
  return IsKnown() ? now + Quickest().ahead : now;
}

const ServiceTime::Answer& ServiceTime::Quickest() const {
  return *std::min_element(answers_.begin(), answers_.end(),
                           [](const Answer& a, const Answer& b) { return a.roundTrip < b.roundTrip; });
}
