#include "engine/scene/scenes.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/menu/paying/promo_iap_manager.h"
#include "services/device/remote_settings.h"
#include "tests/game/menu/paying/buying.h"
#include "tests/support/log_lines.h"

namespace {

class OffersTest : public BuyingTest {
 protected:
  OffersTest() {
    Adverts::SetOffers(InApps::ByPlacement());
    for (const char* scene : {"Menu", "Arena"}) Scenes::Register(scene, [] {});
    SetMost(100);
    offers.GetPlacementsManager().OnUpdatePlayFabData();
  }
  void SetMost(int banners) {
    RemoteSettings::Set("MaxPromoIapImpressionsCount", banners);
    RemoteSettings::Update();
    Play(0.1f);
  }
  // Returns the placement of the banner that is shown after a match, or an empty text.
  std::string Return(MatchResultState result) {
    AnalyticsManager::Instance()->SetLastMatchResult(result);
    for (const char* scene : {"Arena", "Menu"}) Scenes::Load(scene), Play(0.1f);
    const LogLines log;
    for (int twice = 0; twice < 2; ++twice) offers.ShowMainSceneBanner(), Play(0.1f);
    if (Panel::Top()) Panel::Top()->Choose(static_cast<int>(Panel::Top()->buttons.size()) - 1), PlayFrame();
    const auto shown = log.With("Show Placement: ");
    EXPECT_LE(shown.size(), 1u);
    return shown.empty() ? "" : Split(shown[0], " ")[4];
  }
  PromoIapManager& offers = *PromoIapManager::Instance();
};

TEST_F(OffersTest, OffersDependOnTheLastMatch) {
  using enum MatchResultState;
  auto& analytics = *AnalyticsManager::Instance();
  EXPECT_EQ(Return(Win), "");  // there are no banners during the first starts
  analytics.SetLaunchMorkinModeCountForPromoIap(2);
  EXPECT_EQ(Return(None), "bannerInappSupplyDead");
  EXPECT_EQ(Return(None), "dexpBoostPacks01");  // every third time
  Profile()->Progress.MedKits = 0;
  EXPECT_EQ(Return(Win), "bannerInappSupply");
  EXPECT_EQ(Return(Lose), "bannerInappSupplyLoose");
  Profile()->Items["MedKit"] = std::make_shared<ItemState>();
  Profile()->Items["MedKit"]->Amount = 5;  // bought ones count, too
  EXPECT_EQ(Return(Lose), "ddBoostPacks01");
  for (const auto& loadout : Profile()->Loadouts) loadout->PrimaryWeaponID = kRifle;
  EXPECT_EQ(Return(Win), "bannerInappSkinRF2");  // skins for the gun that the player has just equipped
  OrvantaPurchaseContext::Instance()->OnSuccessPurchase.Raise(
      InApps::ByPlacement().Get("bannerInappSkinRF2")[0]);
  EXPECT_EQ(Return(Win), "");
  SetMost(6);
  EXPECT_EQ(Return(Win), "");  // it would be due again, but the player has already seen six
}

TEST_F(OffersTest, ProductsBoughtInABannerAreShownOnceGranted) {
  Adverts::SetOffers({{"quorlPacks012", {kPack400}}});
  const int before = Golds();
  offers.ShowBannerQuorlPacks012();
  Play(0.1f);
  ASSERT_TRUE(Panel::Top());
  Panel::Top()->Choose(0);  // in the banner
  Play(0.1f);
  ASSERT_TRUE(Panel::Top());
  Panel::Top()->Choose(0);  // in the store's question
  Play(0.1f);
  EXPECT_FALSE(OrvantaPurchaseContext::Instance()->PurchaseProduct(kGolds400, {}, {})) << "one at a time";
  Play(4);
  EXPECT_EQ(Golds(), before + 400);
  EXPECT_EQ(TakeRewards(), 1);
}

}
