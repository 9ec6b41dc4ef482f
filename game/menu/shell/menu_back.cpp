// Back navigation, and the bar's buttons. Before a button opens its page, it closes all others.
#include "engine/scene/application.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/playfab_manager.h"
#include "game/framework/core/back_key.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/paying/store_popups.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/menu_pages.h"
#include "game/menu/shell/sidebar.h"
#include "game/menu/shop/black_market.h"
#include "game/menu/shop/shop.h"
#include "game/menu/squad/lobby_popups.h"
#include "game/menu/squad/match_lobby.h"
#include "services/rooms/client.h"

// These pages serve only as template arguments here, so declarations are enough.
class LeaguesController;
class OptionsController;
class PlayerProfileController;
class StoreMainPageController;
namespace Leaderboards {
class LeaderboardsController;
}

void MenuHUDController::LeaveRoom() {
  if (!Rooms::InRoom()) return;
  // The pending display starts before the room is left. Without a hub at the root, the room is
  // left all the same.
  if (auto* hub = Owner().Root().Get<MainSceneConnection>()) hub->ShowPending(true);
  Rooms::Leave();
}

void MenuHUDController::HandleBack(bool home, bool leaveRoom) {
  if (leaveRoom) LeaveRoom();
  const auto& sidebar = View()._sidebarMenuController;
  // Read before the panel is closed, because the last line needs to know whether it was open at
  // the start.
  const bool isAside = sidebar && sidebar->Owner().ActiveSelf();
  if (isAside) sidebar->Close();
  auto* pages = MenuPages::Of(*this);
  if (home) return pages->GoHome();
  // Closing the panel uses up the step back, so the page beneath it stays open. Going home does
  // both.
  if (!isAside) pages->Back();
}

// --- the buttons of the bar ---

void MenuHUDController::_OnEnable() {
  MenuHUDView& view = View();
  view.OnBtnBackClickEvent.Hear(this, &MenuHUDController::OnBackBtn);
  view.OnBtnPlayerInfoClickEvent.Hear(this, &MenuHUDController::OnPlayerInfoBtn);
  view.OnBtnStoreClickEvent.Hear(this, &MenuHUDController::OnStoreBtn);
  view.OnBtnShopClickEvent.Hear(this, &MenuHUDController::OnShopBtn);
  view.OnBtnLeaderboardClickEvent.Hear(this, &MenuHUDController::OnLeaderboardBtn);
  view.OnBtnMenuClickEvent.Hear(this, &MenuHUDController::OnMenuBtn);
  view.OnBtnAddGoldClickEvent.Hear(this, &MenuHUDController::OnBtnAddGold);
  view.OnBtnAddCreditsClickEvent.Hear(this, &MenuHUDController::OnBtnAddCredits);
  view.OnBtnStoreCurrencyClickEvent.Hear(this, &MenuHUDController::OnStoreCurrencyBtn);
  view.OnBtnOptionsClickEvent.Hear(this, &MenuHUDController::OnBtnOptionsClick);
  BackKey::Take(this, &MenuHUDController::OnBackKey);
  // Comes last, as it may return early when the shop isn't there yet.
  OnStorePreload();
}

void MenuHUDController::OnStorePreload() {
  const auto* pages = MenuPages::Of(*this);
  const auto* shop = pages ? pages->Find<ShopController>() : nullptr;
  // The order matters: without a shop the flag stays unset, so a later call can still preload.
  // Once a shop is found, the exchange sets the flag, and further calls stop here.
  if (!shop || std::exchange(View().FirstPreload, true)) return;
  if (const auto& market = shop->View()._blackMarketController) market->Preload();
}

bool MenuHUDController::IsInSquad() const {
  const auto* squad = MenuPages::Of(*this)->Find<MatchLobbyController>();
  // The page may exist while it is closed, so finding it isn't enough.
  return squad && squad->Owner().ActiveSelf();
}

// Asks players who are gathering a squad before they leave it. If they agree, `again` runs the same button's
// handler again, which then continues.
bool MenuHUDController::CheckMatchLobby(void (MenuHUDController::*again)()) {
  // True means that the question has been put and the calling handler must stop. Outside a squad,
  // AskFirst isn't reached and the handler goes straight on.
  return IsInSquad() && AskFirst<PopupQuitLobbyView>([this, again] { (this->*again)(); });
}

// A handler that needs a second page opens it after this call, so that it lies on top of this one.
template <class Page>
void MenuHUDController::OpenFromHome(std::string_view name) {
  OnHomeBtn();
  MenuPages::Of(*this)->Open<Page>(name);
}

void MenuHUDController::OnBackKey() {
  // Goes one step back instead of home, and leaves the room as well.
  if (!CheckMatchLobby(&MenuHUDController::OnBackKey)) HandleBack(false, true);
}

void MenuHUDController::OnPlayerInfoBtn() {
  if (!CheckMatchLobby(&MenuHUDController::OnPlayerInfoBtn)) OpenFromHome<PlayerProfileController>();
}

void MenuHUDController::OnStoreBtn() {
  if (CheckMatchLobby(&MenuHUDController::OnStoreBtn)) return;
  OpenFromHome<StoreMainPageController>();
  // Counted only after the check above, so a player who decides to stay in the squad adds no tap.
  // One who agrees is counted once, by the second run.
  AnalyticsManager::Instance()->TrackShopTap();
}

// Going back from the shop leads to the store's first page.
void MenuHUDController::OnShopBtn() {
  if (CheckMatchLobby(&MenuHUDController::OnShopBtn)) return;
  OpenFromHome<StoreMainPageController>();
  MenuPages::Of(*this)->Open<ShopController>();
  AnalyticsManager::Instance()->TrackShopTap();
}

void MenuHUDController::OnLeaderboardBtn() {
  if (CheckMatchLobby(&MenuHUDController::OnLeaderboardBtn)) return;
  // Opened first, so that it lies beneath the leaderboards, like the store's first page beneath
  // the shop.
  OpenFromHome<LeaguesController>();
  MenuPages::Of(*this)->Open<Leaderboards::LeaderboardsController>("Leaderboards");
}

// The side panel opens on top of any page, except for a squad: the player has agreed to leave that.
void MenuHUDController::OnMenuBtn() {
  if (CheckMatchLobby(&MenuHUDController::OnMenuBtn)) return;
  // The check itself doesn't close the squad, so after the player has agreed the page is still
  // active and has to be left here.
  if (IsInSquad()) OnHomeBtn();
  View()._sidebarMenuController->Owner().SetActive(true);
}

// Does nothing if the popup isn't registered.
static void AskForMoney(CurrencyType type) {
  if (auto* popup = PopupManager::Instance()->GetRegisteredPopup<PopupNotEnoughCurrencyView>())
    popup->Offer(type);
}
// This popup and the next open on top of the current page, which stays open, even a squad.
void MenuHUDController::OnBtnAddGold() {
  AskForMoney(CurrencyType::Gold);
}
void MenuHUDController::OnBtnAddCredits() {
  AskForMoney(CurrencyType::Credits);
}

void MenuHUDController::OnStoreCurrencyBtn() {
  if (CheckMatchLobby(&MenuHUDController::OnStoreCurrencyBtn)) return;
  OpenFromHome<StoreMainPageController>();
  auto& shop = *MenuPages::Of(*this)->Find<ShopController>();
  // Activates the shop directly instead of through Open, and does so before the click, so that the
  // click reaches an active page. The shop must be among the pages.
  shop.Owner().SetActive(true);
  shop.View().OnShopBtnCurrencyClick();
}

void MenuHUDController::OnBtnOptionsClick() {
  if (!CheckMatchLobby(&MenuHUDController::OnBtnOptionsClick)) OpenFromHome<OptionsController>();
}
