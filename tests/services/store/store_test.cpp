/*
 * Follows purchases from the first request to their confirmation. A listener is registered with
 * Initialize and gets its answers only when the game plays on, never inside the call. The player
 * decides in a panel, and a paid purchase is then delivered to the listener again and again until
 * it is confirmed. Starting a new run with a new listener shows what the store remembers between
 * runs.
 */
#include "services/store/store.h"

#include "engine/scene/scenes.h"
#include "engine/time/time.h"
#include "services/panels/panel.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

// A game that buys products, and confirms purchases only when told to.
struct Buyer : StoreListener {
  // Stays null until the store has answered, so tests must let the game play before they buy.
  void OnInitialized(StoreController& controller, StoreExtensions&) override { store = &controller; }
  void OnInitializeFailed(InitializationFailureReason reason) override { initializationFailure = reason; }
  PurchaseProcessingResult ProcessPurchase(const StoreProduct& product) override {
    delivered.push_back(product);
    // Pending leaves the purchase open. It is delivered again until ConfirmPendingPurchase is
    // called.
    return PurchaseProcessingResult::Pending;
  }
  void OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) override {
    failed.emplace_back(product.id, reason);
  }
  StoreController* store = nullptr;
  std::optional<InitializationFailureReason> initializationFailure;
  std::vector<StoreProduct> delivered;
  std::vector<std::pair<std::string, PurchaseFailureReason>> failed;
};

class StoreTest : public WorldTest {
 protected:
  // The offers have to be set before NewRun initializes the store. The numbers return in the texts
  // below as "$1.99" and "400 Golds".
  StoreTest() { Store::SetOffers({{"golds", "Golds", "Money", 1.99, 400}}); }
  static std::unique_ptr<Buyer> NewRun() {
    // The store gets a reference to the listener. Held by a pointer, the listener keeps its
    // address when it is returned to the test.
    auto buyer = std::make_unique<Buyer>();
    // "unknown" is requested although no offer exists for it, so that a test can try to buy it.
    Store::Initialize({{"golds"}, {"unknown"}}, *buyer);
    EXPECT_FALSE(buyer->store) << "answered inside the call";
    Play(0.1f);
    return buyer;
  }
};

TEST_F(StoreTest, PurchasesAreDeliveredAgainUntilConfirmed) {
  auto buyer = NewRun();
  ASSERT_TRUE(buyer->store);
  EXPECT_EQ(buyer->store->Product("golds")->priceText, "$1.99");
  buyer->store->InitiatePurchase("golds");
  Play(0.1f);
  ASSERT_TRUE(Panel::Top());
  EXPECT_EQ(Panel::Top()->title->text, "400 Golds");
  // Players must know that this is free.
  EXPECT_THAT(Panel::Top()->text->text, testing::HasSubstr("Nothing is charged"));
  Tap(Panel::Top()->buttons[0]);
  Play(0.1f);
  ASSERT_EQ(buyer->delivered.size(), 1u);
  EXPECT_NE(buyer->delivered[0].receipt, "");
  const std::string transaction = buyer->delivered[0].transactionId;

  buyer->store->InitiatePurchase("golds");  // doesn't have to be paid again
  Play(0.1f);
  EXPECT_FALSE(Panel::Top());
  ASSERT_EQ(buyer->delivered.size(), 2u);
  EXPECT_EQ(buyer->delivered[1].transactionId, transaction);

  // The new run starts while the old listener still exists, which is destroyed only by the
  // assignment. The open purchase comes back with the same transaction, so a game can recognize
  // it.
  buyer = NewRun();
  ASSERT_EQ(buyer->delivered.size(), 1u);
  EXPECT_EQ(buyer->delivered[0].transactionId, transaction);
  buyer->store->ConfirmPendingPurchase("golds");
  // A confirmed purchase isn't delivered to later runs.
  EXPECT_EQ(NewRun()->delivered.size(), 0u);
}

TEST_F(StoreTest, FailedPurchasesReportTheReason) {
  const auto buyer = NewRun();
  // Returns the one failure of a purchase and clears the list for the next. The last button of the
  // panel cancels; the check before it is for purchases that fail without asking the player.
  const auto reasonFor = [&](const std::string& product) {
    buyer->store->InitiatePurchase(product);
    EXPECT_TRUE(buyer->failed.empty()) << "answered inside the call";
    Play(0.1f);
    if (Panel::Top()) Tap(Panel::Top()->buttons.back());
    Play(0.1f);
    EXPECT_EQ(buyer->failed.size(), 1u);
    return std::exchange(buyer->failed, {}).at(0).second;
  };
  EXPECT_EQ(reasonFor("golds"), PurchaseFailureReason::UserCancelled);
  EXPECT_EQ(reasonFor("unknown"), PurchaseFailureReason::ProductUnavailable);
  Store::FailPurchases(PurchaseFailureReason::PaymentDeclined);
  EXPECT_EQ(reasonFor("golds"), PurchaseFailureReason::PaymentDeclined);
  EXPECT_TRUE(buyer->delivered.empty());

  Store::FailInitialization(InitializationFailureReason::AppNotKnown);
  EXPECT_EQ(NewRun()->initializationFailure, InitializationFailureReason::AppNotKnown);
}

TEST_F(StoreTest, PurchasesCompleteAfterASceneChangeAndDuringAPause) {
  const auto buyer = NewRun();
  // The scene changes and time stops before the panel has opened. The purchase must depend on
  // neither, or the player could never answer it.
  buyer->store->InitiatePurchase("golds");
  Scenes::Register("Next", [] {});
  Scenes::Load("Next");
  Time::SetScale(0);
  Play(0.1f);
  ASSERT_TRUE(Panel::Top());
  Tap(Panel::Top()->buttons[0]);
  Play(0.1f);
  EXPECT_EQ(buyer->delivered.size(), 1u);
}

TEST_F(StoreTest, PurchasesWaitForTheNextListener) {
  auto buyer = NewRun();
  buyer->store->InitiatePurchase("golds");
  // The listener is destroyed before the player has paid. The store mustn't call it any more, but
  // has to keep the purchase for the next listener.
  buyer.reset();
  Play(0.1f);
  Tap(Panel::Top()->buttons[0]);
  Play(0.1f);
  EXPECT_EQ(NewRun()->delivered.size(), 1u);
}

}
