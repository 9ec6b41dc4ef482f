// Kills games and servers repeatedly during purchases. In the end, everyone has what they paid for, and
// nothing else.
#include <poll.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "app/service_host.h"
#include "app/services.h"
#include "engine/base/random.h"
#include "engine/net/http.h"
#include "engine/net/http_server.h"
#include "engine/scene/frame.h"
#include "engine/storage/database.h"
#include "engine/storage/files.h"
#include "engine/storage/resources.h"
#include "engine/storage/stores.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/purchases/in_apps.h"
#include "game/account/purchases/purchase_context.h"
#include "game/account/wallet.h"
#include "game/framework/platform/check_internet.h"
#include "services/panels/panel.h"
#include "tests/support/test_folder.h"
#include "tests/support/world_test.h"

namespace {

const std::string kGolds400 = InApps::kPrefix + std::string("goldpack02");

// One run of the game, in its own process.
class Session : public WorldTest {
 public:
  Session(const Files::Path& folder, const std::string& server, int number) {
    Random::Seed(Random().Next());
    clock.Advance(60 * number);
    Stores::Open(folder);
    if (!server.empty()) WaitForAnswers();
    StartServices({server, folder / "services", false});
    OrvantaPurchaseContext::Instance();
    CheckInternetService::Instance();  // the store opens only after this has had an answer
    Own::Login();
    PlayFabManager::Instance()->LogIn();
    Play(5);  // also completes what the last run has left unfinished
  }
  // Makes random purchases. Reports each one when it begins.
  [[noreturn]] void BuyUntilKilled(int listener) {
    constexpr std::array goods{"weapon_kits_pack", "medkit_pack_small", "", "weapon_kits_pack"};
    for (Random mood;;) {
      const char* good = mood.Pick(goods);
      if (write(listener, "", 1) != 1 || HasFailure()) _exit(1);
      *good ? BuyGood(good) : TakeGolds();
    }
  }

 private:
  void TestBody() override {}
  // HTTP answers take real time, so each frame waits a little for them.
  static void WaitForAnswers() {
    Http::AllowOutside(true);
    Frame::At(Phase::Messages, [] {
      for (int i = 0; i < 40 && Http::IsWaiting(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    });
  }
  void BuyGood(const std::string& id) {
    Wallet& wallet = Own::Wallet();
    bool isOver = false;
    const auto answered = [&] { isOver = true; };
    wallet.AddItem("", id, 1, "", answered, [&](const BackendError&) { answered(); });
    while (!isOver) PlayFrame();
    wallet.PushProgress();  // sends whatever the game believes the player has
  }
  void TakeGolds() {
    auto& store = *OrvantaPurchaseContext::Instance();
    store.PurchaseProduct(kGolds400, {}, {});
    while (store.IsPurchasing()) {
      PlayFrame();
      if (Panel::Top()) Panel::Top()->Choose(0);
    }
  }
};

// The total of what all players of a service own.
struct Books {
  int golds = 0, credits = 0, kits = 0, medikits = 0;
  std::set<std::string> receipts;

  explicit Books(const Files::Path& services) {
    Database data(services / "backend.db");
    auto balances = data.Read("SELECT code, amount FROM balances");
    while (balances.Next()) (balances.Text(0) == "GD" ? golds : credits) += balances.Int(1);
    auto texts = data.Read("SELECT key, text FROM user_data WHERE key IN ('Progress', 'Items')");
    while (texts.Next()) {
      const Json text = Json::parse(texts.Text(1));
      if (texts.Text(0) == "Progress") kits += text.value("WeaponKits", 0);
      if (texts.Text(0) == "Items" && text.contains("MedKit")) medikits += text["MedKit"].value("Amount", 0);
    }
    auto paid = data.Read("SELECT transaction_id FROM receipts");
    while (paid.Next()) receipts.insert(paid.Text(0));
  }
  void ExpectThatTheyFollow(const Books& first, const std::set<std::string>& paid) const {
    constexpr int kProduct = 400, kKitsPrice = 25, kMedikitsPrice = 90, kInPack = 3;
    const int newKits = kits - first.kits, newMedikits = medikits - first.medikits;
    EXPECT_GT(newKits, 0);
    EXPECT_GT(newMedikits, 0);
    EXPECT_GT(receipts.size(), 0u);
    EXPECT_TRUE(std::ranges::includes(receipts, paid));
    EXPECT_EQ(golds, first.golds + kProduct * std::ssize(receipts) - kKitsPrice * newKits / kInPack);
    EXPECT_EQ(credits, first.credits - kMedikitsPrice * newMedikits / kInPack);
  }
};

// A process that reports its progress, and can be killed at any moment.
class Child {
 public:
  template <class Body>
  explicit Child(Body run) {
    int ends[2];
    if (pipe(ends) != 0 || (id_ = fork()) < 0) throw std::runtime_error("no process can be started");
    if (id_ == 0) {
      [&]() noexcept { run(ends[1]); }();  // exceptions mustn't return to the test in this process, too
      std::fflush(nullptr);
      _exit(testing::Test::HasFailure());
    }
    close(ends[1]);
    news_ = ends[0];
  }
  Child(const Child&) = delete;
  ~Child() {
    if (id_ > 0) Kill();
    close(news_);
  }
  template <class News>
  News Read() {
    News news{};
    EXPECT_EQ(read(news_, &news, sizeof news), static_cast<ssize_t>(sizeof news));
    return news;
  }
  void ForgetNews() {
    std::array<char, 64> old;
    pollfd news{news_, POLLIN, 0};
    while (poll(&news, 1, 0) > 0 && read(news_, old.data(), old.size()) > 0) {
    }
  }
  void Kill() {
    kill(id_, SIGKILL);
    waitpid(std::exchange(id_, 0), nullptr, 0);
  }
  int End() {  // waits until the process ends by itself
    int status = -1;
    waitpid(std::exchange(id_, 0), &status, 0);
    return status;
  }

 private:
  pid_t id_ = 0;
  int news_ = 0;
};

class KilledBuyer : public testing::Test {
 protected:
  // Notes the purchases that have been paid for but that the player's game hasn't confirmed yet.
  void NoteOpenPurchases(const std::string& player) {
    const auto text = Files::Read(folder / player / "store.json");
    for (const Json& purchase : text ? Json::parse(*text) : Json::array()) paid.insert(purchase["id"]);
  }
  void RunWithoutBuying(const std::string& player) {
    ++number;
    Child game([&](int) { Session(folder / player, server, number); });
    EXPECT_EQ(game.End(), 0);
  }
  std::unique_ptr<Child> StartBuying(const std::string& player) {
    ++number;
    return std::make_unique<Child>(
        [&](int listener) { Session(folder / player, server, number).BuyUntilKilled(listener); });
  }
  void AwaitPurchases(Child& game) {
    for (int purchases = dice.Between(1, 6); purchases > 0; --purchases) game.Read<char>();
  }
  void WaitALittle() { std::this_thread::sleep_for(std::chrono::microseconds(dice.Between(0, 60'000))); }

  // The server uses the same port each time.
  std::unique_ptr<Child> StartServer() {
    auto process = std::make_unique<Child>([this](int listener) {
      Resources::AddFileKinds();
      ServiceHost host(folder / "server", LoadEconomy(), {});
      HttpServer http({.host = "127.0.0.1", .port = port});
      http.Mount("/", [](const HttpRequest&) { return HttpAnswer{.status = 200}; });
      http.Mount("/backend", [&](const HttpRequest& request) { return host.AnswerBackend(request); });
      http.Start();
      const int ownPort = http.Port();
      if (write(listener, &ownPort, sizeof ownPort) == sizeof ownPort) pause();
    });
    port = process->Read<int>();
    server = "127.0.0.1:" + std::to_string(port);
    return process;
  }

  std::set<std::string> paid;
  std::string server;        // empty: each game has its own services
  int port = 0, number = 0;  // number: counts the sessions
  Random dice;
  const TestFolder folder;
};

TEST_F(KilledBuyer, HasExactlyWhatWasPaidFor) {
  RunWithoutBuying("Ann");
  const Books first(folder / "Ann" / "services");
  for (int run = 0; run < 10 && !HasFailure(); ++run) {
    const auto game = StartBuying("Ann");
    AwaitPurchases(*game);
    WaitALittle();
    game->Kill();
    NoteOpenPurchases("Ann");
  }
  RunWithoutBuying("Ann");
  Books(folder / "Ann" / "services").ExpectThatTheyFollow(first, paid);
}

TEST_F(KilledBuyer, AKilledServerLosesNoPurchases) {
  const std::array<std::string, 3> players{"Ann", "Bob", "Cas"};
  auto process = StartServer();
  for (const std::string& player : players) RunWithoutBuying(player);
  const Books first(folder / "server");
  std::vector<std::unique_ptr<Child>> games;
  for (const std::string& player : players) games.push_back(StartBuying(player));
  for (int times = 0; times < 5 && !HasFailure(); ++times) {
    for (const auto& game : games) AwaitPurchases(*game);
    WaitALittle();
    process->Kill();
    for (const std::string& player : players) NoteOpenPurchases(player);
    process = StartServer();
    for (const auto& game : games) game->ForgetNews();  // the purchases that found no server
  }
  games.clear();
  for (const std::string& player : players) RunWithoutBuying(player);
  Books(folder / "server").ExpectThatTheyFollow(first, paid);
}

}
