// What casts meet and bodies bump into. Every setting, the pose and the object's layer may change at any
// time.
#pragma once

#include "engine/base/watched.h"
#include "engine/scene/scene_object.h"

class Collider;
class RigidBody;
struct WorldShape;  // physics/shape.h

namespace Physics {
void Ignore(Collider& one, Collider& other);  // these two never block each other again
}

class Collider : public Component {
 public:
  ~Collider() override;

  Watched<bool> trigger = false;    // blocks nothing; tells both sides who enters and leaves
  Watched<bool> castsOnly = false;  // blocks nothing, casts meet it
  Watched<Vec3> centre = Vec3(0);   // in the object's space, as are the sizes below

  RigidBody* Body() const;                    // on this object or the nearest one above, or none
  std::uint64_t Age() const { return age_; }  // counts the colliders ever made

 protected:
  Collider();
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  friend class ColliderSpace;
  friend class WorldEvents;
  friend void Physics::Ignore(Collider& one, Collider& other);
  virtual Vec3 Sizes() const = 0;        // a change of these makes a new shape
  virtual WorldShape Shape() const = 0;  // as it stands in the world now

  static void TellEntered(Component& listener, Collider& other);
  static void TellLeft(Component& listener, Collider& other);
  static void TellTouched(Component& listener, const Contact& contact);

  const std::uint64_t age_;
  std::vector<std::uint64_t> ignored_;  // the ages of those it never blocks, kept by the younger one
  std::uint32_t wakings_ = 0;           // how often it was switched on
  int place_ = -1;                      // in the collider space, while it is switched on
};

class BoxCollider : public Collider {
 public:
  Watched<Vec3> size = Vec3(1);

 private:
  Vec3 Sizes() const override;
  WorldShape Shape() const override;
};

class SphereCollider : public Collider {
 public:
  Watched<float> radius = 0.5f;

 private:
  Vec3 Sizes() const override;
  WorldShape Shape() const override;
};

class CapsuleCollider : public Collider {
 public:
  enum class Along { X, Y, Z };
  Watched<float> radius = 0.5f, height = 2;  // the height includes both caps
  Watched<Along> along = Along::Y;

 private:
  Vec3 Sizes() const override;
  WorldShape Shape() const override;
};

// A touch, as one side sees it. A trigger gives none.
struct Contact {
  Ref<Collider> collider;  // the other one
  Ref<RigidBody> body;     // and its body, if it has one
  Vec3 point{0};           // on the struck surface
  Vec3 normal{0};          // away from the other collider
};
