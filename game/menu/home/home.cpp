/*
 * Runs the menu's first page: it keeps the page in line with the player's data, region and
 * friends, and sends presses on to other pages and popups. OnCreate finds the connection and the
 * tournament manager, which the later methods use. Each enabling registers the listeners and then
 * reads the current state once, so changes made while the page was disabled show up too.
 * UpdateView is the central refresh and also runs whenever the player's data loads. The tournament
 * methods of the same controller share its fields and are called from here through HearTournament
 * and ShowWay.
 */
#include "game/menu/home/home.h"

#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/character/player_settings_storage.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/hub/region_chooser.h"
#include "game/menu/loadout/loadout_hub.h"
#include "game/menu/parts/preview_switcher.h"
#include "game/menu/shell/background.h"
#include "game/menu/shell/menu_pages.h"
#include "game/menu/shell/shell_popups.h"
#include "game/menu/upgrades/item_progress.h"
#include "game/menu/welcome/daily_bonus.h"
#include "game/widgets/character_view.h"
#include "services/rooms/client.h"

class FriendsController;
class LeaguesController;
class OwnGameController;
namespace Leaderboards {
class LeaderboardsController;
}

namespace {

// Where the figure in the yard waits while this page is disabled.
constexpr Vec3 kOutOfSight{0, 0, 100};

}

void HomeView::UpdateNotificationView(const PlayerSettingsData& settings) {
  if (!notification) return;
  // During a tournament, the dot stays off and the items aren't even examined.
  const bool isDue = !settings.Tournament.TournamentMode() && ItemProgress::AnythingWantsAttention();
  if (isDue) AnalyticsManager::Instance()->TrackNewSignalCustomize();
  notification->SetActive(isDue);
}

void HomeView::UnlockMorkinsMode(bool unlocked) {
  btnMorkinsMode->interactable = unlocked;
  btnMorkinsMode->Owner().SetActive(unlocked);
  morkinsModeLocked->SetActive(!unlocked);
}

void HomeController::OnCreate() {
  photonConnection = Owner().Root().Get<MainSceneConnection>();
  gameOnManager = photonConnection->Get<GameOnManager>();
  // Puts the tournament buttons into the state for no tournament, until the manager supplies
  // information.
  OnTournamentInfoUpdated({});
  // Both buttons share one handler. These two listeners are added once, on creation, while those
  // in _OnEnable are registered at each enabling.
  View().OnGameModeBtnClickEvent.Add(this, &HomeController::OnGameModeBtnClick);
  View().OnGameModeInactiveBtnClickEvent.Add(this, &HomeController::OnGameModeBtnClick);
}

void HomeController::_OnEnable() {
  HomeView& view = View();
  view.OnEquipmentBtnClickEvent.Hear(this, &HomeController::OnEquipmentBtn);
  view.OnOwnGameBtnClickEvent.Hear(this, &HomeController::OnOwnGameBtn);
  view.OnLeaguesBtnClickEvent.Hear(this, &HomeController::OnLeaguesBtn);
  view.OnBtnFriendsClickEvent.Hear(this, &HomeController::OnBtnFriendsClick);
  view.OnRegionBtnClickEvent.Hear(this, &HomeController::OnRegionBtn);
  view.OnBtnDailyBonusClickEvent.Hear(this, &HomeController::OnBtnDailyBonusClick);
  view.OnBtnWhatIsNewClickEvent.Hear(this, &HomeController::OnBtnWhatIsNewClick);
  view.OnBtnMorkinsModeClickEvent.Hear(this, &HomeController::OnBtnMorkinsModeClick);
  // A tap on the character does the same as the equipment button.
  characterSwipeForRotation->OnCharacterAreaClick.Hear(this, &HomeController::OnEquipmentBtn);
  photonConnection->_playerSettingsStorage->OnDataLoaded.Hear(this, &HomeController::UpdateView);
  photonConnection->OnJoinedLobbyEvent.Hear(this, &HomeController::UpdateRegionText);
  auto& login = Own::Login();
  login.OnFriendsNotificationCountChanged.Hear(this, &HomeController::OnFriendsNotificationCountChanged);
  HearTournament();
  PlaceFigures();
  OnFriendsNotificationCountChanged(login.FriendsNotificationCount);
  // The profile may still be null here. UpdateView then changes nothing, and OnDataLoaded calls it
  // again later.
  UpdateView(Own::Profile());
  UpdateRegionText();
}

void HomeController::_OnDisable() {
  // Only moves the figure and leaves it active; PlaceFigures brings it back at the next enabling.
  if (View()._characterOnLevel) View()._characterOnLevel->SetPosition(kOutOfSight);
}

// Brings the character in the yard back into view, and returns the shared one to its own place.
void HomeController::PlaceFigures() {
  if (const auto& main = View()._characterMain) {
    main->Parent()->SetActive(true);
    if (auto* switcher = Owner().Root().Get<PreviewCharacterPositionSwitcher>())
      switcher->Switch("CharacterMain");
  }
  SceneObject* inYard = View()._characterOnLevel.Get();
  if (!inYard) return;
  characterSwipeForRotation->SetCharacter(inYard);
  // The first enabling stores the figure's place, later ones restore it. A figure that starts at
  // (2, 0, 5) is moved to (0, 0, 100) on disabling and then returns to (2, 0, 5). Storing the
  // position each time would keep (0, 0, 100) instead.
  if (characterOnLevelPos) {
    inYard->SetPosition(*characterOnLevelPos);
  } else {
    characterOnLevelPos = inYard->Position();
  }
}

void HomeController::UpdateView(const std::shared_ptr<PlayerSettingsData>& settings) {
  if (!settings) return;
  View().UpdateNotificationView(*settings);
  const bool tournament = settings->Tournament.TournamentMode();
  View().CareerGO->SetActive(!tournament);
  View().TournamentGO->SetActive(tournament);
  // Repeated here because the choice of button depends on whether the player is in a tournament,
  // which may have changed with the data.
  ShowWay();
  View()._backgroundCanvas->SwitchTournamentBG(tournament);
  // Either condition is enough: a player with one win gets the mode even with the training
  // unfinished.
  View().UnlockMorkinsMode(settings->Progress.TrainingCompleted ||
                           PlayFabManager::Instance()->GetStatistics("NumOfWins") > 0);
}

void HomeController::UpdateRegionText() {
  const Region region = Rooms::PreferredRegion();
  View().regionText->text = ToUpper(EnumName(region));
  // Exactly one of the two objects is shown: the text for a chosen region, the other for none.
  View().regionText->Owner().SetActive(region != Region::none);
  View().anyRegion->SetActive(region == Region::none);
}

void HomeController::OnFriendsNotificationCountChanged(int count) {
  const auto profile = Own::Profile();
  // The dot can show with a count of 0, if the profile has new recent players. Without a profile,
  // only the count decides.
  View().friendsNotification->SetActive(count > 0 || (profile && profile->Progress.HasNewRecentPlayers));
}

// --- to the other pages ---

template <class Page>
void HomeController::Open(std::string_view name) const {
  // Doesn't go home first, unlike the bar's buttons, since these presses come from the first page
  // itself.
  MenuPages::Of(*this)->Open<Page>(name);
}

void HomeController::OnEquipmentBtn() {
  auto* loadout = MenuPages::Of(*this)->Find<EquipmentLoadoutController>();
  if (!loadout) return;
  // The loadout is updated before its page becomes active, so this handler activates the page
  // itself instead of calling Open.
  loadout->UpdateCurrentLoadoutValue(-1, {}, false);
  // Only presses made while the dot is visible count as a response to it.
  if (View().notification->ActiveSelf()) AnalyticsManager::Instance()->TrackTapNewSignalCustomize();
  loadout->Owner().SetActive(true);
}
void HomeController::OnOwnGameBtn() {
  Open<OwnGameController>();
}
void HomeController::OnLeaguesBtn() {
  Open<LeaguesController>();
}
void HomeController::OnBtnFriendsClick() {
  Open<FriendsController>();
}
void HomeController::OnBtnMorkinsModeClick() {
  Open<Leaderboards::LeaderboardsController>("Survival");
}

void HomeController::OnRegionBtn() {
  ShowPopup<PopupChangeRegionView>();
}

void HomeController::OnBtnDailyBonusClick() {
  if (auto* popup = ShowPopup<PopupDailyBonusView>()) popup->OnUpdateView();
}

void HomeController::OnBtnWhatIsNewClick() {
  ShowPopup<PopupWhatIsNew>();
}
