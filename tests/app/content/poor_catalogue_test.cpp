// The store's catalogue is edited by hand. A mistake in it only affects the item concerned.
#include "app/service_host.h"
#include "app/services.h"
#include "content/content.h"
#include "content/menu/menu.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "engine/storage/settings.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/shop/shop.h"
#include "services/backend/client.h"
#include "tests/support/world_test.h"

namespace {

using Gap = void (*)(CatalogItem& item);

// Each function spoils one aspect of an item: its texts, its prices, how long it can be used, its
// contents, or its picture. Economy() below deals them out in turn, and a further entry here
// changes the groups by itself, because they are twice as large as this list.
constexpr Gap kGaps[]{
    [](CatalogItem& item) { item.DisplayName = item.Description = ""; },
    [](CatalogItem& item) { item.VirtualCurrencyPrices = {}; },
    [](CatalogItem& item) {
      if (item.Consumption) item.Consumption->usagePeriod.reset();
    },
    [](CatalogItem& item) { item.Bundle.reset(), item.Container.reset(); },
    [](CatalogItem& item) {
      // Invalid custom data is left as it is, since only an object can take the wrong picture.
      Json data = Json::parse(item.CustomData, nullptr, false);
      if (data.is_object()) data["PreviewIcon"] = "no_such_picture", item.CustomData = JsonText(data);
    },
};

// Items of other classes are neither damaged nor counted, so they don't shift which gap the next
// item gets.
bool IsSold(const CatalogItem& item) {
  static const std::set<std::string> classes{"Boost", "Pack", "Crate", "Consumable", "Parts", "WeaponKits"};
  return classes.contains(item.ItemClass);
}

class PoorCatalogueTest : public WorldTest {
 protected:
  // The host is a member, so it already runs with the damaged catalogue when this body begins. The
  // shared client must point to it before the shop's scene loads, and the five seconds give the
  // shop time to fetch and show its items.
  PoorCatalogueTest() {
    StartServices({{}, Files::PlayerFolder() / "services", false});
    BackendClient::SetShared(std::make_unique<BackendClient>(host.Backend()));
    RegisterContent();
    RegisterMenuVisit("Menu/Shop");
    Settings::SetInt("TutorialComplete", 1);
    Scenes::Load("Menu/Shop");
    Play(5);
  }
  static EconomyContent Economy() {
    EconomyContent economy = LoadEconomy();
    std::size_t number = 0;  // damages half of the items: in each group of ten, the first five
    for (CatalogItem& item : economy.backend.items) {
      // With five gaps, the sold items are numbered 0 to 9 over and over. The twelfth sold item
      // has the number 11 and the place 1, so it loses its prices. Places 5 to 9 and unsold items
      // stay whole.
      const std::size_t place = IsSold(item) ? number++ % (2 * std::size(kGaps)) : std::size(kGaps);
      if (place < std::size(kGaps)) kGaps[place](item);
    }
    return economy;
  }
  ServiceHost host{Files::PlayerFolder() / "poor", Economy(), {}};
};

TEST_F(PoorCatalogueTest, EachTabShowsTheRemainingItems) {
  for (const ShopTab tab :
       {ShopTab::BlackMarket, ShopTab::Currency, ShopTab::Boosts, ShopTab::Crates, ShopTab::Packs}) {
    Find<ShopController>()->View().OnTabClickEvent.Raise(tab);
    Play(0.5f);
    // A lower limit, because the test doesn't settle which of the damaged items are still shown.
    EXPECT_GE(FindAll<BuyController>().size(), 4u) << static_cast<int>(tab);
    if (tab != ShopTab::Crates) continue;
    EXPECT_EQ(Find<BuyController>()->View().ItemData->itemID, "Crate_free_1");
  }
}

}
