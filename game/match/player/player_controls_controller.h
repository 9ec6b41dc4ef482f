// Adjusts the on-screen controls of a match to the player's settings and equipment.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "game/framework/core/observable.h"

class TouchPad;

class PlayerControlsController : public Component, public IObserver {
 public:
  // Set when the page is built.
  Ref<SceneObject> _btnFire, _btnRotateToAttacker, _btnMeleeAttack, _btnGrenade;

  std::string pointerOverButton;  // the control below the pointer; may be empty

  bool CanRotateToAttacker() const;
  void SetCanRotateToAttacker(bool can);
  bool CanMeleeAttack() const;
  void SetCanMeleeAttack(bool can);
  // Lets the player also aim by dragging the button.
  void AddAimTouchpadTriggers(SceneObject& btn, TouchPad* aimTouchpad);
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
  // While firing is automatic, hides the fire button and moves the melee button to its place.
  void FitToAutoAttack();

  bool needsTrigger = false;  // the current weapon can't fire automatically
};

// Moves the melee button to the fire button's place while firing is automatic.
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
