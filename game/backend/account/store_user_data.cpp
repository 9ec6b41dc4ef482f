// The player's profile: the mirror of its stored texts, their push, and the load.
#include "engine/storage/resources.h"
#include "game/backend/account/playfab_store.h"
#include "game/backend/account/requests.h"

using requests::Answer;
using requests::Backend;

namespace {

constexpr const char* kCatalogName = "Alpha_13";
constexpr const char* kDefaultProfile = "Configs/PlayerState";
const std::array kKnownKeys{"Progress", "CurrentLoadout", "Loadouts",   "Slots",
                            "Items",    "Weapons",        "Tournament", "Info"};
const std::vector<std::string> kKeysOfScripts{"Progress", "Slots", "Weapons", "Items", "Tournament"};

}

void PlayFabStore::WhenCreated() {
  Reset();
  CatalogName = kCatalogName;
  GetBotData();
}

void PlayFabStore::Reset() {
  cachedPlayersInfo.Clear();
  cachedPlayersInfoEXT.Clear();
  userData.Clear();
  statistics.Clear();
  userVirtualCurrency = std::make_shared<PlayerSettingsData::CurrencyMap>();
  itemInitSettings.Clear();
  playerSettings = nullptr;
  userInventory.reset();
  userAccountInfo.reset();
  avatarURL.reset();
}

// --- the mirror ---

void PlayFabStore::CommitUserData(const std::string& key, const std::string& value) {
  if (!TutorialRuns()) userData.Set(key, value);
}

void PlayFabStore::CommitUserData(const UserDataTexts& data) {
  if (!TutorialRuns()) userData = data;
}

std::vector<std::string> PlayFabStore::GetKeysToRemove() {
  std::vector<std::string> unknown;
  for (const auto& [key, text] : userData) {
    if (std::find(kKnownKeys.begin(), kKnownKeys.end(), key) == kKnownKeys.end()) unknown.push_back(key);
  }
  for (const std::string& key : unknown) userData.Erase(key);
  return unknown;
}

void PlayFabStore::PushUserData(const UserDataTexts* data, const std::vector<std::string>& keysToRemove,
                                Callback onDataUpdated) {
  if (TutorialRuns()) return requests::AnswerLater(this, std::move(onDataUpdated));
  const std::vector<std::string> removed = keysToRemove.empty() ? GetKeysToRemove() : keysToRemove;
  Backend().WriteUserData(data ? *data : userData, removed,
                          IfAlive(this,
                                  [onDataUpdated](int version) {
                                    Log::Write("PlayFabStore::UpdateUserData Data updated! DataVersion = " +
                                               std::to_string(version));
                                    Answer(onDataUpdated);
                                  }),
                          IfAlive(this, [this, onDataUpdated](const BackendError& error) {
                            OnPlayFabCallbackError(error);
                            Answer(onDataUpdated);
                          }));
}

// --- the load ---

void PlayFabStore::GetData() {
  GetCatalogData();
  GetPlayFabTime();
}

void PlayFabStore::GetCombinedInfo(CallbackOf<bool> onResult) {
  Backend().PlayerData(
      PlayerDataParts::All,
      IfAlive(this,
              [this, onResult](const PlayerDataAnswer& answer) { OnGetCombinedInfo(answer, onResult); }),
      IfAlive(this, [this, onResult](const BackendError& error) {
        OnPlayFabCallbackError(error);
        Answer(onResult, false);
      }));
}

void PlayFabStore::OnGetCombinedInfo(const PlayerDataAnswer& answer, const CallbackOf<bool>& onResult) {
  statistics.Clear();
  for (const auto& [name, value] : answer.statistics) statistics.Set(name, value);
  if (statistics.Empty()) Log::Write("PlayFabStore::GetPlayerStatistics No statistics available");
  userData = answer.userData;
  if (userData.Empty()) Log::Write("PlayFabStore::GetCombinedInfo No user data available");
  userVirtualCurrency->Clear();
  for (const auto& [code, amount] : answer.balances) {
    userVirtualCurrency->Set(code, amount);
    OnVirtualCurrencyChanged.Raise(code);
  }
  avatarURL = answer.account.avatarUrl;
  userInventory = answer.inventory;
  userAccountInfo = answer.account;

  // A tutorial goes on with its own profile. Who asks for a reload goes on with the loadout that the player
  // has chosen meanwhile.
  const auto tutorial = TutorialRuns() ? playerSettings : nullptr;
  const auto chosenLoadout =
      onResult && playerSettings && !tutorial ? std::optional(playerSettings->CurrentLoadout) : std::nullopt;
  OnGetUserDataSuccess();
  if (chosenLoadout) playerSettings->CurrentLoadout = *chosenLoadout;
  if (tutorial) oldPlayerSettings = std::exchange(playerSettings, tutorial);
  Answer(onResult, true);
  OnGetCombinedInfoSuccess.Raise();
}

std::optional<PlayerSettingsData> PlayFabStore::DefaultProfile() {
  if (!playerStateConfig) playerStateConfig = Resources::Load<TextResource>(kDefaultProfile);
  return playerStateConfig ? ReadJson<PlayerSettingsData>(playerStateConfig->text, kDefaultProfile)
                           : std::nullopt;
}

// The record stays the same one for all loads: screens keep a reference to it.
void PlayFabStore::OnGetUserDataSuccess() {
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
  for (const char* key : kKnownKeys) TakePart(key);
  UnlockLoadouts(defaultLoadouts);
  if (!playerSettings->Tournament.TournamentMode() && CheckItemsInLoadouts())
    CommitRepair("Loadouts", playerSettings->Loadouts);
  EndLapsedTournament();
  KeepTournamentToken();
  KeepDeviceModel();
}

void PlayFabStore::StoreNewProfile() {
  const PlayerSettingsData& profile = *playerSettings;
  userData.Clear();
  CommitUserData("Progress", JsonText(profile.Progress));
  CommitUserData("CurrentLoadout", std::to_string(profile.CurrentLoadout));
  CommitUserData("Loadouts", JsonText(profile.Loadouts));
  CommitUserData("Slots", JsonText(profile.Slots));
  CommitUserData("Weapons", JsonText(profile.Weapons));
  CommitUserData("Items", JsonText(profile.Items));
  CommitUserData("Tournament", JsonText(profile.Tournament));
  PushUserData(nullptr, {}, {});
}

namespace {

// A stored null stands for no entry; the game counts on one.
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

// An absent or damaged text leaves the part as it is. A damaged one leaves the mirror, too, so that no push
// carries it or takes its place in the store.
template <class T>
void PlayFabStore::ReadPart(const std::string& key, T& part) {
  const std::string* text = userData.Find(key);
  if (!text) return;
  auto read = ReadJson<std::optional<T>>(*text, "The profile's " + key);
  if (read && *read) {
    part = std::move(**read);
    FillGaps(part);
  } else {
    userData.Erase(key);
    damagedKeys.insert(key);
  }
}

void PlayFabStore::TakePart(const std::string& key) {
  PlayerSettingsData& profile = *playerSettings;
  if (key == "Progress") ReadPart(key, profile.Progress);
  if (key == "CurrentLoadout") ReadPart(key, profile.CurrentLoadout);
  if (key == "Loadouts") ReadPart(key, profile.Loadouts);
  if (key == "Slots") ReadPart(key, profile.Slots);
  if (key == "Items") ReadPart(key, profile.Items);
  if (key == "Weapons") ReadPart(key, profile.Weapons);
  if (key == "Tournament") ReadPart(key, profile.Tournament);
  if (key == "Info") ReadPart(key, profile.Info);
}

void PlayFabStore::GetSomeUserDataValues(Callback onSuccess, Callback onFail) {
  Backend().ReadUserData(kKeysOfScripts,
                         IfAlive(this,
                                 [this, onSuccess, onFail](const UserDataTexts& texts) {
                                   if (texts.Empty()) return Answer(onFail);
                                   for (const auto& [key, text] : texts) {
                                     userData.Set(key, text);
                                     if (playerSettings) TakePart(key);
                                   }
                                   if (playerSettings) playerSettings->updateNeeded = true;
                                   Answer(onSuccess);
                                 }),
                         IfAlive(this, [this, onFail](const BackendError& error) {
                           OnPlayFabCallbackError(error);
                           Answer(onFail);
                         }));
}

std::shared_ptr<PlayerSettingsData> PlayFabStore::LoadDefaultPlayerSettings() {
  const auto defaults = DefaultProfile();
  if (!defaults) return playerSettings;
  if (playerSettings) {
    PushUserData(nullptr, {}, {});  // what still waits for its push couldn't leave later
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
