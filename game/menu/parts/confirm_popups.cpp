#include "game/menu/parts/confirm_popups.h"

#include "engine/ui/image.h"
#include "game/match_ui/player_sign.h"

void AskingPopupView::Show(std::function<void()> then) {
  then_ = std::move(then);
  Owner().SetActive(true);
}

void AskingPopupView::Agree() {
  if (then_) then_();
  Close();
}

void ConfirmAboutPlayerView::Show(const Player& player, std::function<void()> then) {
  ShowName(nickNameText, player.name);
  killsignIcon->sprite = player.killSign->sprite;
  killsignIcon->tint = player.killSign->tint;
  killsignIcon->Owner().SetActive(!player.picture);
  fbProfilePictureMask->SetActive(bool(player.picture));
  if (player.picture) fbProfilePicture->sprite = player.picture->sprite;
  AskingPopupView::Show(std::move(then));
}
