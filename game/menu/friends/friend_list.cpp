/*
 * Keeps one row per player on the backend's friends list, sorted into four sections by the type
 * that the player's tags give. A timer requests the list again and again. Each answer adds, moves
 * and removes rows, then updates the marks for news, and finally matches the rows of the recent
 * teams and the search against the result. A second timer, started once a list has arrived, asks
 * for online statuses. Handlers that affect counts or order only set isChanged, and AfterFrame
 * does the work.
 */
#include "game/menu/friends/friend_list.h"

#include "engine/scene/find.h"
#include "engine/ui/scroll_view.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/social/facebook_controller.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/friends/recent_teams.h"
#include "game/menu/friends/search_friend.h"
#include "game/widgets/navigation.h"

using Friends::FriendItem;
using Player = FriendItem::Player;

namespace {

constexpr const char *kLoading = "Reload", *kChecking = "CheckFriends";
constexpr float kLoadSeconds = 10, kCheckSeconds = 1, kResetSeconds = 1;
constexpr std::size_t kMostResets = 25;  // per request

FriendItem* Find(std::span<const Ref<FriendItem>> items, const std::string& id) {
  const auto found = std::ranges::find_if(items, [&id](const auto& item) { return item->Id() == id; });
  return found == items.end() ? nullptr : found->Get();
}

bool IsNew(const Player& player) {
  return std::ranges::any_of(player.Tags, [](const std::string& tag) {
    return tag == "showNotification" || tag == "showNotificationIcon";
  });
}

// Moves players who are online to the top. The others keep their order.
void PutOnlineFirst(const SceneObject& content) {
  // With rows A, B, C, D of which B and D are online, B moves to 0 and D to 1, which gives B, D,
  // A, C. The loop runs over a copy, since moving a row changes the children being visited.
  int index = 0;
  for (SceneObject* row : std::vector(content.Children())) {
    if (row->Get<FriendItem>()->IsOnline()) row->SetSiblingIndex(index++);
  }
}

}

// Subscribes before it toggles the first tab and starts loading, so that the handlers are in place
// for whatever these two steps set off. Rows from an earlier opening are still there, so the
// counts can be shown before the first answer.
void FriendList::WhenEnabled() {
  resetFriendNotificationTags = false;  // closing the page has stopped the routine
  auto& login = Own::Login();
  login.OnUpdateUserOnlineStatus.Hear(this, &FriendList::OnUpdateUserOnlineStatus);
  login.OnFriendsListLoaded.Hear(this, &FriendList::OnFriendsListLoaded);
  login.OnFriendsNotificationCountChanged.Hear(this, &FriendList::Reload);
  PlayFabManager::Instance()->OnInvitationReceivedEvent.Hear(this, &FriendList::Reload);
  Own::Store().OnAnotherUserDataLoaded.Hear(this, &FriendList::OnAnotherUserDataLoaded);
  FacebookController::OnProfilePictureLoaded.Hear(this, &FriendList::OnProfilePictureLoaded);
  tabsController->OnTabToggleEnded.Hear(this, &FriendList::TakeNoticeOfRequests);
  tabsController->ToggleFirst();
  for (const Section& section : sections) section.scrollRect->SetVerticalPosition(1);
  UpdateCounts();
  StartTimer(kLoading, 0, kLoadSeconds, &FriendList::Reload);
}

void FriendList::WhenDisabled() {
  StopTimer(kLoading);
  StopTimer(kChecking);
}

void FriendList::Reload() {
  Own::Login().GetFriendsList({}, {}, false);
}

// --- the lists ---

void FriendList::OnFriendsListLoaded(const PlayFabLogin::FriendList& friends) {
  // The order matters. Match looks players up in friendItems, so rows of players who have left the
  // lists must be gone by then, or a former friend would still be shown as one.
  // TakeNoticeOfRequests needs the ids that ShowNews collects.
  for (const Player& player : friends) ShowFriend(player);
  RemoveOthers(friends);
  ShowNews(friends);
  for (const auto& item : recentTeams->rows.Shown()) Match(*item);
  Match(*search->item);
  isLoaded = isChanged = true;
  TakeNoticeOfRequests();
  StartTimer(kChecking, 0, kCheckSeconds, &FriendList::CheckFriends);
}

// A known row keeps its level, league and status, because only its tags are applied again.
// UpdateView would reset the level to "--". The row changes its parent only if the type has
// changed, for example when an incoming request was accepted, so it otherwise keeps its place.
void FriendList::ShowFriend(const Player& player) {
  SceneObject& content = *SectionOf(FriendItem::TypeOf(player.Tags)).scrollRect->content;
  if (FriendItem* known = Find(friendItems, player.PlayFabId)) {
    known->SwitchByTags(player.Tags);
    if (known->Owner().Parent() != &content) known->Owner().SetParent(&content, Keep::LocalPose);
    return;
  }
  const auto fill = [&](SceneObject& made) { made.Get<FriendItem>()->UpdateView(player); };
  friendItems.emplace_back(Instantiate(*row, &content, fill).Get<FriendItem>());
}

void FriendList::RemoveOthers(const PlayFabLogin::FriendList& friends) {
  std::erase_if(friendItems, [&](const Ref<FriendItem>& item) {
    if (std::ranges::find(friends, item->Id(), &Player::PlayFabId) != friends.end()) return false;
    DestroyNow(&item->Owner());
    return true;
  });
}

// Builds the marks and the ids from scratch each time, so a mark disappears as soon as no player
// in that section has a notification tag. Blocked players, at index 3, can mark their own section
// but not the game tab.
void FriendList::ShowNews(const PlayFabLogin::FriendList& friends) {
  std::array<bool, 4> news{};
  justIncomingFriendIds.clear();
  for (const Player& player : friends) {
    if (!IsNew(player)) continue;
    const FriendItem::Type type = FriendItem::TypeOf(player.Tags);
    news[static_cast<std::size_t>(type)] = true;
    if (type == FriendItem::Type::Incoming) justIncomingFriendIds.push_back(player.PlayFabId);
  }
  for (std::size_t i = 0; i < sections.size(); ++i) sections[i].notification->SetActive(news[i]);
  gameTabNotification->SetActive(news[0] || news[1] || news[2]);
}

// A player without a row here becomes a stranger, which makes the row offer Add and hide Delete. A
// known player's row takes over the status, avatar and tags, so it needs no request of its own.
void FriendList::Match(FriendItem& item) const {
  const FriendItem* known = Find(friendItems, item.Id());
  known ? item.TakeOver(*known) : item.SwitchByTags({}, true);
}

// Updates at most once per frame, since loading the lists is followed by an answer for each friend.
void FriendList::AfterFrame() {
  if (!std::exchange(isChanged, false)) return;
  UpdateCounts();
  PutOnlineFirst(*SectionOf(FriendItem::Type::Default).scrollRect->content);
  PutOnlineFirst(*recentTeams->rows.content);
}

// Each title receives the number of rows in its own section, but the same total of online players.
// Only friends can add to that total, since rows of other types hide the online mark that IsOnline
// reads.
void FriendList::UpdateCounts() const {
  std::array<int, 4> counts{};
  for (const auto& item : friendItems) ++counts[static_cast<std::size_t>(item->CurrentType())];
  const auto online = std::ranges::count_if(friendItems, [](const auto& item) { return item->IsOnline(); });
  for (std::size_t i = 0; i < sections.size(); ++i) {
    sections[i].emptyHint->SetActive(isLoaded && counts[i] == 0);
    if (sections[i].title) sections[i].title->SetParameters(counts[i], online);
  }
}

// --- news about players ---

void FriendList::ForEachRow(const std::function<void(FriendItem& item)>& call) const {
  // Doesn't stop at a match, because one player can have a row in the lists, in the recent teams
  // and in the search at the same time.
  for (const Items items : {Items(friendItems), recentTeams->rows.Shown()}) {
    for (const auto& item : items) call(*item);
  }
  call(*search->item);
}

void FriendList::OnUpdateUserOnlineStatus(const std::string& id, const FriendItem::Status& status) {
  ForEachRow([&](FriendItem& item) {
    if (item.Id() == id) item.UpdateOnlineStatus(status);
  });
  isChanged = true;
}

// Leaves isChanged alone, since neither the counts nor the order of rows depend on level or
// league.
void FriendList::OnAnotherUserDataLoaded(const std::string& id,
                                         const std::optional<AnotherPlayerInfo>& info) {
  if (!info) return;
  ForEachRow([&](FriendItem& item) {
    if (item.Id() == id) item.UpdateInfo(*info);
  });
}

// Compares addresses of pictures instead of player ids, so rows that share a picture are served by
// one download.
void FriendList::OnProfilePictureLoaded(const std::string& url, const std::shared_ptr<Texture>& picture) {
  ForEachRow([&](FriendItem& item) {
    if (item.AvatarUrl() == url) item.ShowPicture(picture);
  });
}

void FriendList::CheckFriends() {
  // Returning here leaves both positions untouched, so nobody is skipped. Recent players go first
  // while their tab is open. If no request results from that, a friend gets the turn.
  if (!PlayerRow::MayPollStatus()) return;
  if (recentTeams->Owner().Active() && AskForNext(recentTeams->rows.Shown(), checkOnlineRecentPlayerItemId))
    return;
  AskForNext(friendItems, checkOnlineItemId);
}

// Asks for one player per call, and starts again after the last one.
bool FriendList::AskForNext(Items items, std::size_t& next) {
  if (items.empty()) return false;
  // The list may have become shorter since the last call. With three rows the positions run 0, 1,
  // 2, and the 3 left behind starts again at 0. The position advances even if the row declines to
  // ask, so one row can't hold up the others.
  if (next >= items.size()) next = 0;
  return items[next++]->TryUpdateOnlineStatus();
}

// --- new requests ---

void FriendList::TakeNoticeOfRequests() {
  // Runs after each load and after each change of tab, so the flag is needed to keep a second
  // routine from starting while one is waiting.
  const bool areShown = SectionOf(FriendItem::Type::Incoming).scrollRect->Owner().Active();
  if (areShown && !justIncomingFriendIds.empty() && !resetFriendNotificationTags)
    StartRoutine(ResetNotificationTags());
}

// Each answer reloads the lists, and with them the ids of the requests that are still new.
Routine FriendList::ResetNotificationTags() {
  resetFriendNotificationTags = true;
  // A reference, not a copy: a list that arrives during the wait replaces the ids, and the next
  // round must see the new ones. Without such a change, 60 ids go out as 25, 25 and 10.
  auto& ids = justIncomingFriendIds;
  while (!ids.empty()) {
    const auto end = ids.begin() + static_cast<std::ptrdiff_t>(std::min(ids.size(), kMostResets));
    // The ids are erased only after the request was accepted. On a refusal they stay, and a later
    // load or change of tab can try again.
    if (!Own::Login().ResetFriendNotificationTags({ids.begin(), end}, true)) break;
    ids.erase(ids.begin(), end);
    co_await Seconds(kResetSeconds);
  }
  resetFriendNotificationTags = false;
}
