/*
 * Plays adverts through their panels and collects the result of each. Show() never answers inside
 * the call, so the tests play some time before they look at results. Adverts must be initialized
 * first, which takes until a later frame. A placement can also offer the store's products, and
 * then it depends on the store being initialized, too.
 */
#include "services/adverts/adverts.h"

#include "services/panels/panel.h"
#include "services/store/store.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

using testing::ElementsAre;

class AdvertsTest : public WorldTest {
 protected:
  void Start() {
    Adverts::Initialize("1234567");
    // Initialization isn't done when the call returns. Code that goes on at once must cope with
    // that.
    EXPECT_FALSE(Adverts::Initialized());
    PlayFrame();
    EXPECT_TRUE(Adverts::Initialized());
  }
  void Show(const std::string& placement) {
    Adverts::Show(placement, [this](ShowResult result) { results.push_back(result); });
  }
  std::vector<ShowResult> results;
};

TEST_F(AdvertsTest, EachShowHasExactlyOneResult) {
  Show(Adverts::kRewardedVideo);  // not initialized yet
  EXPECT_TRUE(results.empty()) << "answered inside the call";
  Play(0.1f);
  // The exchange empties the list, so each check sees only the results since the last one.
  EXPECT_THAT(std::exchange(results, {}), ElementsAre(ShowResult::Failed));
  Start();

  Show(Adverts::kRewardedVideo);
  Show(Adverts::kRewardedVideo);  // the first is still open
  Play(0.1f);
  // The second request fails at once and leaves the first alone, which finishes later.
  EXPECT_THAT(std::exchange(results, {}), ElementsAre(ShowResult::Failed));
  Play(10);
  EXPECT_THAT(std::exchange(results, {}), ElementsAre(ShowResult::Finished));

  Show(Adverts::kRewardedVideo);
  Play(0.1f);
  Drag(Panel::Top()->buttons[0], {0, 0});  // the second half of a double click on "Watch a video"
  Play(0.5f);
  // The early click must not have closed the advert. Half a second later the same button works,
  // and the result is Skipped.
  ASSERT_TRUE(Panel::Top());
  Tap(Panel::Top()->buttons[0]);
  Play(10);
  EXPECT_THAT(std::exchange(results, {}), ElementsAre(ShowResult::Skipped));

  Adverts::FailNext();
  Show(Adverts::kRewardedVideo);
  Play(10);
  EXPECT_THAT(results, ElementsAre(ShowResult::Failed));
}

TEST_F(AdvertsTest, UnsupportedAdvertsAreNeverInitialized) {
  Adverts::SetSupported(false);
  Adverts::Initialize("1234567");
  Play(1);
  EXPECT_FALSE(Adverts::Initialized());
  // Nothing fails loudly here. Callers learn from the state that there is no advert.
  EXPECT_EQ(Adverts::State(Adverts::kRewardedVideo), PlacementState::NotAvailable);
}

TEST_F(AdvertsTest, AnOfferLeadsToTheStore) {
  // Keeps the id of the product that was bought. The rest of the interface isn't needed.
  struct Buyer : StoreListener {
    void OnInitialized(StoreController&, StoreExtensions&) override {}
    void OnInitializeFailed(InitializationFailureReason) override {}
    PurchaseProcessingResult ProcessPurchase(const StoreProduct& product) override {
      bought = product.id;
      return PurchaseProcessingResult::Complete;
    }
    void OnPurchaseFailed(const StoreProduct&, PurchaseFailureReason) override {}
    std::string bought;
  } buyer;
  Adverts::SetOffers({{"packs", {"small", "large"}}});
  Start();
  EXPECT_EQ(Adverts::State("packs"), PlacementState::NotAvailable);  // the store isn't initialized
  Store::SetOffers({{"small", "Small", "", 1}, {"large", "Large", "", 2}});
  Store::Initialize({{"small"}, {"large"}}, buyer);
  Play(0.1f);
  ASSERT_TRUE(Adverts::IsReady("packs"));
  Show("packs");
  Play(0.1f);
  EXPECT_EQ(Panel::Top()->text->text, Store::kPricesAreForShow);
  // The buttons follow the order of the offer, so the second one stands for "large".
  Tap(Panel::Top()->buttons[1]);
  Play(0.1f);
  // The advert is finished as soon as a product is chosen. The purchase itself still waits for the
  // store's own panel, which the next tap confirms.
  EXPECT_THAT(results, ElementsAre(ShowResult::Finished));
  Tap(Panel::Top()->buttons[0]);
  Play(0.1f);
  EXPECT_EQ(buyer.bought, "large");
}

}
