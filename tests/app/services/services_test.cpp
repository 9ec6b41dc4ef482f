// The hosted services together. The same short history of an account runs within the process and over HTTP.
// Also a purchase that was paid for but not confirmed.
#include <thread>

#include "app/local_addresses.h"
#include "app/service_host.h"
#include "engine/base/text.h"
#include "engine/net/http.h"
#include "engine/net/http_server.h"
#include "engine/scene/frame.h"
#include "engine/storage/files.h"
#include "engine/storage/picture.h"
#include "services/addresses.h"
#include "services/backend/client.h"
#include "services/panels/panel.h"
#include "services/social/social_network.h"
#include "services/store/store.h"
#include "tests/support/hands.h"
#include "tests/support/log_lines.h"
#include "tests/support/world_test.h"

namespace {

// Each test gets a host of its own with an empty history. LiveShortly takes any client, so the
// same steps can run against the host directly or through a server, and Ask turns the two
// callbacks of a request into a plain return value.
class ServicesTest : public WorldTest {
 protected:
  ServicesTest() : host(Files::PlayerFolder() / "services", LoadEconomy(), {}) {}

  // Runs frames without advancing the clock, because the server's threads read it at the same time.
  static void WaitFor(const std::function<bool()>& done) {
    // Gives up after 5000 tries, at least 5 seconds of real time. A failed assertion only leaves
    // this function, so the calling test continues.
    for (int tries = 0; tries < 5000 && !done(); ++tries) {
      Frame::Run(Frame::kPhysicsStep);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_TRUE(done()) << "the request got no answer";
  }

  // Sends a request and waits for the answer. If it fails, lastError is the error's code.
  template <class T, class Call>
  T Ask(Call&& call) {
    // If the request fails, this empty value is returned, so callers have to look at lastError to
    // tell a failure from an empty answer.
    T result{};
    bool isDone = false;
    lastError = 0;
    call([&](const T& answer) { result = answer, isDone = true; },
         [&](const BackendError& error) { lastError = error.code, isDone = true; });
    EXPECT_FALSE(isDone) << "the answer must not arrive during the call";
    WaitFor([&] { return isDone; });
    return result;
  }
  // Creates the account if the id is unknown. The field newlyCreated of the answer tells which of
  // the two happened.
  LoginAnswer LogIn(BackendClient& client, const std::string& id) {
    return Ask<LoginAnswer>([&](auto then, auto otherwise) {
      client.Login({IdentityKind::Custom, id, {}}, true, then, otherwise);
    });
  }
  int Golds(BackendClient& client) {
    return Ask<PlayerDataAnswer>([&](auto then, auto otherwise) {
             client.PlayerData(PlayerDataParts::Balances, then, otherwise);
           })
        .balances.Get("GD");
  }

  // Needs a host that doesn't know "ann" yet, because the first log-in must create the account.
  // Afterwards the client is signed in, and callers build on that.
  void LiveShortly(BackendClient& client) {
    EXPECT_TRUE(LogIn(client, "ann").newlyCreated);
    const auto name =
        Ask<std::string>([&](auto then, auto otherwise) { client.SetDisplayName("Ann", then, otherwise); });
    EXPECT_EQ(name, "Ann");
    // The answer's value doesn't matter here. Success shows in lastError, which Ask sets to 0
    // before each request.
    Ask<int>([&](auto then, auto otherwise) {
      client.WriteUserData({{"Progress", R"({"CurrentLevel":3})"}}, {}, then, otherwise);
    });
    EXPECT_EQ(lastError, 0);
    const auto version = Ask<ScriptResult>([&](auto then, auto otherwise) {
      client.RunScript("getVersion", Json::object(), PlayStream::No, then, otherwise);
    });
    EXPECT_THAT(std::get<std::string>(version), testing::HasSubstr("version"));
    // One letter is too short for a name. The refused name must not replace the earlier one, which
    // the check of displayName below confirms.
    Ask<std::string>([&](auto then, auto otherwise) { client.SetDisplayName("A", then, otherwise); });
    EXPECT_EQ(lastError, BackendError::kInvalidParameters);

    EXPECT_FALSE(LogIn(client, "ann").newlyCreated);
    const auto data = Ask<PlayerDataAnswer>(
        [&](auto then, auto otherwise) { client.PlayerData(PlayerDataParts::All, then, otherwise); });
    EXPECT_EQ(data.account.displayName, "Ann");
    EXPECT_THAT(data.userData.Get("Progress"), testing::HasSubstr("\"CurrentLevel\":3"));
    EXPECT_TRUE(data.balances.Contains("GD") && data.balances.Contains("CS"));
  }

  ServiceHost host;
  int lastError = 0;
};

TEST_F(ServicesTest, AnAccountWorksWithLocalServices) {
  BackendClient client(host.Backend());
  LiveShortly(client);

  EXPECT_TRUE(client.SignedIn());
  // After 31 days the sign-in has expired. The client notices this only through the refused
  // request, so Golds is called for its error and not for its result.
  clock.Advance(31 * 86400);
  Golds(client);
  EXPECT_EQ(lastError, BackendError::kNotSignedIn);
  EXPECT_FALSE(client.SignedIn());  // so that the menu signs in again
}

// Puts the same host behind a real HTTP server. The server is a member of this class and the host
// one of its base, so the server is destroyed first and its handler doesn't outlive the host it
// uses.
class HttpServicesTest : public ServicesTest {
 protected:
  HttpServicesTest() {
    Http::AllowOutside(true);
    server.Mount("/backend", [this](const HttpRequest& request) { return host.AnswerBackend(request); });
    EXPECT_TRUE(server.Start());
  }
  // The port is asked from the running server. The path "/backend" isn't part of this address,
  // because the client adds it.
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(server.Port()); }

  HttpServer server{{.host = "127.0.0.1"}};
};

TEST_F(HttpServicesTest, AnAccountWorksOverHttp) {
  BackendClient client(Address());
  LiveShortly(client);

  server.Stop();
  int error = 0;
  client.ServerTime({}, [&](const BackendError& answer) { error = answer.code; });
  // Advancing the clock is possible here because the server was stopped before. Each try adds 0.1
  // seconds, so a time limit of the client passes much sooner than in real time.
  WaitFor([&] {
    clock.Advance(0.1);
    return error != 0;
  });
  EXPECT_EQ(error, BackendError::kNoAnswer);
}

TEST_F(HttpServicesTest, SimultaneousFriendRequestsMakeFriends) {
  constexpr std::size_t kPlayers = 5;
  std::vector<std::unique_ptr<BackendClient>> clients;
  std::vector<std::string> ids;
  for (std::size_t i = 0; i < kPlayers; ++i) {
    clients.push_back(std::make_unique<BackendClient>(Address()));
    ids.push_back(LogIn(*clients.back(), "player " + std::to_string(i)).playFabId);
  }
  std::size_t answers = 0;
  for (std::size_t i = 0; i < kPlayers; ++i) {
    for (const std::string& id : ids) {
      // All requests are sent before any answer is awaited, so those of different players overlap.
      // Each pair asks in both directions, and each player also asks itself. There is no failure
      // callback, so a request that fails shows up as a missing answer in the wait below.
      clients[i]->RunScript("requestFriend", {{"friendPlayFabId", id}}, PlayStream::No,
                            [&](const ScriptResult&) { ++answers; }, {});
    }
  }
  WaitFor([&] { return answers == kPlayers * kPlayers; });
  for (const auto& client : clients) {
    const auto friends = Ask<std::vector<FriendEntry>>(
        [&](auto then, auto otherwise) { client->Friends(false, then, otherwise); });
    // The request to oneself is answered but makes no friend: 5 players send 25 requests, and each
    // ends up with 4 friends.
    EXPECT_EQ(friends.size(), kPlayers - 1);
    // The message reads the tags only if the check fails, which means that there are some.
    for (const FriendEntry& one : friends) EXPECT_FALSE(one.tags) << one.tags->front();
  }
}

TEST_F(ServicesTest, AProfileSurvivesAKilledProcess) {
  BackendClient client(host.Backend());
  LogIn(client, "ann");
  Ask<int>([&](auto then, auto otherwise) {
    client.WriteUserData({{"Progress", R"({"CurrentLevel":3})"}}, {}, then, otherwise);
  });
  const auto left = Files::PlayerFolder() / "left";  // a copy of the files as they are after a crash
  // The first host is still running and hasn't closed its files. What the copy contains is what
  // had reached the files by then, and this must be enough to restore the profile.
  std::filesystem::copy(Files::PlayerFolder() / "services", left, std::filesystem::copy_options::recursive);
  // Uses the copy because the original folder still belongs to the running host.
  ServiceHost next(left, LoadEconomy(), {});
  BackendClient again(next.Backend());
  EXPECT_FALSE(LogIn(again, "ann").newlyCreated);
  const auto data = Ask<PlayerDataAnswer>(
      [&](auto then, auto otherwise) { again.PlayerData(PlayerDataParts::All, then, otherwise); });
  EXPECT_EQ(data.userData.Get("Progress"), R"({"CurrentLevel":3})");
}

TEST_F(ServicesTest, AnAccountSurvivesADamagedFile) {
  const auto folder = Files::PlayerFolder() / "damaged";
  {
    ServiceHost first(folder, LoadEconomy(), {});
    // Only one host can use the folder at a time.
    EXPECT_THROW(ServiceHost(folder, LoadEconomy(), {}), std::runtime_error);
    // The account is created after this call, so copying the data once at this moment wouldn't be
    // enough. Later changes have to be kept as well.
    first.KeepCopies();
    BackendClient client(first.Backend());
    LogIn(client, "ann");
  }
  // Replaces the whole database with text that isn't one. The block above has ended, so no host is
  // using the file any more. The next host must then find the account without it.
  Files::Write(folder / "backend.db", std::string(5000, 'x'));
  ServiceHost next(folder, LoadEconomy(), {});
  BackendClient again(next.Backend());
  EXPECT_FALSE(LogIn(again, "ann").newlyCreated);
}

TEST_F(ServicesTest, AMissingDatabaseDoesntAffectTheOthersMaintenance) {
  const auto folder = Files::PlayerFolder() / "tidied";
  ServiceHost tidied(folder, LoadEconomy(), {});
  // Takes the file away while the host is running, so the maintenance of this database can't
  // succeed.
  Files::Rename(folder / "backend.db", folder / "away.db");
  const auto before = std::filesystem::file_size(folder / "tournaments.db");
  tidied.SaveData();
  // Growth of the other file shows that SaveData still got to it.
  EXPECT_GT(std::filesystem::file_size(folder / "tournaments.db"), before);
}

TEST_F(ServicesTest, FriendsSeeTheNameOfTheSocialNetwork) {
  BackendClient client(host.Backend());
  SocialNetwork::Initialize({}, {});
  Play(0.1f);
  SocialNetwork::LogIn({}, {});
  // Lets the log-in panel appear, which the next lines fill in and confirm.
  Play(0.1f);
  Type(Panel::Top()->input, "Ann Other");
  Tap(Panel::Top()->buttons[0]);
  Ask<LoginAnswer>([&](auto then, auto otherwise) {
    // The token exists only after the log-in, so the panel must have been confirmed before this
    // line.
    client.Login({IdentityKind::SocialNetwork, SocialNetwork::Token()->text, {}}, true, then, otherwise);
  });
  const auto account =
      Ask<AccountInfo>([&](auto then, auto otherwise) { client.GetAccountInfo(then, otherwise); });
  ASSERT_TRUE(account.social);
  EXPECT_EQ(account.social->fullName, "Ann Other");
}

TEST_F(ServicesTest, InvalidAndTooManyRequestsAreRefused) {
  ServiceHost busy(Files::PlayerFolder() / "busy", LoadEconomy(), {.requestsOfAddress = 3});
  const auto codeOf = [&](const HttpRequest& request) {
    // Both the answer and its error must be present, so this helper is only for requests that are
    // expected to fail.
    return ReadJson<BackendAnswer>(busy.AnswerBackend(request).body, "The answer")->error->code;
  };
  // Invalid requests count too. These two and the next one use up the three requests of address
  // "a", and the fourth is refused before its sign-in is looked at.
  EXPECT_EQ(codeOf({.method = "POST", .body = "{", .from = "a"}), BackendError::kInvalidParameters);
  EXPECT_EQ(codeOf({.method = "GET", .from = "a"}), BackendError::kInvalidParameters);
  const HttpRequest ask{.method = "POST", .body = R"({"operation":"PlayerData"})", .from = "a"};
  EXPECT_EQ(codeOf(ask), BackendError::kNotSignedIn);
  EXPECT_EQ(codeOf(ask), BackendError::kTooManyRequests);
  // Tournaments share the count with the backend, so "a" is refused here as well. Address "b" has
  // its own count and gets as far as the missing sign-in.
  EXPECT_EQ(busy.AnswerTournaments({.from = "a"}).status, 429);
  EXPECT_EQ(busy.AnswerTournaments({.from = "b"}).status, 401);
}

TEST_F(ServicesTest, OnlySignedInPlayersCanSendAFewLongRequests) {
  BackendClient client(host.Backend());
  const std::string ticket = LogIn(client, "ann").sessionTicket;
  // Returns the status of the refusal, or 0 if the request may go on. The request has no body,
  // since the decision rests on the headers alone.
  const auto refusal = [&](const std::string& bearer, std::int64_t size) {
    const auto answer =
        host.Refuse({.method = "POST", .headers = {{"X-Ticket", bearer}, {"Content-Length", ToText(size)}}});
    return answer ? answer->status : 0;
  };
  // A short request passes even with an unknown ticket. The limit without a valid ticket lies
  // between 4000 and 5000 bytes.
  EXPECT_EQ(refusal("invented", 4000), 0);
  EXPECT_EQ(refusal("invented", 5000), 401);
  // This length doesn't fit into 32 bits, so it has to be read as a 64-bit number.
  EXPECT_EQ(refusal("invented", 99'999'999'999), 401);
  // In HTTP, a chunked transfer overrides the given length, so the body could be far longer than
  // these 10 bytes.
  const HttpHeaders unlimited{{"Content-Length", "10"}, {"Transfer-Encoding", "chunked"}};
  EXPECT_TRUE(host.Refuse({.method = "POST", .headers = unlimited})) << "the length isn't used";
  EXPECT_EQ(refusal(ticket, 300'000), 413);
  EXPECT_EQ(refusal(ticket, 200'000), 0);
  // Uses up what one player may send in a short time. The results are ignored, because the test
  // doesn't fix which request is the first to exceed the limit. Ten seconds later there is room
  // again for at least one.
  for (int i = 0; i < 50; ++i) refusal(ticket, 200'000);
  EXPECT_EQ(refusal(ticket, 200'000), 429);
  clock.Advance(10);
  EXPECT_EQ(refusal(ticket, 200'000), 0);
}

TEST_F(ServicesTest, MatchesOnlyCountForPlayersWhoWereInARoom) {
  ServiceHost rooms(Files::PlayerFolder() / "rooms", LoadEconomy(), {.hostsRooms = true});
  BackendClient client(rooms.Backend());
  const std::string id = LogIn(client, "ann").playFabId;
  // Reports the same match each time, so the answers can differ only because of the player's stay
  // and the clock.
  const auto report = [&] {
    const Json match{{"score", 9}, {"kills", 1}, {"deaths", 0}, {"victory", true}, {"rating", 15}};
    return std::get<bool>(Ask<ScriptResult>([&](auto then, auto otherwise) {
      client.RunScript("matchEnded", match, PlayStream::No, then, otherwise);
    }));
  };
  EXPECT_FALSE(report());
  // The stay begins here. After 40 seconds it is still too short for a match and after 46 it is
  // long enough, so the required time lies in between.
  rooms.NoteStay(id, true);
  clock.Advance(40);
  EXPECT_FALSE(report());
  clock.Advance(6);
  EXPECT_TRUE(report());
  // Once the stay has ended, time that passes no longer counts for the player.
  rooms.NoteStay(id, false);
  clock.Advance(600);
  EXPECT_FALSE(report());
}

TEST_F(ServicesTest, NewAccountsAreLimitedPerAddress) {
  ServiceHost busy(Files::PlayerFolder() / "busy", LoadEconomy(), {.newcomersOfAddress = 2});
  // Builds the request by hand, because the test has to choose the address it comes from.
  const auto signIn = [&](const std::string& name, const std::string& from) {
    const Json identity{{"kind", 2}, {"value", name}, {"password", ""}};
    const Json login{{"operation", "Login"}, {"arguments", {{"identity", identity}, {"create", true}}}};
    return busy.AnswerBackend({.method = "POST", .body = JsonText(login), .from = from}).status;
  };
  EXPECT_EQ(signIn("ann", "a"), 200);
  EXPECT_EQ(signIn("bob", "a"), 200);
  // The third new name from "a" is refused, while "ann" can still sign in from there because her
  // account exists. The same name "cid" is accepted from "b", so the limit belongs to the address
  // and not to the name.
  EXPECT_EQ(signIn("cid", "a"), 400);
  EXPECT_EQ(signIn("ann", "a"), 200);
  EXPECT_EQ(signIn("cid", "b"), 200);
}

// Returns the record with one unusual value somewhere in it.
Json Spoilt(Json record, Random& dice) {
  static const std::vector<Json> kOdd{nullptr,
                                      -1,
                                      0.5,
                                      1e300,
                                      INT64_MIN,
                                      UINT64_MAX,
                                      "",
                                      true,
                                      Json::array(),
                                      Json::object(),
                                      std::string(3000, '['),
                                      "'; DROP TABLE accounts; --"};
  // Flattening gives one entry for each innermost value, with its path as the key:
  // {"identity":{"kind":1}} has the single place "/identity/kind". An empty array or object also
  // counts as one place.
  const Json places = record.flatten();
  const std::string place = std::next(places.begin(), dice.Below(0, static_cast<int>(places.size()))).key();
  record[Json::json_pointer(place)] = dice.Pick(kOdd);
  return record;
}

TEST_F(ServicesTest, InvalidRequestsDontAffectOthersAndLogNoSecrets) {
  // Created before the first log-in, so that its lines are checked for secrets too.
  const LogLines log;
  const auto ask = [&](const std::string& ticket, const std::string& body) {
    HttpRequest request{.method = "POST", .headers = {{"X-Ticket", ticket}}, .body = body};
    const auto answer = ReadJson<BackendAnswer>(host.AnswerBackend(request).body, "The answer");
    // Even a broken body must get an answer in the usual form. If it doesn't, the empty answer
    // lets the test go on with the next request.
    EXPECT_TRUE(answer) << body;
    return answer.value_or(BackendAnswer{});
  };
  const auto logIn = [](const char* secret) {
    const Identity identity{IdentityKind::Custom, secret, {}};
    // The secret is used both as the identity and as the installation, so the search for
    // "secret-of" at the end finds either of them in the log.
    return Json{{"operation", "Login"},
                {"arguments", {{"identity", identity}, {"create", true}, {"installation", secret}}}};
  };
  const std::string everything = R"({"operation":"PlayerData","arguments":{"parts":0}})";
  const auto ticketOf = [&](const char* secret) {
    return ask("", JsonText(logIn(secret))).result.get<LoginAnswer>().sessionTicket;
  };
  const std::string ann = ticketOf("secret-of-ann"), eve = ticketOf("secret-of-eve");
  // Remembers Ann's data before Eve sends anything. It must be exactly the same afterwards.
  const Json annsData = ask(ann, everything).result;

  const Json profile = LoadEconomy().newPlayer;
  const std::vector<std::string> keys{"Progress", "Slots", "Items", "Weapons", "Tournament"};
  // Writes all five texts as a new player has them, with one value in one of them changed. The
  // rest stays valid, so the odd value isn't hidden behind other errors.
  const auto spoiltProfile = [&](Random& dice) {
    Json texts = Json::object();
    for (const std::string& key : keys) texts[key] = JsonText(profile.at(key));
    const std::string& key = dice.Pick(keys);
    texts[key] = JsonText(Spoilt(profile.at(key), dice));
    return Json{{"texts", texts}, {"keysToRemove", Json::array()}};
  };
  const std::vector<std::pair<std::string, Json>> requests{
      {"Login", logIn("secret-of-eve").at("arguments")},
      {"ReadUserData", {{"keys", {"Progress", "Items"}}}},
      {"SetDisplayName", {{"name", "Eve"}}},
      {"Link", {{"identity", {{"kind", 1}, {"value", "7.secret-of-eve"}}}, {"force", true}}},
      {"Leaderboard", {{"statistic", "Rating"}, {"start", 0}, {"count", 9}, {"around", "x"}}},
      {"Purchase", {{"item", "image_killsign_04"}, {"code", "GD"}, {"price", 10}}},
      {"SubtractCurrency", {{"code", "GD"}, {"amount", 1}}},
      {"RunScript", {{"name", "getReward"}, {"arguments", {{"id", 4'000'003}, {"gunId", -1}, {"box", 0}}}}}};
  // The fixed seed gives the same requests in every run, so a failure can be repeated.
  Random dice(7);
  for (int number = 1; number < 400; ++number) {
    const auto& [operation, arguments] = requests[number % requests.size()];
    Json request{{"operation", operation}, {"arguments", Spoilt(arguments, dice)}};
    // Every third request writes a profile instead. As 3 and 8 have no common factor, each of the
    // eight operations above still gets its turns.
    if (number % 3 == 0) request = {{"operation", "WriteUserData"}, {"arguments", spoiltProfile(dice)}};
    // The number grows with each request, so none looks like a repetition of an earlier one.
    request["process"] = "eve's game", request["number"] = number;
    std::string body = JsonText(request);
    // Every fifth body also gets one random byte, which may leave it invalid as JSON or as UTF-8.
    if (number % 5 == 0) body[dice.Below(0, std::ssize(body))] = static_cast<char>(dice.Below(0, 256));
    ask(eve, body);
  }
  EXPECT_EQ(ask(ann, everything).result, annsData);
  // Eve may change her own balances with valid requests, so only their sign is checked.
  const Json balances = ask(eve, everything).result.at("balances");
  for (const char* code : {"GD", "CS"}) EXPECT_GE(balances.at(code), 0) << code;
  for (const std::string& secret : {ann, eve, std::string("secret-of"), std::string("DROP TABLE")})
    EXPECT_THAT(log.With(secret), testing::IsEmpty());
}

// Grants what the store delivers and confirms it, unless the process ends before.
class Buyer : public StoreListener {
 public:
  // Payment stops before the grant, Grant stops between the grant and its confirmation to the
  // store, and Nothing goes through to the end.
  enum class EndsAfter { Payment, Grant, Nothing };
  Buyer(BackendClient& client, EndsAfter end) : client_(client), end_(end) {}
  void OnInitialized(StoreController& controller, StoreExtensions&) override { store_ = &controller; }
  void OnInitializeFailed(InitializationFailureReason) override {}
  // Answers Pending in each case, so the purchase stays open in the store until
  // ConfirmPendingPurchase. An unconfirmed purchase is delivered again to the next listener.
  PurchaseProcessingResult ProcessPurchase(const StoreProduct& product) override {
    ++deliveries;
    if (end_ == EndsAfter::Payment) return PurchaseProcessingResult::Pending;
    client_.GrantStorePurchase(product.id, product.receipt, product.transactionId,
                               [this, id = product.id](const Done&) {
                                 // The product is only a reference passed to this call, and the
                                 // answer comes later, so the callback keeps its own copy of the
                                 // id.
                                 isGranted = true;
                                 if (end_ == EndsAfter::Nothing) store_->ConfirmPendingPurchase(id);
                               },
                               {});
    return PurchaseProcessingResult::Pending;
  }
  void OnPurchaseFailed(const StoreProduct&, PurchaseFailureReason) override {}
  // Needs the controller from OnInitialized, so time has to pass between Store::Initialize and the
  // first purchase.
  void Buy(const std::string& product) { store_->InitiatePurchase(product); }
  int deliveries = 0;
  bool isGranted = false;

 private:
  BackendClient& client_;
  EndsAfter end_;
  StoreController* store_ = nullptr;
};

TEST_F(ServicesTest, APaidPurchaseIsGrantedOnceEvenIfTheProcessEnds) {
  const std::string product = "com.orvanta.inc.kestrunshooter.goldpack02";
  Store::SetOffers({{product, "400 Golds", "", 1.99}});
  int golds = 0;
  {
    BackendClient client(host.Backend());
    LogIn(client, "ann");
    golds = Golds(client);
    Buyer buyer(client, Buyer::EndsAfter::Payment);
    Store::Initialize({{product}}, buyer);
    Play(0.1f);
    buyer.Buy(product);
    Play(0.1f);
    // Confirms the payment in the store's panel.
    Tap(Panel::Top()->buttons[0]);
    Play(0.1f);
    EXPECT_EQ(buyer.deliveries, 1);
  }
  // The first round grants without confirming, so the second gets the same transaction again. The
  // balance must be golds + 400 after both rounds, not golds + 800 after the second.
  for (const auto end : {Buyer::EndsAfter::Grant, Buyer::EndsAfter::Nothing}) {
    BackendClient client(host.Backend());
    Buyer buyer(client, end);
    Store::Initialize({{product}}, buyer);
    Play(1);
    EXPECT_EQ(buyer.deliveries, 1);  // the store delivers before anyone has signed in
    EXPECT_FALSE(buyer.isGranted);
    LogIn(client, "ann");
    // The grant was requested before the log-in and must be carried out after it, without a new
    // delivery.
    WaitFor([&] { return buyer.isGranted; });
    EXPECT_EQ(Golds(client), golds + 400);
  }
  BackendClient client(host.Backend());
  Buyer buyer(client, Buyer::EndsAfter::Nothing);
  Store::Initialize({{product}}, buyer);
  Play(1);
  // The last round confirmed the purchase, so the store has nothing left to deliver.
  EXPECT_EQ(buyer.deliveries, 0);
}

TEST_F(ServicesTest, LocalAddressesAnswerInTheProcess) {
  MountLocalAddresses(true);
  // Waits for the answer to a single address. The status is returned as it is, so a 404 is a
  // result like any other.
  const auto get = [&](const std::string& address) {
    HttpAnswer answer;
    bool isDone = false;
    Http::Send({.address = address}, [&](const HttpAnswer& result) { answer = result, isDone = true; });
    WaitFor([&] { return isDone; });
    return answer;
  };
  for (const std::string& probe : Addresses::Probes()) EXPECT_EQ(get(probe).status, 200);
  EXPECT_THAT(get("http://api.orvanta.example/platform/helpers/ip.json").body,
              testing::HasSubstr(R"("country":"US")"));
  EXPECT_EQ(get("http://time3.orvanta.example/time.php").body, R"({"time":1715938200.0})");
  const std::string pictures = Addresses::kSocialPictures;
  const auto ann = get(pictures + "ann/picture?width=128"), bea = get(pictures + "bea/picture?width=128");
  const auto picture = Texture::FromPng(ann.body, "ann");
  ASSERT_TRUE(picture);
  // The width in the address decides the size of the picture.
  EXPECT_EQ(picture->Width(), 128);
  EXPECT_NE(ann.body, bea.body);
  // Without "/picture" the address names no picture, although it begins like the ones above.
  EXPECT_EQ(get(pictures + "ann").status, 404);
}

}
