// The game's door to its backend. Answers come on the main thread, in the order of sending, never inside the
// call; of the two callbacks exactly one is called. A request without an answer is asked again, and carried
// out once. Only after half a minute it is reported as an error, kNoAnswer: perhaps it was carried out.
// One exception: user data that the player changes meanwhile are asked for again, so their answer comes
// later.
#pragma once

#include "services/backend/records.h"

class BackendServer;

template <class T>
using Then = std::function<void(const T&)>;
using Else = std::function<void(const BackendError&)>;

struct Done {
  FIELDS(Done)
};

enum class PlayStream { No, Yes };

class BackendClient {
 public:
  explicit BackendClient(BackendServer& server);       // hosted in this process
  explicit BackendClient(const std::string& address);  // "http://host:port"
  ~BackendClient();

  static BackendClient& Shared();  // the game's own; app/ sets it up
  static void SetShared(std::unique_ptr<BackendClient> client);

  void SetTitle(std::string id);      // a short text of the deployment
  void SetCountry(std::string code);  // two letters, stored with a new account
  bool SignedIn() const;
  double SilentSeconds() const;  // since when an answer has been missing; 0: none is

  // Signing in. The same identity is the same account; `create` makes a missing one.
  void Login(const Identity& identity, bool create, Then<LoginAnswer> then, Else otherwise);
  void Link(const Identity& identity, bool force, Then<Done> then,
            Else otherwise);  // force: takes it from another account
  void Unlink(IdentityKind kind, Then<Done> then, Else otherwise);

  // Accounts.
  void GetAccountInfo(Then<AccountInfo> then, Else otherwise);
  void AccountInfoOf(const std::string& playFabIdOrName, Then<AccountInfo> then, Else otherwise);
  void IdsOfSocialIds(const std::vector<std::string>& ids, Then<std::vector<SocialIdPair>> then,
                      Else otherwise);
  void SetDisplayName(const std::string& name, Then<std::string> then,
                      Else otherwise);  // answers the stored name
  void SetAvatarUrl(const std::string& address, Then<Done> then, Else otherwise);

  // The player's data.
  void Catalog(const std::string& version, Then<std::vector<CatalogItem>> then, Else otherwise);
  void PlayerData(PlayerDataParts parts, Then<PlayerDataAnswer> then, Else otherwise);
  void WriteUserData(const OrderedMap<std::string, std::string>& texts,
                     const std::vector<std::string>& keysToRemove, Then<int> then,
                     Else otherwise);  // only what differs from the texts loaded or written last
  // What isn't written yet: a later write carries it, or the next load, before it asks.
  void ChangeUserData(const std::string& key, const std::string& text);
  void ReadUserData(const std::vector<std::string>& keys, Then<OrderedMap<std::string, std::string>> then,
                    Else otherwise);
  void AddCurrency(const std::string& code, int amount, Then<BalanceAnswer> then, Else otherwise);
  void SubtractCurrency(const std::string& code, int amount, Then<BalanceAnswer> then, Else otherwise);
  void Purchase(const std::string& item, const std::string& code, int price,
                const std::string& catalogVersion, Then<std::vector<InventoryItem>> then, Else otherwise);
  void Consume(const std::string& itemInstance, int count, Then<Done> then, Else otherwise);
  void GrantStorePurchase(const std::string& product, const std::string& receipt,
                          const std::string& transaction, Then<Done> then,
                          Else otherwise);  // kept until the next login while nobody is signed in

  // Scripts, boards, friends.
  void ServerTime(Then<DateTime> then, Else otherwise);
  void RunScript(const std::string& name, const Json& arguments, PlayStream playStream,
                 Then<ScriptResult> then, Else otherwise);
  // A script whose message must not be lost, such as a match's end. After kNoAnswer, too, it is asked again
  // until the service has decided, before all that is asked later, unless another player signs in.
  void Report(const std::string& name, const Json& arguments, Then<ScriptResult> then, Else otherwise);
  void Leaderboard(const LeaderboardRequest& request, Then<std::vector<LeaderboardEntry>> then,
                   Else otherwise);
  void Friends(bool withAvatars, Then<std::vector<FriendEntry>> then, Else otherwise);
  void RealtimeTicket(const std::string& applicationId, Then<std::string> then, Else otherwise);

 private:
  struct State;
  std::shared_ptr<State> state_;
};
