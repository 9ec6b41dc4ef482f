// Measures the round-trip time to the service without entering its lobby.
#pragma once

#include "services/rooms/link.h"

class RegionMeasure {
 public:
  explicit RegionMeasure(const Clock& clock) : clock_(clock) {}

  void Start(std::unique_ptr<ClientLink> link);
  void Turn();  // once per frame
  bool Runs() const { return link_ != nullptr; }
  int Milliseconds() const { return milliseconds_; }  // the last result; 0 if there was no response

 private:
  void Ask();

  const Clock& clock_;
  std::unique_ptr<ClientLink> link_;
  double startedAt_ = 0;
  int asked_ = 0;
  int milliseconds_ = 0;
};
