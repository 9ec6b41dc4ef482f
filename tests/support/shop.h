// A backend with its own small economy, and players who send requests to it directly.
#pragma once

#include "engine/net/http_message.h"
#include "engine/scene/application.h"
#include "engine/storage/database.h"
#include "services/backend/server.h"
#include "tests/support/world_test.h"

Economy SmallEconomy();

class BackendTest : public WorldTest {
 protected:
  BackendTest() : server(data, economy, clock, dice, Options()) {}

  // One running game of one player.
  class Game {
   public:
    Game(BackendTest& test, std::string process) : test_(test), process_(std::move(process)) {}
    Game& SignIn(const std::string& identity, const std::string& installation = "phone");
    BackendAnswer Ask(const std::string& operation, Json arguments);
    BackendAnswer Script(const std::string& name, Json arguments = Json::object());
    Json Result(const std::string& script, Json arguments = Json::object());  // fails the test on an error
    void Read();  // as if the game had loaded all user data
    void Write(const std::string& key, const Json& value);
    template <class Record>
    Record Stored(const std::string& key);  // as stored by the service; the game doesn't load it
    int Balance(const std::string& code);
    bool Owns(const std::string& itemId);
    int Statistic(const std::string& name);
    Json Everything();  // to check that a refusal has changed nothing
    std::string id, ticket;

   private:
    PlayerDataAnswer Peek();
    BackendTest& test_;
    std::string process_;
    int number_ = 0;
    OrderedMap<std::string, std::string> held_;  // what the game believes to be stored
  };
  Game NewGame(const std::string& process) { return Game(*this, process); }
  Game Player(const std::string& name);  // signed in, with a profile
  virtual BackendAnswer Answer(const BackendRequest& request) { return Running().Handle(request); }

  // Simulates a service that was killed: only its stored data survives.
  void Restart() { restarted_ = std::make_unique<BackendServer>(data, economy, clock, dice, Options()); }
  BackendServer& Running() { return restarted_ ? *restarted_ : server; }

  // What happens to a request over HTTP. Killed: the service dies after the change, before the answer. Busy:
  // there are too many requests.
  enum class Fate { Answered, RequestLost, AnswerLost, Unreadable, Killed, Busy };
  HttpAnswer Serve(const BackendRequest& request, Fate fate);
  static BackendRequest Read(const HttpRequest& request);

  static BackendOptions Options() {
    BackendOptions options;
    options.applicationVersion = Application::VersionText();
    options.requestsInTenSeconds = 0;
    return options;
  }

  Economy economy = SmallEconomy();
  Database data = Database::InMemory();
  Random dice{5};
  BackendServer server;

 private:
  std::unique_ptr<BackendServer> restarted_;
};

template <class Record>
Record BackendTest::Game::Stored(const std::string& key) {
  return ReadJson<Record>(Peek().userData.Get(key), key).value_or(Record{});
}
