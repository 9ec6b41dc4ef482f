/*
 * Switches three lists of objects on the local player's spawn and death. Both events, and enabling
 * itself, end in ToggleObjects, which sets fixed states, so repeated calls do no harm.
 */
#include "game/match/player/local_player_ui_switcher.h"

#include "engine/ui/widget.h"
#include "game/match/event_handler.h"
#include "game/match/rules/game_manager.h"

void LocalPlayerUISwitcher::WhenEnabled() {
  kv_EventHandler::OnLocalPlayerSpawn.Hear(this, &LocalPlayerUISwitcher::OnLocalPlayerSpawn);
  kv_EventHandler::OnLocalPlayerDeath.Hear(this, &LocalPlayerUISwitcher::OnLocalPlayerDeath);
  ToggleObjects(kv_GameManager::isAlive);  // the player may have died while the pause had hidden this object
}

void LocalPlayerUISwitcher::OnLocalPlayerSpawn(const std::string&) {
  ToggleObjects(true);
}
void LocalPlayerUISwitcher::OnLocalPlayerDeath() {
  ToggleObjects(false);
}

void LocalPlayerUISwitcher::ToggleObjects(bool value) {
  // While disabled, a call only logs an error.
  if (!Enabled()) return Log::Error("Please enable switcher before toggling.");
  for (const auto& control : controllers) {
    if (control) control->SetEnabled(value);
  }
  for (const auto& object : gameObjects) {
    if (object) object->SetActive(value);
  }
  // `value` doesn't matter for this list, and nothing in this class shows its objects again.
  for (const auto& object : disabledObjects) {
    if (object) object->SetActive(false);
  }
}
