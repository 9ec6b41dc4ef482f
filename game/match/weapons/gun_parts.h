// Components on the parts of a weapon's model.
#pragma once

#include "engine/scene/component.h"

class Collider;
class Light;
class Renderer;
class RigidBody;

// One half of a weapon that consists of two guns.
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

// A part of a weapon in another player's or a bot's hands. Falls to the ground when they die.
class NetworkGunPart : public Component {
 public:
  DoubleGunHelper::Hand hand = DoubleGunHelper::Hand::Unknow;
  Ref<RigidBody> _bodyGun;
  Ref<Collider> _bodyGunColl;

  DoubleGunHelper::Hand Hand() const { return hand; }
  void RagdolledGun();
};
