// A signed-in player with one page of the real menu open. The services are his own.
//
//   struct ShopTest : OnPage { ShopTest() : OnPage("Shop") {} };
#pragma once

#include "app/services.h"
#include "content/content.h"
#include "content/menu/menu.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "engine/storage/settings.h"
#include "game/backend/account/own.h"
#include "game/backend/inventory/wallet.h"
#include "game/framework/core/popup_manager.h"
#include "game/framework/services/ads_manager.h"
#include "game/framework/services/utility_helper.h"
#include "services/panels/panel.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

class OnPage : public WorldTest {
 protected:
  explicit OnPage(const std::string& page) {  // "Shop/Rich" is for somebody with money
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
  static void Keep() {  // what a test has changed in the profile: each load brings back what is stored
    Own::Wallet().PushAll();
    PlayFabManager::Instance()->SendUserData();
    Play(0.1f);
  }
  static void Reload() {  // what the service has stored
    Own::Store().GetCombinedInfo();
    Play(0.5f);
  }
  // What costs real money asks once more.
  static void ConfirmPurchase() {
    Play(0.2f);
    ASSERT_TRUE(Panel::Top());
    Tap(Panel::Top()->buttons[0]);
  }
  double In(double seconds) const {  // a moment as the profile keeps it
    return kv_UtilityHelper::GetUnixTimestamp(clock.Utc()) + seconds;
  }
  template <class Popup>
  static Popup& Registered() {
    return *PopupManager::Instance()->GetRegisteredPopup<Popup>();
  }
};
