/*
 * Fills a leaderboard row in two stages. SetData shows what the entry itself contains and marks
 * the row Waiting; the local player's row is completed from the own profile instead. RequestNext
 * later asks for a Waiting row's level and kill sign. Details and pictures arrive through events
 * shared by all rows, and a row may have been given another player by then, so the handlers
 * compare the ID or URL first.
 */
#include "game/menu/social/leaderboard_item.h"

#include "engine/base/text.h"
#include "engine/ui/image.h"
#include "engine/ui/look.h"
#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/social/facebook_controller.h"
#include "game/framework/core/color_helper.h"
#include "game/menu/parts/player_profile.h"
#include "game/widgets/player_sign.h"
#include "game/widgets/tournament_badge.h"

void LeaderboardItem::WhenEnabled() {
  Own::Store().OnAnotherUserDataLoaded.Hear(this, &LeaderboardItem::OnAnotherUserDataLoaded);
  FacebookController::OnProfilePictureLoaded.Hear(this, &LeaderboardItem::OnFBProfilePictureLoaded);
}

void LeaderboardItem::SetSeparator() {
  // RequestData accepts Waiting rows only, so a separator is passed over.
  CurrentStatus = Status::None;
  me = false;
  Player->SetActive(false);
  Separator->SetActive(true);
}

void LeaderboardItem::SetData(const LeaderboardEntry& entry, int score25) {
  const auto& backend = *PlayFabManager::Instance();
  const auto& account = Own::Login().LoggedInUserInfo;
  // Stores the new ID and compares the old one with it in one step. The check for the local player
  // below needs the new ID.
  const bool isSamePlayer = std::exchange(playFabId, entry.playFabId) == entry.playFabId;
  avatarUrl = entry.avatarUrl;
  me = account && account->playFabId == playFabId;
  if (Player) Player->SetActive(true);
  if (Separator) Separator->SetActive(false);
  bgMe->SetActive(me);
  rating->text = ToText(entry.value);
  nickname->text = entry.displayName;
  ShowRank(entry, score25);
  const auto league = backend.TryGetLeague(entry.value);
  if (leagueIcon && league) leagueIcon->tint = kv_ColorHelper::HexToColor(league->Color);
  CurrentStatus = Status::Waiting;  // even for the same player: their level may have changed in the meantime
  // A refreshed row of the same player keeps its level and picture until newer ones arrive. For a
  // different player they are reset, or the previous player's would stay visible.
  if (!isSamePlayer) {
    currentLevel->text = "--";
    currentLevel->color = Look::kFaintText;
    ShowProfilePicture(nullptr, photoImg, photo, killsign);
  }
  // Comes after the reset, which would otherwise wipe out a picture that is delivered at once.
  if (!avatarUrl.empty()) FacebookController::Instance()->LoadFacebookProfilePicture(avatarUrl, false, false);
  const auto profile = backend.PlayerSettings();
  if (!me || !profile) return;
  CurrentStatus = Status::Loaded;
  UpdateView(profile->Progress.KillSign, profile->Progress.KillSignColor, profile->Progress.CurrentLevel);
}

void LeaderboardItem::ShowRank(const LeaderboardEntry& entry, int score25) {
  // Positions count from 0: position 0 with a score of 1200 is place 1, while a score of 0 gives
  // place 0 at any position.
  const int place = entry.value > 0 ? entry.position + 1 : 0;  // 0: no rank yet
  if (!rank) {
    positionText->text = Format("{0:00}", place);
  } else if (score25 > 0) {
    rank->SetTournamentLeaderboardRank(place, entry.value, score25);
  } else {
    // Without a 25th score there is nothing to compare with, so equal values are passed, which
    // amount to 100 percent.
    rank->SetTournamentLeaderboardRank(place, 1, 1);
  }
}

void LeaderboardItem::UpdateView(const std::string& sign, const std::string& color, int level) {
  ShowKillSign(killsign, sign, color);
  currentLevel->text = Format("{0:00}", level);
  currentLevel->color = me ? Look::kText : Look::kAccent;
}

// --- the details ---

void LeaderboardItem::RequestNext(std::span<const Ref<LeaderboardItem>> rows) {
  for (const auto& row : rows) {
    if (row && row->RequestData()) return;
  }
}

bool LeaderboardItem::RequestData() {
  if (me || playFabId.empty() || CurrentStatus != Status::Waiting) return false;
  // Set before the call, so that an answer delivered during it can still change the status to
  // Loaded.
  CurrentStatus = Status::Loading;
  return Own::Store().GetAnotherPlayerInfo(playFabId, true);
}

void LeaderboardItem::OnAnotherUserDataLoaded(const std::string& id,
                                              const std::optional<AnotherPlayerInfo>& info) {
  if (!info || playFabId.empty() || id != playFabId) return;
  CurrentStatus = Status::Loaded;
  UpdateView(info->KillSign, info->KillSignColor, info->CurrentLevel);
}

void LeaderboardItem::OnFBProfilePictureLoaded(const std::string& url,
                                               const std::shared_ptr<Texture>& picture) {
  if (picture && !avatarUrl.empty() && url == avatarUrl)
    ShowProfilePicture(picture, photoImg, photo, killsign);
}

void LeaderboardItem::OnMoreOptionsClick() {
  ShowPlayerProfile(playFabId);
}
