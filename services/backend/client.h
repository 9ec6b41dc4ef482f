// The game's connection to the backend service. Answers arrive on the main thread, in the order of the
// requests, and never during the call that made the request. Exactly one of the two callbacks is called.
// Unanswered requests are repeated, but carried out only once. After half a minute they fail with kNoAnswer,
// although they may have been carried out.
//
// There is one exception to the order: if the player changes user data while it is being loaded, it is loaded
// again, so that answer arrives later.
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

  void SetTitle(std::string id);      // identifies the deployment
  void SetCountry(std::string code);  // two letters, stored with new accounts
  bool SignedIn() const;
  double SilentSeconds() const;  // how long the service has owed an answer; 0 if it owes none

  // Signing in. An identity always leads to the same account; `create` creates a missing one.
  void Login(const Identity& identity, bool create, Then<LoginAnswer> then, Else otherwise);
  void Link(const Identity& identity, bool force, Then<Done> then,
            Else otherwise);  // force: even if it is linked to another account
  void Unlink(IdentityKind kind, Then<Done> then, Else otherwise);

  // Accounts.
  void GetAccountInfo(Then<AccountInfo> then, Else otherwise);
  void AccountInfoOf(const std::string& playFabIdOrName, Then<AccountInfo> then, Else otherwise);
  void IdsOfSocialIds(const std::vector<std::string>& ids, Then<std::vector<SocialIdPair>> then,
                      Else otherwise);
  void SetDisplayName(const std::string& name, Then<std::string> then,
                      Else otherwise);  // returns the stored name
  void SetAvatarUrl(const std::string& address, Then<Done> then, Else otherwise);

  // The player's data.
  void Catalog(const std::string& version, Then<std::vector<CatalogItem>> then, Else otherwise);
  void PlayerData(PlayerDataParts parts, Then<PlayerDataAnswer> then, Else otherwise);
  void WriteUserData(const OrderedMap<std::string, std::string>& texts,
                     const std::vector<std::string>& keysToRemove, Then<int> then,
                     Else otherwise);  // sends only texts that differ from those last loaded or written
  // Changes a text without sending it yet. It is sent with the next write, or before the next load.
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
                          Else otherwise);  // while signed out, waits for the next login

  // Scripts, boards, friends.
  void ServerTime(Then<DateTime> then, Else otherwise);
  void RunScript(const std::string& name, const Json& arguments, PlayStream playStream,
                 Then<ScriptResult> then, Else otherwise);
  // Runs a script whose request must not be lost, such as a match report. Even after kNoAnswer, it is
  // repeated before all later requests, until the service has decided or another player signs in.
  void Report(const std::string& name, const Json& arguments, Then<ScriptResult> then, Else otherwise);
  void Leaderboard(const LeaderboardRequest& request, Then<std::vector<LeaderboardEntry>> then,
                   Else otherwise);
  void Friends(bool withAvatars, Then<std::vector<FriendEntry>> then, Else otherwise);
  void RealtimeTicket(const std::string& applicationId, Then<std::string> then, Else otherwise);

 private:
  struct State;
  std::shared_ptr<State> state_;
};
