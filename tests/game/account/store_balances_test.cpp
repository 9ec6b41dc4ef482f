/*
 * Checks how balances and the inventory follow the backend's answers to currency changes and
 * purchases. The fixture writes store events and the callers' callbacks into one string, and Heard
 * plays a frame so that answers arrive, then returns and empties it. Tests sign in and load first,
 * since requests without a profile are dropped silently.
 */
#include "tests/game/account/store_test.h"

namespace {

class StoreBalancesTest : public StoreTest {
 protected:
  StoreBalancesTest() {
    Store().OnVirtualCurrencyChanged.Add([this](const std::string& code) { heard += code + " "; });
    Store().OnVirtualCurrencyChangingFailed.Add([this](const std::string&) { heard += "failed "; });
    Store().OnInventoryChanged.Add([this] { heard += "inventory "; });
  }
  Callback Hear(const char* what) {
    return [this, what] { heard += std::string(what) + " "; };
  }
  std::string Heard() {  // the events since the last call
    PlayFrame();
    return std::exchange(heard, "");
  }
  std::string heard;
};

TEST_F(StoreBalancesTest, BalancesAreUpdatedByAnswers) {
  Store().CommitAndPushCurrency("GD", -50, Hear("done"));
  EXPECT_EQ(Heard(), "");  // there is no profile yet
  SignIn();
  Load();
  EXPECT_EQ(Heard(), "GD CS ");
  // A change of zero and an unknown currency are ignored without any event, so even the callback
  // isn't called.
  Store().CommitAndPushCurrency("GD", 0, Hear("done"));
  Store().CommitAndPushCurrency("XX", 10, Hear("done"));
  EXPECT_EQ(Heard(), "");
  Store().CommitAndPushCurrency("GD", -50, Hear("done"));
  EXPECT_EQ(Heard(), "done GD ");
  EXPECT_EQ(Profile()->Currency->Get("GD"), 950);
  Store().CommitAndPushCurrency("GD", -5000, Hear("done"));
  // 950 - 5000 would be negative, so the change is refused as a whole.
  EXPECT_EQ(Heard(), "failed ");
  EXPECT_EQ(Profile()->Currency->Get("GD"), 950);
}

TEST_F(StoreBalancesTest, APurchaseLowersTheBalanceAndFillsTheInventory) {
  SignIn();
  Load();
  Heard();
  const Else refused = [refuse = Hear("refused")](const BackendError&) { refuse(); };
  // An item missing from the catalogue calls neither callback.
  Store().PurchasePlayFabItem("unknown", "GD", 1, Hear("done"), refused);
  EXPECT_EQ(Heard(), "");
  Store().PurchasePlayFabItem("skin_a", "GD", 40, Hear("done"), refused);
  EXPECT_EQ(Heard(), "GD done inventory ");
  EXPECT_EQ(Profile()->Currency->Get("GD"), 960);
  EXPECT_TRUE(Store().HasItemInInventoty("skin_a"));
  // The player has pressed the button twice.
  Store().PurchasePlayFabItem("skin_a", "GD", 40, Hear("done"), refused);
  // The repeated purchase counts as done, but nothing is charged.
  EXPECT_EQ(Heard(), "done ");
  EXPECT_EQ(Profile()->Currency->Get("GD"), 960);
  Store().PurchasePlayFabItem("skin_b", "GD", 1, Hear("done"), refused);  // the price is wrong
  EXPECT_EQ(Heard(), "refused failed ");
  EXPECT_FALSE(Store().HasItemInInventoty("skin_b"));
}

TEST_F(StoreBalancesTest, APurchaseMayBeAnsweredBeforeTheFirstLoad) {
  SignIn();
  Load();
  Store().Reset();  // doesn't remove the catalogue
  Store().PurchasePlayFabItem("skin_a", "GD", 40);
  PlayFrame();
  EXPECT_TRUE(Store().HasItemInInventoty("skin_a"));
  // The price isn't taken from a balance that hasn't been loaded, which would give -40.
  EXPECT_EQ(Store().UserVirtualCurrency()->Get("GD", -1), 0);  // not loaded yet
}

}
