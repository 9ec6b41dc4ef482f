// Popups that ask "Are you sure?"
#pragma once

#include "game/framework/core/popup_manager.h"
#include "game/widgets/player_sign.h"

class Text;

// Asks before it runs an action. The popup stays open while the action runs, so that the action can tell that
// the player has agreed.
class AskingPopupView : public HidingPopupView {
 public:
  void Show(std::function<void()> then);
  void Agree();

 private:
  std::function<void()> then_;
};

// Asks the player whether to run `again`, and returns true. Returns false if the caller should continue: the
// player has already agreed, or the menu has no such popup.
template <std::derived_from<AskingPopupView> Popup>
bool AskFirst(std::function<void()> again) {
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<Popup>();
  if (!popup || popup->Owner().ActiveSelf()) return false;
  popup->Show(std::move(again));
  return true;
}

// Asks before blocking a player or removing a friend.
class ConfirmAboutPlayerView : public AskingPopupView {
 public:
  Ref<Text> nickNameText;
  Ref<Image> killsignIcon, fbProfilePicture;
  Ref<SceneObject> fbProfilePictureMask;

  void Show(const PlayerFace& player, std::function<void()> then);
};

// Runs the action immediately if the scene has no such popup.
template <std::derived_from<ConfirmAboutPlayerView> Popup>
void AskAbout(const PlayerFace& player, const std::function<void()>& action) {
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<Popup>();
  popup ? popup->Show(player, action) : action();
}

class PopupBlockPlayerView : public ConfirmAboutPlayerView {};
class PopupDeleteFriendView : public ConfirmAboutPlayerView {};
