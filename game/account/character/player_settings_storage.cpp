/*
 * Polls the player's profile while enabled and tells followers when its updateNeeded flag is set.
 * The poll that finds the flag clears it and raises OnDataLoaded, to which each follower
 * subscribes as it is enabled. The same loop starts the sign-in once its conditions hold.
 */
#include "game/account/character/player_settings_storage.h"

#include "game/account/own.h"
#include "game/account/playfab_manager.h"

namespace {

constexpr float kPollSeconds = 0.1f;

}

std::shared_ptr<PlayerSettingsData> PlayerSettingsStorage::Settings() const {
  return Own::Profile();
}

void PlayerSettingsStorage::NotifyListeners() {
  if (const auto settings = Settings()) OnDataLoaded.Raise(settings);
}

void PlayerSettingsStorage::WhenEnabled() {
  polling = StartRoutine(Poll());
}

void PlayerSettingsStorage::WhenDisabled() {
  StopRoutine(polling);
}

Routine PlayerSettingsStorage::Poll() {
  while (true) {
    if (const auto settings = Settings(); settings && settings->updateNeeded) {
      // Cleared first, so that a listener that sets it again gets another round.
      settings->updateNeeded = false;
      NotifyListeners();
    }
    // Only once: PlayFabManager takes care of later sign-ins.
    if (loginNeeded && !Own::Store().TutorialRuns() && PlayFabManager::Instance()->CanLogIn()) {
      loginNeeded = false;
      PlayFabManager::Instance()->LogIn();
    }
    co_await Seconds(kPollSeconds);
  }
}

void PlayerSettingsFollower::WhenEnabled() {
  if (playerSettingsStorage)
    playerSettingsStorage->OnDataLoaded.Hear(this, &PlayerSettingsFollower::OnDataLoaded);
}
