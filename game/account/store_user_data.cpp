// The player's profile: loading it, the local copy of its stored texts, and pushing them.
#include "engine/storage/resources.h"
#include "game/account/own.h"
#include "game/account/playfab_store.h"
#include "game/account/requests.h"

using requests::Answer;
using requests::Backend;

namespace {

constexpr const char* kCatalogName = "Alpha_13";
constexpr const char* kDefaultProfile = "Configs/PlayerState";
const std::vector<std::string> kKeysOfScripts{"Progress", "Slots", "Weapons", "Items", "Tournament"};

// The stored keys, in the order they are written, and the member for each.
template <class Take>
void ForEachPart(Take take) {
  take("Progress", &PlayerSettingsData::Progress);
  take("CurrentLoadout", &PlayerSettingsData::CurrentLoadout);
  take("Loadouts", &PlayerSettingsData::Loadouts);
  take("Slots", &PlayerSettingsData::Slots);
  take("Weapons", &PlayerSettingsData::Weapons);
  take("Items", &PlayerSettingsData::Items);
  take("Tournament", &PlayerSettingsData::Tournament);
  take("Info", &PlayerSettingsData::Info);
}

bool IsKnown(const std::string& key) {
  bool isKnown = false;
  ForEachPart([&](const char* name, auto) { isKnown |= key == name; });
  return isKnown;
}

// The current profile's weapons count these during a match. They are saved at its end.
constexpr std::array kCounts{&WeaponState::KillsNumber, &WeaponState::ShotsNumber,
                             &WeaponState::GoodShotsNumber, &WeaponState::MasteryScore};

void AddCounts(const std::vector<WeaponState>& counted, const PlayerSettingsData& profile) {
  for (const WeaponState& one : counted) {
    const auto weapon = profile.WeaponOf(one.GunID);
    if (!weapon) continue;
    for (const auto count : kCounts) (*weapon).*count += one.*count;
  }
}

// Adds weapons that are new in the game since the player's profile was created.
void AddMissing(const std::vector<std::shared_ptr<WeaponState>>& weapons, PlayerSettingsData& profile) {
  for (const auto& state : weapons) {
    if (!profile.WeaponOf(state->GunID)) profile.Weapons.push_back(state);
  }
}

}

void PlayFabStore::WhenCreated() {
  Reset();
  CatalogName = kCatalogName;
  GetBotData();
}

void PlayFabStore::Reset() {
  StopRoutine(lookingAgain);
  cachedPlayersInfo.Clear();
  cachedPlayersInfoEXT.Clear();
  userData.Clear();
  statistics.Clear();
  userVirtualCurrency = std::make_shared<PlayerSettingsData::CurrencyMap>();
  itemInitSettings.Clear();
  playerSettings = nullptr;
  userInventory.reset();
  avatarURL.reset();
}

void PlayFabStore::OnPlayFabCallbackError(const BackendError& error) {
  requests::LogError("PlayFabStore::OnPlayFabCallbackError", error);
  if (error.code != BackendError::kTooManyRequests) OnPlayFabError.Raise(error.Text());
}

// --- the local copy of the stored texts ---

void PlayFabStore::CommitUserData(const std::string& key, const std::string& value) {
  if (TutorialRuns()) return;
  userData.Set(key, value);
  Backend().ChangeUserData(key, value);
}

void PlayFabStore::CommitUserData(const UserDataTexts& data) {
  if (TutorialRuns()) return;
  userData.Clear();
  for (const auto& [key, text] : data) CommitUserData(key, text);
}

std::vector<std::string> PlayFabStore::GetKeysToRemove() {
  std::vector<std::string> unknown;
  for (const auto& [key, text] : userData) {
    if (!IsKnown(key)) unknown.push_back(key);
  }
  for (const std::string& key : unknown) userData.Erase(key);
  return unknown;
}

void PlayFabStore::PushUserData(const UserDataTexts* data, const std::vector<std::string>& keysToRemove,
                                Callback onDataUpdated) {
  if (TutorialRuns()) return requests::AnswerLater(this, std::move(onDataUpdated));
  ForgetPlayerInfo(Own::Id());  // the cached information is now outdated
  const std::vector<std::string> removed = keysToRemove.empty() ? GetKeysToRemove() : keysToRemove;
  const auto written = [onDataUpdated](int version) {
    Log::Write("PlayFabStore::UpdateUserData Data updated! DataVersion = " + std::to_string(version));
    Answer(onDataUpdated);
  };
  const auto failed = [this, onDataUpdated](const BackendError& error) {
    OnPlayFabCallbackError(error);
    Answer(onDataUpdated);
  };
  Backend().WriteUserData(data ? *data : userData, removed, IfAlive(this, written), IfAlive(this, failed));
}

// --- loading ---

void PlayFabStore::GetData() {
  GetCatalogData();
  GetPlayFabTime();
}

void PlayFabStore::GetCombinedInfo(CallbackOf<bool> onResult) {
  const auto loaded = [this, onResult](const PlayerDataAnswer& answer) {
    OnGetCombinedInfo(answer, onResult);
  };
  const auto failed = [this, onResult](const BackendError& error) {
    OnPlayFabCallbackError(error);
    Answer(onResult, false);
  };
  Backend().PlayerData(PlayerDataParts::All, IfAlive(this, loaded), IfAlive(this, failed));
}

void PlayFabStore::OnGetCombinedInfo(const PlayerDataAnswer& answer, const CallbackOf<bool>& onResult) {
  statistics.Clear();
  for (const auto& [name, value] : answer.statistics) statistics.Set(name, value);
  if (statistics.Empty()) Log::Write("PlayFabStore::GetPlayerStatistics No statistics available");
  const auto counted = TakeCounts();
  userData = answer.userData;
  if (userData.Empty()) Log::Write("PlayFabStore::GetCombinedInfo No user data available");
  userVirtualCurrency->Clear();
  for (const auto& [code, amount] : answer.balances) {
    userVirtualCurrency->Set(code, amount);
    OnVirtualCurrencyChanged.Raise(code);
  }
  avatarURL = answer.account.avatarUrl;
  userInventory = answer.inventory;

  // The tutorial continues with its own profile. A caller that waits for the result keeps the loadout that
  // the player has chosen in the meantime.
  const auto tutorial = TutorialRuns() ? playerSettings : nullptr;
  const auto chosenLoadout =
      onResult && playerSettings && !tutorial ? std::optional(playerSettings->CurrentLoadout) : std::nullopt;
  OnGetUserDataSuccess(chosenLoadout);
  AddCounts(counted, *playerSettings);
  if (tutorial) oldPlayerSettings = std::exchange(playerSettings, tutorial);
  Answer(onResult, true);
  OnGetCombinedInfoSuccess.Raise();
}

// Subtracts the counts from the profile. So they can be added again, whether or not the load replaces the
// weapons.
std::vector<WeaponState> PlayFabStore::TakeCounts() {
  if (!playerSettings || TutorialRuns() || !userData.Contains("Weapons")) return {};
  const auto known = ReadJson<std::vector<WeaponState>>(userData.Get("Weapons"), "The weapons");
  if (!known) return {};
  std::vector<WeaponState> counted;
  for (const auto& weapon : playerSettings->Weapons) {
    const auto found = std::ranges::find(*known, weapon->GunID, &WeaponState::GunID);
    const WeaponState before = found == known->end() ? WeaponState() : *found;
    counted.push_back(*weapon);
    for (const auto count : kCounts) {
      counted.back().*count = std::max(0, (*weapon).*count - before.*count);
      (*weapon).*count -= counted.back().*count;
    }
  }
  return counted;
}

std::optional<PlayerSettingsData> PlayFabStore::DefaultProfile() {
  if (!playerStateConfig) playerStateConfig = Resources::Load<TextResource>(kDefaultProfile);
  return playerStateConfig ? ReadJson<PlayerSettingsData>(playerStateConfig->text, kDefaultProfile)
                           : std::nullopt;
}

// Always reuses the same record, because screens keep references to it.
void PlayFabStore::OnGetUserDataSuccess(std::optional<int> chosenLoadout) {
  const auto defaults = DefaultProfile();
  if (!defPlayerSettings) defPlayerSettings = std::make_shared<PlayerSettingsData>();
  *defPlayerSettings = defaults.value_or(PlayerSettingsData());
  playerSettings = defPlayerSettings;
  playerSettings->updateNeeded = true;
  playerSettings->Currency = userVirtualCurrency;
  CheckCurrency();
  if (defaults && !userData.Contains("Progress")) return StoreNewProfile();

  if (const auto unknown = GetKeysToRemove(); !unknown.empty()) {
    const UserDataTexts nothing;
    PushUserData(&nothing, unknown, {});
  }
  damagedKeys.clear();
  const LoadoutList defaultLoadouts = playerSettings->Loadouts;
  ReadParts(userData);
  if (chosenLoadout) playerSettings->CurrentLoadout = *chosenLoadout;
  UnlockLoadouts(defaultLoadouts);
  EndLapsedTournament();  // before the next check, which also takes back what the tournament has lent
  if (!playerSettings->Tournament.TournamentMode() && CheckItemsInLoadouts())
    CommitRepair("Loadouts", playerSettings->Loadouts);
  KeepTournamentToken();
  KeepDeviceModel();
}

void PlayFabStore::StoreNewProfile() {
  userData.Clear();
  ForEachPart([this](const std::string& key, auto part) {
    if (key != "Info") CommitUserData(key, JsonText((*playerSettings).*part));
  });
  PushUserData(nullptr, {}, {});
}

namespace {

// Stored data may contain null entries. Replaces them, because the game doesn't expect any.
template <class T>
void FillGaps(std::vector<std::shared_ptr<T>>& list) {
  for (auto& entry : list) {
    if (!entry) entry = std::make_shared<T>();
  }
}
template <class T>
void FillGaps(OrderedMap<std::string, std::shared_ptr<T>>& map) {
  for (auto& [name, entry] : map) {
    if (!entry) entry = std::make_shared<T>();
  }
}
void FillGaps(const auto&) {}

}

// If the stored text can't be read, keeps the part as it is. Removes the text from userData, so that no push
// overwrites the stored one.
template <class T>
void PlayFabStore::ReadPart(const std::string& key, T& part) {
  auto read = ReadJson<std::optional<T>>(userData.Get(key), "The profile's " + key);
  if (read && *read) {
    part = std::move(**read);
    FillGaps(part);
  } else {
    userData.Erase(key);
    damagedKeys.insert(key);
  }
}

// Reads only the parts that `texts` contains.
void PlayFabStore::ReadParts(const UserDataTexts& texts) {
  const auto knownWeapons = playerSettings->Weapons;
  ForEachPart([&](const std::string& key, auto part) {
    if (texts.Contains(key)) ReadPart(key, (*playerSettings).*part);
  });
  AddMissing(knownWeapons, *playerSettings);
}

void PlayFabStore::GetSomeUserDataValues(Callback onSuccess, Callback onFail) {
  const auto loaded = [this, onSuccess, onFail](const UserDataTexts& texts) {
    if (texts.Empty()) return Answer(onFail);
    const auto counted = TakeCounts();
    for (const auto& [key, text] : texts) userData.Set(key, text);
    if (playerSettings && !TutorialRuns()) {
      ReadParts(texts);
      AddCounts(counted, *playerSettings);
      playerSettings->updateNeeded = true;
    }
    Answer(onSuccess);
  };
  const auto failed = [this, onFail](const BackendError& error) {
    OnPlayFabCallbackError(error);
    Answer(onFail);
  };
  Backend().ReadUserData(kKeysOfScripts, IfAlive(this, loaded), IfAlive(this, failed));
}

std::shared_ptr<PlayerSettingsData> PlayFabStore::LoadDefaultPlayerSettings() {
  const auto defaults = DefaultProfile();
  if (!defaults) return playerSettings;
  if (playerSettings) {
    PushUserData(nullptr, {}, {});  // save pending changes now: during the tutorial, pushes are ignored
    oldPlayerSettings = playerSettings;
  }
  playerSettings = tutorialSettings = std::make_shared<PlayerSettingsData>(*defaults);
  playerSettings->updateNeeded = true;
  return playerSettings;
}

void PlayFabStore::CheckCurrency() {
  if (!playerSettings) return;
  for (const char* code : {PlayerCurrencyType::Golds, PlayerCurrencyType::Credits}) {
    if (!playerSettings->Currency->Contains(code)) playerSettings->Currency->Set(code, 0);
  }
}
