/*
 * Keeps the fire, melee and turning buttons in line with the settings, the loadout and the state
 * of the match. Changed settings and each spawn lead to FitToAutoAttack, which combines the
 * player's choice with needsTrigger from the last loadout that was read. Starting also connects
 * the buttons to the aiming touchpad. MeleeButtonAutoPosition does the actual moving of the melee
 * button and remembers where it belongs.
 */
#include "game/match/player/player_controls_controller.h"

#include "game/account/catalogue/find_item.h"
#include "game/account/own.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/touch_controls.h"
#include "game/match/event_handler.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/weapons/weapon_factory.h"
#include "game/widgets/item_widgets.h"

namespace {

// The button's own active state is the only record of whether an action is allowed. Without a
// button, the answer is therefore false, whatever was set before.
bool IsShown(const Ref<SceneObject>& button) {
  return button && button->ActiveSelf();
}

void Show(const Ref<SceneObject>& button, bool shown) {
  if (button) button->SetActive(shown);
}

InputSettings& Choices() {
  return AppController::Instance()->Model()->InputSettings();
}

TouchPad* AimTouchpad() {
  const kv_GameManager* manager = kv_UtilityHelper::GetGameManager();
  const auto* menu = manager ? manager->Get<kv_RoomMenu>() : nullptr;
  return menu && menu->PlayerControls ? menu->PlayerControls->GetBelow<TouchPad>() : nullptr;
}

}

void PlayerControlsController::WhenCreated() {
  Choices().AddObserver(*this);
}

void PlayerControlsController::WhenDestroyed() {
  // Choices() goes through the AppController, which may already be gone when this object is
  // destroyed.
  if (AppController::IsAlive()) Choices().RemoveObserver(*this);
}

void PlayerControlsController::WhenEnabled() {
  kv_EventHandler::OnLocalPlayerSpawn.Hear(this, &PlayerControlsController::OnLocalPlayerSpawn);
}

void PlayerControlsController::WhenStarted() {
  SetCanMeleeAttack(true);
  SetCanRotateToAttacker(false);
  TouchPad* pad = AimTouchpad();
  for (const auto& button : {_btnFire, _btnGrenade, _btnMeleeAttack}) {
    if (button) AddAimTouchpadTriggers(*button, pad);
  }
  FitToAutoAttack();
}

void PlayerControlsController::AddAimTouchpadTriggers(SceneObject& btn, TouchPad* aimTouchpad) {
  auto* button = btn.Get<TouchButton>();
  if (!button) return;
  button->OnEnter.Add(this, &PlayerControlsController::PointerEnter, button->Name);
  button->OnLeave.Add(this, &PlayerControlsController::PointerExit, button->Name);
  // Without a touchpad, the button still reports when the pointer enters and leaves it.
  if (!aimTouchpad) return;
  // The touchpad gets the whole gesture, from press to release, as if it had begun on the pad
  // itself.
  button->OnDown.Add(aimTouchpad, &TouchPad::OnPointerDown);
  button->OnUp.Add(aimTouchpad, &TouchPad::OnPointerUp);
  button->OnDragged.Add(aimTouchpad, &TouchPad::OnDrag);
}

void PlayerControlsController::PointerEnter(const std::string& button) {
  pointerOverButton = button;
  Log::Write("PointerEnter " + button);
}

void PlayerControlsController::PointerExit(const std::string& button) {
  pointerOverButton.clear();
  Log::Write("PointerExit " + button);
}

void PlayerControlsController::OnObjectChanged(Observable& observable) {
  if (&observable == &Choices()) FitToAutoAttack();
}

void PlayerControlsController::FitToAutoAttack() {
  // With automatic attack on and a gun that needs its trigger, this is false: the fire button
  // stays visible and the melee button keeps its original place.
  const bool fires = Choices().AutoAttack() && !needsTrigger;
  Show(_btnFire, !fires);
  auto* place = _btnMeleeAttack ? _btnMeleeAttack->Get<MeleeButtonAutoPosition>() : nullptr;
  if (place) place->UpdatePosition(fires);
}

void PlayerControlsController::OnLocalPlayerSpawn() {
  SetCanRotateToAttacker(false);  // the last attacker belongs to the previous life
  const auto loadout = Own::Loadout();
  // Without a loadout, needsTrigger and the melee icon keep their previous values.
  if (!loadout) return;
  const kv_Gun* const gun = WeaponFactory::GunOf(loadout->PrimaryWeaponID);
  // Must be set before FitToAutoAttack, which reads it. An unknown gun counts as one that can fire
  // automatically.
  needsTrigger = gun && gun->NeedsTrigger();
  FitToAutoAttack();
  const auto blade = FindItem<GunInitSettings>(loadout->Melee);
  auto* icon = _btnMeleeAttack ? _btnMeleeAttack->GetBelow<PreviewIcon>(true) : nullptr;
  if (icon && blade) icon->UpdateView(blade->PreviewIcon, true);
}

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

void MeleeButtonAutoPosition::Init() {
  // Only the first call stores the position. A later one could find the button already at the fire
  // button's place, and the way back would be lost. UpdatePosition calls this too, in case it runs
  // before WhenCreated.
  if (!originalPosition) originalPosition = PlaceOf(Owner()).position;
}

void MeleeButtonAutoPosition::UpdatePosition(bool autoAttack) {
  Init();
  PlaceOf(Owner()).position = autoAttack && fireButton ? PlaceOf(*fireButton).position : *originalPosition;
}
