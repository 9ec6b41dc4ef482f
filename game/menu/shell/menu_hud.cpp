/*
 * Fills the menu's bar with the player's name, level, kill sign and picture, sets up the title of
 * a page, and carries out steps back. When the view is enabled, it subscribes to loaded pictures
 * and refreshes everything; UpdatePlayerInfo may be called again whenever the data changes. A
 * picture that isn't there yet is requested and shown later by the event's handler.
 */
#include "game/menu/shell/menu_hud.h"

#include "engine/ui/scroll_bar.h"
#include "engine/ui/text.h"
#include "game/account/connection_popups.h"
#include "game/account/levels.h"
#include "game/account/own.h"
#include "game/account/social/facebook_controller.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/shell/menu_pages.h"
#include "game/menu/shell/sidebar.h"
#include "game/widgets/player_sign.h"
#include "game/widgets/write_text.h"
#include "services/rooms/client.h"

void MenuHUDView::WhenEnabled() {
  // Subscribes before the refresh, which may request the picture.
  FacebookController::OnProfilePictureLoaded.Hear(this, &MenuHUDView::OnFBProfilePictureLoaded);
  UpdatePlayerInfo();
}

// --- who the player is, and their level ---

void MenuHUDView::UpdatePlayerInfo() {
  CheckFBProfilePicture();
  UpdatePlayerName();
  const auto profile = Own::Profile();
  // The picture and name above need no profile. The rest waits until there is one and the bar is
  // active.
  if (!profile || !Owner().Active()) return;
  UpdateLevel(*profile);
  ShowKillSign(_playerInfo.killsignImage, profile->Progress.KillSign, profile->Progress.KillSignColor);
  const bool tournament = profile->Tournament.TournamentMode();
  if (_playerInfo.tournamentInfo) _playerInfo.tournamentInfo->SetActive(tournament);
  if (_playerInfo.careerInfo) _playerInfo.careerInfo->SetActive(!tournament);
}

void MenuHUDView::UpdateLevel(const PlayerSettingsData& profile) {
  // Two digits at least: level 7 reads 07.
  _playerInfo.playerXPLevel->text = Format("{0:00}", profile.Progress.CurrentLevel);
  // Without a share, the progress bar keeps its size.
  if (const auto share = ShareOfLevel(profile.Progress)) _playerInfo.playerProgress->SetSize(*share);
}

void MenuHUDView::UpdatePlayerName() {
  const auto& account = Own::Login().LoggedInUserInfo;
  if (!account) return;
  for (const auto& label : {_playerInfo.playerName, _playerInfo.tournamentPlayerName})
    WriteText(label, account->displayName);
}

// --- the profile picture ---

void MenuHUDView::CheckFBProfilePicture() {
  auto* network = FacebookController::Instance();
  // Called even without a picture, so that a former one doesn't remain while the request runs.
  ShowAvatar(network->GetMyProfilePicture());
  if (!network->GetMyProfilePicture())
    network->LoadFacebookProfilePicture(Own::Store().AvatarURL(), true, false);
}

void MenuHUDView::OnFBProfilePictureLoaded(const std::string& url, const std::shared_ptr<Texture>& pic) {
  // The event also announces other players' pictures, so the address is compared. An empty one
  // matches nothing.
  const std::string own = Own::Store().AvatarURL();
  if (!own.empty() && url == own) ShowAvatar(pic);
}

void MenuHUDView::ShowAvatar(const std::shared_ptr<Texture>& pic) {
  ShowProfilePicture(pic, _playerInfo.fbImage, _playerInfo.fbMask, _playerInfo.killsignImage);
}

// --- a page's title ---

void MenuHUDView::SwitchContainer(bool custom, const std::string& catName, const std::string& subCatName,
                                  bool customWithCurrencies, bool showStoreButton,
                                  bool showLeaderboardsButton) {
  ContainerDefault->SetActive(!custom);
  ContainerCustom->SetActive(custom);
  // The custom parts are hidden now, so their contents can stay as they are.
  if (!custom) return;
  ContainerCustomCurrency01->SetActive(customWithCurrencies);
  ContainerCustomCurrency02->SetActive(customWithCurrencies);
  // With currencies, exactly one of these two buttons is shown; without them, neither.
  ContainerCustomPlusButton->SetActive(customWithCurrencies && !showStoreButton);
  ContainerCustomScoreButton->SetActive(customWithCurrencies && showStoreButton);
  ContainerCustomCurCatName->SetLocalizationKey(catName);
  ContainerCustomSubCatSlash->SetActive(!subCatName.empty());
  ContainerCustomSubCatName->SetLocalizationKey(subCatName);
  LeaderboardsButton->SetActive(showLeaderboardsButton);
}

// --- back navigation ---

void MenuHUDController::LeaveRoom() {
  if (!Rooms::InRoom()) return;
  ShowPopup<PopupPending>();
  Rooms::Leave();
}

void MenuHUDController::HandleBack(bool home, bool leaveRoom) {
  if (leaveRoom) LeaveRoom();
  const auto& sidebar = View()._sidebarMenuController;
  const bool isAside = sidebar && sidebar->Owner().ActiveSelf();
  if (isAside) sidebar->Close();
  auto* pages = MenuPages::Of(*this);
  // Home takes precedence over a single step back, whether or not the panel was open.
  if (home) return pages->GoHome();
  if (!isAside) pages->Back();
}
