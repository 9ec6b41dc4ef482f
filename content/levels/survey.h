// How it is to fight on a level, seen from each half metre on which one can stand.
#pragma once

#include "engine/level/level.h"

class Survey {
 public:
  explicit Survey(const Level& level);  // which was built just now

  struct View {
    Vec3 from{0}, to{0};  // on the ground, below the eyes of two who see each other
  };
  // Apart from those of the place that has most of them: the snipers' nest.
  std::vector<View> ViewsBeyond(float metres) const;

  std::vector<Vec3> WithoutCoverWithin(float metres) const;
  std::vector<Vec3> BelowCeilingsLowerThan(float metres) const;
  std::vector<Vec3> WithOneWayOut() const;  // whoever stands in that one closes it
  const std::vector<Vec3>& WithoutWayIn() const { return cutOff_; }

 private:
  struct Place {
    Vec3 at{0};
    std::vector<int> before;  // the places from which one comes here
  };
  void FindPlaces(const Level& level);
  void Connect(int place, Vec3 side);
  void Connect(const LevelLink& link);
  int Nearest(Vec3 at) const;
  int Farthest(Vec3 from) const;  // of those where players come into play
  int CountWaysTo(int goal, Vec3 gate, std::vector<char>& seen) const;
  std::vector<Vec3> Grid(float step) const;

  std::vector<Place> places_;
  std::map<std::pair<int, int>, std::vector<int>> columns_;  // places above each other
  std::vector<int> starts_;
  std::vector<Vec3> cutOff_;
};

class Collider;
bool IsSeenThrough(const Collider& collider);  // or soon gone
