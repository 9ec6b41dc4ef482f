// Turns its object as the player looks around. The body turns sideways, the view up and down.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class kv_PhotonHelper;

class kv_MouseLook : public Component {
 public:
  enum class RotationAxes { MouseXAndY, MouseX, MouseY };

  // Set by the template.
  Ref<kv_PhotonHelper> player;  // if another player controls it, nothing turns
  RotationAxes axes = RotationAxes::MouseXAndY;
  float minimumY = -60, maximumY = 60;  // degrees

  float offsetY = 0;  // sum of the gun's recoil; doesn't turn anything

  void LookAt(float rot);       // quickly turns sideways by this many degrees
  void LookAt(Vec3 point);      // quickly turns towards a position
  static float sensitivityX();  // from the player's settings; negative if inverted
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
  float rotationY = 0;  // current angle in degrees; positive is up
  Quat targetRot = kNoTurn;
  bool lookingAt = false;
  float lookingAtTime = 0;
};
