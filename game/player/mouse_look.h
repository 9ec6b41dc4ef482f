// Turns what it sits on as the player looks around: the body to the sides, the view up and down.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class kv_PhotonHelper;

class kv_MouseLook : public Component {
 public:
  enum class RotationAxes { MouseXAndY, MouseX, MouseY };

  // Set by the template.
  Ref<kv_PhotonHelper> player;  // another's: nothing turns
  RotationAxes axes = RotationAxes::MouseXAndY;
  float minimumY = -60, maximumY = 60;  // degrees

  float offsetY = 0;  // what the gun's kick adds up to; turns nothing

  void LookAt(float rot);       // turns by so many degrees, quickly
  void LookAt(Vec3 point);      // turns to a place in the world
  static float sensitivityX();  // as the player has set them; negative when inverted
  static float sensitivityY();

 protected:
  void WhenEnabled() override;
  void WhenStarted() override;
  void AfterFrame() override;

 private:
  void CustomUpdate(float horizontal, float vertical);
  void GetCurrentCamera();
  bool IsForeign() const;
  void StartTurn(Quat target);

  Ref<SceneObject> cmra;
  float rotationY = 0;  // degrees upwards
  Quat targetRot = kNoTurn;
  bool lookingAt = false;
  float lookingAtTime = 0;
};
