// Moves its object to a goal along the navigation mesh.
#pragma once

#include "engine/navigation/nav_mesh.h"

class dtPathCorridor;

class NavAgent : public Component {
 public:
  NavAgent();
  ~NavAgent() override;

  float speed = 3.5f, acceleration = 8;  // metres per second, and per second squared
  float baseOffset = 0;                  // height of the object's pivot above the ground
  std::uint32_t areas = ~0u;             // where it may walk: one bit for each area
  bool stopped = false;                  // takes effect at the next move; the goal and path are kept
  bool crossesLinks = true;              // automatically, after waiting at the link for one frame

  // Plans the path immediately, even while stopped. If the goal is out of reach, the path leads to the
  // nearest point that can be reached.
  void SetDestination(Vec3 goal);
  bool OnMesh() const;
  bool HasPath() const;             // true until the agent has been at the path's end for one whole frame
  float RemainingDistance() const;  // along the path; infinite without one
  Vec3 Velocity() const { return velocity_; }

  // Set while the agent waits at a link or crosses it. To cross it yourself, clear crossesLinks, move the
  // object, then call FinishLink. Until then, the agent doesn't move the object and counts as on the mesh.
  std::optional<NavLink> Link() const { return link_; }
  void FinishLink();  // moves the object to the link's end, and continues along the path

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  friend class NavAgents;  // moves all agents once per frame

  // The path ahead as a line of corners. It ends at the goal, or earlier if there are too many corners.
  struct Way {
    static constexpr int kMostCorners = 32;
    std::array<Vec3, kMostCorners> corners;
    int count = 0;
    float length = 0;               // to the end of the path
    float lengthToStop = 0;         // to the next link, or to the end if there is none
    std::uint32_t link = 0;         // the next link, or 0
    int stop = 0;                   // the corner where that link starts
    Vec3 At(float distance) const;  // the point at this distance, but never beyond the next link
  };

  Vec3 Ground() const;  // the point below the object
  dtNavMeshQuery* Query() const;
  void Settle(Vec3 ground);
  void FindPlace();  // updates place_ after a change of the corridor
  void TakeOutsideWrites();
  bool Plan(Vec3 goal);
  void FindWay();
  void MeasureWay();
  std::uint32_t LinkUnderfoot() const;

  void Move(float seconds);
  void Walk(float seconds);
  void MoveAlongWay(float length, Vec3 end);
  void MoveTo(Vec3 point);
  void ReachLink();
  void CrossLink(float seconds);
  void LeaveFinishedPath();
  Vec3 MakeWay(Vec3 direction) const;
  void WriteObject(Vec3 ground, Vec3 direction, float seconds);
  Quat TurnedTo(Vec3 direction, float most) const;

  std::unique_ptr<dtPathCorridor> corridor_;  // the polygons along the path
  Vec3 place_{0};                             // its position on the mesh
  Ref<NavMesh> mesh_;                         // the mesh on which it last searched for its position
  bool onMesh_ = false;                       // whether it found one
  Way way_;
  bool hasPath_ = false, stoodAtEnd_ = false;
  Vec3 goal_{0};  // for which the current path was planned
  float pace_ = 0;
  Vec3 velocity_{0};

  std::optional<NavLink> link_;
  std::uint32_t beforeLink_ = 0;  // the polygon from which it enters the link

  Vec3 seenPosition_{0};  // the object's pose after the agent's last update, to detect changes by other code
  Quat seenRotation_ = kNoTurn;
};

void StartNavigation();  // from now on, agents move in Phase::Movement
