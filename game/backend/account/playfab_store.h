// The player's data as the backend holds it: profile, balances, statistics, inventory, catalogue and server
// time. Each subject has a file of its own:
//
//   store_user_data.cpp      the profile: its load, the mirror of its texts, their push
//   store_repairs.cpp        what a load puts right in it
//   store_currency_time.cpp  balances, statistics, inventory, the server's time
//   store_players.cpp        other players, and the own picture's address
//   store_catalogue.cpp      the items' settings
//   store_opponents.cpp      bots and monsters
//   store_scripts.cpp        server-side scripts: whatever grants, takes or checks value
#pragma once

#include <any>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/backend/account/playfab_login.h"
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
using LevelScores = OrderedMap<std::string, std::int64_t>;   // level as text to the experience that it needs
using UserDataTexts = OrderedMap<std::string, std::string>;  // known key to JSON text

class PlayFabStore : public Component {
 public:
  // What "getPlayerInfo" tells of any player.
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
  std::shared_ptr<PlayerSettingsData> oldPlayerSettings;  // set aside while the tutorial runs on the defaults
  std::vector<std::vector<AwardBoxDataItem>> AwardBoxes;  // box by box, four slots each

  // The profile. The mirror holds each key's text as last loaded or committed; a push sends it whole.
  const std::shared_ptr<PlayerSettingsData>& PlayerSettings() const { return playerSettings; }
  void SetPlayerSettings(std::shared_ptr<PlayerSettingsData> settings) {
    playerSettings = std::move(settings);
  }
  void CommitUserData(const std::string& key, const std::string& value);
  void CommitUserData(const UserDataTexts& data);  // replaces the whole mirror
  const UserDataTexts& UserData() const { return userData; }
  void PushUserData(const UserDataTexts* data, const std::vector<std::string>& keysToRemove,
                    Callback onDataUpdated);
  std::vector<std::string> GetKeysToRemove();  // takes them out of the mirror
  void GetData();                              // catalogue and server time
  void GetCombinedInfo(CallbackOf<bool> onResult = {});
  void GetSomeUserDataValues(Callback onSuccess = {}, Callback onFail = {});  // what server scripts change
  // For the tutorial. While this profile is the live one, commits and pushes are dropped: nothing of it is
  // ever stored.
  std::shared_ptr<PlayerSettingsData> LoadDefaultPlayerSettings();
  void CheckCurrency();
  bool CheckItemsInLoadouts();  // true when a loadout was repaired
  void ResetCurrentTournament();
  void Reset();  // back to a fresh account

  // Balances, statistics, inventory, time.
  void CommitStatistics(const std::string& key, int value);  // in this process only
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
  bool GetPlayFabTime(Callback onSuccess = {});  // false while a request is on its way
  DateTime ServerDateTime() const { return serverDateTime; }
  TimeSpan LocalDateTimeDiff() const {
    return localDateTimeDiff;
  }  // server UTC minus the device's local reading
  bool TimeIsUpdating() const { return timeIsUpdating; }
  DateTime UtcNow() const;  // the server's, as estimated from the last answer

  // Other players.
  bool UpdateAvatarUrl(const std::string& imageUrl, Callback onCompleted = {});
  std::string AvatarURL() const { return avatarURL.value_or(""); }
  bool GetAnotherPlayerInfo(const std::string& playFabId, bool fromCache);
  bool CheckCachePlayerInfo(const std::string& playFabId, bool fromCache);
  void KeepShortInfo(const std::string& playFabId, const std::optional<AnotherPlayerInfo>& info);
  using PlayerInfoCallback = std::function<void(const std::shared_ptr<PlayerInfo>&)>;  // may be none
  void GetPlayerInfo(const std::string& playFabId, PlayerInfoCallback onCompleted, bool fromCache);
  bool CheckCachePlayerInfoEXT(const std::string& playFabId, bool fromCache,
                               const PlayerInfoCallback& onCompleted);
  void ForgetPlayerInfo(const std::string& playFabId) { cachedPlayersInfoEXT.Erase(playFabId); }

  // The catalogue.
  void GetCatalogData();
  void OnGetCatalogDataSuccess();  // builds the item settings from the catalogue
  static std::string GetUniverseName(const std::vector<std::string>& tags);
  // By list key. "RangeOfLeague" holds std::vector<LeagueData>, "ScoresToLevelUp" LevelScores; the others
  // hold the record of their items.
  template <class T>
  const std::vector<std::shared_ptr<T>>* ItemInitSettings(const std::string& tag) const {
    const std::any* list = itemInitSettings.Find(tag);
    return list ? std::any_cast<std::vector<std::shared_ptr<T>>>(list) : nullptr;
  }
  void ForgetPack(const std::string& packId);  // no screen offers it until the catalogue is loaded again
  const BotSettingsData& BotSettings();
  void GetBotData();
  const MorkinSettingsData& MorkinSettings();
  void GetMorkinData();
  void OnPlayFabCallbackError(const BackendError& error);

  // For whatever asks for goods and is told an error. When no answer has come, the player hears here that he
  // may have them all the same, and what he has is loaded once the service answers; why they are refused is
  // told by the page.
  void OnNotGranted(const BackendError& error);

  // Server-side scripts. Nothing is sent and no callback runs while nobody is signed in, except onFail. Of
  // onSuccess and onFail exactly one follows, so that callers can free the buttons that they locked; a
  // refusal counts as an error.
  void GetOwedRewards(CallbackOf<const OwedRewards&> onCompleted);                  // after an error: none
  void LevelUpReward(CallbackOf<const OrderedMap<std::string, int>&> onCompleted);  // likewise
  void TournamentReset();
  void GetReward(int box, int id, const std::string& itemId, int gunId, bool getInfo,
                 CallbackOf<bool> onCompleted);  // whether anything was granted
  void GetTrial(const std::string& itemId, CallbackOf<int> onSuccess, Else onFail);
  void AddItem(const std::string& type, const std::string& itemID, int gunID, int count,
               const std::string& tag, Callback onSuccess, Else onFail);
  struct CrateGoods {  // three lists in parallel
    std::vector<std::string> itemIDs, types;
    std::vector<int> counts;
  };
  void AddCrateItems(const std::string& crateId, const CrateGoods& goods, Callback onSuccess, Else onFail);
  void AddFreeCrateItems(const std::string& crateId, const CrateGoods& goods, Callback onSuccess,
                         Else onFail);
  void AddLeagueCrateItems(const std::string& crateId, const CrateGoods& goods, Callback onSuccess,
                           Else onFail);
  // One of those with IsFree, which may cost Golds.
  void GetFreePack(const std::string& packId, CallbackOf<std::string> onSuccess, Else onFail);
  // Refused while one runs, unless the new one replaces it.
  void BlackMarketAddNew(const std::string& id, Callback onSuccess, Else onFail, bool replaces = false);
  void AddFreeCurrency(Callback onSuccess, Else onFail);
  void ClaimPrizes(const std::vector<std::string>& prizesList, Callback onSuccess, Else onFail);
  void GetTournamentSkin(CallbackOf<std::string> onSuccess, Callback onFail);
  void BuyConsumablesPack(const std::string& type, bool slot, CallbackOf<int> onSuccess, bool updateData,
                          Else onFail);
  void UnlockAwardBoxes(CallbackOf<int> onSuccess, Else onFail);
  void AccelerateItemNow(const std::string& itemId, Callback onSuccess, Else onFail);
  void UpgradeItem(const std::string& itemId, Callback onSuccess, Else onFail);

  // What the service must hear of, however long it is silent. A match that it refuses brings nothing.
  void GravemoorMatchEnded(int score, int waves, Callback onRefused = {});
  void TournamentMatchEnded(int score, int kills, int deaths, bool victory, Callback onRefused = {});
  void MatchEnded(int score, int kills, int deaths, bool victory, int rating);
  void UnlockBoxesForVideo();                         // he has watched it
  void TrainingGoesOn();                              // he has answered so, after his last match
  void DailyBonus(int day, Callback onRefused = {});  // the service writes the day together with its gift

 protected:
  void WhenCreated() override;
  void WhenPaused(bool paused) override;

 private:
  // Loading the profile.
  std::optional<PlayerSettingsData> DefaultProfile();  // none without the packaged one
  bool TutorialRuns() const { return playerSettings && playerSettings == tutorialSettings; }
  void OnGetCombinedInfo(const PlayerDataAnswer& answer, const CallbackOf<bool>& onResult);
  void OnGetUserDataSuccess(std::optional<int> chosenLoadout);  // builds the profile from the mirror
  void StoreNewProfile();
  std::vector<WeaponState> TakeCounts();  // what a match has counted: a load leaves it
  void ReadParts(const UserDataTexts& texts);
  template <class T>
  void ReadPart(const std::string& key, T& part);

  // Repairs at the load. They are committed only: the next push carries them.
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
  void LoadWhatWasPaid(Callback then);  // it goes on also when that fails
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
  std::set<std::string> damagedKeys;  // their stored texts can't be read: repairs leave them alone
  OrderedMap<std::string, int> statistics;
  std::shared_ptr<PlayerSettingsData::CurrencyMap> userVirtualCurrency =
      std::make_shared<PlayerSettingsData::CurrencyMap>();
  OrderedMap<std::string, std::any> itemInitSettings;  // list key to a vector of shared records of one type
  std::shared_ptr<PlayerSettingsData> defPlayerSettings;  // the one record kept for all loads
  std::shared_ptr<PlayerSettingsData> playerSettings;     // the live profile
  std::optional<std::vector<InventoryItem>> userInventory;
  std::optional<std::string> avatarURL;  // none: not known yet
  DateTime serverDateTime;
  bool timeIsUpdating = false;
  RoutineHandle lookingAgain;
  TimeSpan localDateTimeDiff, localDateTimeDiffUtc;
  std::optional<BotSettingsData> botSettings;
  std::shared_ptr<MorkinSettingsData> morkinSettings;
  std::shared_ptr<PlayerSettingsData> tutorialSettings;
  std::shared_ptr<TextResource> playerStateConfig;  // the packaged default profile
};
