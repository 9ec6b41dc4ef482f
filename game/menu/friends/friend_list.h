// The lists on the friends' page: friends, sent requests, received requests and blocked players, as stored by
// the backend. Also passes on news about players to the rows of the page's other tabs.
#pragma once

#include "engine/scene/template.h"
#include "game/menu/friends/friend_item.h"

class RecentTeams;
class ScrollView;
class SearchFriend;
class TabsController;

class FriendList : public Component {
 public:
  using FriendItem = Friends::FriendItem;
  struct Section {
    Ref<ScrollView> scrollRect;
    Ref<SceneObject> emptyHint;
    Ref<SceneObject> notification;  // marks new players in this list
    Ref<LocalizationTextUI> title;  // title of the list's tab, which shows the number of rows; may be null
  };
  std::array<Section, 4> sections;       // indexed by FriendItem::Type
  Ref<SceneObject> gameTabNotification;  // marks new players in any of the first three lists
  Ref<TabsController> tabsController;    // switches between the four lists
  std::shared_ptr<Template> row;
  Ref<RecentTeams> recentTeams;
  Ref<SearchFriend> search;

  // Updates a row of another tab: if its player is on one of the lists, it offers the same actions as there.
  void Match(FriendItem& item) const;

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;
  void AfterFrame() override;

 private:
  using Items = std::span<const Ref<FriendItem>>;

  // Called regularly, since other players may send, answer or withdraw requests while the page is open.
  void Reload();
  void OnFriendsListLoaded(const PlayFabLogin::FriendList& friends);  // also called after each action
  void ShowFriend(const FriendItem::Player& player);
  void RemoveOthers(const PlayFabLogin::FriendList& friends);
  void ShowNews(const PlayFabLogin::FriendList& friends);
  void UpdateCounts() const;
  Section& SectionOf(FriendItem::Type type) { return sections[static_cast<std::size_t>(type)]; }

  void ForEachRow(const std::function<void(FriendItem& item)>& call) const;
  void OnUpdateUserOnlineStatus(const std::string& id, const FriendItem::Status& status);
  void OnAnotherUserDataLoaded(const std::string& id, const std::optional<AnotherPlayerInfo>& info);
  void OnProfilePictureLoaded(const std::string& url, const std::shared_ptr<Texture>& picture);

  void CheckFriends();  // asks for the online status of the next player
  static bool AskForNext(Items items, std::size_t& next);

  void TakeNoticeOfRequests();  // removes the marks of new requests once the player sees them
  Routine ResetNotificationTags();

  std::vector<Ref<FriendItem>> friendItems;
  std::size_t checkOnlineItemId = 0, checkOnlineRecentPlayerItemId = 0;
  std::vector<std::string> justIncomingFriendIds;
  bool resetFriendNotificationTags = false;  // ResetNotificationTags is running
  bool isLoaded = false;   // until then, an empty list doesn't mean that there are no friends
  bool isChanged = false;  // something has changed in this frame
};
