// Asks before a player is blocked, or is no friend any more.
#pragma once

#include "game/menu/shell/shell_popups.h"

class Image;

class ConfirmAboutPlayerView : public HidingPopupView {
 public:
  struct Player {
    std::string name;
    Ref<Image> killSign;  // as his row shows it
    Ref<Image> picture;   // in its place; none: he has none
  };
  Ref<Text> nickNameText;
  Ref<Image> killsignIcon, fbProfilePicture;
  Ref<SceneObject> fbProfilePictureMask;

  void Show(const Player& player, std::function<void()> action);
  void OnConfirmClick();

 private:
  std::function<void()> action;
};

// Without such a popup in the scene it is done at once.
template <std::derived_from<ConfirmAboutPlayerView> Popup>
void AskAbout(const ConfirmAboutPlayerView::Player& player, const std::function<void()>& action) {
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<Popup>();
  popup ? popup->Show(player, action) : action();
}

class PopupBlockPlayerView : public ConfirmAboutPlayerView {};
class PopupDeleteFriendView : public ConfirmAboutPlayerView {};
