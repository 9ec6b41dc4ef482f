// The player's profile: the mirror of its stored texts, their push, and the load.
#include "engine/storage/resources.h"
#include "game/backend/account/playfab_store.h"
#include "game/backend/account/requests.h"

using requests::Answer;
using requests::Backend;

namespace {

constexpr const char* kCatalogName = "Alpha_13";
constexpr const char* kDefaultProfile = "Configs/PlayerState";
// What GetSomeUserDataValues reads again. The loadouts, the choice among them and Info aren't
// asked for, so such a read leaves them as they are.
const std::vector<std::string> kKeysOfScripts{"Progress", "Slots", "Weapons", "Items", "Tournament"};

// The stored keys, in the order of writing, and what each holds.
template <class Take>
void ForEachPart(Take take) {
  // Each call passes a member pointer of another type, so the visitor must be generic and reaches
  // the part with (*playerSettings).*part.
  take("Progress", &PlayerSettingsData::Progress);
  take("CurrentLoadout", &PlayerSettingsData::CurrentLoadout);
  take("Loadouts", &PlayerSettingsData::Loadouts);
  take("Slots", &PlayerSettingsData::Slots);
  take("Weapons", &PlayerSettingsData::Weapons);
  take("Items", &PlayerSettingsData::Items);
  take("Tournament", &PlayerSettingsData::Tournament);
  take("Info", &PlayerSettingsData::Info);
}

// A part that ForEachPart doesn't list counts as unknown here, and the next load has its stored
// text removed. A new stored part therefore needs its line there first.
bool IsKnown(const std::string& key) {
  bool isKnown = false;
  ForEachPart([&](const char* name, auto) { isKnown |= key == name; });
  return isKnown;
}

// What a match counts in the live weapons. It is stored at the match's end.
constexpr std::array kCounts{&WeaponState::KillsNumber, &WeaponState::ShotsNumber,
                             &WeaponState::GoodShotsNumber, &WeaponState::MasteryScore};

// Adds what TakeCounts has set aside, matched by GunID. Counts of a weapon that the profile no
// longer has are dropped.
void AddCounts(const std::vector<WeaponState>& counted, const PlayerSettingsData& profile) {
  for (const WeaponState& one : counted) {
    const auto weapon = profile.WeaponOf(one.GunID);
    if (!weapon) continue;
    for (const auto count : kCounts) (*weapon).*count += one.*count;
  }
}

// The game may have got weapons since the account began.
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

// defPlayerSettings stays, so that the next load fills the same record again. The balances get a
// new map instead of being emptied, and the load links the profile to it.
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
  // Too many requests leave only the warning in the log; the event's listeners aren't told.
  if (error.code != BackendError::kTooManyRequests) OnPlayFabError.Raise(error.Text());
}

// --- the mirror ---

void PlayFabStore::CommitUserData(const std::string& key, const std::string& value) {
  if (TutorialRuns()) return;
  userData.Set(key, value);
  Backend().ChangeUserData(key, value);
}

void PlayFabStore::CommitUserData(const UserDataTexts& data) {
  if (TutorialRuns()) return;
  // The argument must not be the mirror itself, as UserData() returns it: this would empty it
  // before the loop reads it.
  userData.Clear();
  for (const auto& [key, text] : data) CommitUserData(key, text);
}

std::vector<std::string> PlayFabStore::GetKeysToRemove() {
  std::vector<std::string> unknown;
  // Collected first and erased afterwards, so that the map doesn't change while it is walked.
  for (const auto& [key, text] : userData) {
    if (!IsKnown(key)) unknown.push_back(key);
  }
  for (const std::string& key : unknown) userData.Erase(key);
  return unknown;
}

void PlayFabStore::PushUserData(const UserDataTexts* data, const std::vector<std::string>& keysToRemove,
                                Callback onDataUpdated) {
  // Nothing is sent, but the callback still runs, later, so that whoever waits for the push goes
  // on.
  if (TutorialRuns()) return requests::AnswerLater(this, std::move(onDataUpdated));
  // Without keys from the caller, the unknown ones leave the mirror here, before it is sent below.
  const std::vector<std::string> removed = keysToRemove.empty() ? GetKeysToRemove() : keysToRemove;
  const auto written = [onDataUpdated](int version) {
    Log::Write("PlayFabStore::UpdateUserData Data updated! DataVersion = " + std::to_string(version));
    Answer(onDataUpdated);
  };
  const auto failed = [this, onDataUpdated](const BackendError& error) {
    OnPlayFabCallbackError(error);
    // The callback tells that the push has ended, not that it has succeeded.
    Answer(onDataUpdated);
  };
  Backend().WriteUserData(data ? *data : userData, removed, IfAlive(this, written), IfAlive(this, failed));
}

// --- the load ---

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
  // Before the mirror is replaced: the counts are the live weapons' lead over the old texts.
  const auto counted = TakeCounts();
  userData = answer.userData;
  if (userData.Empty()) Log::Write("PlayFabStore::GetCombinedInfo No user data available");
  // Emptied in place, since the live profile shares this map. Listeners hear of each code while
  // later ones may still be absent.
  userVirtualCurrency->Clear();
  for (const auto& [code, amount] : answer.balances) {
    userVirtualCurrency->Set(code, amount);
    OnVirtualCurrencyChanged.Raise(code);
  }
  avatarURL = answer.account.avatarUrl;
  userInventory = answer.inventory;

  // A tutorial goes on with its own profile. Whoever asks for a reload goes on with the loadout that the
  // player has chosen meanwhile.
  const auto tutorial = TutorialRuns() ? playerSettings : nullptr;
  const auto chosenLoadout =
      onResult && playerSettings && !tutorial ? std::optional(playerSettings->CurrentLoadout) : std::nullopt;
  OnGetUserDataSuccess(chosenLoadout);
  AddCounts(counted, *playerSettings);
  // Only after the load. While the tutorial's profile is the live one, commits and pushes are
  // dropped, and the repairs would be lost. The loaded profile waits in oldPlayerSettings.
  if (tutorial) oldPlayerSettings = std::exchange(playerSettings, tutorial);
  Answer(onResult, true);
  OnGetCombinedInfoSuccess.Raise();
}

// It is taken out, so that it can be added whether or not the load has replaced the weapons.
std::vector<WeaponState> PlayFabStore::TakeCounts() {
  // Without a readable "Weapons" text in the mirror there is nothing to compare with, so nothing
  // is taken.
  if (!playerSettings || TutorialRuns() || !userData.Contains("Weapons")) return {};
  const auto known = ReadJson<std::vector<WeaponState>>(userData.Get("Weapons"), "The weapons");
  if (!known) return {};
  std::vector<WeaponState> counted;
  for (const auto& weapon : playerSettings->Weapons) {
    const auto found = std::ranges::find(*known, weapon->GunID, &WeaponState::GunID);
    const WeaponState before = found == known->end() ? WeaponState() : *found;
    counted.push_back(*weapon);
    for (const auto count : kCounts) {
      // With 10 kills in the mirror and 14 live, 4 are taken and the live weapon falls back to 10.
      // If the load brings 12, AddCounts makes it 16; if it brings no weapons, 14 again. A live
      // count below the mirror's gives 0, not a negative one.
      counted.back().*count = std::max(0, (*weapon).*count - before.*count);
      (*weapon).*count -= counted.back().*count;
    }
  }
  return counted;
}

std::optional<PlayerSettingsData> PlayFabStore::DefaultProfile() {
  // The resource is loaded once, but its text is read anew at each call, so each caller gets a
  // record of its own.
  if (!playerStateConfig) playerStateConfig = Resources::Load<TextResource>(kDefaultProfile);
  return playerStateConfig ? ReadJson<PlayerSettingsData>(playerStateConfig->text, kDefaultProfile)
                           : std::nullopt;
}

// The record stays the same one for all loads: screens keep a reference to it.
void PlayFabStore::OnGetUserDataSuccess(std::optional<int> chosenLoadout) {
  const auto defaults = DefaultProfile();
  // The record is overwritten with the defaults before any stored text is read, so a part that is
  // absent or damaged keeps its default.
  if (!defPlayerSettings) defPlayerSettings = std::make_shared<PlayerSettingsData>();
  *defPlayerSettings = defaults.value_or(PlayerSettingsData());
  playerSettings = defPlayerSettings;
  playerSettings->updateNeeded = true;
  // The assignment above has replaced this link. Sharing the store's map lets the profile see
  // later changes of the balances.
  playerSettings->Currency = userVirtualCurrency;
  CheckCurrency();
  // No "Progress" means a new account. Without the packaged profile nothing is stored, or an empty
  // one would be written. A damaged text still counts as present.
  if (defaults && !userData.Contains("Progress")) return StoreNewProfile();

  if (const auto unknown = GetKeysToRemove(); !unknown.empty()) {
    // An empty set of texts: this push only removes keys.
    const UserDataTexts nothing;
    PushUserData(&nothing, unknown, {});
  }
  damagedKeys.clear();
  // Kept before ReadParts replaces the list, for UnlockLoadouts to work with.
  const LoadoutList defaultLoadouts = playerSettings->Loadouts;
  ReadParts(userData);
  // Only the live record takes the choice; the mirror keeps the loaded number until somebody
  // commits it.
  if (chosenLoadout) playerSettings->CurrentLoadout = *chosenLoadout;
  UnlockLoadouts(defaultLoadouts);
  EndLapsedTournament();  // first: what it lent is taken back, too
  // The order of the conditions matters: the check itself repairs, and it must not run during a
  // tournament.
  if (!playerSettings->Tournament.TournamentMode() && CheckItemsInLoadouts())
    CommitRepair("Loadouts", playerSettings->Loadouts);
  KeepTournamentToken();
  KeepDeviceModel();
}

void PlayFabStore::StoreNewProfile() {
  userData.Clear();
  ForEachPart([this](const std::string& key, auto part) {
    // Commits work here even if a tutorial was running, because the load has already made its own
    // record the live one.
    if (key != "Info") CommitUserData(key, JsonText((*playerSettings).*part));
  });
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
// For parts of other types. Lists and maps of shared records match the overloads above better.
void FillGaps(const auto&) {}

}

// A damaged text leaves the part as it is, and the mirror, so that no push carries it or takes its place in
// the store.
template <class T>
void PlayFabStore::ReadPart(const std::string& key, T& part) {
  // The outer optional is empty when the text can't be read, the inner one when it holds no value.
  // Both count as damaged.
  auto read = ReadJson<std::optional<T>>(userData.Get(key), "The profile's " + key);
  if (read && *read) {
    part = std::move(**read);
    FillGaps(part);
  } else {
    userData.Erase(key);
    damagedKeys.insert(key);
  }
}

// The parts that have come; the others stay as they are.
void PlayFabStore::ReadParts(const UserDataTexts& texts) {
  // Keeps the weapons that the text lacks: with 1, 2 and 3 known and 1 and 3 stored, 2 is appended
  // again.
  const auto knownWeapons = playerSettings->Weapons;
  ForEachPart([&](const std::string& key, auto part) {
    if (texts.Contains(key)) ReadPart(key, (*playerSettings).*part);
  });
  AddMissing(knownWeapons, *playerSettings);
}

void PlayFabStore::GetSomeUserDataValues(Callback onSuccess, Callback onFail) {
  const auto loaded = [this, onSuccess, onFail](const UserDataTexts& texts) {
    // An answer without any of the keys counts as a failure.
    if (texts.Empty()) return Answer(onFail);
    // Before the mirror takes the new texts, as in the full load.
    const auto counted = TakeCounts();
    for (const auto& [key, text] : texts) userData.Set(key, text);
    // During the tutorial only the mirror changes, and TakeCounts has taken nothing that would
    // have to be given back.
    if (playerSettings && !TutorialRuns()) {
      ReadParts(texts);
      // Needed even when no weapons have come, since TakeCounts has subtracted the counts from the
      // live ones.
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
  // Without the packaged profile no tutorial profile begins, and the current one stays live.
  if (!defaults) return playerSettings;
  if (playerSettings) {
    PushUserData(nullptr, {}, {});  // what still waits for its push couldn't leave later
    oldPlayerSettings = playerSettings;
  }
  // A record apart from the one that loads fill. Both pointers must name it, for TutorialRuns
  // compares them.
  playerSettings = tutorialSettings = std::make_shared<PlayerSettingsData>(*defaults);
  playerSettings->updateNeeded = true;
  return playerSettings;
}

void PlayFabStore::CheckCurrency() {
  if (!playerSettings) return;
  for (const char* code : {PlayerCurrencyType::Golds, PlayerCurrencyType::Credits}) {
    // Adds only what is absent: if the answer brings CS alone, GD becomes 0 and CS stays. No event
    // is raised.
    if (!playerSettings->Currency->Contains(code)) playerSettings->Currency->Set(code, 0);
  }
}
