// A signed-in player with one page of the real menu open. Each test has its own services.
#pragma once

#include "app/services.h"
#include "content/content.h"
#include "content/menu/menu.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "engine/storage/settings.h"
#include "game/account/own.h"
#include "game/account/wallet.h"
#include "game/framework/core/popup_manager.h"
#include "game/framework/platform/ads_manager.h"
#include "game/match/rules/utility_helper.h"
#include "services/panels/panel.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

class OnPage : public WorldTest {
 protected:
  explicit OnPage(const std::string& page) {  // "Shop/Rich" opens the shop for a player with money
    StartServices({{}, Files::PlayerFolder() / "services", false});
    RegisterContent();
    RegisterMenuVisit("Menu/" + page);
    Settings::SetInt("TutorialComplete", 1);
    AdsManager::Instance()->Initialize();
    Scenes::Load("Menu/" + page);
    Play(4);
  }

  static PlayerSettingsData& Profile() { return *Own::Profile(); }
  static PlayerSettingsData::LoadoutData& Loadout() { return *Own::Loadout(); }
  static int Balance(const char* code) { return Profile().Currency->Get(code); }
  // Stores the test's changes to the profile. Without it, they are lost when the profile is loaded again.
  static void Keep() {
    Own::Wallet().PushAll();
    PlayFabManager::Instance()->SendUserData();
    Play(0.1f);
  }
  static void Reload() {  // loads the profile that the service has stored
    Own::Store().GetCombinedInfo();
    Play(0.5f);
  }
  // Confirms the question that the game asks before purchases for real money.
  static void ConfirmPurchase() {
    Play(0.2f);
    ASSERT_TRUE(Panel::Top());
    Tap(Panel::Top()->buttons[0]);
  }
  double In(double seconds) const {  // a time in the format of the profile
    return kv_UtilityHelper::GetUnixTimestamp(clock.Utc()) + seconds;
  }
  template <class Popup>
  static Popup& Registered() {
    return *PopupManager::Instance()->GetRegisteredPopup<Popup>();
  }
};
