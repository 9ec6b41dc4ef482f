// The store's popups in the real menu.
#include "game/menu/paying/store_popups.h"

#include "engine/ui/scroll_view.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/purchases/in_apps.h"
#include "game/account/purchases/purchase_context.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/paying/offer.h"
#include "game/menu/paying/pack_offers.h"
#include "game/menu/paying/placements_manager.h"
#include "game/menu/paying/promo_iap_manager.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shop/shop.h"
#include "game/menu/upgrades/get_more_popups.h"
#include "game/widgets/opening_crate.h"
#include "tests/app/menu/on_page.h"

namespace {

// Drives the store's popups on the Home page: what they offer for a given sum, what a purchase
// adds to the balance, and which result their callers receive. Tests usually fetch a popup through
// Registered and open it by its own Show or by the helpers that the game itself uses. They then
// let time pass with Play before they read a balance or look for the next popup, because closing,
// opening and buying take effect over several frames.
class StorePopupsTest : public OnPage {
 protected:
  StorePopupsTest() : OnPage("Home") {}
};

TEST_F(StorePopupsTest, TheSmallestSufficientBundlesOfMoneyAreOffered) {
  auto& popup = Registered<PopupNotEnoughCurrencyView>();
  // A bundle that equals the missing sum is sufficient: 300 and 400 golds both lead to 400,
  // followed by the next larger one. With 20'000 missing only 25000 is left to offer, and with
  // 30'000 nothing is. Zero missing credits start at the smallest bundle, 2000.
  struct {
    CurrencyType type;
    int missing;
    std::string offers;
  } const kCases[]{{CurrencyType::Gold, 300, "400 1000 "},   {CurrencyType::Gold, 400, "400 1000 "},
                   {CurrencyType::Credits, 0, "2000 5000 "}, {CurrencyType::Gold, 20'000, "25000 "},
                   {CurrencyType::Gold, 30'000, ""},         {CurrencyType::Gold, 20, "400 1000 "}};
  for (const auto& one : kCases) {
    popup.CurCurrencyType = one.type;
    popup.Show(one.missing);
    EXPECT_EQ(popup.CreditsPrice->Active(), one.type == CurrencyType::Credits);
    std::string offers;
    // Whichever of the two count labels is active belongs to the currency on sale. Joining the
    // texts checks the number of bundles, their order and their sizes in one comparison.
    for (const auto& item : popup.items.Shown())
      offers += (item->GoldCount->Owner().ActiveSelf() ? item->GoldCount : item->CreditsCount)->text + " ";
    EXPECT_EQ(offers, one.offers) << one.missing;
    // The last case stays open for the purchase below. It lacks 20 golds, so its first item is the
    // bundle of 400, by which the balance must then grow.
    if (&one != std::end(kCases) - 1) popup.Close();
  }

  const int before = Balance("GD");
  Play(0.1f);
  Tap(popup.items.Shown()[0]->BuyController->View().Button);
  ConfirmPurchase();
  Play(3);
  EXPECT_EQ(Balance("GD"), before + 400);
  // The popup has closed, so that the player can continue.
  EXPECT_EQ(PopupManager::Instance()->GetUpper(), nullptr);
}

TEST_F(StorePopupsTest, BuyingMoreMoneyDoesntSayThatAnyIsMissing) {
  auto& popup = Registered<PopupNotEnoughCurrencyView>();
  // This first Show turns the text about the missing sum on. The HUD's button then opens the same
  // popup, which must turn it off again rather than keep what the last opening left.
  popup.Show(300);
  EXPECT_TRUE(popup._textPrice->Owner().Active());
  popup.Close();
  Find<MenuHUDController>()->View().OnBtnAddGoldClick();
  EXPECT_EQ(popup.items.Shown().size(), 2);
  EXPECT_FALSE(popup._textPrice->Owner().Active());
}

TEST_F(StorePopupsTest, TheTitleOfASkinIncludesItsWeapon) {
  // A weapon skin is named after its weapon and itself, joined by a colon, while another product
  // has just its own title.
  EXPECT_EQ(Store::TitleOf(InApps::kPrefix + std::string("bannerskinflamesrf101")), "Ranger: Flames");
  EXPECT_EQ(Store::TitleOf(InApps::kPrefix + std::string("boostpack01")), "Boost Pack");
}

TEST_F(StorePopupsTest, APacksPopupShowsItsContentsAndSellsIt) {
  auto pack = std::make_shared<ShopItemsData>();
  pack->itemID = pack->itemName = "pack_welcome";
  pack->type = "Pack";
  // A free pack is handed over after the tap alone, so no ConfirmPurchase follows, unlike with the
  // bundle of golds above.
  pack->isFree = true;
  pack->itemsType = ContentsOf(GetAllItemsInContainer(pack->itemID));
  // This entry has an empty type. It must still get a tile, since the number of tiles is compared
  // with the number of entries.
  pack->itemsType.push_back({"a thing of yesterday", "", 1});
  // The skin is added last so that back() finds its tile. The title comes from the last part of
  // the id, and the description names the weapon.
  pack->itemsType.push_back({"Kestrun::WeaponSkin::GunID1::Flames", "Skin", 1});
  pack->GoldsCount = 20;
  ShowPopup<PopupPackInfoView>([&](auto& popup) { popup.ShopItemsData = pack; });
  Play(0.1f);
  auto& info = Registered<PopupPackInfoView>();
  EXPECT_EQ(info.items.Shown().size(), pack->itemsType.size());
  EXPECT_EQ(info.items.Shown().back()->Title->LocalizationKey(), "Flames");
  EXPECT_EQ(info.items.Shown().back()->Description->LocalizationKey(), "Ranger");
  const int before = Balance("GD");
  Tap(info.BuyController->View().Button);
  Play(4);
  EXPECT_EQ(Balance("GD"), before + 20);
  EXPECT_FALSE(info.Owner().Active());
  auto& reward = Registered<PopupYourRewardView>();
  EXPECT_TRUE(reward.Owner().Active());
  Press(Key::Escape);
  EXPECT_FALSE(reward.Owner().Active());
}

// The first pass leaves the list scrolled to 0 before closing. Since both packs share one popup,
// the second would open at that place if showing a pack didn't set the position back to 1.
TEST_F(StorePopupsTest, APacksContentsAreAlwaysShownFromTheirStart) {
  auto& info = Registered<PopupPackInfoView>();
  for (const char* item : {"vk_knife_001", "Sundral::WeaponSkin::GunID6::Gambler"}) {
    ShowPackWith(item);
    Play(0.1f);
    EXPECT_EQ(info._scroll->VerticalPosition(), 1) << item;
    info._scroll->SetVerticalPosition(0);
    info.Close();
  }
}

// The two boost packs count as equal, so the one for 3.99 displaces the one for 4.99. The currency
// pack also costs 4.99 but is a different product, and stays.
TEST_F(StorePopupsTest, AnOfferShowsOnlyTheCheapestOfEqualProducts) {
  std::vector<StoreProduct> products;
  for (const auto& [id, price] :
       {std::pair("boostpack01", 4.99), {"packcurrency01", 4.99}, {"boostpack01sale", 3.99}}) {
    products.emplace_back().id = InApps::kPrefix + std::string(id);
    products.back().price = price;
    products.back().priceText = ToText(price);
  }
  ShowOffer(products, [](const auto&...) {});
  std::string prices;
  for (const auto& item : Registered<PopupOfferView>().items.Shown()) prices += item->price->text + " ";
  EXPECT_EQ(prices, "3.99 4.99 ");
}

TEST_F(StorePopupsTest, AnOfferReportsTheChosenProductOrNone) {
  OrvantaPurchaseContext::Instance();  // opens the store
  Adverts::SetOfferScreen(ShowOffer);
  Play(0.1f);
  const std::string packs = "quorlPacks012";
  std::vector<ShowResult> results;
  // Collects the results of three openings in order, so a result that is missing or reported twice
  // would also fail the comparison at the end.
  const auto show = [&] { Adverts::Show(packs, [&](ShowResult result) { results.push_back(result); }); };
  auto& offer = Registered<PopupOfferView>();
  show();
  EXPECT_EQ(offer.items.Shown().size(), InApps::ByPlacement().Get(packs).size());
  Play(0.1f);
  Tap(offer.items.Shown()[1]->buy);
  EXPECT_FALSE(offer.Owner().Active());
  EXPECT_EQ(Panel::Top()->Content().title, Store::TitleOf(InApps::ByPlacement().Get(packs)[1]));
  // Declining the purchase panel doesn't change the result: the offer ended with a chosen product,
  // which counts as Finished.
  Panel::Top()->Decline();
  Play(0.2f);
  show();
  Press(Key::Escape);
  Play(0.1f);
  show();
  Scenes::Load("Menu/Home");  // the player leaves the page
  Play(0.5f);
  EXPECT_THAT(results, testing::ElementsAre(ShowResult::Finished, ShowResult::Skipped, ShowResult::Skipped));
  // The offer screen is set for Adverts as a whole, not for one call, so it is taken away again
  // when the test ends.
  Adverts::SetOfferScreen({});
}

TEST_F(StorePopupsTest, ARewardWaitsUntilOtherPopupsAreClosed) {
  auto& open = Registered<PopupNotEnoughCurrencyView>();
  auto& reward = Registered<PopupYourRewardView>();
  open.Show(300);
  // The reward is requested while another popup is open. It must neither cover that popup nor get
  // lost, but appear soon after the popup has closed.
  PromoIapManager::Instance()->ShowReward("pack_welcome");
  Play(1);
  EXPECT_FALSE(reward.Owner().Active());
  open.Close();
  Play(0.5f);
  EXPECT_TRUE(reward.Owner().Active());
  std::map<std::string, int> amounts;
  for (const CrateOptionItem& item : reward.DropedItems) amounts[item.ItemID] = item.ItemCount;
  EXPECT_EQ(amounts["GD"], 20);
  EXPECT_EQ(amounts["CS"], 200);
  EXPECT_EQ(amounts["MedKit"], 3)
      << "the number must be that of the medikits, not of the bags that contain them";
}

TEST_F(StorePopupsTest, MissingPartsLeadToWhereTheyAreSold) {
  for (const auto& [button, tab] : {std::pair("btnCrates", "Crates"), {"btnBlackMarket", "BlackMarket"}}) {
    ShowPopup<PopupFindMoreConsumesView>();
    Play(0.1f);
    Tap(*FindByName(button));
    Play(0.1f);
    EXPECT_TRUE(Find<ShopController>()->View().panels->Owner().FindChild(tab)->Active()) << tab;
  }
}

TEST_F(StorePopupsTest, ACrateOpensBeforeItsRewardsAreShown) {
  const auto settings = FindItem<CrateInitSettings>("Crate_league_1");
  auto& crate = Registered<PopupCrateView>();
  auto& reward = Registered<PopupYourRewardView>();
  const auto open = [&] {
    // The rewards of the previous round are closed first, or the check below would find them still
    // open.
    reward.Close();
    OpenCrate(*settings, {{"GD", "", CratesSlotTypes::Golds, 5}});
    Play(0.1f);
    EXPECT_TRUE(crate.Owner().Active() && !reward.Owner().Active());
  };
  const auto isAtRewards = [&] { return !crate.Owner().Active() && reward.Owner().Active(); };
  open();
  // With the 0.1 seconds from open(), the crate is still opening after 1.1 seconds and must have
  // given way to the rewards after 2.1.
  Play(1);
  EXPECT_FALSE(isAtRewards());
  Play(1);
  EXPECT_TRUE(isAtRewards());
  open();  // skips the animation
  Tap(crate.crate);
  EXPECT_TRUE(isAtRewards());
  open();
  Press(Key::Escape);
  EXPECT_TRUE(isAtRewards());
  open();  // pressed to skip the animation, but it has just ended
  while (!isAtRewards()) PlayFrame();
  // Escape is ignored shortly after the rewards appear, or a press meant for the crate would close
  // them unseen. Half a second later the same key closes them.
  Play(0.1f);
  Press(Key::Escape);
  EXPECT_TRUE(isAtRewards());
  Play(0.5f);
  Press(Key::Escape);
  EXPECT_FALSE(isAtRewards());
  // A crate without rewards opens no popup at all.
  OpenCrate(*settings, {});
  EXPECT_FALSE(PopupManager::Instance()->GetUpper());
}

TEST_F(StorePopupsTest, NoArrowIsShownAfterTheLastReward) {
  auto& reward = Registered<PopupYourRewardView>();
  const auto arrows = [&] {
    // Names of all visible arrows are joined, so a result of one name also proves that the other
    // arrow is hidden.
    std::string shown;
    for (const char* name : {"arrow_left", "arrow_right"})
      if (reward.Owner().FindChild(name)->ActiveSelf()) shown += name;
    return shown;
  };
  std::vector<CrateOptionItem> five;
  for (const char* item : {"MedKit", "Grenade", "parts", "weapon_kits", "armor_kits"})
    five.push_back({item, "", CratesSlotTypes::None, 1});
  ShowRewards(five);
  Play(4);
  EXPECT_EQ(arrows(), "arrow_left");
  // The row has moved to its last reward by itself, where just the left arrow is useful. Back at 0
  // the arrows must swap.
  reward.tiles->SetHorizontalPosition(0);
  Play(0.1f);
  EXPECT_EQ(arrows(), "arrow_right");
}

}
