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

  // The way ahead as a line of corners. It ends at the goal or at the last corner that fits in.
  struct Way {
    static constexpr int kMostCorners = 32;
    std::array<Vec3, kMostCorners> corners;
    int count = 0;
    float length = 0;               // to the end of the path
    float lengthToStop = 0;         // to the next link or the end
    std::uint32_t link = 0;         // the link at which it stops, if any
    int stop = 0;                   // the corner at which that link starts
    Vec3 At(float distance) const;  // never beyond the stop
  };

  Vec3 Ground() const;  // below the object
  dtNavMeshQuery* Query() const;
  void Settle(Vec3 ground);
  void FindPlace();  // after each change of the corridor's
  void TakeOutsideWrites();
  bool Plan(Vec3 goal);
  void FindWay();
  void MeasureWay();
  std::uint32_t LinkUnderfoot() const;

  void Move(float seconds);
  void Walk(float seconds);
  void MoveAlongWay(float length, Vec3 end);
  void ReachLink();
  void CrossLink(float seconds);
  void LeaveFinishedPath();
  Vec3 MakeWay(Vec3 direction) const;
  void WriteObject(Vec3 ground, Vec3 direction, float seconds);
  Quat TurnedTo(Vec3 direction, float most) const;

  std::unique_ptr<dtPathCorridor> corridor_;  // the polygons ahead
  Vec3 place_{0};                             // on the mesh
  Ref<NavMesh> mesh_;                         // on which it has looked for its place
  bool onMesh_ = false;                       // and found it
  Way way_;
  bool hasPath_ = false, stoodAtEnd_ = false;
  Vec3 goal_{0};  // for which the path was planned
  float pace_ = 0;
  Vec3 velocity_{0};

  std::optional<NavLink> link_;
  std::uint32_t beforeLink_ = 0;  // the polygon from which it leaves

  Vec3 seenPosition_{0};  // the object's pose after the agent's last look, to notice what others write
  Quat seenRotation_ = kNoTurn;
};

void StartNavigation();  // agents move in Phase::Movement from now on
