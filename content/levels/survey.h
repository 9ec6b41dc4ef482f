// Examines how well a level suits a fight: views, cover, ceilings and ways out, for every half metre of
// ground that players can reach.
#pragma once

#include "engine/level/level.h"

class Survey {
 public:
  explicit Survey(const Level& level);  // the level must have been built just before

  struct View {
    Vec3 from{0}, to{0};  // ground positions of two players who can see each other
  };
  // Returns the longer views. Leaves out those from the place that has most of them: every map may have one
  // sniper's nest.
  std::vector<View> ViewsBeyond(float metres) const;

  std::vector<Vec3> WithoutCoverWithin(float metres) const;
  std::vector<Vec3> BelowCeilingsLowerThan(float metres) const;
  std::vector<Vec3> WithOneWayOut() const;  // areas with a single exit, which one player could block
  const std::vector<Vec3>& WithoutWayIn() const { return cutOff_; }
  std::vector<Vec3> Grid(float step) const;  // the examined ground, one place for each `step` metres

 private:
  struct Place {
    Vec3 at{0};
    std::vector<int> before;  // indices of the places that lead directly here
  };
  void FindPlaces(const Level& level);
  void Connect(int place, Vec3 side);
  void Connect(const LevelLink& link);
  int Nearest(Vec3 at) const;
  int Farthest(Vec3 from) const;  // returns the spawn point that is farthest away
  int CountWaysTo(int goal, Vec3 gate, std::vector<char>& seen) const;

  std::vector<Place> places_;
  // key: grid cell; value: the places in it, one per floor.
  std::map<std::pair<int, int>, std::vector<int>> columns_;
  std::vector<int> starts_;
  std::vector<Vec3> cutOff_;
};

class Collider;
bool IsSeenThrough(const Collider& collider);  // true also for things that can be destroyed
