// How far away the service is, asked without connecting.
#pragma once

#include "services/rooms/link.h"

class RegionMeasure {
 public:
  explicit RegionMeasure(const Clock& clock) : clock_(clock) {}

  void Start(std::unique_ptr<ClientLink> link);
  void Turn();  // once a frame
  bool Runs() const { return link_ != nullptr; }
  int Milliseconds() const { return milliseconds_; }  // of the last measurement; 0: no answer

 private:
  void Ask();

  const Clock& clock_;
  std::unique_ptr<ClientLink> link_;
  double startedAt_ = 0;
  int asked_ = 0;
  int milliseconds_ = 0;
};
