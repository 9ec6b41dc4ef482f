// A game that is killed again and again while it buys: in the end the service's books agree.
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "app/services.h"
#include "engine/base/random.h"
#include "engine/storage/database.h"
#include "engine/storage/files.h"
#include "engine/storage/stores.h"
#include "game/backend/account/playfab_manager.h"
#include "game/backend/inventory/wallet.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/app_model.h"
#include "game/menu/store/in_apps.h"
#include "game/menu/store/purchase_context.h"
#include "services/panels/panel.h"
#include "tests/support/world_test.h"

namespace {

const std::string kGolds400 = InApps::kPrefix + std::string("goldpack02");

// One run of the game, in a process of its own.
class Session : public WorldTest {
 public:
  Session(const Files::Path& folder, int number) {
    // A forked child inherits the state of the shared generator. Without a new seed, each run
    // would draw the same numbers as the one before.
    Random::Seed(Random().Next());
    // Each session starts a minute later than the last: number 3 begins at 180 seconds.
    clock.Advance(60 * number);
    Stores::Open(folder);
    StartServices({{}, folder / "services", false});
    OrvantaPurchaseContext::Instance();
    PlayFabManager::Instance()->PlayFabLogin();
    PlayFabManager::Instance()->LogIn();
    Play(5);  // also finishes what the last run has left open
  }
  // Tells of each purchase when it begins.
  [[noreturn]] void BuyUntilKilled(int listener) {
    for (;;) {
      for (const char* good : {"weapon_kits_pack", "medkit_pack_small", "", "weapon_kits_pack"}) {
        // One byte goes out before each purchase, so that the parent can count them. After a
        // failed expectation the process ends, which the parent notices as a missing byte.
        if (write(listener, "", 1) != 1 || HasFailure()) _exit(1);
        *good ? BuyGood(good) : TakeGolds();
      }
    }
  }

 private:
  void TestBody() override {}
  void BuyGood(const std::string& id) {
    Wallet& wallet = *AppController::Instance()->Model()->Wallet();
    bool isOver = false;
    const auto answered = [&] { isOver = true; };
    // Success and refusal share a callback, so the wait below ends with either answer.
    wallet.AddItem("", id, 1, "", answered, answered);
    while (!isOver) PlayFrame();
    wallet.PushProgress();  // whatever the game thinks that he has
  }
  void TakeGolds() {
    auto& store = *OrvantaPurchaseContext::Instance();
    store.PurchaseProduct(kGolds400, {}, {});
    // The purchase gets no callbacks, so its state is polled. Any panel that comes up meanwhile is
    // answered with its first choice, or the loop would never end.
    while (store.IsPurchasing()) {
      PlayFrame();
      if (Panel::Top()) Panel::Top()->Choose(0);
    }
  }
};

// Reads the service's database directly, at a time when no session is running. Entries that are
// missing count as 0.
struct Books {
  int golds = 0, credits = 0, kits = 0, medikits = 0;
  std::set<std::string> receipts;

  explicit Books(const Files::Path& folder) {
    Database data(folder / "services" / "backend.db");
    auto balances = data.Read("SELECT code, amount FROM balances");
    while (balances.Next()) (balances.Text(0) == "GD" ? golds : credits) = balances.Int(1);
    auto texts = data.Read("SELECT key, text FROM user_data WHERE key IN ('Progress', 'Items')");
    while (texts.Next()) {
      const Json text = Json::parse(texts.Text(1));
      if (texts.Text(0) == "Progress") kits = text.value("WeaponKits", 0);
      if (texts.Text(0) == "Items" && text.contains("MedKit")) medikits = text["MedKit"].value("Amount", 0);
    }
    auto paid = data.Read("SELECT transaction_id FROM receipts");
    while (paid.Next()) receipts.insert(paid.Text(0));
  }
};

// What the store has been paid for, and what the game hasn't confirmed yet.
std::set<std::string> OpenPurchases(const Files::Path& folder) {
  std::set<std::string> ids;
  const auto text = Files::Read(folder / "store.json");
  if (!text) return ids;
  for (const Json& purchase : Json::parse(*text)) ids.insert(purchase["id"]);
  return ids;
}

// Every session runs in a forked child, so a kill leaves the test itself alive. Only the folder
// carries anything over from one session to the next.
class KilledBuyer : public testing::Test {
 protected:
  ~KilledBuyer() override { std::filesystem::remove_all(folder); }

  void RunWithoutBuying() {
    ++number;
    const pid_t game = fork();
    if (game == 0) {
      { Session session(folder, number); }
      // _exit neither flushes streams nor runs destructors. Hence the block around the session
      // above, and this flush, without which messages of failed expectations could be lost.
      std::fflush(nullptr);
      _exit(HasFailure());
    }
    int status = -1;
    waitpid(game, &status, 0);
    EXPECT_EQ(status, 0);
  }
  // At any moment of one of the first purchases.
  void RunAndKill() {
    ++number;
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const pid_t game = fork();
    if (game == 0) Session(folder, number).BuyUntilKilled(ends[1]);
    // Only the child may hold the writing end. Otherwise the read below would wait for ever if the
    // child died early.
    close(ends[1]);
    char begun = 0;
    // Waits for the start of 1 to 6 purchases and then up to 60 ms more. With 3 and 20,000 the
    // kill comes 20 ms after the third has begun.
    for (int purchases = dice.Between(1, 6); purchases > 0; --purchases)
      EXPECT_EQ(read(ends[0], &begun, 1), 1);
    std::this_thread::sleep_for(std::chrono::microseconds(dice.Between(0, 60'000)));
    kill(game, SIGKILL);
    // Waits until the child is really gone before anyone reads its files.
    waitpid(game, nullptr, 0);
    close(ends[0]);
  }

  int number = 0;  // of the session
  Random dice;
  // Has to stay below `dice`, since members are initialised in the order of their declaration.
  const Files::Path folder = std::filesystem::temp_directory_path() / ("rookfall-" + dice.Guid());
};

TEST_F(KilledBuyer, HasWhatHeHasPaidForAndNothingElse) {
  constexpr int kRuns = 10, kProduct = 400, kKitsPrice = 25, kMedikitsPrice = 90, kInPack = 3;
  RunWithoutBuying();
  const Books first(folder);
  std::set<std::string> paid;
  for (int run = 0; run < kRuns && !HasFailure(); ++run) {
    RunAndKill();
    // Collected after each kill, because the next session confirms open purchases and they vanish
    // from the store's file.
    paid.merge(OpenPurchases(folder));
  }
  RunWithoutBuying();
  const Books last(folder);
  EXPECT_THAT(OpenPurchases(folder), testing::IsEmpty());
  // Both are sorted sets, as std::ranges::includes requires. There may be more receipts than ids
  // in `paid`, from purchases confirmed before a kill.
  EXPECT_TRUE(std::ranges::includes(last.receipts, paid));
  const int kits = last.kits - first.kits, medikits = last.medikits - first.medikits;
  EXPECT_GT(kits, 0);
  EXPECT_GT(medikits, 0);
  EXPECT_GT(last.receipts.size(), 0u);
  // With 5 receipts and 30 new kits, golds must rise by 5 * 400 - 25 * 30 / 3 = 1750. A lost or
  // doubled purchase breaks the sum.
  EXPECT_EQ(last.golds, first.golds + kProduct * std::ssize(last.receipts) - kKitsPrice * kits / kInPack);
  EXPECT_EQ(last.credits, first.credits - kMedikitsPrice * medikits / kInPack);
}

}
