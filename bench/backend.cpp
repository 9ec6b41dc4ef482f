// Measures the backend service with 10,000 accounts, compared with the same database operations alone.
#include <cstdio>
#include <thread>

#include "bench/compare.h"
#include "bench/length.h"
#include "content/economy/economy.h"
#include "engine/base/random.h"
#include "engine/storage/database.h"
#include "engine/storage/resources.h"
#include "services/backend/server.h"

namespace {

constexpr std::array kBoxesWithParts{0, 1, 2, 4, 5, 8};  // as many as a match and a video allow
const int kAccounts = Times(10'000), kRounds = Times(5000);

// One simulated installation. The process also serves as its login identity, and the number of
// requests rises with each call of Ask.
struct Game {
  std::string id, ticket, process;
  int requests = 0;
};

class Bench {
 public:
  explicit Bench(const std::filesystem::path& file) : data_(file) {
    // Creates and fills all accounts before anything is measured, so that both sides of each
    // comparison work on a full database.
    for (Game& game : games_) Settle(game);
  }

  // Alternates between both, so that a busy machine slows them down equally.
  void MeasureLogin() {
    double asked = 0, read = 0;
    for (int i = 0; i < kRounds; ++i) {
      Game& game = AnyGame();
      asked += SecondsOf([&] {
        LogIn(game);
        // The text is thrown away, but making it belongs to the comparison, because ReadRows turns
        // its rows into text too.
        JsonText(Ask(game, "PlayerData", {{"parts", 0}}));
      });
      // Draws again instead of reusing the account above, whose rows have just been read.
      const Game& other = AnyGame();
      read += SecondsOf([&] { ReadRows(other.id); });
    }
    std::printf("login and all player data take %.0f us\n", asked / kRounds * 1e6);
    Compare("login and all player data, relative to reading the same rows", asked / read, 0, 2);
  }

  void MeasureRewards() {
    double rewarded = 0, updated = 0;
    for (int i = 0; i < kRounds; ++i) {
      Game& game = AnyGame();
      // The match and the video prepare the boxes that the scripts below open. Both stay outside
      // the clock.
      PlayMatch(game);
      RunScript(game, "unlockBoxesForVideo", Json::object());
      rewarded += SecondsOf([&] {
        for (const int box : kBoxesWithParts)
          RunScript(game, "getReward", {{"id", 4'000'001}, {"itemId", ""}, {"gunId", -1}, {"box", box}});
      });
      updated += SecondsOf([&] {
        for (std::size_t reward = 0; reward < kBoxesWithParts.size(); ++reward) {
          // One transaction per update, as many as there are scripts above. Both sums thus cover
          // six steps per round, and their ratio needs no further division.
          Database::Transaction change(data_);
          data_.Run("UPDATE balances SET amount = amount + 1 WHERE account = ? AND code = 'GD'",
                    AnyGame().id);
          change.Commit();
        }
      });
    }
    std::printf("a reward's script takes %.0f us\n", rewarded / kRounds / kBoxesWithParts.size() * 1e6);
    Compare("a reward's script, relative to updating one row", rewarded / updated, 0, 6);
  }

 private:
  // Gives the account a profile, a match and some items.
  void Settle(Game& game) {
    // Has to be set before LogIn, which uses it as the identity. A new Guid per game gives each
    // its own account.
    game.process = dice_.Guid();
    LogIn(game);
    Json texts = Json::object();
    const Json profile = content_.newPlayer;
    for (const char* key :
         {"Progress", "CurrentLoadout", "Loadouts", "Slots", "Items", "Weapons", "Tournament"})
      texts[key] = JsonText(profile.at(key));
    // Works only after LogIn, since Ask sends the ticket received there.
    Ask(game, "WriteUserData", {{"texts", texts}, {"keysToRemove", Json::array()}});
    PlayMatch(game);
    Ask(game, "GrantStorePurchase",
        {{"product", content_.backend.rules.productPrefix + "packvkcustom01"},
         {"receipt", "paid"},
         {"transaction", game.id}});
  }

  Game& AnyGame() { return games_[dice_.Below(0, kAccounts)]; }

  Json Ask(Game& game, const std::string& operation, Json arguments) {
    const int number = ++game.requests;
    BackendAnswer answer =
        server_.Handle({operation, game.ticket, std::move(arguments), game.process, number});
    // Stops the whole benchmark at the first refused request. A refusal could be quicker than the
    // real work and would make the result look better than it is.
    if (answer.error) throw std::runtime_error(operation + ": " + answer.error->Text());
    return std::move(answer.result);
  }
  Json RunScript(Game& game, const char* name, Json arguments) {
    return Ask(game, "RunScript", {{"name", name}, {"arguments", std::move(arguments)}});
  }
  void LogIn(Game& game) {
    // The identity stays the same for each game, so the first login creates the account and later
    // ones find it again. Each one replaces the ticket, which the following requests then use.
    const Identity identity{IdentityKind::Custom, game.process, {}};
    const auto answer =
        Ask(game, "Login", {{"identity", identity}, {"create", true}, {"installation", game.process}})
            .get<LoginAnswer>();
    game.id = answer.playFabId;
    game.ticket = answer.sessionTicket;
  }
  void PlayMatch(Game& game) {
    RunScript(game, "matchEnded",
              {{"score", 900}, {"kills", 7}, {"deaths", 2}, {"victory", true}, {"rating", 12}});
  }

  std::string ReadRows(const std::string& account) {
    Json all = Json::array();
    // The number of columns must match the query, because it decides how many values are taken
    // from each row. The visit keeps the type of each value, so numbers don't become strings.
    const auto add = [&all](Database::Rows rows, int columns) {
      while (rows.Next()) {
        Json& row = all.emplace_back(Json::array());
        for (int i = 0; i < columns; ++i)
          std::visit([&row](const auto& value) { row.push_back(value); }, rows.Any(i));
      }
    };
    add(data_.Read("SELECT id, name, avatar, created, social_id, social_name FROM accounts WHERE id = ?",
                   account),
        6);
    add(data_.Read("SELECT code, amount FROM balances WHERE account = ?", account), 2);
    add(data_.Read("SELECT key, text FROM user_data WHERE account = ?", account), 2);
    add(data_.Read("SELECT name, value FROM statistics WHERE account = ?", account), 2);
    add(data_.Read("SELECT id, item, class, expires FROM inventory WHERE account = ?", account), 4);
    return JsonText(all);
  }

  const EconomyContent content_ = LoadEconomy();
  Database data_;
  Random dice_{1};
  // Keeps using the database, content and dice, so it is declared after them and destroyed before
  // them.
  BackendServer server_{data_, content_.backend, Clock::Shared(), dice_, {.requestsInTenSeconds = 0}};
  std::vector<Game> games_ = std::vector<Game>(kAccounts);
};

// Measures the real time it takes to write changes to the disk before answering.
void MeasureDisk(const std::filesystem::path& file) {
  constexpr int kPlayers = 16;
  const int kRequests = Times(100);
  const EconomyContent content = LoadEconomy();
  Database data(file);
  Random dice{2};
  BackendServer server(data, content.backend, Clock::Shared(), dice,
                       {.requestsInTenSeconds = 0, .waitsForDisk = true});
  std::vector<std::string> tickets;
  for (int i = 0; i < kPlayers; ++i) {
    const Identity identity{IdentityKind::Custom, std::to_string(i), {}};
    const Json arguments{{"identity", identity}, {"create", true}, {"installation", ""}};
    tickets.push_back(server.Handle({"Login", "", arguments, "", 1}).result.get<LoginAnswer>().sessionTicket);
  }
  // The first ticket plays both alone and together, with the numbers from 1 each time. The two
  // process names keep those requests apart.
  const auto play = [&](const std::string& ticket, const char* process) {
    for (int i = 1; i <= kRequests; ++i)
      server.Handle({"SubtractCurrency", ticket, {{"code", "CS"}, {"amount", 1}}, process, i});
  };
  const auto milliseconds = [](const auto& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
  };
  const double alone = milliseconds([&] { play(tickets[0], "alone"); });
  const double together = milliseconds([&] {
    std::vector<std::thread> threads;
    // Each thread plays its own account. It refers to the ticket in the list, which stays
    // unchanged until the threads are joined.
    for (const std::string& ticket : tickets) threads.emplace_back([&] { play(ticket, "together"); });
    for (std::thread& thread : threads) thread.join();
  });
  // The shared time is divided by all requests of all players. If 16 players with 100 requests
  // each take 3200 ms, that is 2 ms per change, although each player waited 32 ms for an answer.
  std::printf(
      "a change that is on the disk when it is answered: %.2f ms alone, %.2f ms each of %d together\n",
      alone / kRequests, together / kRequests / kPlayers, kPlayers);
}

}

int main() {
  Resources::AddFileKinds();
  const auto folder = std::filesystem::temp_directory_path() / ("rookfall-bench-" + Random().Guid());
  {
    // The block destroys the bench, and with it the open database, before the next measurement
    // starts and the folder is removed.
    Bench bench(folder / "backend.db");
    bench.MeasureLogin();
    bench.MeasureRewards();
  }
  MeasureDisk(folder / "disk.db");
  std::filesystem::remove_all(folder);
}
