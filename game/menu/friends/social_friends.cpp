/*
 * Loads the friends list, then fetches details for one friend at a time. The load timer repeats
 * until a list arrives, and its handler then starts the check timer. Each check moves one row from
 * Waiting to Loading, and the arriving details move it to Loaded and may trigger a request for the
 * online status. Answers find their row by player id.
 */
#include "game/menu/friends/social_friends.h"

#include "engine/base/text.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/menu/friends/friend_item.h"
#include "game/menu/parts/current_league.h"
#include "game/widgets/player_sign.h"

static constexpr const char *kLoading = "Load", *kChecking = "CheckFriends";
static constexpr float kLoadSeconds = 10, kCheckSeconds = 2;

// --- a friend's row ---

void SocialFriendItem::UpdateView(const std::string& playFabId, const std::string& name) {
  PlayFabId = playFabId;
  CurrentStatus = Status::Waiting;
  nickNameText->text = name;
  levelText->text = "--";
  UpdateOnlineStatus(false);
  ShowLeague(0, iconImage, nullptr, ratingText);
}

bool SocialFriendItem::RequestData() {
  // Only a waiting row sends a request, so a friend whose details are on their way or already
  // shown is passed over.
  if (CurrentStatus != Status::Waiting || PlayFabId.empty()) return false;
  CurrentStatus = Status::Loading;
  Own::Store().GetAnotherPlayerInfo(PlayFabId, false);
  return true;
}

// If the details were requested here, also asks for the online status. Otherwise they came with the friends
// list, which includes it.
void SocialFriendItem::UpdateInfo(const AnotherPlayerInfo& info) {
  // Stores the new state and tests the old one in a single step. A second answer finds Loaded and
  // asks for no status.
  if (std::exchange(CurrentStatus, Status::Loaded) == Status::Loading)
    Own::Login().UserOnlineStatus(PlayFabId);
  levelText->text = Format("{0:00}", info.CurrentLevel);
  // Without a sign in the answer, the icon is left as it was.
  if (!info.KillSign.empty()) ShowKillSign(killsignIcon, info.KillSign, info.KillSignColor);
  ShowLeague(info.Rating, iconImage, nullptr, ratingText);
}

void SocialFriendItem::UpdateOnlineStatus(bool isOnline) {
  onlineStatus->SetActive(isOnline);
  offlineStatus->SetActive(!isOnline);
}

// --- the list ---

void SocialFriendsList::WhenEnabled() {
  auto& backend = *PlayFabManager::Instance();
  backend.PlayFabLogin().OnFriendsListLoaded.Hear(this, &SocialFriendsList::OnFriendsListLoaded);
  backend.PlayFabLogin().OnUpdateUserOnlineStatus.Hear(this, &SocialFriendsList::OnUpdateUserOnlineStatus);
  backend.PlayFabStore().OnAnotherUserDataLoaded.Hear(this, &SocialFriendsList::OnAnotherUserDataLoaded);
  scrollRect->SetVerticalPosition(1);
  StartTimer(kLoading, 0, kLoadSeconds, &SocialFriendsList::Load);
}

void SocialFriendsList::WhenDisabled() {
  StopTimer(kLoading);
  StopTimer(kChecking);
}

void SocialFriendsList::Load() {
  Own::Login().GetFriendsList({}, {}, false);
}

// The backend's list also contains requests and blocked players. Leaves those out.
void SocialFriendsList::OnFriendsListLoaded(const PlayFabLogin::FriendList& friends) {
  // One list is enough per opening, so the reloading ends here. Fit then resets the rows to
  // Waiting through UpdateView, and the checks start over.
  StopTimer(kLoading);
  PlayFabLogin::FriendList accepted = friends;
  std::erase_if(accepted, [](const auto& one) {
    return Friends::FriendItem::TypeOf(one.Tags) != Friends::FriendItem::Type::Default;
  });
  rows.Fit(accepted, [](SocialFriendItem& item, const PlayFabLogin::PlayFabFriendInfo& one) {
    item.UpdateView(one.PlayFabId, one.Name);
  });
  StartTimer(kChecking, 0, kCheckSeconds, &SocialFriendsList::CheckFriends);
}

void SocialFriendsList::CheckFriends() {
  // Stops at the first row that sends a request, which spreads the load: ten friends take ten
  // calls, two seconds apart. Once no row is waiting, a call does nothing.
  for (const auto& item : rows.Shown()) {
    if (item->RequestData()) return;
  }
}

SocialFriendItem* SocialFriendsList::Find(const std::string& id) const {
  const auto items = rows.Shown();
  const auto found = std::ranges::find_if(items, [&id](const auto& item) { return item->Id() == id; });
  return found == items.end() ? nullptr : found->Get();
}

void SocialFriendsList::OnAnotherUserDataLoaded(const std::string& id,
                                                const std::optional<AnotherPlayerInfo>& info) {
  // Details can also arrive for players without a row here, so a failed search is normal and
  // ignored.
  SocialFriendItem* item = info ? Find(id) : nullptr;
  if (item) item->UpdateInfo(*info);
}

void SocialFriendsList::OnUpdateUserOnlineStatus(const std::string& id,
                                                 const PlayFabLogin::UserOnlineStatusInfo& status) {
  if (SocialFriendItem* item = Find(id)) item->UpdateOnlineStatus(status.isOnline);
}
