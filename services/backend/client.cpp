#include "services/backend/client.h"

#include <deque>

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/net/http.h"
#include "engine/scene/frame.h"
#include "engine/storage/settings.h"
#include "services/backend/server.h"
#include "services/social/social_network.h"

namespace {

constexpr double kAnswerSeconds = 10;
constexpr std::size_t kLargestAnswer = 16 << 20;

// One installation of the game; the backend tells sign-ins on other devices by it.
std::string Installation() {
  constexpr const char* key = "installation";
  if (!Settings::Has(key)) Settings::SetText(key, Random::Shared().Guid());
  return Settings::GetText(key);
}

// Friends see each other's names of the social network.
std::string SocialNameFor(const Identity& identity) {
  return identity.kind == IdentityKind::SocialNetwork ? SocialNetwork::UserName() : std::string();
}

BackendError NoAnswer(std::string why) {
  return {0, BackendError::kNoAnswer, std::move(why), {}};
}

bool IsPoll(const BackendRequest& request) {
  return request.operation == "Friends" ||
         (request.operation == "RunScript" && !request.arguments.value("playStream", true));
}

ScriptResult ReadResult(const Json& result) {
  if (result.is_number()) return result.get<double>();
  if (result.is_boolean()) return result.get<bool>();
  if (result.is_string()) return result.get<std::string>();
  return std::monostate();
}

}

struct BackendClient::State {
  using Handler = std::function<void(const BackendAnswer&)>;
  struct Waiting {
    BackendRequest request;
    Handler handler;
    std::optional<BackendAnswer> answer;
  };

  BackendServer* server = nullptr;  // in this process, or
  std::string address;              // elsewhere
  std::string title, country, ticket, process = Random::Shared().Guid();
  int sent = 0, seen = 0;
  bool isAsking = false;
  std::deque<Waiting> waiting;  // in the order of sending
  std::vector<std::function<void()>> untilLogin;

  inline static std::vector<std::weak_ptr<State>> all;
  std::weak_ptr<State> self;

  static std::shared_ptr<State> Make() {
    auto state = std::make_shared<State>();
    state->self = state;
    if (all.empty()) Frame::At(Phase::Messages, DeliverAll);
    all.push_back(state);
    return state;
  }

  static void DeliverAll() {
    for (std::size_t i = 0; i < all.size(); ++i) {
      if (const auto state = all[i].lock()) state->Deliver();
    }
  }

  // Only what has been answered by now: a callback's own requests wait for the next frame.
  void Deliver() {
    for (std::size_t left = waiting.size(); left > 0 && !waiting.empty() && waiting.front().answer; --left) {
      const Waiting done = std::move(waiting.front());
      waiting.pop_front();
      seen = done.request.number;
      const auto& error = done.answer->error;
      if (error && error->code == BackendError::kNotSignedIn && done.request.ticket == ticket) ticket.clear();
      Guarded(nullptr, [&] { done.handler(*done.answer); });
    }
    AskNext();
  }

  void Send(std::string operation, Json arguments, Handler handler) {
    BackendRequest request{std::move(operation), ticket, std::move(arguments), process, ++sent, seen};
    waiting.push_back({std::move(request), std::move(handler), {}});
    if (server) {
      waiting.back().answer = server->Handle(waiting.back().request);
    } else {
      AskNext();
    }
  }

  // One request after another. A failed one may have been carried out, so it isn't sent again.
  void AskNext() {
    const auto next =
        std::find_if(waiting.begin(), waiting.end(), [](const Waiting& one) { return !one.answer; });
    if (server || isAsking || next == waiting.end()) return;
    isAsking = true;
    next->request.seen = seen;
    if (next->request.operation != "Login") next->request.ticket = ticket;
    Json body = next->request;
    body.erase("ticket");
    HttpRequest request{.method = "POST", .address = address + "/backend", .body = JsonText(body)};
    request.headers = {{"Content-Type", "application/json"}, {"X-Ticket", next->request.ticket}};
    request.largestAnswer = kLargestAnswer;
    request.seconds = kAnswerSeconds;
    Http::Send(std::move(request), [weak = self, number = next->request.number](const HttpAnswer& answer) {
      if (const auto state = weak.lock()) state->Answered(number, answer);
    });
  }

  void Answered(int number, const HttpAnswer& answer) {
    isAsking = false;
    for (Waiting& one : waiting) {
      if (one.request.number != number) continue;
      std::optional<BackendAnswer> read;
      if (answer.status != 0) read = ReadJson<BackendAnswer>(answer.body, "The backend's answer");
      one.answer =
          read ? *read
               : BackendAnswer{NoAnswer(answer.status ? "The answer can't be read" : answer.error), nullptr};
    }
    if (answer.status == 0) GiveUpPolls(answer.error);
    AskNext();
  }

  // What is asked again and again would pile up before a silent service, and all else wait behind it.
  void GiveUpPolls(const std::string& why) {
    for (Waiting& one : waiting) {
      if (!one.answer && IsPoll(one.request)) one.answer = BackendAnswer{NoAnswer(why), nullptr};
    }
  }

  // Either `then` with the typed answer, or `otherwise`.
  template <class T>
  void Ask(std::string operation, Json arguments, Then<T> then, Else otherwise) {
    Send(std::move(operation), std::move(arguments),
         [then = std::move(then), otherwise = std::move(otherwise)](const BackendAnswer& answer) {
           std::optional<BackendError> error = answer.error;
           T result{};
           if (!error) {
             try {
               json_binding::Read(answer.result, result);
             } catch (const Json::exception&) {
               error = NoAnswer("The answer can't be read");
             }
           }
           if (error) {
             if (otherwise) otherwise(*error);
           } else if (then) {
             then(result);
           }
         });
  }
};

BackendClient::BackendClient(BackendServer& server) : state_(State::Make()) {
  state_->server = &server;
}
BackendClient::BackendClient(const std::string& address) : state_(State::Make()) {
  state_->address = address;
}
BackendClient::~BackendClient() = default;

namespace {
std::unique_ptr<BackendClient>& SharedClient() {
  static std::unique_ptr<BackendClient> client;
  return client;
}
}

BackendClient& BackendClient::Shared() {
  if (!SharedClient()) throw std::logic_error("The game has no backend yet");
  return *SharedClient();
}

void BackendClient::SetShared(std::unique_ptr<BackendClient> client) {
  SharedClient() = std::move(client);
}

void BackendClient::SetTitle(std::string id) {
  state_->title = std::move(id);
}
void BackendClient::SetCountry(std::string code) {
  state_->country = std::move(code);
}
bool BackendClient::SignedIn() const {
  return !state_->ticket.empty();
}

void BackendClient::Login(const Identity& identity, bool create, Then<LoginAnswer> then, Else otherwise) {
  const Json arguments{{"identity", identity},       {"create", create},
                       {"title", state_->title},     {"installation", Installation()},
                       {"country", state_->country}, {"socialName", SocialNameFor(identity)}};
  state_->Ask<LoginAnswer>(
      "Login", arguments,
      [state = state_.get(), then = std::move(then)](const LoginAnswer& answer) {
        state->ticket = answer.sessionTicket;
        for (const auto& kept : std::exchange(state->untilLogin, {})) kept();
        if (then) then(answer);
      },
      std::move(otherwise));
}

void BackendClient::Link(const Identity& identity, bool force, Then<Done> then, Else otherwise) {
  state_->Ask<Done>("Link",
                    {{"identity", identity}, {"force", force}, {"socialName", SocialNameFor(identity)}},
                    std::move(then), std::move(otherwise));
}
void BackendClient::Unlink(IdentityKind kind, Then<Done> then, Else otherwise) {
  state_->Ask<Done>("Unlink", {{"kind", kind}}, std::move(then), std::move(otherwise));
}
void BackendClient::GetAccountInfo(Then<AccountInfo> then, Else otherwise) {
  state_->Ask<AccountInfo>("GetAccountInfo", nullptr, std::move(then), std::move(otherwise));
}
void BackendClient::AccountInfoOf(const std::string& playFabIdOrName, Then<AccountInfo> then,
                                  Else otherwise) {
  state_->Ask<AccountInfo>("AccountInfoOf", {{"player", playFabIdOrName}}, std::move(then),
                           std::move(otherwise));
}
void BackendClient::IdsOfSocialIds(const std::vector<std::string>& ids, Then<std::vector<SocialIdPair>> then,
                                   Else otherwise) {
  state_->Ask<std::vector<SocialIdPair>>("IdsOfSocialIds", {{"ids", ids}}, std::move(then),
                                         std::move(otherwise));
}
void BackendClient::SetDisplayName(const std::string& name, Then<std::string> then, Else otherwise) {
  state_->Ask<std::string>("SetDisplayName", {{"name", name}}, std::move(then), std::move(otherwise));
}
void BackendClient::SetAvatarUrl(const std::string& address, Then<Done> then, Else otherwise) {
  state_->Ask<Done>("SetAvatarUrl", {{"address", address}}, std::move(then), std::move(otherwise));
}
void BackendClient::Catalog(const std::string& version, Then<std::vector<CatalogItem>> then, Else otherwise) {
  state_->Ask<std::vector<CatalogItem>>("Catalog", {{"version", version}}, std::move(then),
                                        std::move(otherwise));
}
void BackendClient::PlayerData(PlayerDataParts parts, Then<PlayerDataAnswer> then, Else otherwise) {
  state_->Ask<PlayerDataAnswer>("PlayerData", {{"parts", parts}}, std::move(then), std::move(otherwise));
}
void BackendClient::WriteUserData(const OrderedMap<std::string, std::string>& texts,
                                  const std::vector<std::string>& keysToRemove, Then<int> then,
                                  Else otherwise) {
  state_->Ask<int>("WriteUserData", {{"texts", texts}, {"keysToRemove", keysToRemove}}, std::move(then),
                   std::move(otherwise));
}
void BackendClient::ReadUserData(const std::vector<std::string>& keys,
                                 Then<OrderedMap<std::string, std::string>> then, Else otherwise) {
  state_->Ask<OrderedMap<std::string, std::string>>("ReadUserData", {{"keys", keys}}, std::move(then),
                                                    std::move(otherwise));
}
void BackendClient::AddCurrency(const std::string& code, int amount, Then<BalanceAnswer> then,
                                Else otherwise) {
  state_->Ask<BalanceAnswer>("AddCurrency", {{"code", code}, {"amount", amount}}, std::move(then),
                             std::move(otherwise));
}
void BackendClient::SubtractCurrency(const std::string& code, int amount, Then<BalanceAnswer> then,
                                     Else otherwise) {
  state_->Ask<BalanceAnswer>("SubtractCurrency", {{"code", code}, {"amount", amount}}, std::move(then),
                             std::move(otherwise));
}
void BackendClient::Purchase(const std::string& item, const std::string& code, int price,
                             const std::string& catalogVersion, Then<std::vector<InventoryItem>> then,
                             Else otherwise) {
  state_->Ask<std::vector<InventoryItem>>(
      "Purchase", {{"item", item}, {"code", code}, {"price", price}, {"version", catalogVersion}},
      std::move(then), std::move(otherwise));
}
void BackendClient::Consume(const std::string& itemInstance, int count, Then<Done> then, Else otherwise) {
  state_->Ask<Done>("Consume", {{"itemInstance", itemInstance}, {"count", count}}, std::move(then),
                    std::move(otherwise));
}

// The store hands over an unconfirmed purchase as the program starts, before the sign-in, and only once.
void BackendClient::GrantStorePurchase(const std::string& product, const std::string& receipt,
                                       const std::string& transaction, Then<Done> then, Else otherwise) {
  Json arguments{{"product", product}, {"receipt", receipt}, {"transaction", transaction}};
  auto ask = [state = state_.get(), arguments = std::move(arguments), then = std::move(then),
              otherwise = std::move(otherwise)] {
    state->Ask<Done>("GrantStorePurchase", arguments, then, otherwise);
  };
  if (SignedIn()) {
    ask();
  } else {
    state_->untilLogin.push_back(std::move(ask));
  }
}

void BackendClient::ServerTime(Then<DateTime> then, Else otherwise) {
  state_->Ask<DateTime>("ServerTime", nullptr, std::move(then), std::move(otherwise));
}
void BackendClient::RunScript(const std::string& name, const Json& arguments, PlayStream playStream,
                              Then<ScriptResult> then, Else otherwise) {
  const Json wrapped{{"name", name}, {"arguments", arguments}, {"playStream", playStream == PlayStream::Yes}};
  state_->Ask<Json>(
      "RunScript", wrapped,
      [then = std::move(then)](const Json& result) {
        if (then) then(ReadResult(result));
      },
      std::move(otherwise));
}
void BackendClient::Leaderboard(const LeaderboardRequest& request, Then<std::vector<LeaderboardEntry>> then,
                                Else otherwise) {
  state_->Ask<std::vector<LeaderboardEntry>>("Leaderboard", request, std::move(then), std::move(otherwise));
}
void BackendClient::Friends(bool withAvatars, Then<std::vector<FriendEntry>> then, Else otherwise) {
  state_->Ask<std::vector<FriendEntry>>("Friends", {{"withAvatars", withAvatars}}, std::move(then),
                                        std::move(otherwise));
}
void BackendClient::RealtimeTicket(const std::string& applicationId, Then<std::string> then, Else otherwise) {
  state_->Ask<std::string>("RealtimeTicket", {{"applicationId", applicationId}}, std::move(then),
                           std::move(otherwise));
}
