// Finds another player by his name.
#pragma once

#include "game/menu/friends/friend_item.h"

class FriendList;
class InputField;

class SearchFriend : public Component {
 public:
  Ref<InputField> inputField;
  Ref<SceneObject> defaultHint, rejectHint;  // before a search; nobody has this name, or none answers
  Ref<Friends::FriendItem> item;             // who was found
  Ref<FriendList> friendListController;

  void OnTextPressed();
  void OnTextChanging();
  void OnTextChanged(const std::string& text);  // the edit has ended

 protected:
  void WhenEnabled() override;

 private:
  void Show(const PlayFabLogin::MaybePlayer& player, const char* ifNone);

  std::string previousText;
};
