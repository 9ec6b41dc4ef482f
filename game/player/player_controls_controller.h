// The match's on-screen controls as the player's settings and his loadout want them.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "game/framework/core/observable.h"

class TouchPad;

class PlayerControlsController : public Component, public IObserver {
 public:
  // Set by the page.
  Ref<SceneObject> _btnFire, _btnRotateToAttacker, _btnMeleeAttack, _btnGrenade;

  std::string pointerOverButton;  // the control below the pointer, or empty

  bool CanRotateToAttacker() const;
  void SetCanRotateToAttacker(bool can);
  bool CanMeleeAttack() const;
  void SetCanMeleeAttack(bool can);
  void AddAimTouchpadTriggers(SceneObject& btn, TouchPad* aimTouchpad);  // a finger on it goes on aiming
  void OnObjectChanged(Observable& observable) override;

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenStarted() override;
  void WhenDestroyed() override;

 private:
  void OnLocalPlayerSpawn();
  void PointerEnter(const std::string& button);
  void PointerExit(const std::string& button);
  void FitToAutoAttack();  // firing by itself needs no fire button, and the melee button moves up

  bool needsTrigger = false;  // the weapon of this life never fires by itself
};

// The melee button takes the fire button's place while firing is automatic.
class MeleeButtonAutoPosition : public Component {
 public:
  Ref<SceneObject> fireButton;

  void Init();
  void UpdatePosition(bool autoAttack);

 protected:
  void WhenCreated() override { Init(); }

 private:
  std::optional<Vec2> originalPosition;
};
