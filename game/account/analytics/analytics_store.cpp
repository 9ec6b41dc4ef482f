// Reports what players look at and buy in the store.
#include "engine/base/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/purchases/in_apps.h"
#include "services/social/social_network.h"

// Called with the product of every successful purchase. Those outside the table, such as gold, are
// ignored here.
void AnalyticsManager::TrackBuySkinInPack(const std::string& productId) {
  static const OrderedMap<std::string, std::string> kPacks{
      {"packcustomization01new", "Sundral Pack"},
      {"packquorlpossession01", "Possession pack"},
      {"packquorlluxuryskins01", "Luxury for QUORL"},
      {"packquorlcorranarmor01", "Alternative Corran armor"},
      {"packquorlalternativemelee01", "Alternative Corran weapons"}};
  // The tables in this file use short IDs as keys, so the product ID has to be shortened before it
  // is looked up.
  const std::string product = InApps::ShortId(productId);
  const std::string* event = kPacks.Find(product);
  if (!event) return;
  // Three of the five packs restart the counter. The other two are only reported.
  const bool isLuxury = product == "packquorlpossession01" || product == "packquorlluxuryskins01" ||
                        product == "packquorlcorranarmor01";
  if (isLuxury) SetCheckQGVLuxuryPackCount(0);
  LogEventParams(*event);
}

void AnalyticsManager::TrackInitiateIAP(const std::string& productId) {
  static const OrderedMap<std::string, std::string> kProducts{
      {"goldpack00", "Gold Pack 50 Initiate IAP"},
      {"creditspack00", "Credit Pack 250 Initiate IAP"},
      {"goldpack01", "Gold Pack 200 Initiate IAP"},
      {"creditspack01", "Credit Pack 1000 Initiate IAP"},
      {"goldpack02", "Gold Pack 400 Initiate IAP"},
      {"creditspack02", "Credit Pack 2000 Initiate IAP"},
      {"goldpack03", "Gold Pack 1000 Initiate IAP"},
      {"creditspack03", "Credit Pack 5000 Initiate IAP"},
      {"goldpack04", "Gold Pack 2000 Initiate IAP"},
      {"creditspack04", "Credit Pack 10000 Initiate IAP"},
      {"goldpack05", "Gold Pack 5000 Initiate IAP"},
      {"creditspack05", "Credit Pack 25000 Initiate IAP"},
      {"goldpack06", "Gold Pack 10000 Initiate IAP"},
      {"creditspack06", "Credit Pack 50000 Initiate IAP"},
      {"goldpack07", "Gold Pack 25000 Initiate IAP"},
      {"creditspack07", "Credit Pack 120000 Initiate IAP"},
      {"packcustomization01", "Double Boost Pack 5 Days Initiate"},
      {"doublexp01", "Boost Exp 1 Day Initiate"},
      {"doublexp02", "Boost Exp 3 Day Initiate"},
      {"doublexp03", "Boost Exp 5 Day Initiate"},
      {"doubldmg01", "Boost Dmg 1 Day Initiate"},
      {"doubldmg02", "Boost Dmg 3 Day Initiate"},
      {"doubldmg03", "Boost Dmg 5 Day Initiate"}};
  // Sent before the lookup, so a product that isn't in the table still counts as a started
  // purchase. A known one adds its own event: "goldpack01" gives "Gold Pack 200 Initiate IAP".
  LogEventParams("Initiate IAP");
  if (const std::string* event = kProducts.Find(InApps::ShortId(productId))) LogEventParams(*event);
}

void AnalyticsManager::TrackCrateTap(CratesContainerType type, bool isFree) {
  // A free crate gives this single event and leaves out its type. A paid one gives two: the tap in
  // general, then the type.
  if (isFree) return LogEventParams("Video crate tap");
  LogEventParams("Crate tap");
  // Takes the value's name from the enum, so renaming a value there changes the event.
  LogEventParams(std::string(EnumName(type)) + " Crate");
}

void AnalyticsManager::LogInApp(const std::string&, const std::string&, const std::string& productId,
                                float price, int, const std::string& category, const std::string& currency) {
  // Other categories do nothing. The purchase goes straight to the social network, so it neither
  // enters the queue nor becomes the last saved event. Of the parameters, `price`, `currency` and
  // `productId` are passed on.
  if (category == "BuyServerSuccess") SocialNetwork::LogPurchase(price, currency, {{"productId", productId}});
}
