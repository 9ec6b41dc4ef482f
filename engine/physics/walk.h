// One move of an upright capsule among the colliders around it.
#pragma once

#include "engine/physics/shape.h"

class Walk {
 public:
  struct Limits {
    float slope, step;  // degrees, metres
  };
  struct Obstacle {
    const WorldShape* shape;
    bool isWall;  // false for colliders of bodies
  };
  using Obstacles = std::vector<Obstacle>;

  Walk(const WorldShape& capsule, const Limits& limits, const Obstacles& around, bool standing);

  void LeaveOverlaps();
  void Advance(Vec3 displacement);

  bool Standing() const { return standing_; }
  Vec3 Offset() const { return offset_; }  // how far it has moved from its start
  // How much of the requested move was achieved, without what slopes, steps and pushes added.
  Vec3 Achieved() const { return achieved_; }

 private:
  struct Touch {
    SweepHit hit;
    const WorldShape* shape = nullptr;
  };

  enum class Ground { Found, None, NoHeadRoom };

  Vec3 WayOut(Vec3 normal) const;  // the direction in which to leave an overlap; zero: stay there
  void Stride(Vec3 displacement);
  void Rise(float height);
  void Fall(float depth);
  void GoAlong(Vec3 way);
  Ground FollowGround(float below);
  bool Steppable(const Touch& touch) const;  // ground to walk on, or an edge low enough to step onto
  bool Walkable(Vec3 normal) const { return normal.y >= leastUpright_; }

  Segment Here(float lift = 0) const { return {feet_ + offset_ + Vec3{0, lift, 0}, head_ + offset_}; }
  // The first touch for which `counts` returns true, if any.
  template <class Counts>
  std::optional<Touch> FirstTouch(const Segment& line, Vec3 direction, float length, Counts&& counts) const;

  const Obstacles& around_;
  const float radius_, step_, leastUpright_;
  Vec3 feet_, head_;  // the ends of the capsule's core at the start
  float lift_;        // how far it raises its feet while standing, to pass over steps
  bool standing_;
  Vec3 offset_{0}, achieved_{0};
};
