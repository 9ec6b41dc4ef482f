/*
 * Keeps two permissions, turning to the attacker and striking, in the visibility of their buttons.
 * The getters read what the setters last wrote to the button, so there is no second flag to keep
 * in step.
 */
#include "game/player/player_controls_controller.h"

#include "engine/scene/scene_object.h"

namespace {

// A button that the page didn't set counts as hidden.
bool IsShown(const Ref<SceneObject>& button) {
  return button && button->ActiveSelf();
}

// Without a button the request is dropped, so the getter goes on answering false even after a call
// with true.
void Show(const Ref<SceneObject>& button, bool shown) {
  if (button) button->SetActive(shown);
}

}

void PlayerControlsController::WhenCreated() {}
void PlayerControlsController::WhenEnabled() {}
void PlayerControlsController::WhenStarted() {}
void PlayerControlsController::WhenDisabled() {}
void PlayerControlsController::WhenDestroyed() {}
void PlayerControlsController::AddAimTouchpadTriggers(SceneObject&, TouchPad*) {}
void PlayerControlsController::OnObjectChanged(Observable&) {}
void PlayerControlsController::OnLocalPlayerSpawn(const std::string&) {}

bool PlayerControlsController::CanRotateToAttacker() const {
  return IsShown(_btnRotateToAttacker);
}
void PlayerControlsController::SetCanRotateToAttacker(bool can) {
  Show(_btnRotateToAttacker, can);
}
bool PlayerControlsController::CanMeleeAttack() const {
  return IsShown(_btnMeleeAttack);
}
void PlayerControlsController::SetCanMeleeAttack(bool can) {
  Show(_btnMeleeAttack, can);
}

void MeleeButtonAutoPosition::WhenCreated() {
  Init();
}
void MeleeButtonAutoPosition::Init() {}
void MeleeButtonAutoPosition::UpdatePosition(bool) {}
