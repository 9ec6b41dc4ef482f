// The menu's loaders, and the popups that are due when they have gone.
#include "engine/scene/application.h"
#include "engine/storage/settings.h"
#include "engine/time/time.h"
#include "game/backend/account/playfab_manager.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/platform/push_manager.h"
#include "game/framework/screens/loading.h"
#include "game/framework/services/analytics_manager.h"
#include "game/match/loading_match.h"
#include "game/match/main_scene_connection.h"
#include "game/menu/home/daily_bonus.h"
#include "game/menu/home/level_up.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/social/first_visit.h"
#include "game/menu/social/new_league.h"
#include "game/menu/store/promo_iap_manager.h"
#include "game/menu/store/purchase_context.h"
#include "game/menu/store/store_popups.h"
#include "game/tournament/game_mode_popup.h"
#include "game/tournament/tournament_popups.h"

namespace {

constexpr float kShortestLoading = 2.5f;  // seconds: no loader only flashes up
constexpr float kNewLeagueDelay = 2;
constexpr int kNotificationStart = 2;              // the start of the game at which it may notify
constexpr int kRateWins = 5, kRateEachLaunch = 3;  // when a player is asked for a rating

template <class T>
T* Popup() {
  return PopupManager::Instance()->GetRegisteredPopup<T>();
}

}

// --- loaders ---

std::array<Ref<SceneObject>, 4> MainSceneConnection::Loaders() const {
  // An entry may be null, so IsLoaderShown() and HideLoaders() test each one before they use it.
  return {LoadingPrefab, LoadingMatchPrefab, LoadingGameModeEndPrefab, LoadingGameModeStartPrefab};
}

bool MainSceneConnection::IsLoaderShown() const {
  const auto loaders = Loaders();
  return std::any_of(loaders.begin(), loaders.end(),
                     [](const auto& loader) { return loader && loader->ActiveSelf(); });
}

void MainSceneConnection::HideLoaders() {
  for (const auto& loader : Loaders()) {
    if (loader) loader->SetActive(false);
  }
}

// Map numbers count from 1. With three scenes, 3 shows the preview at index 2, while 0 and 4 fall
// back to the general loader.
void MainSceneConnection::ShowLoading(int mapNumber) {
  if (mapNumber < 1 || mapNumber > std::ssize(m_scenes)) {
    LoadingPrefab->SetActive(true);
  } else {
    LoadingMatchPrefab->Get<LoadingMatch>()->ShowLoading(m_scenes[mapNumber - 1].m_Preview);
  }
  // RestOfLoading() measures from this moment, so it must be set anew whenever a timed loader
  // appears.
  loadingTimeStarted = Time::Now();
}

// Leaves loadingTimeStarted as it is, so RestOfLoading() keeps counting from the last loader that
// set it.
void MainSceneConnection::ShowLoading(bool state, bool main) {
  LoadingPrefab->SetActive(state);
  if (state) LoadingPrefab->Get<Loading>()->ShowLoading(main);
}

void MainSceneConnection::ShowGameModeLoading(bool start) {
  showGameModeLoading = start;
  (start ? LoadingGameModeStartPrefab : LoadingGameModeEndPrefab)->Get<LoadingGameMode>()->ShowLoading();
  loadingTimeStarted = Time::Now();
}

// Returns the seconds that a loader must still stay: 1.5 when it has been up for 1 second, 0 after
// 4 seconds. The upper bound matters if the clock has been set back, as the wait could otherwise
// exceed 2.5 seconds.
float MainSceneConnection::RestOfLoading() const {
  const auto shown = static_cast<float>(Time::Now() - loadingTimeStarted);
  return std::clamp(kShortestLoading - shown, 0.0f, kShortestLoading);
}

void MainSceneConnection::HideLoading() {
  if (gameOnManager && gameOnManager->StartGameOn()) return;  // it asks again when it is done
  // The two flags allow one waiting routine at a time. A second one would hide the loaders and run
  // the popups twice.
  if (IsLoaderShown() && !loaderIsHiding && !loaderIsWaiting) StartRoutine(HideLoadingC(RestOfLoading()));
}

Routine MainSceneConnection::HideLoadingC(float delay) {
  loaderIsHiding = true;
  co_await Seconds(delay);
  // The loaders must go before CheckPopups() runs, because that returns at once while
  // LoadingPrefab is active.
  HideLoaders();
  loaderIsHiding = false;
  _menuHUDController->View().UpdatePlayerInfo();
  CheckPopups();
  ShowRateUsPopup();
}

// Leaves the loader on the screen and calls then after the shortest display time. If no loader is
// shown, or one is already hiding or waiting, then is dropped without being called.
void MainSceneConnection::WaitLoading(std::function<void()> then) {
  if (IsLoaderShown() && !loaderIsHiding && !loaderIsWaiting)
    StartRoutine(WaitLoadingC(RestOfLoading(), std::move(then)));
}

Routine MainSceneConnection::WaitLoadingC(float delay, std::function<void()> then) {
  loaderIsWaiting = true;
  co_await Seconds(delay);
  // Cleared before the callback, so that then may call HideLoading(), which starts nothing while
  // this flag is set.
  loaderIsWaiting = false;
  if (then) then();
}

void MainSceneConnection::ShowPending(bool state) {
  if (auto* popup = Popup<PopupPending>()) popup->Owner().SetActive(state);
}

// --- the popups, one after the other: each calls for the next one when it closes ---

std::function<void()> MainSceneConnection::NextPopup() {
  // The chain has no stored position: each popup that closes starts CheckPopups() from the top. So
  // every step has to return false once it is done, or the later ones never get their turn.
  return IfAlive(this, [this] { CheckPopups(); });
}

// Whoever is new answers for himself first: his consent, and a name.
bool MainSceneConnection::IsBeingAsked() const {
  return _namePopupController->Owner().ActiveSelf() ||
         _protectionRegulationPopupController->Owner().ActiveSelf();
}

// Runs the steps in order of priority. A step returns true when it has taken the turn, by opening
// a popup, finding one open or sending a request, and the rest then wait for the next call.
void MainSceneConnection::CheckPopups() {
  if (isRunningOnGetTournamentSkin || LoadingPrefab->ActiveSelf() || IsBeingAsked()) return;
  // ShowNews() works without a profile and so comes first. The steps after the Profile() test
  // dereference it unchecked.
  if (ShowNews() || !Profile() || ShowPrizeSkin() || ShowTraining()) return;

  const auto league = PlayFabManager::Instance()->TryGetLeague(-1);
  // Null when there is no league or no entry for it. Only an entry that says false counts as a new
  // league.
  const bool* wasOpened = league ? Profile()->Progress.LeagueWasOpened.Find(league->Name) : nullptr;
  const bool newLeague = wasOpened && !*wasOpened;
  if (ShowLevelUp(newLeague)) return;
  if (!newLeague) return ShowOffers();
  const auto* levelUp = Popup<PopupNewExperienceLevelView>();
  // When the level popup carries ShowNewLeaguePopup, set by ShowLevelUp(), the league popup is not
  // started from here as well.
  if (!levelUp || !levelUp->ShowNewLeaguePopup) StartRoutine(ShowPopupNewLeague());
}

bool MainSceneConnection::ShowNews() {
  // Reading the flag also clears it, so the message appears once and the next pass gets beyond
  // this step.
  if (std::exchange(playersNotFound, false)) {
    if (auto* popup = Popup<PopupPlayersNotFoundView>()) return popup->Show(), true;
  }
  auto* whatIsNew = Popup<PopupWhatIsNew>();
  if (whatIsNew && whatIsNew->IsNeedShow()) return whatIsNew->Show(NextPopup()), true;
  auto* gameMode = Popup<PopupGameModeView>();
  // This popup is already open, so it only receives the callback, and returning true keeps others
  // from opening over it.
  if (gameMode && gameMode->Owner().ActiveSelf()) return gameMode->OnCheckPopups = NextPopup(), true;
  auto* tournament = Popup<PopupTournamentInfoView>();
  if (!tournament || !tournament->IsNeedShow()) return false;
  tournament->OnCheckPopups = NextPopup();
  tournament->Show();
  return true;
}

// A skin for a number of wins in tournaments.
bool MainSceneConnection::ShowPrizeSkin() {
  if (!IsTournamentMode()) return false;
  auto& store = PlayFabManager::Instance()->PlayFabStore();
  const auto* item = store.GetItemFromCatalog(PlayFabManager::PackTournamentRewardsSkinsId);
  const auto settings =
      item ? ReadJson<PackTournamentRewardsPrizesSkinsInitSettings>(item->CustomData, item->ItemId)
           : std::nullopt;
  // A missing catalog item or unreadable settings end the step here. If the settings ask for 5
  // wins, 4 are too few and 5 start the request.
  if (!settings || Profile()->Tournament.winsForSkins < settings->Wins) return false;
  // Set before the request, because CheckPopups() may run again before the answer comes and would
  // ask for a second skin. Both callbacks clear it.
  isRunningOnGetTournamentSkin = true;
  store.GetTournamentSkin(IfAlive(this, [this](const std::string& skinId) { OnGetTournamentSkin(skinId); }),
                          IfAlive(this, [this] { isRunningOnGetTournamentSkin = false; }));
  return true;
}

void MainSceneConnection::OnGetTournamentSkin(const std::string& skinId) {
  isRunningOnGetTournamentSkin = false;
  auto& tournament = Profile()->Tournament;
  // Reset before the profile is turned into text, so that the stored copy holds 0 too. With the
  // old count, the next CheckPopups() would request another skin.
  tournament.winsForSkins = 0;
  auto& backend = *PlayFabManager::Instance();
  backend.SetUserData("Tournament", JsonText(tournament), false);
  const auto stored = [this, skinId] {
    // Without a skin there is no reward popup whose closing could continue the chain, so it goes
    // on from here.
    if (skinId.empty()) return CheckPopups();
    if (auto* popup = Popup<PopupYourRewardView>()) {
      popup->OnCheckPopups = NextPopup();
      popup->ActivateTournamentSkinTitle();
    }
    PromoIapManager::Instance()->ShowReward(skinId);
    PlayFabManager::Instance()->PlayFabStore().GetCombinedInfo();
  };
  // The reward is shown from the callback of this call, after the new count has been sent.
  backend.SendUserData(IfAlive(this, stored));
}

bool MainSceneConnection::ShowTraining() {
  auto* popup = Popup<PopupTrainingCompletedView>();
  if (!popup) return false;
  // An open popup holds the chain, even if its own conditions no longer apply.
  if (popup->Owner().ActiveSelf()) return true;
  if (IsTournamentMode() || !showTrainingPopup || Profile()->Progress.TrainingCompleted) return false;
  showTrainingPopup = false;
  popup->OnCheckPopups = NextPopup();
  popup->Owner().SetActive(true);
  return true;
}

bool MainSceneConnection::ShowLevelUp(bool newLeague) {
  const int level = Profile()->Progress.CurrentLevel;
  // A negative oldLevelNumber means that there is no earlier level to compare with.
  if (oldLevelNumber < 0 || oldLevelNumber >= level) return false;
  // Taking the old level out makes this step run once per rise; the next pass finds -1 and moves
  // on.
  const int before = std::exchange(oldLevelNumber, -1);
  // True only if this rise crosses the limit. With a required level of 5, going from 4 to 6
  // unlocks tournaments, but going from 5 to 6 does not.
  const bool unlocksTournaments =
      before < GameOnManager::requiredLevel && level >= GameOnManager::requiredLevel;
  auto* tournaments = Popup<PopupTournamentUnlockedView>();
  if (unlocksTournaments && tournaments) tournaments->OnCheckPopups = NextPopup();

  const auto ask = [this] {
    PlayFabManager::Instance()->PlayFabStore().LevelUpReward(
        IfAlive(this, [this](const OrderedMap<std::string, int>& reward) { OnLevelUpReward(reward); }));
  };
  if (auto* popup = Popup<PopupNewExperienceLevelView>()) {
    popup->canShowPopupTournamentUnlocked = unlocksTournaments;
    // Counts the levels beyond the first one gained: a rise from 3 to 6 gives 2.
    popup->NewExperienceLevelCounter = level - before - 1;
    popup->LevelUpReward = IfAlive(this, ask);
    popup->ShowNewLeaguePopup = newLeague;
  }
  // Requests one reward now. The popup holds the same request as LevelUpReward and can repeat it.
  ask();
  AnalyticsManager::Instance()->TrackPlayerLevel(level);
  return true;
}

// The level popup opens here and not in ShowLevelUp(), because it needs the reward from the
// answer.
void MainSceneConnection::OnLevelUpReward(const OrderedMap<std::string, int>& reward) {
  PlayFabManager::Instance()->PlayFabStore().GetUserVirtualCurrency();
  if (auto* popup = Popup<PopupNewExperienceLevelView>()) {
    popup->vc = reward;
    popup->Show();
  }
}

Routine MainSceneConnection::ShowPopupNewLeague() {
  co_await Seconds(kNewLeagueDelay);
  if (auto* popup = Popup<PopupNewLeagueView>()) popup->Show();
}

void MainSceneConnection::ShowOffers() {
  // The options keep the player's own choice under the same key.
  if (Settings::GetInt("AllowNotificationsFlag") == kNotificationStart &&
      !Settings::Has("isAllowNotification"))
    PushManager::Instance()->AllowNotifications();
  if (OrvantaPurchaseContext::Instance()->IsPromotionalPurchase()) return ContinuePurchase();
  // The year 1 marks a server time that hasn't been fetched. The daily bonus waits for it:
  // GetTime() gets the callback that starts the chain again, and the next pass comes through here
  // with a real date.
  if (PlayFabManager::Instance()->PlayFabStore().ServerDateTime().Year() == 1) {
    PlayFabManager::Instance()->GetTime(NextPopup());
  } else {
    ShowDailyBonus();
  }
}

// It was begun in the platform's store, before the game ran.
void MainSceneConnection::ContinuePurchase() {
  auto* purchases = OrvantaPurchaseContext::Instance();
  // Both handlers are added before the purchase continues, so that an immediate result is heard
  // too.
  purchases->OnSuccessPurchase.Add(this, &MainSceneConnection::OnPromotionalPurchase);
  purchases->OnFailPurchase.Add(this, &MainSceneConnection::OnPromotionalPurchaseFailed);
  ShowPending(true);
  purchases->ContinuePromotionalPurchases();
}

void MainSceneConnection::OnPromotionalPurchase(const std::string& productId) {
  // ContinuePurchase() adds the handlers each time it runs, so each outcome has to remove them, or
  // a later purchase would be handled twice.
  ForgetPurchase();
  if (auto* popup = Popup<PopupYourRewardView>()) popup->OnCheckPopups = NextPopup();
  PromoIapManager::Instance()->ShowReward(productId);
  ShowPending(false);
}

void MainSceneConnection::OnPromotionalPurchaseFailed() {
  ForgetPurchase();
  ShowPending(false);
  // No reward popup follows a failure, so the chain is continued directly.
  CheckPopups();
}

void MainSceneConnection::ForgetPurchase() {
  auto* purchases = OrvantaPurchaseContext::Instance();
  purchases->OnSuccessPurchase.Remove(this, &MainSceneConnection::OnPromotionalPurchase);
  purchases->OnFailPurchase.Remove(this, &MainSceneConnection::OnPromotionalPurchaseFailed);
}

void MainSceneConnection::ShowDailyBonus() {
  auto* popup = Popup<PopupDailyBonusView>();
  if (!popup) return;
  // Initialize() comes before the test below, which reads whether the bonus popup is open. If it
  // stayed closed, the banner takes its place.
  if (auto* controller = popup->Get<PopupDailyBonusController>()) controller->Initialize();
  if (popup->Owner().ActiveSelf()) {
    popup->OnCheckPopups = NextPopup();
  } else {
    ShowPromoBanner();
  }
}

void MainSceneConnection::ShowPromoBanner() {
  // The banner gives way to the name popup and to whatever popup is on top.
  if (!_namePopupController->Owner().ActiveSelf() && !PopupManager::Instance()->GetUpper())
    PromoIapManager::Instance()->ShowMainSceneBanner();
}

void MainSceneConnection::ShowRateUsPopup() {
  // Asks at most once in the life of this object, from 5 wins on and at launches whose number
  // divides by 3: launch 6 qualifies, launch 7 doesn't.
  if (isShowRateUsPopup || PlayFabManager::Instance()->GetStatistics("NumOfWins") < kRateWins ||
      AnalyticsManager::Instance()->LaunchCount() % kRateEachLaunch != 0)
    return;
  isShowRateUsPopup = true;
  PlatformUtil::ShowRateUsPopUp();
}
