#include "app/game_services.h"

#include "game/account/analytics/analytics_manager.h"
#include "game/account/push_manager.h"
#include "game/framework/platform/check_internet.h"
#include "game/framework/texts/localization.h"
#include "game/menu/paying/offer.h"
#include "game/menu/paying/promo_iap_manager.h"
#include "services/panels/panel.h"

void StartGameServices() {
  Panel::SetTranslator([](const std::string& english) { return Localization::GetValue(english, {}); });
  Adverts::SetOfferScreen(ShowOffer);
  CheckInternetService::Instance();  // reports no connection until a page has loaded
  PushManager::Instance();           // cancels the reminders scheduled by the last run
  AnalyticsManager::Init();
  PromoIapManager::Instance();
}
