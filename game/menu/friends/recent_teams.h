// Lists the other players of the latest matches.
#pragma once

#include "game/menu/friends/friend_item.h"
#include "game/menu/parts/rows.h"

class FriendList;
class ScrollView;

class RecentTeams : public Component {
 public:
  Rows<Friends::FriendItem> rows;
  Ref<ScrollView> scrollRect;
  Ref<FriendList> friendListController;

 protected:
  void WhenEnabled() override;
};
