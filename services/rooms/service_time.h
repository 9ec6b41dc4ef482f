// Estimates the service's clock from the fastest of the last round trips.
#pragma once

class ServiceTime {
 public:
  std::uint32_t Asked(double now);  // returns the ping's number
  void Answered(std::uint32_t number, double serviceTime, double now);

  bool IsKnown() const { return !answers_.empty(); }
  double At(double now) const;  // seconds on the service's clock

 private:
  static constexpr std::size_t kRemembered = 10;
  struct Question {
    std::uint32_t number = 0;
    double askedAt = 0;
  };
  struct Answer {
    double roundTrip = 0, ahead = 0;  // how far the service's clock is ahead of ours
  };
  const Answer& Quickest() const;

  std::uint32_t nextNumber_ = 1;
  std::deque<Question> questions_;
  std::deque<Answer> answers_;
};
