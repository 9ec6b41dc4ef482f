// Keeps the library's world in step with the scene. The simulation moves falling bodies; all others follow
// the scene.
#pragma once

#include "engine/physics/ball_joint.h"
#include "engine/physics/falling_world.h"
#include "engine/physics/layers.h"

class Simulation {
 public:
  static Simulation& Shared();

  void Enter(RigidBody& body);
  void Leave(RigidBody& body);
  void Enter(BallJoint& joint);
  void Leave(BallJoint& joint);
  void Forget(ColliderSpace::Entry& entry);  // call it when the collider is disabled
  void LookAt(Solid& solid, bool reshaped);  // call it when one of its colliders has moved or changed

  void Step(float seconds, std::vector<ColliderTouch>& touches);  // adds all touches of this step

  void ShowBetweenSteps();  // moves falling objects to where they must be drawn
  void ShowLastStep();      // moves them back
  static Vec3 DrawnPosition(const RigidBody& body);

 private:
  void SortBodies();      // creates a solid for each body that falls now, and removes it from the others
  void SortColliders();   // assigns each to the solid of its falling body, or to one of its own
  void FindNearGroups();  // finds groups that something falling could hit soon
  static bool Falls(const ColliderSpace::Entry& entry);
  static LayerMask StruckLayers();
  bool BuildIfOutdated(Solid& solid);
  bool BringInStill(Solid& solid);    // true if it has moved: the next step has to bring it to rest
  void BringInFalling(Solid& solid);  // copies poses, speeds and forces from the scene
  void BringOut();                    // copies the results to the scene

  Solid& AddSolid(RigidBody* body);
  void Discard(Solid& solid);
  void TakeApart(Solid& solid);  // removes it from the library's world until it is built again
  void WakeAround(const WorldShape& shape);

  static bool Pose(BallJoint& joint);
  void Link(BallJoint& joint);
  void Unlink(BallJoint& joint);

  FallingWorld world_;
  bool idle_ = true;  // nothing fell in the last step, so what has moved since then has no speed
  std::vector<RigidBody*> bodies_;
  std::vector<BallJoint*> joints_, newJoints_;  // newJoints_: their pose isn't known yet
  bool jointsDue_ = false;                      // one may have lost its link, or can be linked now
  std::vector<std::unique_ptr<Solid>> solids_;
  std::vector<Solid*> falling_, due_;  // due_: those that don't fall, but have changed
  std::uint64_t arrangement_ = 0;      // the colliders' Arrangement() when they were last sorted
  bool sorted_ = false;
  LayerMask struck_ = 0;                        // the layers that falling colliders can hit
  std::vector<std::pair<int, Solid*>> fallen_;  // moved by the last step; sorted by depth in the tree
};
