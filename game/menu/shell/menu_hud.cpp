#include "game/menu/shell/menu_hud.h"

#include "engine/ui/scroll_bar.h"
#include "engine/ui/text.h"
#include "game/backend/account/playfab_manager.h"
#include "game/framework/core/back_key.h"
#include "game/match/main_scene_connection.h"
#include "game/menu/shell/shell_popups.h"
#include "services/rooms/client.h"

namespace {

// How far the player is on the way to his next level, if the catalogue tells.
std::optional<float> ShareOfLevel(const PlayerSettingsData::PlayerProgress& progress) {
  const int level = progress.CurrentLevel;
  std::vector<std::int64_t> scores;
  if (!PlayFabManager::Instance()->TryGetScoresToLevelUp({level, level + 1}, scores)) return {};
  return Clamp01(static_cast<float>(progress.Experience - scores[0]) /
                 static_cast<float>(scores[1] - scores[0]));
}

}

void MenuHUDView::UpdatePlayerInfo() {
  const auto& account = PlayFabManager::Instance()->PlayFabLogin().LoggedInUserInfo;
  if (account) _playerInfo.playerName->text = account->displayName;
  const auto profile = PlayFabManager::Instance()->PlayerSettings();
  if (!profile) return;
  _playerInfo.playerXPLevel->text = Format("{0:00}", profile->Progress.CurrentLevel);
  if (const auto share = ShareOfLevel(profile->Progress)) _playerInfo.playerProgress->SetSize(*share);
}

void MenuHUDController::HandleBack(bool, bool leaveRoom) {
  if (!leaveRoom || !Rooms::InRoom()) return;
  if (auto* hub = Owner().Root().Get<MainSceneConnection>()) hub->ShowPending(true);
  Rooms::Leave();
}

void MenuHUDController::_OnEnable() {
  BackKey::Take(this, &MenuHUDController::OnBackKey);
}
