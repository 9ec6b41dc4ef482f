// The rows of the friends' page: friends, requests sent and received, and the blocked, as the backend has
// them. What is heard of players reaches the rows of the other tabs through it, too.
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
    Ref<SceneObject> notification;  // somebody new
    Ref<LocalizationTextUI> title;  // of its tab, with the number of rows; may be none
  };
  std::array<Section, 4> sections;       // by the type of their rows
  Ref<SceneObject> gameTabNotification;  // somebody new in one of the first three
  Ref<TabsController> tabsController;    // between these
  std::shared_ptr<Template> row;
  Ref<RecentTeams> recentTeams;
  Ref<SearchFriend> search;

  // For a row of another tab: if he is on one of the lists, it offers what his row there does.
  void Match(FriendItem& item) const;

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;
  void AfterFrame() override;

 private:
  using Items = std::span<const Ref<FriendItem>>;

  void Reload();  // again and again: the others answer, ask and leave while the page is open
  void OnFriendsListLoaded(const PlayFabLogin::FriendList& friends);  // also after each action
  void ShowFriend(const FriendItem::Player& player);
  void RemoveOthers(const PlayFabLogin::FriendList& friends);
  void ShowNews(const PlayFabLogin::FriendList& friends);
  void UpdateCounts() const;
  Section& SectionOf(FriendItem::Type type) { return sections[static_cast<std::size_t>(type)]; }

  void ForEachRow(const std::function<void(FriendItem& item)>& call) const;
  void OnUpdateUserOnlineStatus(const std::string& id, const FriendItem::Status& status);
  void OnAnotherUserDataLoaded(const std::string& id, const std::optional<AnotherPlayerInfo>& info);
  void OnProfilePictureLoaded(const std::string& url, const std::shared_ptr<Texture>& picture);

  void CheckFriends();  // asks where one of them is
  static bool AskForNext(Items items, std::size_t& next);

  void TakeNoticeOfRequests();  // once the player looks at them
  Routine ResetNotificationTags();

  std::vector<Ref<FriendItem>> friendItems;
  std::size_t checkOnlineItemId = 0, checkOnlineRecentPlayerItemId = 0;
  std::vector<std::string> justIncomingFriendIds;
  bool resetFriendNotificationTags = false;  // under way
  bool isLoaded = false;                     // before, an empty list tells nothing
  bool isChanged = false;                    // in this frame
};
