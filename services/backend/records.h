// All data exchanged between the game and its backend.
#pragma once

#include "engine/base/json.h"
#include "services/backend/records/item_settings.h"

struct BackendRequest {
  std::string operation, ticket;
  Json arguments;
  std::string process;  // random, new each time the game starts
  int number = 0;       // counts its requests; a repeated request keeps its number
  FIELDS(BackendRequest, operation, ticket, arguments, process, number)
};

struct BackendError {
  // Error codes that the game checks. The first four are our own.
  static constexpr int kRefused = 1, kNotSignedIn = 2, kNoAnswer = 3, kGrantedToAnother = 4;
  static constexpr int kInvalidParameters = 1000, kAccountNotFound = 1001, kBanned = 1002,
                       kWrongPassword = 1003, kInvalidUserName = 1007, kTooManyRequests = 1199;
  int http = 0, code = 0;
  std::string message;
  OrderedMap<std::string, std::vector<std::string>> details;  // texts by field; may be empty

  std::string Text() const;  // the message, and each detail on its own line
  FIELDS(BackendError, http, code, message, details)
};

struct BackendAnswer {
  std::optional<BackendError> error;
  Json result;
  FIELDS(BackendAnswer, error, result)
};

// The result of a script: nothing, a number, a boolean or a text.
using ScriptResult = std::variant<std::monostate, double, bool, std::string>;
int AsInt(const ScriptResult& result);  // truncated to 32 bits; 0 if there is none

enum class IdentityKind { GameServices, SocialNetwork, Custom, Device, GameCenter, UserName };
struct Identity {
  IdentityKind kind = IdentityKind::Custom;
  std::string value;
  std::string password;  // with UserName only
  FIELDS(Identity, kind, value, password)
};

struct LoginAnswer {
  std::string playFabId, sessionTicket;
  bool newlyCreated = false;
  FIELDS(LoginAnswer, playFabId, sessionTicket, newlyCreated)
};

struct SocialInfo {
  std::string id, fullName;
  FIELDS(SocialInfo, id, fullName)
};

struct AccountInfo {
  std::string playFabId, displayName, avatarUrl;  // displayName is empty for new players
  DateTime created;
  std::optional<SocialInfo> social;
  FIELDS(AccountInfo, playFabId, displayName, avatarUrl, created, social)
};

struct SocialIdPair {
  std::string socialId, playFabId;  // playFabId is empty if the person has no account
  FIELDS(SocialIdPair, socialId, playFabId)
};

// An item of the catalogue. Copies share their lists of ids: what the game adds to one while it parses the
// catalogue appears in the item itself, too.
struct CatalogItem {
  using Ids = std::shared_ptr<std::vector<std::string>>;
  struct Contents {
    Ids items = std::make_shared<std::vector<std::string>>();
    PriceTable currencies;
    FIELDS(Contents, items, currencies)
  };
  struct Consumable {
    std::optional<std::uint32_t> usageCount, usagePeriod;  // uses; seconds
    std::string usagePeriodGroup;
    FIELDS(Consumable, usageCount, usagePeriod, usagePeriodGroup)
  };
  std::string ItemId, DisplayName, Description, ItemClass;
  std::vector<std::string> Tags;
  std::string CustomData;            // JSON as text
  PriceTable VirtualCurrencyPrices;  // GD first
  std::optional<Contents> Container, Bundle;
  std::optional<Consumable> Consumption;  // empty for durable items

  bool HasTag(std::string_view tag) const { return std::ranges::find(Tags, tag) != Tags.end(); }
  FIELDS(CatalogItem, ItemId, DisplayName, Description, ItemClass, Tags, CustomData, VirtualCurrencyPrices,
         Container, Bundle, Consumption)
};

struct InventoryItem {
  std::string ItemId, ItemInstanceId, ItemClass;  // ItemClass is never empty
  std::optional<DateTime> Expiration;             // UTC
  FIELDS(InventoryItem, ItemId, ItemInstanceId, ItemClass, Expiration)
};

struct StatisticValue {
  std::string name;
  int value = 0;
  FIELDS(StatisticValue, name, value)
};

enum class PlayerDataParts { All, Balances };

struct PlayerDataAnswer {
  AccountInfo account;
  OrderedMap<std::string, std::string> userData;  // key to JSON text
  OrderedMap<std::string, int> balances;          // always both currencies, GD first
  std::vector<StatisticValue> statistics;
  std::vector<InventoryItem> inventory;
  FIELDS(PlayerDataAnswer, account, userData, balances, statistics, inventory)
};

struct BalanceAnswer {
  std::string code;
  int balance = 0;
  FIELDS(BalanceAnswer, code, balance)
};

struct LeaderboardRequest {
  std::string statistic;
  int start = 0, count = 100;
  std::string around;        // a player's id, or empty to use `start`
  bool friendsOnly = false;  // friends, and the player themselves
  FIELDS(LeaderboardRequest, statistic, start, count, around, friendsOnly)
};

struct LeaderboardEntry {
  int position = 0;  // from 0
  std::string playFabId, displayName, avatarUrl;
  int value = 0;
  std::string info;  // as returned by "getAnotherPlayerInfo"
  FIELDS(LeaderboardEntry, position, playFabId, displayName, avatarUrl, value, info)
};

struct FriendEntry {
  struct Profile {
    std::string playFabId, avatarUrl;
    FIELDS(Profile, playFabId, avatarUrl)
  };
  std::string playFabId, displayName;
  std::optional<std::vector<std::string>> tags;
  std::optional<SocialInfo> social;
  std::optional<Profile> profile;  // only with avatars
  std::string status;              // the same; as returned by "userOnlineStatusEXT"
  FIELDS(FriendEntry, playFabId, displayName, tags, social, profile, status)
};
