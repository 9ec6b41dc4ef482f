#include "game/tournament/game_on_api.h"

#include "engine/storage/secrets.h"
#include "game/backend/account/playfab_manager.h"

namespace {

constexpr const char* kPlayerToken = "GameOn::PlayerToken";

}

bool GameOnAPI::PlayerRegistred() {
  if (playerToken.empty()) playerToken = Secrets::Get(kPlayerToken);
  const auto settings = PlayFabManager::Instance()->PlayerSettings();
  if (playerToken.empty() && settings && !settings->Progress.tournamentToken.empty()) {
    playerToken = settings->Progress.tournamentToken;
    Secrets::Set(kPlayerToken, playerToken);
  }
  return !playerToken.empty();
}
