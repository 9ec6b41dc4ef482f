// Keeps the library's world in step with the scene: bodies fall there, everything else is moved there by the
// scene.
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
  void Forget(ColliderSpace::Entry& entry);  // the collider is being switched off
  void LookAt(Solid& solid, bool reshaped);  // one of its colliders has moved or changed

  void Step(float seconds, std::vector<ColliderTouch>& touches);  // adds what touches in this step

 private:
  void SortBodies();      // those that fall now get a solid, those that don't lose it
  void SortColliders();   // each joins the solid of its falling body or gets one of its own
  void FindNearGroups();  // those that something falling could strike soon
  static bool Falls(const ColliderSpace::Entry& entry);
  static LayerMask StruckLayers();
  bool BuildIfOutdated(Solid& solid);
  bool BringInStill(Solid& solid);    // true: it moves, and has to be laid to rest after that
  void BringInFalling(Solid& solid);  // poses, speeds and forces from the scene
  void BringOut();                    // and back to it

  Solid& AddSolid(RigidBody* body);
  void Discard(Solid& solid);
  void TakeApart(Solid& solid);  // until BringIn() builds it anew
  void WakeAround(const WorldShape& shape);

  static bool Pose(BallJoint& joint);
  void Link(BallJoint& joint);
  void Unlink(BallJoint& joint);

  FallingWorld world_;
  bool idle_ = true;  // nothing fell in the last step: what has moved since has no speed
  std::vector<RigidBody*> bodies_;
  std::vector<BallJoint*> joints_, newJoints_;  // the new ones don't know their pose yet
  bool jointsDue_ = false;                      // one may have lost its link, or found what it can hold
  std::vector<std::unique_ptr<Solid>> solids_;
  std::vector<Solid*> falling_, due_;  // of the others, only those that have changed are looked at
  std::uint64_t arrangement_ = 0;      // of the colliders, as last sorted
  bool sorted_ = false;
  LayerMask struck_ = 0;                        // by what falls now
  std::vector<std::pair<int, Solid*>> fallen_;  // by depth in the scene's tree
};
