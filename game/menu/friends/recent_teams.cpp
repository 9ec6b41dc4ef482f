/*
 * Builds a row for each recent player in the own profile, or none without a profile. The rows are
 * filled without tags, which would pass for friendship, so Match must follow to set the real
 * relation.
 */
#include "game/menu/friends/recent_teams.h"

#include "engine/ui/scroll_view.h"
#include "game/account/own.h"
#include "game/menu/friends/friend_list.h"

void RecentTeams::WhenEnabled() {
  const auto profile = Own::Profile();
  const auto players = profile ? profile->Progress.RecentPlayers : std::vector<RecentPlayer>();
  rows.Fit(players, [](Friends::FriendItem& item, const RecentPlayer& player) {
    PlayFabLogin::PlayFabFriendInfo info(player.PlayFabId);
    info.Name = player.Name;
    item.UpdateView(info);
  });
  for (const auto& item : rows.Shown()) {
    friendListController->Match(*item);
    Own::Store().CheckCachePlayerInfo(item->Id(), true);
  }
  scrollRect->SetVerticalPosition(1);
}
