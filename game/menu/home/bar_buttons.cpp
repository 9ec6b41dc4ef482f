/*
 * Turns presses on the menu bar, its side panel and the back key into page changes. Handlers that
 * would take the player out of a squad first call CheckMatchLobby and stop if it asks a question;
 * the player's consent then runs the same handler again. Most pages open through OpenFromHome,
 * which returns to the first page beforehand. The bar's events come from this object's own view,
 * those of the side panel from the panel's view.
 */
#include "game/menu/home/bar_buttons.h"

#include "game/account/analytics/analytics_manager.h"
#include "game/framework/core/back_key.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/paying/not_enough_currency.h"
#include "game/menu/shell/menu_pages.h"
#include "game/menu/shell/sidebar.h"
#include "game/menu/shop/black_market.h"
#include "game/menu/shop/shop.h"
#include "game/menu/squad/lobby_popups.h"
#include "game/menu/squad/match_lobby.h"
#include "game/menu/welcome/daily_bonus.h"

class LeaguesController;
class OptionsController;
class PlayerProfileController;
class StoreMainPageController;
namespace Leaderboards {
class LeaderboardsController;
}

void BarButtons::_OnEnable() {
  MenuHUDView& view = View();
  view.OnBtnBackClickEvent.Hear(this, &BarButtons::OnBackBtn);
  view.OnBtnPlayerInfoClickEvent.Hear(this, &BarButtons::OnPlayerInfoBtn);
  view.OnBtnStoreClickEvent.Hear(this, &BarButtons::OnStoreBtn);
  view.OnBtnShopClickEvent.Hear(this, &BarButtons::OnShopBtn);
  view.OnBtnLeaderboardClickEvent.Hear(this, &BarButtons::OnLeaderboardBtn);
  view.OnBtnMenuClickEvent.Hear(this, &BarButtons::OnMenuBtn);
  view.OnBtnAddGoldClickEvent.Hear(this, &BarButtons::OnBtnAddGold);
  view.OnBtnAddCreditsClickEvent.Hear(this, &BarButtons::OnBtnAddCredits);
  view.OnBtnStoreCurrencyClickEvent.Hear(this, &BarButtons::OnStoreCurrencyBtn);
  view.OnBtnOptionsClickEvent.Hear(this, &BarButtons::OnBtnOptionsClick);
  SidebarMenuView& panel = view._sidebarMenuController->View();
  panel.OnBtnDailyBonusClickEvent.Hear(this, &BarButtons::OnBtnDailyBonusClick);
  panel.OnBtnSettingsClickEvent.Hear(this, &BarButtons::OnBtnSettingsClick);
  panel.OnBtnReplayKitClickEvent.Hear(this, &BarButtons::OnBtnReplayKitClick);
  panel.OnBtnTutorClickEvent.Hear(this, &BarButtons::OnBtnTutorClick);
  BackKey::Take(this, &BarButtons::OnBackKey);
  // Tried on each enabling, because the shop may not be found the first time.
  OnStorePreload();
}

void BarButtons::OnStorePreload() {
  const auto* pages = MenuPages::Of(*this);
  const auto* shop = pages ? pages->Find<ShopController>() : nullptr;
  // The order of the two tests matters: without a shop, the exchange is skipped and the flag stays
  // false, so the next enabling tries again. Once a shop is found, the flag is set and later calls
  // end here.
  if (!shop || std::exchange(hasPreloaded, true)) return;
  if (const auto& market = shop->View()._blackMarketController) market->Preload();
}

bool BarButtons::IsInSquad() const {
  const auto* squad = MenuPages::Of(*this)->Find<MatchLobbyController>();
  // Finding the lobby page isn't enough, since it can exist while it is inactive.
  return squad && squad->Owner().ActiveSelf();
}

// Asks players who are gathering a squad before they leave it. If they agree, `again` runs the same button's
// handler again, which then continues.
bool BarButtons::CheckMatchLobby(void (BarButtons::*again)()) {
  // Outside a squad, the popup isn't opened at all and the result is false, so the caller goes on
  // at once.
  return IsInSquad() && AskFirst<PopupQuitLobbyView>([this, again] { (this->*again)(); });
}

template <class Page>
void BarButtons::OpenFromHome(std::string_view name) {
  // Must come before Open, since going home closes the other pages and would close the new one
  // too.
  Get<MenuHUDController>()->OnHomeBtn();
  MenuPages::Of(*this)->Open<Page>(name);
}

void BarButtons::OnBackKey() {
  if (!CheckMatchLobby(&BarButtons::OnBackKey)) Get<MenuHUDController>()->HandleBack(false, true);
}

void BarButtons::OnPlayerInfoBtn() {
  if (!CheckMatchLobby(&BarButtons::OnPlayerInfoBtn)) OpenFromHome<PlayerProfileController>();
}

void BarButtons::OnStoreBtn() {
  if (CheckMatchLobby(&BarButtons::OnStoreBtn)) return;
  OpenFromHome<StoreMainPageController>();
  // Tracked after the squad check, so a press that only brings up the question isn't counted until
  // the player agrees.
  AnalyticsManager::Instance()->TrackShopTap();
}

// Going back from the shop leads to the store's first page.
void BarButtons::OnShopBtn() {
  if (CheckMatchLobby(&BarButtons::OnShopBtn)) return;
  OpenFromHome<StoreMainPageController>();
  MenuPages::Of(*this)->Open<ShopController>();
  AnalyticsManager::Instance()->TrackShopTap();
}

void BarButtons::OnLeaderboardBtn() {
  if (CheckMatchLobby(&BarButtons::OnLeaderboardBtn)) return;
  // Opened first, with the leaderboards on top, in the same way as the store and the shop in
  // OnShopBtn.
  OpenFromHome<LeaguesController>();
  MenuPages::Of(*this)->Open<Leaderboards::LeaderboardsController>("Leaderboards");
}

// The side panel opens on top of any page, except for a squad: the player has agreed to leave that.
void BarButtons::OnMenuBtn() {
  if (CheckMatchLobby(&BarButtons::OnMenuBtn)) return;
  // Can still be true after the check above, because a player's consent doesn't itself leave the
  // squad.
  if (IsInSquad()) Get<MenuHUDController>()->OnHomeBtn();
  View()._sidebarMenuController->Owner().SetActive(true);
}

static void AskForMoney(CurrencyType type) {
  // If the popup isn't registered, the press does nothing.
  if (auto* popup = PopupManager::Instance()->GetRegisteredPopup<PopupNotEnoughCurrencyView>())
    popup->Offer(type);
}
// This popup and the next open on top of the current page, which stays open, even a squad.
void BarButtons::OnBtnAddGold() {
  AskForMoney(CurrencyType::Gold);
}
void BarButtons::OnBtnAddCredits() {
  AskForMoney(CurrencyType::Credits);
}

void BarButtons::OnStoreCurrencyBtn() {
  if (CheckMatchLobby(&BarButtons::OnStoreCurrencyBtn)) return;
  OpenFromHome<StoreMainPageController>();
  auto& shop = *MenuPages::Of(*this)->Find<ShopController>();
  shop.Owner().SetActive(true);
  // Uses the view's own click method, so the shop reacts as it does to a press on its currency
  // button.
  shop.View().OnShopBtnCurrencyClick();
}

void BarButtons::OnBtnOptionsClick() {
  if (!CheckMatchLobby(&BarButtons::OnBtnOptionsClick)) OpenFromHome<OptionsController>();
}

// --- the side panel ---

void BarButtons::OnBtnDailyBonusClick() {
  // The panel closes even if the popup can't be shown.
  if (auto* popup = ShowPopup<PopupDailyBonusView>()) popup->OnUpdateView();
  View()._sidebarMenuController->Close();
}
void BarButtons::OnBtnSettingsClick() {
  // The side panel's handlers don't ask about the squad, because OnMenuBtn has done so before
  // opening the panel.
  OpenFromHome<OptionsController>();
}
void BarButtons::OnBtnReplayKitClick() {
  OpenFromHome<OptionsController>();
  View()._sidebarMenuController->View().replayKitController->SetActive(true);
}

// Doesn't close the panel, since the scene changes.
void BarButtons::OnBtnTutorClick() {
  Owner().Root().Get<MainSceneConnection>()->LoadTutor();
}
