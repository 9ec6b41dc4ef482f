// The player's profile. The backend stores it as user data: one JSON text for each of the known keys. Stored
// data uses the field names, so never change them.
//
// Integers are counters: changes by the game and by the service are added up, so the game must not add what a
// script will grant. Levels and choices are listed in merge.cpp.
#pragma once

#include "engine/base/json.h"

// The stored state of an owned item. Timestamps are Unix seconds; 0 means none.
struct BaseItemState {
  int UpgradeLevel = 0;
  int Blueprints = 0;    // collected towards assembling the item
  double Timestamp = 0;  // end of the running upgrade, or of a boost
  double TrialTimestamp = 0;
  bool CanAccelerateForFree = true;
  bool Paid = false;
  bool Assembled = false;
  std::string SkinUid;
  std::string ItemID;
  bool JustUnlocked = false;  // available, but not shown yet
  bool WaitingForUpgrade = false;
  std::string NewSkinsVersion;  // the newest skins already seen
  FIELDS(BaseItemState, UpgradeLevel, Blueprints, Timestamp, TrialTimestamp, CanAccelerateForFree, Paid,
         Assembled, SkinUid, ItemID, JustUnlocked, WaitingForUpgrade, NewSkinsVersion)
};

struct ItemState : BaseItemState {
  ItemState() = default;
  explicit ItemState(std::string type) : Type(std::move(type)) {}
  std::string Type;  // "BodyArmor", "LegsArmor", …
  int Amount = 0;
  FIELDS_AFTER(BaseItemState, ItemState, Type, Amount)
};

struct WeaponState : BaseItemState {
  int GunID = 0;
  int KillsNumber = 0, ShotsNumber = 0, GoodShotsNumber = 0, MasteryScore = 0;
  FIELDS_AFTER(BaseItemState, WeaponState, GunID, KillsNumber, ShotsNumber, GoodShotsNumber, MasteryScore)
};

struct RecentPlayer {
  std::string Name, PlayFabId;
  FIELDS(RecentPlayer, Name, PlayFabId)
};

// What all players may see of each other.
struct AnotherPlayerInfo {
  int CurrentLevel = 0, Rating = 0;
  std::string KillSign, KillSignColor, AvatarUrl, Name;
  FIELDS(AnotherPlayerInfo, CurrentLevel, Rating, KillSign, KillSignColor, AvatarUrl, Name)
};

// Items, weapons and loadouts are shared: pages hold and change them as long as the profile exists.
struct PlayerSettingsData {
  struct BMContainerContent {
    std::string ContainerId;
    std::optional<std::vector<std::string>> Items;  // not bought yet

    void RemoveItem(const std::string& item) {
      if (!Items) return;
      if (const auto found = std::find(Items->begin(), Items->end(), item); found != Items->end())
        Items->erase(found);
    }
    // Does nothing if this is already the current container.
    void AddContainer(const std::string& containerId, std::vector<std::string> items) {
      if (containerId == ContainerId) return;
      ContainerId = containerId;
      Items = std::move(items);
    }
    FIELDS(BMContainerContent, ContainerId, Items)
  };
  struct DailyBonusData {
    std::int64_t TimeLastRequest = 0;  // Unix seconds
    int Day = 0;
    FIELDS(DailyBonusData, TimeLastRequest, Day)
  };
  struct PlayerProgress {
    int CurrentLevel = 0;
    std::int64_t Experience = 0;
    std::int64_t TimeInBattle = 0;    // seconds
    int Grenades = 10, MedKits = 10;  // held outside the consumable slots
    int WeaponKits = 0, ArmorKits = 0, Parts = 0;
    bool CanRelinkFacebook = false, NicknameChanged = false, TrainingCompleted = false;
    bool TrainsAfterWin = false;  // the player has won, but chose to continue the training
    BMContainerContent CurBMContainer;
    DateTime FreeCrateTime, FreeCreditsTime, FreeBMRefreshTime;
    std::string KillSign = "image_killsign_00";
    std::string KillSignColor = "00D390";
    float KillSignColorFactor = 0.5f;
    std::optional<DailyBonusData> DailyBonus;
    OrderedMap<std::string, bool> LeagueWasOpened;
    std::string tournamentToken;  // a credential: never show, log or share it
    std::vector<RecentPlayer> RecentPlayers;
    bool HasNewRecentPlayers = false;
    FIELDS(PlayerProgress, CurrentLevel, Experience, TimeInBattle, Grenades, MedKits, WeaponKits, ArmorKits,
           Parts, CanRelinkFacebook, NicknameChanged, TrainingCompleted, CurBMContainer, FreeCrateTime,
           FreeCreditsTime, FreeBMRefreshTime, KillSign, KillSignColor, KillSignColorFactor, DailyBonus,
           LeagueWasOpened, tournamentToken, RecentPlayers, HasNewRecentPlayers, TrainsAfterWin)
  };
  struct LoadoutData {
    bool Unlocked = true;
    int PrimaryWeaponID = 0;
    int PreviosPrimaryWeaponID = -1;  // restored when a weapon on trial is removed
    int Melee = 4;
    int PreviosMelee = -1;
    int Grenade = 3;
    std::string CustomizationSet = "default_set";   // a set's name, or a look as JSON
    OrderedMap<std::string, std::string> ArmorSet;  // "BodyArmor" and "LegsArmor" to item ids
    OrderedMap<std::string, std::string> PreviosArmorSet;
    FIELDS(LoadoutData, Unlocked, PrimaryWeaponID, PreviosPrimaryWeaponID, Melee, PreviosMelee, Grenade,
           CustomizationSet, ArmorSet, PreviosArmorSet)
  };
  struct TournamentData {
    double dateEnd = 0;  // Unix milliseconds; 0 or less: no end known
    std::string lastTournament, currentTournament;
    std::int64_t timeInBattle = 0;
    int winsForSkins = 0;
    bool isNeedShowPopupInfo = true;
    int careerLoadout = -1;  // the loadout to return to after a tournament; -1: none

    bool TournamentMode() const { return !currentTournament.empty(); }
    FIELDS(TournamentData, dateEnd, lastTournament, currentTournament, timeInBattle, winsForSkins,
           isNeedShowPopupInfo, careerLoadout)
  };
  struct PlayerInfo {
    std::string CountryCode, City, LastDeviceModel;
    FIELDS(PlayerInfo, CountryCode, City, LastDeviceModel)
  };
  using CurrencyMap = OrderedMap<std::string, int>;

  PlayerProgress Progress;
  // After loading, the map that the store uses for its balances.
  std::shared_ptr<CurrencyMap> Currency = std::make_shared<CurrencyMap>();
  int CurrentLoadout = 0;
  std::vector<std::shared_ptr<LoadoutData>> Loadouts;
  OrderedMap<std::string, int> Slots;
  OrderedMap<std::string, std::shared_ptr<ItemState>> Items;
  PlayerInfo Info;
  bool updateNeeded = false;  // new data hasn't been announced yet
  TournamentData Tournament;
  std::vector<std::shared_ptr<WeaponState>> Weapons;

  void TakeCareerLoadout() {  // after a tournament
    const int own = std::exchange(Tournament.careerLoadout, -1);
    if (own >= 0 && own < std::ssize(Loadouts)) CurrentLoadout = own;
  }
  std::shared_ptr<WeaponState> WeaponOf(int gunId) const {  // null if not owned
    const auto found = std::find_if(Weapons.begin(), Weapons.end(),
                                    [gunId](const auto& state) { return state->GunID == gunId; });
    return found == Weapons.end() ? nullptr : *found;
  }
  FIELDS(PlayerSettingsData, Progress, Currency, CurrentLoadout, Loadouts, Slots, Items, Info, updateNeeded,
         Tournament, Weapons)
};
