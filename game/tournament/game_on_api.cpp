/*
 * Finds the player's token, and refuses calls about a match through their error callback.
 */
#include "game/tournament/game_on_api.h"

#include "engine/storage/secrets.h"
#include "game/backend/account/playfab_manager.h"

namespace {

constexpr const char* kPlayerToken = "GameOn::PlayerToken";

void Refuse(const GameOnAPI::OnError& onError, const std::string& operation, const std::string& mid) {
  // An empty id is named ahead of the missing login: SubmitScore with an empty id reports
  // "SubmitScore() The match id cannot be empty."
  const char* reason =
      mid.empty() ? "() The match id cannot be empty." : "() Must be logged in to call this method.";
  if (onError) onError({0, operation + reason});
}

}

bool GameOnAPI::PlayerRegistred() {
  // A token in memory wins, then the one kept on this device. The profile's counts only when both
  // are empty, and is then stored here, so that the next run finds it without the profile.
  if (playerToken.empty()) playerToken = Secrets::Get(kPlayerToken);
  const auto settings = PlayFabManager::Instance()->PlayerSettings();
  if (playerToken.empty() && settings && !settings->Progress.tournamentToken.empty()) {
    playerToken = settings->Progress.tournamentToken;
    Secrets::Set(kPlayerToken, playerToken);
  }
  return !playerToken.empty();
}

void GameOnAPI::SubmitScore(const std::string& mid, std::int64_t, std::function<void()>,
                            const OnError& onError) {
  Refuse(onError, "SubmitScore", mid);
}

void GameOnAPI::GetLeaderboard(const std::string& mid,
                               std::function<void(const GameOn::GetMatchLeaderboardResponse&)>,
                               const OnError& onError) {
  Refuse(onError, "GetLeaderboard", mid);
}
