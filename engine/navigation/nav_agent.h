// Walks its object along the navigation mesh to a goal.
#pragma once

#include "engine/navigation/nav_mesh.h"

class dtPathCorridor;

class NavAgent : public Component {
 public:
  NavAgent();
  ~NavAgent() override;

  float speed = 3.5f, acceleration = 8;  // metres per second (squared)
  float baseOffset = 0;                  // the object's height above the ground
  std::uint32_t areas = ~0u;             // where it may walk
  bool stopped = false;                  // counts at the next move; goal and path stay
  bool crossesLinks = true;              // by itself, after one whole frame at the link

  // Plans at once, also while stopped. A goal out of reach gives the path to the nearest point within reach.
  void SetDestination(Vec3 goal);
  bool OnMesh() const;
  bool HasPath() const;             // until it has stood at the path's end through one whole frame
  float RemainingDistance() const;  // along the path; infinite without one
  Vec3 Velocity() const { return velocity_; }

  // While it stands at a link or crosses it. Whoever takes the crossing over clears crossesLinks, moves the
  // object himself and calls FinishLink: until then the agent writes nothing and counts as on the mesh.
  std::optional<NavLink> Link() const { return link_; }
  void FinishLink();  // to its end, then on along the path

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  friend class NavAgents;  // moves them all, once a frame

  Vec3 velocity_{0};
  std::optional<NavLink> link_;
  std::unique_ptr<dtPathCorridor> corridor_;
};

void StartNavigation();  // agents move in Phase::Movement from now on
