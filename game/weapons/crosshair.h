// The local player's crosshair, and whom his shots follow while he aims automatically. On the match's root.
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
  // Set when the scene is put together.
  float maxDistance = 80;               // from the middle, in the canvas's units: farther targets are let go
  Ref<SceneObject> playerNames;         // hidden with the crosshair; may be none
  Ref<CrossHairController> _crossRoot;  // what is seen of it
  float alpha = 1;

  float movementScale = 1;  // how wide the gun's spread is shown; the drawn gun sets it

  // The target is a part of somebody, or a thing that can be destroyed.
  SceneObject* Target() const { return target.Get(); }
  void SetTarget(SceneObject* part);  // none: lets it go
  bool isHumanoid = false;
  Vec3 dirFire{0};  // where he looked when he took the target
  bool targetIsDead() const;
  Ref<kv_PlayerDamageManager> TargetDamageManager() const { return targetDamageManager; }

  Ref<CrossHairController> CrossRoot() const { return _crossRoot; }
  kv_GunManager* GunManager();  // the local avatar's, as are these; none without one
  kv_Gun* CurrentGun();
  kv_PlayerMovement* MovementController() const;

  void HideAim();
  void ShowAim();

 protected:
  void WhenStarted() override;
  void EachFrame() override;

 private:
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
