/*
 * Holds the action given to Show until the player agrees, then runs it and closes the popup.
 */
#include "game/menu/parts/confirm_popups.h"

#include "engine/ui/text.h"

void AskingPopupView::Show(std::function<void()> then) {
  then_ = std::move(then);
  Owner().SetActive(true);
}

void AskingPopupView::Agree() {
  if (then_) then_();
  Close();
}

void ConfirmAboutPlayerView::Show(const PlayerFace& player, std::function<void()> then) {
  nickNameText->text = player.name;
  ShowKillSign(killsignIcon, player.killSign, player.killSignColor);
  ShowProfilePicture(player.picture, fbProfilePicture, fbProfilePictureMask, killsignIcon);
  // Makes the popup visible, so the name and pictures are filled in first.
  AskingPopupView::Show(std::move(then));
}
