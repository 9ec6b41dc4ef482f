/*
 * Fills the player's own profile page and chooses the button below its tabs. Enabling it
 * subscribes to the events, opens the first tab and shows what is already known about the account,
 * the level and the tournament. The career rank is requested and follows later, and so may the
 * profile picture. The button depends on `currentTabName` and on the kill sign passed to
 * SwitchBottomButtons; each change of the tab starts again without a selected sign.
 */
#include "game/menu/social/profile.h"

#include "engine/base/text.h"
#include "engine/ui/scroll_bar.h"
#include "engine/ui/text.h"
#include "game/account/levels.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/social/facebook_controller.h"
#include "game/menu/parts/player_profile.h"
#include "game/menu/social/kill_signs.h"
#include "game/menu/social/rename.h"
#include "game/widgets/navigation.h"
#include "game/widgets/player_sign.h"
#include "game/widgets/tournament_badge.h"
#include "services/device/dialogs.h"

namespace {

// Compared with the names of the tab objects in the scene, so both must be changed together.
constexpr const char* kOverview = "Overview";
constexpr const char* kKillSigns = "Killsign";

}

void PlayerProfileController::_OnEnable() {
  PlayerProfileView& view = View();
  view.OnBtnCopyNicknameClickEvent.Hear(this, &PlayerProfileController::OnCopyNicknameBtn);
  view.OnBtnChangeNicknameClickEvent.Hear(this, &PlayerProfileController::OnChangeNicknameBtn);
  FacebookController::OnProfilePictureLoaded.Hear(this, &PlayerProfileController::ShowOwnPicture);
  tabsController->OnTabToggleEnded.Hear(this, &PlayerProfileController::OnTabToggleEnded);
  // The manager may be absent. The tournament rank then keeps the value set further down.
  if (auto* manager = Owner().Root().Get<GameOnManager>())
    manager->OnLeaderboardInfoUpdated.Hear(this, &PlayerProfileController::OnLeaderboardInfoUpdated);
  // Comes after the subscriptions, so that this first toggle can already set `currentTabName` and
  // the button.
  tabsController->ToggleFirst();

  const auto profile = Own::Profile();
  const bool tournament = Own::IsInTournament();
  view.careerState->SetActive(!tournament);
  view.tournamentState->SetActive(tournament);
  // Shows the last known state now, since the event reports later updates only.
  OnLeaderboardInfoUpdated(GameOnAPI::LeaderboardInfo);
  AskForRank();
  UpdatePlayerInfo();
  // UpdateEXP uses the profile without checking it, so it must not run without one.
  if (profile) UpdateEXP();
}

// --- who the player is ---

void PlayerProfileController::UpdatePlayerInfo() {
  const PlayerProfileView& view = View();
  const auto& account = Own::Login().LoggedInUserInfo;
  // Account and profile are checked separately, because either may be missing. The texts that
  // depend on a missing one keep their content.
  if (account) {
    view.Nickname->text = account->displayName;
    view.SystemTag->text = account->playFabId;
  }
  if (const auto profile = Own::Profile()) {
    view.Country->text = CountryText(profile->Info.CountryCode, profile->Info.City);
    ShowKillSign(view.CurrentKillsign, profile->Progress.KillSign, profile->Progress.KillSignColor);
  }
  // Must follow ShowKillSign, because both draw into `CurrentKillsign` and the picture has to win.
  ShowOwnPicture();
}

void PlayerProfileController::ShowOwnPicture() {
  const PlayerProfileView& view = View();
  ShowProfilePicture(FacebookController::Instance()->GetMyProfilePicture(), view.fbImage, view.fbMask,
                     view.CurrentKillsign);
}

void PlayerProfileController::UpdateEXP() {
  const PlayerProfileView& view = View();
  const auto& progress = Own::Profile()->Progress;
  const int level = progress.CurrentLevel, next = NextLevel(level);
  // Pads to two digits, so level 7 is shown as 07.
  view.CurLevelText->text = Format("{0:00}", level);
  view.NextLevelText->text = Format("{0:00}", next);
  view.CurTotalProgressText->text = ToText(progress.Experience);
  std::vector<std::int64_t> scores;
  // The scores come in the order of the levels asked for: scores[0] belongs to the current level
  // and scores[1] to the next. The bar therefore covers the way between these two, not from zero.
  // If they can't be found, the bar and the needed score stay as they were.
  if (!PlayFabManager::Instance()->TryGetScoresToLevelUp({level, next}, scores)) return;
  view.NeededTotalProgressText->text = ToText(scores[1]);
  view.progressBar->SetSize(ShareOfWay(progress.Experience, scores[0], scores[1]));
}

void PlayerProfileController::AskForRank() {
  // Clears the rank of an earlier visit. The zeros remain if there is no account or the answer is
  // empty.
  ShowRank(*View().careerRank, 0, 0, 0);
  const auto& account = Own::Login().LoggedInUserInfo;
  if (!account) return;
  const auto show = [this](const std::shared_ptr<PlayFabStore::PlayerInfo>& info) {
    if (info) ShowRank(*View().careerRank, info->rank, info->rating, info->rating100);
  };
  // The answer may arrive after this page is gone. IfAlive guards the callback, which uses `this`.
  Own::Store().GetPlayerInfo(account->playFabId, IfAlive(this, show), false);
}

void PlayerProfileController::OnLeaderboardInfoUpdated(const GameOnManager::MaybeLeaderboard& info) {
  View().tournamentRank->Show(info.get());
}

// --- the button below the tabs ---

void PlayerProfileController::OnTabToggleEnded(const Ref<SceneObject>& tab) {
  // Stored first, because SwitchBottomButtons reads it. Passing null leaves the kill sign tab
  // without a button until a sign is selected.
  currentTabName = tab->name;
  SwitchBottomButtons(nullptr);
}

void PlayerProfileController::HideBottomButtons() {
  const PlayerProfileView& view = View();
  for (const auto& button :
       {view.btnFBConnect, view.btnReady, view.btnChoose, view.btnGetNow, view.btnPacks, view.btnLocked})
    button->SetActive(false);
}

void PlayerProfileController::SwitchBottomButtons(const KillsignItem* item) {
  // Everything is hidden first and at most one button is shown afterwards, so no earlier choice
  // can remain visible.
  HideBottomButtons();
  if (currentTabName == kOverview) View().btnFBConnect->SetActive(true);
  if (currentTabName == kKillSigns && item) ShowButtonFor(*item);
}

// Signs without a price are free once the player has reached their level.
void PlayerProfileController::ShowButtonFor(const KillsignItem& item) {
  const PlayerProfileView& view = View();
  const KillsignInitSettings& sign = *item.DataItem;
  const bool isOwned = Own::Store().HasItemInInventoty(sign.ItemID);
  const auto price = sign.VirtualCurrencyPrices.Get(PlayerCurrencyType::Golds);
  // The order decides when several conditions hold: an unowned sign that has a price and is also
  // in a pack shows the price. An unowned sign with no price, no pack and no lock ends in the last
  // branch, just like an owned one.
  if (!isOwned && price > 0) {
    view.GetNowPrice->text = ToText(price);
    view.btnGetNow->SetActive(true);
  } else if (!isOwned && sign.InPack) {
    view.btnPacks->SetActive(true);
  } else if (!isOwned && item.Locked()) {
    view.lockedLevel->text = ToText(sign.LevelToUnlock);
    view.btnLocked->SetActive(true);
  } else {
    (item.Ready() ? view.btnReady : view.btnChoose)->SetActive(true);
  }
}

// --- buttons ---

void PlayerProfileController::OnCopyNicknameBtn() {
  // Without an account the clipboard keeps its content.
  if (const auto& account = Own::Login().LoggedInUserInfo) Device::SetClipboard(account->displayName);
}

void PlayerProfileController::OnChangeNicknameBtn() {
  ShowPopup<ChangePlayerNamePopupView>();
}
