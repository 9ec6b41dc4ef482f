// "Are you sure?"
#pragma once

#include "game/match_ui/player_sign.h"
#include "game/menu/shell/shell_popups.h"

// Asks before something happens. It stays open while that runs: by this the others see that the player has
// agreed.
class AskingPopupView : public HidingPopupView {
 public:
  void Show(std::function<void()> then);
  void Agree();

 private:
  std::function<void()> then_;
};

// Lets the player decide whether `again` runs. False when he has agreed already, or the menu has no such
// popup: then it goes on.
template <std::derived_from<AskingPopupView> Popup>
bool AskFirst(std::function<void()> again) {
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<Popup>();
  if (!popup || popup->Owner().ActiveSelf()) return false;
  popup->Show(std::move(again));
  return true;
}

// Before a player is blocked, or is no friend any more.
class ConfirmAboutPlayerView : public AskingPopupView {
 public:
  Ref<Text> nickNameText;
  Ref<Image> killsignIcon, fbProfilePicture;
  Ref<SceneObject> fbProfilePictureMask;

  void Show(const PlayerFace& player, std::function<void()> then);
};

// Without such a popup in the scene it is done at once.
template <std::derived_from<ConfirmAboutPlayerView> Popup>
void AskAbout(const PlayerFace& player, const std::function<void()>& action) {
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<Popup>();
  popup ? popup->Show(player, action) : action();
}

class PopupBlockPlayerView : public ConfirmAboutPlayerView {};
class PopupDeleteFriendView : public ConfirmAboutPlayerView {};
