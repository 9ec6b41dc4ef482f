// Finds another player by name.
#pragma once

#include "game/menu/friends/friend_item.h"

class FriendList;
class InputField;

class SearchFriend : public Component {
 public:
  Ref<InputField> inputField;
  // defaultHint is shown before a search, rejectHint if nobody has this name or the search failed.
  Ref<SceneObject> defaultHint, rejectHint;
  Ref<Friends::FriendItem> item;  // the player found
  Ref<FriendList> friendListController;

  void OnTextPressed();
  void OnTextChanging();
  void OnTextChanged(const std::string& text);  // called when editing ends

 protected:
  void WhenEnabled() override;

 private:
  void Show(const PlayFabLogin::MaybePlayer& player, const char* ifNone);

  std::string previousText;
};
