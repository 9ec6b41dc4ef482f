/*
 * Gives access to the player's data through PlayFabManager, which is asked anew in each call but
 * Wallet, so nothing fetched here goes stale. Id and Name are empty while LoggedInUserInfo is
 * unset. The wallet is a single object, created on first use.
 */
#include "game/account/own.h"

#include "game/account/wallet.h"

namespace Own {

std::shared_ptr<PlayerSettingsData> Profile() {
  return PlayFabManager::Instance()->PlayerSettings();
}
std::shared_ptr<PlayerSettingsData::LoadoutData> Loadout() {
  return PlayFabManager::Instance()->CurrentLoadout();
}
bool IsInTournament() {
  const auto profile = Profile();
  return profile && profile->Tournament.TournamentMode();
}
std::string Id() {
  const auto& account = Login().LoggedInUserInfo;
  return account ? account->playFabId : "";
}
std::string Name() {
  const auto& account = Login().LoggedInUserInfo;
  return account ? account->displayName : "";
}

PlayFabLogin& Login() {
  return PlayFabManager::Instance()->PlayFabLogin();
}
PlayFabStore& Store() {
  return PlayFabManager::Instance()->PlayFabStore();
}
::Wallet& Wallet() {
  static ::Wallet wallet;
  return wallet;
}

}
