#include "game/menu/welcome/menu_news.h"

#include "engine/storage/settings.h"
#include "engine/time/time.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/character/player_settings_storage.h"
#include "game/account/leagues.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/purchases/purchase_context.h"
#include "game/account/push_manager.h"
#include "game/framework/platform/platform_util.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/hub/popup_queue.h"
#include "game/menu/parts/your_reward.h"
#include "game/menu/paying/promo_iap_manager.h"
#include "game/menu/results/award_boxes.h"
#include "game/menu/shell/shell_popups.h"
#include "game/menu/tournament/tournament_popups.h"
#include "game/menu/welcome/boxes_left.h"
#include "game/menu/welcome/daily_bonus.h"
#include "game/menu/welcome/level_up.h"
#include "game/menu/welcome/new_league.h"

namespace {

using Hub = MainSceneConnection;
using Turn = PopupQueue::Turn;

constexpr float kNewLeagueDelay = 2;   // seconds
constexpr int kNotificationStart = 2;  // the launch at which the game asks whether it may send notifications
constexpr int kRateWins = 5, kRateEachLaunch = 3;  // when the player is asked to rate the game

template <class T>
T* Popup() {
  return PopupManager::Instance()->GetRegisteredPopup<T>();
}

// Adds a popup to the queue if its own IsNeedShow() returns true.
template <class T>
void AddIfDue(Turn turn) {
  const auto* popup = Popup<T>();
  if (popup && popup->IsNeedShow()) PopupQueue::Add(turn, [] { ShowPopup<T>(); });
}

void TellOfTournaments() {
  const auto& tournament = GameOnManager::CurrentTournamentInfo;
  const auto* popup = Popup<PopupTournamentUnlockedView>();
  if (popup && !popup->Shown() && tournament && !tournament->IsOver())
    ShowPopup<PopupTournamentUnlockedView>();
}

void ShowDailyBonus() {
  const auto* popup = Popup<PopupDailyBonusView>();
  if (auto* controller = popup ? popup->Get<PopupDailyBonusController>() : nullptr) controller->Initialize();
}

}

void MenuNews::WhenEnabled() {
  Get<PlayerSettingsStorage>()->OnDataLoaded.Hear(this, &MenuNews::PrepareOffers);
  Get<Hub>()->OnMenuShown.Hear(this, &MenuNews::CheckPopups);
  // Accepting an invitation closes all popups, so show these again after the squad.
  Own::Login().OnAcceptInvitationResult.Hear(this, &MenuNews::AskForOwed);
}

void MenuNews::PrepareOffers() {
  PromoIapManager::Instance()->GetPlacementsManager().OnUpdatePlayFabData();
}

void MenuNews::AskForOwed() {
  if (!Own::IsInTournament()) PopupQueue::Add(Turn::Boxes, IfAlive(this, [this] { AskWhatIsOwed(); }));
}

void MenuNews::CheckPopups() {
  if (std::exchange(Hub::playersNotFound, false))
    return PopupQueue::Add(Turn::PlayersNotFound, [] { ShowPopup<PopupPlayersNotFoundView>(); });
  AddIfDue<PopupWhatIsNew>(Turn::WhatIsNew);
  AddIfDue<PopupTournamentInfoView>(Turn::TournamentInfo);
  if (!Own::Profile()) return;
  AskForPrizeSkin();
  AskForOwed();
  TellOfLeague();
  AddOffers();
}

// Requests the skin that players get for a number of wins in tournaments.
void MenuNews::AskForPrizeSkin() {
  if (!Own::IsInTournament() || isRunningOnGetTournamentSkin) return;
  auto& store = Own::Store();
  const auto* item = store.GetItemFromCatalog(PlayFabManager::PackTournamentRewardsSkinsId);
  const auto settings =
      item ? ReadJson<PackTournamentRewardsPrizesSkinsInitSettings>(item->CustomData, item->ItemId)
           : std::nullopt;
  if (!settings || Own::Profile()->Tournament.winsForSkins < settings->Wins) return;
  isRunningOnGetTournamentSkin = true;
  PopupQueue::Expect(Turn::TournamentSkin);
  const auto failed = [this] {
    isRunningOnGetTournamentSkin = false;
    PopupQueue::Drop(Turn::TournamentSkin);
  };
  store.GetTournamentSkin(IfAlive(this, [this](const std::string& skinId) { OnGetTournamentSkin(skinId); }),
                          IfAlive(this, failed));
}

void MenuNews::OnGetTournamentSkin(const std::string& skinId) {
  isRunningOnGetTournamentSkin = false;
  auto& tournament = Own::Profile()->Tournament;
  tournament.winsForSkins = 0;
  auto& backend = *PlayFabManager::Instance();
  backend.SetUserData("Tournament", JsonText(tournament), false);
  const auto show = [skinId] {
    if (auto* popup = Popup<PopupYourRewardView>()) popup->ActivateTournamentSkinTitle();
    PromoIapManager::Instance()->ShowReward(skinId);
  };
  const auto stored = [skinId, show] {
    if (skinId.empty()) return PopupQueue::Drop(Turn::TournamentSkin);
    PopupQueue::Add(Turn::TournamentSkin, show);
    Own::Store().GetCombinedInfo();
  };
  backend.SendUserData(IfAlive(this, stored));
}

// Sends the request only when its turn has come, so that the answer is up to date.
void MenuNews::AskWhatIsOwed() {
  PopupQueue::Expect(Turn::Boxes);
  Own::Store().GetOwedRewards(IfAlive(this, [this](const OwedRewards& owed) { OnOwedRewards(owed); }));
}

void MenuNews::OnOwedRewards(const OwedRewards& owed) {
  PopupQueue::Drop(Turn::Boxes);
  if (owed.boxes > 0)
    PopupQueue::Add(Turn::Boxes, [owed] {
      ShowPopup<PopupBoxesLeftView>([&](auto& popup) { popup.boxes->UpdateView(owed); });
    });
  if (owed.training) PopupQueue::Add(Turn::Training, [] { ShowPopup<PopupTrainingCompletedView>(); });
  if (owed.levels > 0)
    PopupQueue::Add(Turn::Level, IfAlive(this, [this, count = owed.levels] { TellOfLevels(count); }));
}

// Shows one popup for each level, with that level's reward.
void MenuNews::TellOfLevels(int count) {
  const int level = Own::Profile()->Progress.CurrentLevel;
  if (auto* popup = Popup<PopupNewExperienceLevelView>()) {
    popup->NewExperienceLevelCounter = count - 1;
    // Waits until the player can see the next one: the service rewards each level only once, and a squad may
    // take the player to a match.
    const auto ask = IfAlive(this, [this] { AskForLevelReward(); });
    popup->LevelUpReward = [ask] { PopupQueue::Add(Turn::Level, ask); };
  }
  AskForLevelReward();
  if (level - count < GameOnManager::requiredLevel && level >= GameOnManager::requiredLevel)
    PopupQueue::Add(Turn::TournamentUnlocked, TellOfTournaments);
  AnalyticsManager::Instance()->TrackPlayerLevel(level);
}

void MenuNews::AskForLevelReward() {
  PopupQueue::Expect(Turn::Level);
  Own::Store().LevelUpReward(
      IfAlive(this, [this](const OrderedMap<std::string, int>& reward) { OnLevelUpReward(reward); }));
}

void MenuNews::OnLevelUpReward(const OrderedMap<std::string, int>& reward) {
  PopupQueue::Drop(Turn::Level);
  if (reward.Empty()) return;  // another menu has already received it, or the next one requests it again
  Own::Store().GetUserVirtualCurrency();
  // As a reward, it isn't replaced by the message about the levels that are still owed.
  PopupQueue::Add(Turn::Reward, [reward] {
    ShowPopup<PopupNewExperienceLevelView>([&](auto& popup) { popup.vc = reward; });
  });
}

void MenuNews::TellOfLeague() {
  const auto league = PlayFabManager::Instance()->TryGetLeague(-1);
  if (!league) return;
  // The match results do this, too, but the game may have been closed before that.
  if (!league->WelcomeReward.empty()) RememberLeague(league->Name);
  if (NewLeague()) StartRoutine(ShowPopupNewLeague());
}

// The player sees the menu first, unless another popup has covered it: then this one follows immediately.
Routine MenuNews::ShowPopupNewLeague() {
  PopupQueue::Expect(Turn::League);
  const double due = Time::Now() + kNewLeagueDelay;
  co_await Until([due] { return Time::Reached(due) || PopupManager::Instance()->IsShowing(); });
  PopupQueue::Add(Turn::League, [] { ShowPopup<PopupNewLeagueView>(); });
}

void MenuNews::AddOffers() {
  if (Settings::GetInt("AllowNotificationsFlag") == kNotificationStart && !PushManager::HasChosen())
    PopupQueue::Add(Turn::Notifications, [] { PushManager::Instance()->AllowNotifications(); });
  if (OrvantaPurchaseContext::Instance()->IsPromotionalPurchase())
    PopupQueue::Add(Turn::Purchase, IfAlive(this, [this] { ContinuePurchase(); }));
  if (Own::Store().ServerDateTime().Year() == 1) {
    PopupQueue::Expect(Turn::DailyBonus);
    PlayFabManager::Instance()->GetTime([] { PopupQueue::Add(Turn::DailyBonus, ShowDailyBonus); });
  } else {
    PopupQueue::Add(Turn::DailyBonus, ShowDailyBonus);
  }
  PopupQueue::Add(Turn::Offer, [] { PromoIapManager::Instance()->ShowMainSceneBanner(); });
  PopupQueue::Add(Turn::RateUs, ShowRateUsPopup);
}

// Continues a purchase that was started in the platform's store before the game ran.
void MenuNews::ContinuePurchase() {
  auto* purchases = OrvantaPurchaseContext::Instance();
  purchases->OnSuccessPurchase.Add(this, &MenuNews::OnPromotionalPurchase);
  purchases->OnFailPurchase.Add(this, &MenuNews::ForgetPurchase);
  Get<Hub>()->ShowPending(true);
  purchases->ContinuePromotionalPurchases();
}

void MenuNews::OnPromotionalPurchase(const std::string& productId) {
  PromoIapManager::Instance()->ShowReward(productId);
  ForgetPurchase();
}

void MenuNews::ForgetPurchase() {
  auto* purchases = OrvantaPurchaseContext::Instance();
  purchases->OnSuccessPurchase.Remove(this, &MenuNews::OnPromotionalPurchase);
  purchases->OnFailPurchase.Remove(this, &MenuNews::ForgetPurchase);
  Get<Hub>()->ShowPending(false);
}

void MenuNews::ShowRateUsPopup() {
  if (Hub::isShowRateUsPopup || PlayFabManager::Instance()->GetStatistics("NumOfWins") < kRateWins ||
      AnalyticsManager::Instance()->LaunchCount() % kRateEachLaunch != 0)
    return;
  Hub::isShowRateUsPopup = true;
  PlatformUtil::ShowRateUsPopUp();
}
