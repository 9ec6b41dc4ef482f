/*
 * Turns the game's calls to the backend into named requests with JSON arguments, and the answers
 * into typed callbacks. Requests go through State::Ask into a queue, which is emptied once in the
 * message phase of each frame. Loads of user data first send the player's unsent changes, and
 * start again if more were written meanwhile. A login stores the ticket, drops what belonged to
 * another player, and then runs the calls that were waiting for it.
 */
#include "services/backend/client.h"

#include "engine/base/random.h"
#include "engine/scene/frame.h"
#include "services/backend/request_queue.h"
#include "services/social/social_network.h"

namespace {

// Identifies this run of the game. It lets the backend notice sign-ins elsewhere, even with a copy of this
// player's data folder.
const std::string& ThisRun() {
  // Made at the first use and then kept, so all logins of this process send the same id, and the
  // next start sends another.
  static const std::string id = Random::Shared().Guid();
  return id;
}

// Friends see each other's names on the social network.
std::string SocialNameFor(const Identity& identity) {
  // Other kinds of identity send an empty name.
  return identity.kind == IdentityKind::SocialNetwork ? SocialNetwork::UserName() : std::string();
}

// Whole numbers arrive as double too. Null, objects and arrays all become monostate, so a script's
// answer must be a plain value to reach the caller.
ScriptResult ReadResult(const Json& result) {
  if (result.is_number()) return result.get<double>();
  if (result.is_boolean()) return result.get<bool>();
  if (result.is_string()) return result.get<std::string>();
  return std::monostate();
}

}

// What a client needs while answers are pending. Callbacks hold a plain pointer to it, which stays
// valid because DeliverAll holds a shared one while they run.
struct BackendClient::State {
  explicit State(RequestQueue queue) : queue(std::move(queue)) {}
  RequestQueue queue;
  // The texts last loaded or written. Writes are compared with them, so they must be forgotten
  // when the player changes.
  HeldTexts held;
  // `player` is the id from the last login and is empty before the first one.
  std::string title, country, player;
  std::vector<std::function<void()>> untilLogin;
  HeldTexts::Texts toWrite;  // changed by the player, but not sent yet
  int changes = 0;           // number of writes sent

  // Weak, so that the list doesn't keep a destroyed client alive. Entries are never removed, which
  // Make relies on.
  inline static std::vector<std::weak_ptr<State>> all;

  static std::shared_ptr<State> Make(RequestQueue queue) {
    auto state = std::make_shared<State>(std::move(queue));
    // The list is empty only before the first client, so DeliverAll is registered once. If expired
    // entries were erased, it could be registered twice, and answers would be delivered twice in a
    // frame.
    if (all.empty()) Frame::At(Phase::Messages, DeliverAll);
    all.push_back(state);
    return state;
  }

  static void DeliverAll() {
    // Goes by index because a callback may create another client: the list would then grow, and
    // iterators into it would become invalid.
    for (std::size_t i = 0; i < all.size(); ++i) {
      // The locked pointer also keeps the state alive if a callback destroys its own client during
      // the delivery.
      if (const auto state = all[i].lock()) state->queue.Deliver();
    }
  }

  // The ticket comes first, because the calls at the end already need it. The old player's data
  // must be gone before they run.
  void SignedIn(const LoginAnswer& answer) {
    queue.SetTicket(answer.sessionTicket);
    // `exchange` returns the previous id. At the first login that is empty, so this branch runs
    // then too, and texts changed before it are dropped. Signing in again as the same player keeps
    // everything.
    if (std::exchange(player, answer.playFabId) != answer.playFabId) {
      queue.DropKept();
      held.Forget();
      toWrite.Clear();
      // Makes a load that is still under way for the previous player see a different count. It
      // then asks again instead of handing over that player's texts.
      ++changes;
    }
    // The list is emptied before the calls run, so each runs once, and a call that adds to the
    // list can't disturb this loop.
    for (const auto& kept : std::exchange(untilLogin, {})) kept();
  }

  // Calls either `then` with the typed answer, or `otherwise`.
  template <class T>
  void Ask(std::string operation, Json arguments, Then<T> then, Else otherwise,
           std::vector<HeldTexts::Change> changes = {}, Patience patience = Patience::HalfAMinute) {
    const auto take = [then = std::move(then),
                       otherwise = std::move(otherwise)](const BackendAnswer& answer) {
      std::optional<BackendError> error = answer.error;
      T result{};
      if (!error) {
        try {
          // An answer that doesn't fit T throws. It is reported like a missing answer, so the
          // caller has just one way to fail.
          json_binding::Read(answer.result, result);
        } catch (const Json::exception&) {
          error = BackendError{0, BackendError::kNoAnswer, "The answer can't be read", {}};
        }
      }
      // The callbacks run outside the `try`, so a JSON exception thrown by `then` isn't mistaken
      // for an unreadable answer. Either callback may be empty.
      if (error) {
        if (otherwise) otherwise(*error);
      } else if (then) {
        then(result);
      }
    };
    queue.Send(std::move(operation), std::move(arguments), take, std::move(changes), patience);
  }

  // `changed` holds what differs from the held texts. The request is sent even if that is nothing,
  // because the caller still waits for its answer. Then `changes` stays as it is and no load has
  // to be repeated.
  void Write(std::vector<HeldTexts::Change> changed, const std::vector<std::string>& keysToRemove,
             Then<int> then, Else otherwise) {
    if (!changed.empty()) ++changes;
    Json texts = Json::object();
    for (const auto& change : changed) {
      if (!change.written->text.empty()) texts[change.key] = change.written->text;
    }
    Ask<int>("WriteUserData", {{"texts", texts}, {"keysToRemove", keysToRemove}}, std::move(then),
             std::move(otherwise), std::move(changed));
  }
  // Empties `toWrite` before sending, so a change is sent at most once. Texts equal to the held
  // ones cause no request. There are no callbacks, so a failure isn't reported to anyone here.
  void WriteChanges() {
    auto changed = held.Write(std::exchange(toWrite, {}), {});
    if (!changed.empty()) Write(std::move(changed), {}, {}, {});
  }

  // If the player has changed something since the request, the answer would undo it: load again. This ends,
  // because each change is sent only once from here, even if the service refuses it.
  template <class T>
  void Load(const std::string& operation, const Json& arguments, const Then<T>& then, const Else& otherwise) {
    // Sent ahead of the load, so that the service has stored the changes by the time it reads the
    // texts. It may raise `changes`, so the count is taken only afterwards.
    WriteChanges();
    // The arguments are copied, since the caller's references are gone when the answer arrives.
    // For example, `before` is 5; the player changes a text while loading; WriteChanges raises the
    // count to 6, and the load is sent again with 6 as its new `before`.
    const auto take = [=, this, before = changes](const T& answer) {
      WriteChanges();
      // Unlike Ask, this calls `then` without a check, so it must not be empty. PlayerData and
      // ReadUserData pass a wrapper that checks the caller's callback itself.
      changes == before ? then(answer) : Load<T>(operation, arguments, then, otherwise);
    };
    Ask<T>(operation, arguments, take, otherwise);
  }

  void RunScript(const std::string& name, const Json& arguments, PlayStream playStream,
                 Then<ScriptResult> then, Else otherwise, Patience patience = Patience::HalfAMinute) {
    const Json wrapped{
        {"name", name}, {"arguments", arguments}, {"playStream", playStream == PlayStream::Yes}};
    // Asks for plain Json, because a script may return different kinds of values. ReadResult sorts
    // them out afterwards.
    const auto take = [then = std::move(then)](const Json& result) {
      if (then) then(ReadResult(result));
    };
    Ask<Json>("RunScript", wrapped, take, std::move(otherwise), {}, patience);
  }
};

// The two kinds of client differ only in their queue; everything after that is the same for a
// hosted server and a remote one.
BackendClient::BackendClient(BackendServer& server) : state_(State::Make(RequestQueue(server))) {}
BackendClient::BackendClient(const std::string& address) : state_(State::Make(RequestQueue(address))) {}
BackendClient::~BackendClient() = default;

namespace {
// A static inside a function exists from its first use, whatever the order in which other globals
// are set up. It is empty until SetShared.
std::unique_ptr<BackendClient>& SharedClient() {
  static std::unique_ptr<BackendClient> client;
  return client;
}
}

BackendClient& BackendClient::Shared() {
  if (!SharedClient()) throw std::logic_error("The game has no backend yet");
  return *SharedClient();
}

// Destroys the previous client, so references obtained from Shared() before this call must not be
// used any more.
void BackendClient::SetShared(std::unique_ptr<BackendClient> client) {
  SharedClient() = std::move(client);
}

// Title and country are sent only by Login, so setting them later has no effect until the next
// login.
void BackendClient::SetTitle(std::string id) {
  state_->title = std::move(id);
}
void BackendClient::SetCountry(std::string code) {
  state_->country = std::move(code);
}
bool BackendClient::SignedIn() const {
  return state_->queue.HasTicket();
}
double BackendClient::SilentSeconds() const {
  return state_->queue.SilentSeconds();
}

void BackendClient::Login(const Identity& identity, bool create, Then<LoginAnswer> then, Else otherwise) {
  const Json arguments{{"identity", identity},       {"create", create},
                       {"title", state_->title},     {"installation", ThisRun()},
                       {"country", state_->country}, {"socialName", SocialNameFor(identity)}};
  state_->Ask<LoginAnswer>(
      "Login", arguments,
      [state = state_.get(), then = std::move(then)](const LoginAnswer& answer) {
        // Comes before the caller's callback, so that requests made there already carry the new
        // ticket and don't meet the previous player's texts.
        state->SignedIn(answer);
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
  // Operations without arguments send JSON null.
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
  const auto loaded = [state = state_.get(), parts, then = std::move(then)](const PlayerDataAnswer& answer) {
    // Only an answer with all parts may stand for the complete set of texts. It is stored before
    // the caller's callback, so that writes made there are compared with the new texts.
    if (parts == PlayerDataParts::All) state->held.LoadedAll(answer.userData);
    if (then) then(answer);
  };
  const Json arguments{{"parts", parts}};
  // Asks directly: a balance doesn't depend on unsent texts, so they needn't be sent first, and a
  // write in the meantime doesn't repeat the request.
  if (parts == PlayerDataParts::Balances)  // writes don't change them
    return state_->Ask<PlayerDataAnswer>("PlayerData", arguments, loaded, std::move(otherwise));
  state_->Load<PlayerDataAnswer>("PlayerData", arguments, loaded, otherwise);
}
void BackendClient::WriteUserData(const OrderedMap<std::string, std::string>& texts,
                                  const std::vector<std::string>& keysToRemove, Then<int> then,
                                  Else otherwise) {
  // The text given here is newer than an unsent change of the same key. Left in place, the old
  // change would go out before the next load and overwrite it.
  for (const auto& [key, text] : texts) state_->toWrite.Erase(key);
  state_->Write(state_->held.Write(texts, keysToRemove), keysToRemove, std::move(then), std::move(otherwise));
}
// Makes no request. The text waits in `toWrite` until Load passes it to WriteChanges; if another
// player signs in first, it is dropped.
void BackendClient::ChangeUserData(const std::string& key, const std::string& text) {
  state_->toWrite.Set(key, text);
}
void BackendClient::ReadUserData(const std::vector<std::string>& keys,
                                 Then<OrderedMap<std::string, std::string>> then, Else otherwise) {
  const auto loaded = [state = state_.get(), then = std::move(then)](const HeldTexts::Texts& texts) {
    // The answer covers only the requested keys, so it is stored with Loaded and not with
    // LoadedAll, which PlayerData uses for a full answer.
    state->held.Loaded(texts);
    if (then) then(texts);
  };
  state_->Load<HeldTexts::Texts>("ReadUserData", {{"keys", keys}}, loaded, otherwise);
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

// At startup, the store reports unconfirmed purchases once, before the player has signed in.
void BackendClient::GrantStorePurchase(const std::string& product, const std::string& receipt,
                                       const std::string& transaction, Then<Done> then, Else otherwise) {
  Json arguments{{"product", product}, {"receipt", receipt}, {"transaction", transaction}};
  // Everything is captured by value, as the call may run long after this method has returned. The
  // plain state pointer is enough, because the waiting call is stored in that same state.
  auto ask = [state = state_.get(), arguments = std::move(arguments), then = std::move(then),
              otherwise = std::move(otherwise)] {
    state->Ask<Done>("GrantStorePurchase", arguments, then, otherwise);
  };
  if (SignedIn()) {
    ask();
  } else {
    // SignedIn runs the waiting calls in the order in which they were added, once the new ticket
    // is set.
    state_->untilLogin.push_back(std::move(ask));
  }
}

void BackendClient::ServerTime(Then<DateTime> then, Else otherwise) {
  state_->Ask<DateTime>("ServerTime", nullptr, std::move(then), std::move(otherwise));
}
void BackendClient::RunScript(const std::string& name, const Json& arguments, PlayStream playStream,
                              Then<ScriptResult> then, Else otherwise) {
  state_->RunScript(name, arguments, playStream, std::move(then), std::move(otherwise));
}
// Differs from RunScript in its endless patience, and it always turns the play stream on.
void BackendClient::Report(const std::string& name, const Json& arguments, Then<ScriptResult> then,
                           Else otherwise) {
  state_->RunScript(name, arguments, PlayStream::Yes, std::move(then), std::move(otherwise),
                    Patience::Endless);
}
void BackendClient::Leaderboard(const LeaderboardRequest& request, Then<std::vector<LeaderboardEntry>> then,
                                Else otherwise) {
  // The request record itself becomes the arguments, and the backend reads them back as the same
  // record. Its fields must therefore match on both sides.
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
