// The local player's crosshair, and the target that automatic aiming follows. Belongs on the match's root
// object.
#pragma once

#include "engine/scene/scene_object.h"

class CrossHairController;
class kv_GameManager;
class kv_Gun;
class kv_GunManager;
class kv_PlayerDamageManager;
class kv_PlayerMovement;
class kv_RoomMenu;

class kv_Crosshair : public Component {
 public:
  // Set when the scene is built.
  float maxDistance = 80;               // in canvas units from the middle; targets further away are released
  Ref<SceneObject> playerNames;         // hidden together with the crosshair; may be null
  Ref<CrossHairController> _crossRoot;  // displays the crosshair
  float alpha = 1;

  float movementScale = 1;  // how much a gun's spread widens the crosshair; set by the current gun

  // The target is a part of a player's or bot's body, or a destructible object.
  SceneObject* Target() const { return target.Get(); }
  void SetTarget(SceneObject* part);  // null releases the target
  bool isHumanoid = false;
  Vec3 dirFire{0};  // the view's direction when the target was chosen
  bool targetIsDead() const;
  Ref<kv_PlayerDamageManager> TargetDamageManager() const { return targetDamageManager; }

  Ref<CrossHairController> CrossRoot() const { return _crossRoot; }
  kv_GunManager* GunManager();  // this function and the next two are for the local avatar; null without one
  kv_Gun* CurrentGun();
  kv_PlayerMovement* MovementController() const;

  void HideAim();
  void ShowAim();

 protected:
  void WhenEnabled() override;
  void WhenStarted() override;
  void EachFrame() override;

 private:
  void FollowTarget();  // at the end of each frame, after the view and all figures have moved
  void Active();
  void AutoAim();
  void UpdateView();

  Ref<SceneObject> target;
  Ref<kv_PlayerDamageManager> targetDamageManager;
  Ref<kv_GameManager> GManager;
  Ref<kv_RoomMenu> roomMenu;
  Ref<kv_GunManager> gunManager;
  Ref<SceneObject> canvasTransform;
  bool needToHide = false;
};
