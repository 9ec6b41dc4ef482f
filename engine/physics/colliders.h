// The shapes that casts hit and that collide with each other. All settings, the pose and the object's layer
// can be changed at any time.
#pragma once

#include "engine/base/watched.h"
#include "engine/scene/scene_object.h"

class Collider;
class RigidBody;
struct WorldShape;  // physics/shape.h

namespace Physics {
void Ignore(Collider& one, Collider& other);  // from now on, the two never block each other
}

class Collider : public Component {
 public:
  ~Collider() override;

  Watched<bool> trigger = false;    // blocks nothing; both sides are notified when something enters or leaves
  Watched<bool> castsOnly = false;  // blocks nothing; only hit by casts
  Watched<Vec3> centre = Vec3(0);   // in the object's space, as are the sizes below

  RigidBody* Body() const;                    // on this object or the nearest parent that has one, or null
  std::uint64_t Age() const { return age_; }  // its number among all colliders ever created

 protected:
  Collider();
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  friend class ColliderSpace;
  friend class WorldEvents;
  friend void Physics::Ignore(Collider& one, Collider& other);
  virtual Vec3 Sizes() const = 0;        // a change of these changes the shape
  virtual WorldShape Shape() const = 0;  // its current shape in the world

  static void TellEntered(Component& listener, Collider& other);
  static void TellLeft(Component& listener, Collider& other);
  static void TellTouched(Component& listener, const Contact& contact);

  const std::uint64_t age_;
  // The ages of older colliders that it never blocks, see Physics::Ignore().
  std::vector<std::uint64_t> ignored_;
  std::uint32_t wakings_ = 0;  // how often it has been enabled
  int place_ = -1;             // its index in the collider space while it is enabled
};

class BoxCollider : public Collider {
 public:
  Watched<Vec3> size = Vec3(1);

 protected:
  WorldShape Shape() const override;

 private:
  Vec3 Sizes() const override;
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

// A touch, as seen by one of the two colliders. Triggers don't cause any.
struct Contact {
  Ref<Collider> collider;  // the other one
  Ref<RigidBody> body;     // its body, or null
  Vec3 point{0};           // on the surface that was hit
  Vec3 normal{0};          // points away from the other collider
};
