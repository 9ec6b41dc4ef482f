#include "game/menu/parts/confirm_popups.h"

#include "engine/ui/image.h"
#include "game/match_ui/player_sign.h"

void ConfirmAboutPlayerView::Show(const Player& player, std::function<void()> then) {
  action = std::move(then);
  ShowName(nickNameText, player.name);
  killsignIcon->sprite = player.killSign->sprite;
  killsignIcon->tint = player.killSign->tint;
  killsignIcon->Owner().SetActive(!player.picture);
  fbProfilePictureMask->SetActive(bool(player.picture));
  if (player.picture) fbProfilePicture->sprite = player.picture->sprite;
  Owner().SetActive(true);
}

void ConfirmAboutPlayerView::OnConfirmClick() {
  if (const auto confirmed = std::exchange(action, {})) confirmed();
  Close();
}
