// The player's data from the backend: profile, balances, statistics, inventory, catalogue and server time.
// Each subject has its own file:
//
//   store_user_data.cpp  the profile: loading, the local copy of its texts, and pushing them
//   store_repairs.cpp    repairs to the profile when it is loaded
//   store_balances.cpp   balances, statistics and the inventory
//   store_time.cpp       the server's time
//   store_players.cpp    other players, and the address of the player's own picture
//   store_catalogue.cpp  the settings of items
//   store_opponents.cpp  bots and monsters
//   store_scripts.cpp    server-side scripts that grant, take or check value
#pragma once

#include <any>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/account/playfab_login.h"
#include "services/backend/client.h"
#include "services/backend/records/customization_records.h"
#include "services/backend/records/player_settings_data.h"

class TextResource;
struct MorkinSettingsData;
struct OwedRewards;

struct PlayerCurrencyType {
  static constexpr const char* Credits = "CS";
  static constexpr const char* Golds = "GD";
};

using Callback = std::function<void()>;
template <class T>
using CallbackOf = std::function<void(T)>;
using LevelScores = OrderedMap<std::string, std::int64_t>;   // from a level to the experience it needs
using UserDataTexts = OrderedMap<std::string, std::string>;  // from a key of the profile to its JSON text

class PlayFabStore : public Component {
 public:
  // The answer to "getPlayerInfo", for any player.
  struct PlayerInfo {
    struct TitleInfo {
      std::string displayName, avatarUrl;
      FIELDS(TitleInfo, displayName, avatarUrl)
    };
    std::optional<PlayFabLogin::UserOnlineStatusInfo> onlineStatus;
    std::optional<PlayerSettingsData::PlayerProgress> progress;
    std::optional<PlayerSettingsData::PlayerInfo> info;
    std::optional<SocialInfo> facebookInfo;
    std::optional<TitleInfo> titleInfo;
    std::vector<StatisticValue> statistics;
    std::int64_t rating = 0, rating100 = 0, rank = 0;
    bool isFriend = false;
    std::vector<std::string> friendTags;
    FIELDS(PlayerInfo, onlineStatus, progress, info, facebookInfo, titleInfo, statistics, rating, rating100,
           rank, isFriend, friendTags)
  };

  Event<std::string> OnVirtualCurrencyChanged;         // currency code
  Event<std::string> OnVirtualCurrencyChangingFailed;  // message
  Event<> OnGetTimeChanged;
  Event<std::string> OnGetTimeChangingFailed;
  Event<std::string> OnPlayFabError;
  Event<std::string, std::optional<AnotherPlayerInfo>> OnAnotherUserDataLoaded;  // backend id
  Event<> OnGetCombinedInfoSuccess;
  Event<> OnInventoryChanged;

  std::string CatalogName = "nope";  // the catalogue's version, set at creation
  int TrialTimeForTest = 0;
  std::shared_ptr<PlayerSettingsData> oldPlayerSettings;  // the real profile during the tutorial
  Ref<Object> match;  // set until the end of its round; meanwhile, the profile isn't reloaded after an outage
  std::vector<std::vector<AwardBoxDataItem>> AwardBoxes;  // the four slots of each box

  // The profile. UserData() has the text of each key as last loaded or committed. A push sends all of them.
  const std::shared_ptr<PlayerSettingsData>& PlayerSettings() const { return playerSettings; }
  void SetPlayerSettings(std::shared_ptr<PlayerSettingsData> settings) {
    playerSettings = std::move(settings);
  }
  void CommitUserData(const std::string& key, const std::string& value);
  void CommitUserData(const UserDataTexts& data);  // replaces all texts
  const UserDataTexts& UserData() const { return userData; }
  void PushUserData(const UserDataTexts* data, const std::vector<std::string>& keysToRemove,
                    Callback onDataUpdated);
  std::vector<std::string> GetKeysToRemove();  // removes unknown keys from UserData() and returns them
  void GetData();                              // loads the catalogue and the server's time
  void GetCombinedInfo(CallbackOf<bool> onResult = {});
  // Loads only the parts of the profile that server scripts change.
  void GetSomeUserDataValues(Callback onSuccess = {}, Callback onFail = {});
  // For the tutorial. While this profile is in use, commits and pushes are ignored, so that it is never
  // saved.
  std::shared_ptr<PlayerSettingsData> LoadDefaultPlayerSettings();
  bool TutorialRuns() const { return playerSettings && playerSettings == tutorialSettings; }
  void CheckCurrency();
  bool CheckItemsInLoadouts();  // true if a loadout was repaired
  void ResetCurrentTournament();
  void Reset();  // forgets everything about the current player

  // Balances, statistics, inventory, time.
  void CommitStatistics(const std::string& key, int value);  // only changes the value in this process
  const OrderedMap<std::string, int>& Statistics() const { return statistics; }
  const std::shared_ptr<PlayerSettingsData::CurrencyMap>& UserVirtualCurrency() const {
    return userVirtualCurrency;
  }
  void CommitAndPushCurrency(const std::string& currency, int amount, Callback onSuccess = {});
  void GetUserVirtualCurrency(Callback onSuccess = {}, Callback onFail = {});
  void PurchasePlayFabItem(const std::string& itemID, const std::string& currency, int price,
                           Callback onSuccess = {}, Else onFail = {});
  void ConsumePlayFabItem(const std::string& itemInstance, int count, Callback onSuccess = {});
  bool HasItemInCatalog(const std::string& itemId) const;
  const CatalogItem* GetItemFromCatalog(const std::string& itemId) const;
  bool HasItemInInventoty(const std::string& itemId) const;
  const InventoryItem* GetItemFromInventory(const std::string& itemId) const;
  const std::vector<InventoryItem>& UserInventory() const;
  void SetUserInventory(std::vector<InventoryItem> inventory);
  bool GetPlayFabTime(Callback onSuccess = {});  // false if already requested, or if nobody is signed in
  DateTime ServerDateTime() const { return serverDateTime; }
  // The server's UTC minus the device's local time.
  TimeSpan LocalDateTimeDiff() const { return localDateTimeDiff; }
  bool TimeIsUpdating() const { return timeIsUpdating; }
  DateTime UtcNow() const;  // the server's time, estimated from its last answer

  // Other players.
  bool UpdateAvatarUrl(const std::string& imageUrl, Callback onCompleted = {});
  std::string AvatarURL() const { return avatarURL.value_or(""); }
  bool GetAnotherPlayerInfo(const std::string& playFabId, bool fromCache);
  bool CheckCachePlayerInfo(const std::string& playFabId, bool fromCache);
  void KeepShortInfo(const std::string& playFabId, const std::optional<AnotherPlayerInfo>& info);
  // Gets null if there is no answer.
  using PlayerInfoCallback = std::function<void(const std::shared_ptr<PlayerInfo>&)>;
  void GetPlayerInfo(const std::string& playFabId, PlayerInfoCallback onCompleted, bool fromCache);
  bool CheckCachePlayerInfoEXT(const std::string& playFabId, bool fromCache,
                               const PlayerInfoCallback& onCompleted);
  void ForgetPlayerInfo(const std::string& playFabId) { cachedPlayersInfoEXT.Erase(playFabId); }

  // The catalogue.
  void GetCatalogData();
  void OnGetCatalogDataSuccess();  // builds the item settings from the catalogue
  static std::string GetUniverseName(const std::vector<std::string>& tags);
  // The items of a list, by its key. "RangeOfLeague" contains std::vector<LeagueData>, "ScoresToLevelUp"
  // contains LevelScores, and the other lists contain the record type of their items.
  template <class T>
  const std::vector<std::shared_ptr<T>>* ItemInitSettings(const std::string& tag) const {
    const std::any* list = itemInitSettings.Find(tag);
    return list ? std::any_cast<std::vector<std::shared_ptr<T>>>(list) : nullptr;
  }
  void ForgetPack(const std::string& packId);  // hides it until the catalogue is loaded again
  const BotSettingsData& BotSettings();
  void GetBotData();
  const MorkinSettingsData& MorkinSettings();
  void GetMorkinData();
  void OnPlayFabCallbackError(const BackendError& error);

  // Call this when a request for goods fails. If there was no answer, the player may have received the goods
  // anyway: this tells them so, and reloads their data once the service answers. Pages must show other errors
  // themselves.
  void OnNotGranted(const BackendError& error);

  // Server-side scripts. If nobody is signed in, nothing is sent and only onFail is called. Otherwise,
  // exactly one of onSuccess and onFail is called, so that callers can enable their buttons again. A refusal
  // counts as an error.
  void GetOwedRewards(CallbackOf<const OwedRewards&> onCompleted);                  // empty after an error
  void LevelUpReward(CallbackOf<const OrderedMap<std::string, int>&> onCompleted);  // empty after an error
  void TournamentReset();
  void GetReward(int box, int id, const std::string& itemId, int gunId, bool getInfo,
                 CallbackOf<bool> onCompleted);  // true if anything was granted
  void GetTrial(const std::string& itemId, CallbackOf<int> onSuccess, Else onFail);
  void AddItem(const std::string& type, const std::string& itemID, int gunID, int count,
               const std::string& tag, Callback onSuccess, Else onFail);
  struct CrateGoods {  // three lists of the same length
    std::vector<std::string> itemIDs, types;
    std::vector<int> counts;
  };
  void AddCrateItems(const std::string& crateId, const CrateGoods& goods, Callback onSuccess, Else onFail);
  void AddFreeCrateItems(const std::string& crateId, const CrateGoods& goods, Callback onSuccess,
                         Else onFail);
  void AddLeagueCrateItems(const std::string& crateId, const CrateGoods& goods, Callback onSuccess,
                           Else onFail);
  // For packs with IsFree. They may still cost gold.
  void GetFreePack(const std::string& packId, CallbackOf<std::string> onSuccess, Else onFail);
  // Starts a new black market offer. Refused while there is another one, unless `replaces` is set.
  void BlackMarketAddNew(const std::string& id, Callback onSuccess, Else onFail, bool replaces = false);
  void AddFreeCurrency(Callback onSuccess, Else onFail);
  void ClaimPrizes(const std::vector<std::string>& prizesList, Callback onSuccess, Else onFail);
  void GetTournamentSkin(CallbackOf<std::string> onSuccess, Callback onFail);
  void BuyConsumablesPack(const std::string& type, bool slot, CallbackOf<int> onSuccess, bool updateData,
                          Else onFail);
  void UnlockAwardBoxes(CallbackOf<int> onSuccess, Else onFail);
  void AccelerateItemNow(const std::string& itemId, Callback onSuccess, Else onFail);
  void UpgradeItem(const std::string& itemId, Callback onSuccess, Else onFail);

  // Reports that mustn't get lost: they are repeated until the service answers. The player earns nothing for
  // a match that it refuses.
  void GravemoorMatchEnded(int score, int waves, Callback onRefused = {});
  void TournamentMatchEnded(int score, int kills, int deaths, bool victory, Callback onRefused = {});
  void MatchEnded(int score, int kills, int deaths, bool victory, int rating);
  void UnlockBoxesForVideo();                         // call this after the player has watched a video
  void TrainingGoesOn();                              // the player chose this after their last match
  void DailyBonus(int day, Callback onRefused = {});  // the service saves the day together with the gift

 protected:
  void WhenCreated() override;
  void WhenPaused(bool paused) override;

 private:
  // Loading the profile.
  std::optional<PlayerSettingsData> DefaultProfile();  // empty if its file is missing
  void OnGetCombinedInfo(const PlayerDataAnswer& answer, const CallbackOf<bool>& onResult);
  void OnGetUserDataSuccess(std::optional<int> chosenLoadout);  // builds the profile from userData
  void StoreNewProfile();
  std::vector<WeaponState> TakeCounts();  // what the current match has counted, so that a load keeps it
  void ReadParts(const UserDataTexts& texts);
  template <class T>
  void ReadPart(const std::string& key, T& part);

  // Repairs while loading. They are only committed, so the next push saves them.
  using LoadoutList = std::vector<std::shared_ptr<PlayerSettingsData::LoadoutData>>;
  void CommitRepair(const std::string& key, const Json& part);
  void UnlockLoadouts(const LoadoutList& defaults);
  void EndLapsedTournament();
  void KeepTournamentToken();
  void KeepDeviceModel();

  void TakeBalance(const std::string& code, int balance);
  void OnVirtualCurrencyChangingCallbackFailed(const BackendError& error);
  void OnServerTime(DateTime time);
  void KeepPlayerInfo(const std::string& playFabId, const std::shared_ptr<PlayerInfo>& info);
  void ReloadAfterReward(int code);
  void LoadWhatWasPaid(Callback then);  // calls `then` even if loading fails
  Routine LoadWhenAnswered();

  template <class T>
  struct Cached {
    DateTime Timestamp;
    T Info;
  };
  OrderedMap<std::string, Cached<AnotherPlayerInfo>> cachedPlayersInfo;
  OrderedMap<std::string, Cached<std::shared_ptr<PlayerInfo>>> cachedPlayersInfoEXT;
  std::optional<std::vector<CatalogItem>> catalogItems;
  UserDataTexts userData;
  std::set<std::string> damagedKeys;  // keys whose stored texts can't be read; repairs don't overwrite these
  OrderedMap<std::string, int> statistics;
  std::shared_ptr<PlayerSettingsData::CurrencyMap> userVirtualCurrency =
      std::make_shared<PlayerSettingsData::CurrencyMap>();
  OrderedMap<std::string, std::any> itemInitSettings;     // from list key to std::vector<std::shared_ptr<T>>
  std::shared_ptr<PlayerSettingsData> defPlayerSettings;  // reused for all loads
  std::shared_ptr<PlayerSettingsData> playerSettings;     // the current profile
  std::optional<std::vector<InventoryItem>> userInventory;
  std::optional<std::string> avatarURL;  // empty until it is known
  DateTime serverDateTime;
  bool timeIsUpdating = false;
  RoutineHandle lookingAgain;
  TimeSpan localDateTimeDiff, localDateTimeDiffUtc;
  std::optional<BotSettingsData> botSettings;
  std::shared_ptr<MorkinSettingsData> morkinSettings;
  std::shared_ptr<PlayerSettingsData> tutorialSettings;
  std::shared_ptr<TextResource> playerStateConfig;  // the packaged default profile
};
