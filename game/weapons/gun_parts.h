// What a gun's model tells of its parts.
#pragma once

#include "engine/scene/component.h"

class Collider;
class Light;
class Renderer;
class RigidBody;

// One of two guns in two hands.
class DoubleGunHelper : public Component {
 public:
  enum class Hand { Unknow, Left, Right };

  Hand hand = Hand::Unknow;
  Ref<Renderer> muzzleFlash;
  Ref<Light> lightFlash;
  Ref<SceneObject> muzzlePoint, ejectPoint, mountPoint;

 protected:
  void WhenStarted() override;
};

// A part of the gun in somebody else's hands, which falls when he dies.
class NetworkGunPart : public Component {
 public:
  DoubleGunHelper::Hand hand = DoubleGunHelper::Hand::Unknow;
  Ref<RigidBody> _bodyGun;
  Ref<Collider> _bodyGunColl;

  DoubleGunHelper::Hand Hand() const { return hand; }
  void RagdolledGun();
};
