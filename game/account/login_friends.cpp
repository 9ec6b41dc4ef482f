// Friends, and notifications of their requests.
#include "game/account/own.h"
#include "game/account/playfab_login.h"
#include "game/account/requests.h"

using requests::Backend;
using requests::RunScript;

namespace {

bool Has(const std::vector<std::string>& tags, std::string_view tag) {
  return std::find(tags.begin(), tags.end(), tag) != tags.end();
}

// AvatarUrl stays empty here; AddAvatars fills it later. An entry without tags gets an empty tag
// list, so a reader of the list can't tell a missing list from an empty one.
PlayFabLogin::PlayFabFriendInfo InfoOf(const FriendEntry& entry) {
  PlayFabLogin::PlayFabFriendInfo info(entry.playFabId);
  info.Name = entry.displayName;
  info.Tags = entry.tags.value_or(std::vector<std::string>());
  info.isFBFriend = PlayFabLogin::IsFacebookFriend(entry.social);
  return info;
}

// Avatars only come with the second request.
void AddAvatars(PlayFabLogin::FriendList& list, const std::vector<FriendEntry>& entries) {
  for (const FriendEntry& entry : entries) {
    if (!entry.profile) continue;
    // Matches by id and not by position, because the two answers come from separate requests and
    // may differ in order or length. A friend found only in the later answer has no element to
    // fill and is skipped.
    const auto info = std::find_if(
        list.begin(), list.end(), [&](const auto& one) { return one.PlayFabId == entry.profile->playFabId; });
    if (info != list.end()) info->AvatarUrl = entry.profile->avatarUrl;
  }
}

}

// Sends two requests in a row. The first answer updates the notifications and builds the list; the
// second adds avatars and online status, and only then are the list and onLoaded delivered. If
// either request fails, onLoaded gets false. Without a session it returns at once and calls
// nothing. The unnamed flag has no effect: the service is asked either way.
void PlayFabLogin::GetFriendsList(std::function<void(std::string, bool)> onLoaded,
                                  const std::string& requesterId, bool) {
  if (!Backend().SignedIn()) return;
  const auto failed = IfAlive(this, [this, onLoaded, requesterId](const BackendError& error) {
    if (!onLoaded) return LogError(error);  // pages poll this, so a single failure opens no popup
    onLoaded(requesterId, false);
    OnPlayFabCallbackError(error);
  });
  const auto listed = [=, this](const std::vector<FriendEntry>& entries) {
    // Done with the first answer, so the notification count is up to date even if the second
    // request fails.
    CountNotifications(entries);
    // Shared, because the list must outlive this callback until the second answer arrives, and
    // because the lambda that captures it could not change a copy held by value.
    const auto list = std::make_shared<FriendList>();
    std::transform(entries.begin(), entries.end(), std::back_inserter(*list), InfoOf);
    const auto withAvatars = [=, this](const std::vector<FriendEntry>& again) {
      AddAvatars(*list, again);
      // The list goes out before the status events below, so a listener can fill its rows first
      // and then update them one by one.
      OnFriendsListLoaded.Raise(*list);
      for (const FriendEntry& entry : again) {
        // The status is JSON text. An entry without a readable one is passed over and doesn't stop
        // the others.
        const auto status =
            entry.status.empty() ? std::nullopt : ReadJson<UserOnlineStatusInfo>(entry.status, "Friends");
        if (!status) continue;
        Own::Store().KeepShortInfo(entry.playFabId, status->playerInfo);
        OnUpdateUserOnlineStatus.Raise(entry.playFabId, *status);
      }
      if (onLoaded) onLoaded(requesterId, true);
    };
    Backend().Friends(true, IfAlive(this, withAvatars), failed);
  };
  Backend().Friends(false, IfAlive(this, listed), failed);
}

// Runs a script that changes the player's relation to someone else, and raises `result` with its outcome. If
// getFriendsList is set, loads the new list first.
bool PlayFabLogin::RunFriendScript(const char* script, const std::string& friendPlayFabId,
                                   bool getFriendsList, Event<std::string, bool> PlayFabLogin::* result,
                                   Json arguments) {
  // The arguments are this method's own copy, so the id can be added to what the caller gave.
  // DropRequest, for instance, ends up sending both onlyRequest and friendPlayFabId.
  arguments["friendPlayFabId"] = friendPlayFabId;
  return RunScript(
      this, script, arguments,
      [=, this](const ScriptResult&) {
        Own::Store().ForgetPlayerInfo(friendPlayFabId);  // the cached information is now outdated
        if (getFriendsList) {
          // The listeners of the result event serve as the callback of the list request, and the
          // friend's id travels as requesterId. They therefore still receive (id, ok), but after
          // the new list, and here ok tells whether that list was loaded.
          GetFriendsList((this->*result).Snapshot(), friendPlayFabId, false);
        } else {
          (this->*result).Raise(friendPlayFabId, true);
        }
      },
      [=, this](const BackendError& error) {
        (this->*result).Raise(friendPlayFabId, false);
        OnPlayFabCallbackError(error);
      });
}

bool PlayFabLogin::RemoveFriend(const std::string& friendPlayFabId, bool getFriendsList) {
  return RunFriendScript("removeFriend", friendPlayFabId, getFriendsList,
                         &PlayFabLogin::OnRemoveFriendResult);
}
// Uses the same script and event as RemoveFriend; onlyRequest is what tells the two apart.
bool PlayFabLogin::DropRequest(const std::string& friendPlayFabId, bool getFriendsList) {
  return RunFriendScript("removeFriend", friendPlayFabId, getFriendsList, &PlayFabLogin::OnRemoveFriendResult,
                         {{"onlyRequest", true}});
}
bool PlayFabLogin::BlockFriend(const std::string& friendPlayFabId, bool getFriendsList) {
  return RunFriendScript("blockFriend", friendPlayFabId, getFriendsList, &PlayFabLogin::OnBlockFriendResult);
}
bool PlayFabLogin::BlockPlayer(const std::string& friendPlayFabId, bool getFriendsList) {
  return RunFriendScript("blockPlayer", friendPlayFabId, getFriendsList, &PlayFabLogin::OnBlockFriendResult);
}
// Reports through the same event as AcceptFriend, so a listener can't tell from the event which of
// the two was asked for.
bool PlayFabLogin::UnblockPlayer(const std::string& friendPlayFabId, bool getFriendsList) {
  return RunFriendScript("unblockPlayer", friendPlayFabId, getFriendsList,
                         &PlayFabLogin::OnAcceptFriendResult);
}
bool PlayFabLogin::AcceptFriend(const std::string& friendPlayFabId, bool getFriendsList) {
  return RunFriendScript("acceptFriend", friendPlayFabId, getFriendsList,
                         &PlayFabLogin::OnAcceptFriendResult);
}
bool PlayFabLogin::RequestFriend(const std::string& friendPlayFabId, bool getFriendsList) {
  return RunFriendScript("requestFriend", friendPlayFabId, getFriendsList, &PlayFabLogin::OnAddFriendResult);
}

// Runs every few seconds, so errors are only logged and open no popup.
void PlayFabLogin::CheckFriendNotificationTags(std::function<void(const FriendList*)> onChecked) {
  // Without a session onChecked isn't called at all, so a caller must not wait for it.
  if (!Backend().SignedIn()) return;
  const auto listed = [this, onChecked](const std::vector<FriendEntry>& entries) {
    CountNotifications(entries);
    // Points to the member itself, which the next CountNotifications clears and refills. A
    // receiver that needs the requests for longer has to copy them.
    onChecked(friends.empty() ? nullptr : &friends);
  };
  const auto failed = [onChecked](const BackendError& error) {
    onChecked(nullptr);
    LogError(error);
  };
  Backend().Friends(false, IfAlive(this, listed), IfAlive(this, failed));
}

// Rebuilds the new requests and the count from one answer. Only entries tagged "incoming" matter.
// With three of them, one tagged showNotification, one showNotificationIcon and one neither, the
// count is 2 and friends holds 1.
void PlayFabLogin::CountNotifications(const std::vector<FriendEntry>& entries) {
  friends.clear();
  const int before = std::exchange(FriendsNotificationCount, 0);
  for (const FriendEntry& entry : entries) {
    if (!entry.tags || !Has(*entry.tags, "incoming")) continue;
    const bool isNew = Has(*entry.tags, "showNotification");
    // An entry with both tags is counted once.
    if (isNew || Has(*entry.tags, "showNotificationIcon")) ++FriendsNotificationCount;
    if (isNew) friends.push_back(InfoOf(entry));
  }
  // Compares numbers only: if one request goes and another comes, the count stays the same and no
  // event is raised.
  if (FriendsNotificationCount != before) OnFriendsNotificationCountChanged.Raise(FriendsNotificationCount);
}

void PlayFabLogin::RequestsWereShown(const FriendList& shown) {
  if (shown.empty()) return;
  std::vector<std::string> ids;
  for (const PlayFabFriendInfo& one : shown) ids.push_back(one.PlayFabId);
  // Leaves friends and the count as they are; they follow with the next answer that reaches
  // CountNotifications.
  RunScript(
      this, "resetFriendNotificationTags", {{"friends", ids}, {"resetIcons", false}},
      [](const ScriptResult&) {}, LogError);
}

bool PlayFabLogin::ResetFriendNotificationTags(const std::vector<std::string>& friendIds, bool) {
  // An empty list sends nothing and returns false. After a success the friends list is loaded
  // again, whatever the unnamed flag says, which also recounts the notifications.
  return !friendIds.empty() &&
         RunScript(
             this, "resetFriendNotificationTags", {{"friends", friendIds}, {"resetIcons", true}},
             [this](const ScriptResult&) { GetFriendsList({}, {}, false); },
             [this](const BackendError& error) { OnPlayFabCallbackError(error); });
}
