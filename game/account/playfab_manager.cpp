/*
 * Passes the game's account requests on to a login, a store and a game service component, and
 * polls the backend once a sign-in succeeds. StartUp subscribes to the login's events and creates
 * the store, so it has to run before a login begins. A success saves the session ticket, starts
 * three repeating checks and, after a version check, loads the catalogue and the server's time.
 * Methods that read the store's reference directly do nothing or return a neutral value until the
 * store exists. Two flags with coroutines merge frequent profile pushes and time requests into
 * fewer ones.
 */
#include "game/account/playfab_manager.h"

#include "engine/base/text.h"
#include "engine/scene/application.h"
#include "game/account/connection_popups.h"
#include "game/account/social/facebook_controller.h"
#include "game/framework/console/console.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/texts/localization.h"
#include "services/rooms/client.h"

namespace {

constexpr const char* kTitle = "ROOKFALL";
constexpr float kTimeWindowSeconds = 7;
constexpr float kCheckPeriod = 10;

// Returns the part. Creates it on first use, on a child object of its own.
template <class T>
T& Part(SceneObject& manager, Ref<T>& part, const char* name) {
  // Needs a mutable manager, so const methods such as PlayerSettings can't create a part. They
  // test the reference for null instead.
  if (!part) part = &manager.AddChild(name).Add<T>();
  return *part;
}

// Tells the player immediately that the server is older than the game, because its rooms may refuse them.
// Only once per process, even if they sign in again.
void TellOldServer() {
  static bool isTold = false;
  if (!std::exchange(isTold, true))
    PlatformUtil::ShowAlert("", Localization::GetValue("old_server_text", {}));
}

}

::PlayFabLogin& PlayFabManager::PlayFabLogin() {
  // Inside this class the plain name means the method, so the return type and other uses of the
  // component's type need the leading `::`.
  return Part(Owner(), _playFabLogIn, "PlayFabLogin");
}
::PlayFabStore& PlayFabManager::PlayFabStore() {
  return Part(Owner(), _playFabStore, "PlayFabStore");
}
::PlayFabGameService& PlayFabManager::PlayFabGameService() {
  return Part(Owner(), _playFabGameService, "PlayFabGameService");
}

void PlayFabManager::OnCreate() {
  BackendClient::Shared().SetTitle(kTitle);
  Console::RegisterCommand(
      "psdata", [this](const auto&) { return CMDGetPlayerSettingsData(); }, "Get player settings data");
  Console::RegisterCommand(
      "trial_time", [this](const auto& words) { return CMDSetTrialTime(words); },
      "Set trial time in minutes");
}

std::string PlayFabManager::CMDGetPlayerSettingsData() const {
  const auto settings = PlayerSettings();
  if (!settings) return "(null)";
  // A copy, so that clearing the token leaves the live profile unchanged. The loadouts are shared
  // pointers, so a change made to one through the copy would still reach the profile.
  PlayerSettingsData shown = *settings;
  shown.Progress.tournamentToken.clear();  // a credential
  return JsonText(shown);
}

std::string PlayFabManager::CMDSetTrialTime(const std::vector<std::string>& words) {
  // The number is the second word: "trial_time 5" sets 5. A missing or unreadable number sets 0,
  // which also clears an earlier test value.
  const auto minutes = words.size() > 1 ? ToInt(words[1]) : std::nullopt;
  PlayFabStore().TrialTimeForTest = minutes.value_or(0);
  return minutes ? "OK!" : "argument is undefined";
}

// --- signing in ---

void PlayFabManager::WhenStarted() {
  StartUp();
}

void PlayFabManager::StartUp() {
  // LogIn can get here before WhenStarted does. Without the flag, the second call would subscribe
  // the handlers again.
  if (std::exchange(started, true)) return;
  Log::Write("PlayFabManager.Start()");
  ::PlayFabLogin& login = PlayFabLogin();
  login.OnLoginSuccess.Add(this, &PlayFabManager::OnLoginSuccess);
  login.OnLoginFail.Add(this, &PlayFabManager::OnLoginFail);
  login.OnPlayFabError.Add(this, &PlayFabManager::OnLoginFail);
  // Called only to create the store, because the methods below that test `_playFabStore` don't
  // create it.
  PlayFabStore();
}

void PlayFabManager::OnLoginFail() {
  // Makes CanLogIn true again. The ticket stays until the next success replaces it.
  logined = false;
}

void PlayFabManager::OnLoginSuccess(const std::string& ticket) {
  // Stored before the timers start, because CheckAlreadyLoggedIn passes it to the login part.
  sessionTicket = ticket;
  StartTimer("CheckFriendNotificationTags", 5, kCheckPeriod, &PlayFabManager::CheckFriendNotificationTags);
  StartTimer("CheckInvitation", 3, kCheckPeriod, &PlayFabManager::CheckInvitation);
  StartTimer("CheckAlreadyLoggedIn", 1, kCheckPeriod, &PlayFabManager::CheckAlreadyLoggedIn);
  logined = true;
  const auto load = [this] {
    PlayFabStore().GetCatalogData();
    PlayFabStore().GetPlayFabTime();
  };
  // The same function serves both outcomes, so a missing answer doesn't stop the loading. Only a
  // newer server version does.
  IfUpToDate(load, load);  // data for a newer version may not work with this one
}

// An answer that isn't a version is ignored.
void PlayFabManager::IfUpToDate(Callback then, Callback noAnswer) {
  // Here `noAnswer` runs before this method returns, so callers must be ready for it at once.
  if (!BackendClient::Shared().SignedIn()) return noAnswer();
  const auto answered = [then = std::move(then)](const std::string& text) {
    const auto version = Version::From(text);
    // With game version 2.0, an answer of 2.1 shows the popup and stops, 1.9 shows the alert and
    // continues, and 2.0 or unreadable text just continues.
    if (version && *version > Application::Version()) {
      ShowPopup<PopupNewUpdateView>();
      return;
    }
    if (version && *version < Application::Version()) TellOldServer();
    then();
  };
  PlayFabLogin().GetVersionFromServer(IfAlive(this, answered), std::move(noAnswer));
}

std::shared_ptr<PlayerSettingsData> PlayFabManager::PlayerSettings() const {
  return _playFabStore ? _playFabStore->PlayerSettings() : nullptr;
}

std::shared_ptr<PlayerSettingsData::LoadoutData> PlayFabManager::CurrentLoadout() const {
  const auto settings = PlayerSettings();
  // The cast lets one comparison cover both ends of the range: -1 becomes a huge unsigned number,
  // fails the size test and gives null.
  const auto index = settings ? static_cast<std::size_t>(settings->CurrentLoadout) : 0;
  return settings && index < settings->Loadouts.size() ? settings->Loadouts[index] : nullptr;
}

bool PlayFabManager::InTraining(GameMode mode) const {
  const auto settings = PlayerSettings();
  if (!settings || settings->Tournament.TournamentMode() || settings->Progress.TrainingCompleted)
    return false;
  // An unknown statistic counts as 0 wins, so a new player is in training in every mode. With one
  // win and TrainsAfterWin set, the result is true except in GV.
  return GetStatistics("NumOfWins") < 1 || (settings->Progress.TrainsAfterWin && mode != GameMode::GV);
}

bool PlayFabManager::CanLogIn() const {
  return _playFabLogIn && !logined;
}

bool PlayFabManager::IsClientAuthenticated() const {
  // Doesn't read `logined`, so OnLoginFail alone doesn't change this result.
  return BackendClient::Shared().SignedIn() && _playFabLogIn && !_playFabLogIn->ReloginNeeded;
}

void PlayFabManager::LogIn() {
  if (!_playFabLogIn) {
    Log::Write("Can't Login on PlayFab Login = null");
    return;
  }
  // The handlers must be subscribed before the login starts, or its result could be missed.
  StartUp();
  _playFabLogIn->LogIn();
}

// --- regular checks while signed in ---

void PlayFabManager::CheckFriendNotificationTags() {
  _playFabLogIn->CheckFriendNotificationTags(IfAlive(this, [this](const ::PlayFabLogin::FriendList* friends) {
    // A null list raises nothing, while an empty one is still passed on.
    if (friends) OnFriendInvitationReceivedEvent.Raise(*friends);
  }));
}

void PlayFabManager::CheckInvitation() {
  _playFabLogIn->CheckInvitation(IfAlive(this, [this](const ::PlayFabLogin::MaybeInvitation& invitation) {
    const auto& account = _playFabLogIn->LoggedInUserInfo;
    const std::string ownId = account ? account->playFabId : std::string();
    // An empty own id must not be compared, because it would match a socket whose id is empty too.
    if (invitation && !ownId.empty()) {
      for (const auto& socket : {invitation->socket1, invitation->socket2, invitation->socket3}) {
        if (socket && socket->playFabId == ownId && socket->state == "invited")
          OnInvitationReceivedEvent.Raise();
      }
    }
    OnInvitationUpdated.Raise(invitation);
  }));
}

void PlayFabManager::CheckAlreadyLoggedIn() {
  const auto onChecked = [](bool isElsewhere) {
    auto* popup = PopupManager::Instance()->GetRegisteredPopup<PopupAlreadyLoggedInView>();
    // The same line shows the popup and hides it again once the other session is gone. It acts
    // only on a change, so repeated checks with the same answer leave the popup alone.
    if (popup && popup->Owner().ActiveSelf() != isElsewhere) popup->Owner().SetActive(isElsewhere);
    if (isElsewhere && Rooms::InRoom()) Rooms::Leave();
  };
  _playFabLogIn->CheckAlreadyLoggedIn(IfAlive(this, onChecked), sessionTicket);
}

// --- the profile ---

void PlayFabManager::SetUserData(const UserDataTexts& data, bool sendAfter) {
  if (!_playFabStore) return;
  // Replaces the whole set of texts, so `data` must contain every key to keep. The overload below
  // changes a single key.
  _playFabStore->CommitUserData(data);
  if (sendAfter) SendUserData();
}

void PlayFabManager::SetUserData(const std::string& key, const std::string& value, bool sendAfter) {
  if (!_playFabStore) return;
  _playFabStore->CommitUserData(key, value);
  if (sendAfter) SendUserData();
}

// The delay starts with the first change. Later changes are sent together with it.
void PlayFabManager::SetUserDataWDelay(const std::string& key, const std::string& value, float timeSec) {
  if (!_playFabStore) return;
  _playFabStore->CommitUserData(key, value);
  // A first change with a delay of 5 seconds and another 3 seconds later with a delay of 1 are
  // both sent at second 5. The later `timeSec` is ignored.
  if (std::exchange(_pushingNow, true)) return;
  StartRoutine(SetDataDelay(timeSec));
}

Routine PlayFabManager::SetDataDelay(float timeSec) {
  co_await Seconds(timeSec);
  SendUserData();
  _pushingNow = false;
}

void PlayFabManager::SendUserData(Callback onDataUpdated) {
  // The changes are already committed in the store, so no separate data or keys to remove are
  // passed.
  if (_playFabStore) _playFabStore->PushUserData(nullptr, {}, std::move(onDataUpdated));
}

void PlayFabManager::SetStatistics(const std::string& key, int value) {
  if (_playFabStore) _playFabStore->CommitStatistics(key, value);
}

int PlayFabManager::GetStatistics(const std::string& key) const {
  return _playFabStore ? _playFabStore->Statistics().Get(key) : 0;
}

// --- balances, items, time ---

void PlayFabManager::SendCredits(int amount, Callback onSuccess) {
  if (_playFabStore)
    _playFabStore->CommitAndPushCurrency(PlayerCurrencyType::Credits, amount, std::move(onSuccess));
}

void PlayFabManager::SendGolds(int amount, Callback onSuccess) {
  if (_playFabStore)
    _playFabStore->CommitAndPushCurrency(PlayerCurrencyType::Golds, amount, std::move(onSuccess));
}

void PlayFabManager::BuyItem(const std::string& itemID, const std::string& currency, int price,
                             Callback onSuccess, Else onFail) {
  // These early returns call neither callback, so a caller can't rely on `onFail` here.
  if (!_playFabStore || itemID.empty() || currency.empty()) return;
  _playFabStore->PurchasePlayFabItem(itemID, currency, price, std::move(onSuccess), std::move(onFail));
}

void PlayFabManager::ConsumeItem(const std::string& itemInstance, int count, Callback onSuccess) {
  if (_playFabStore) _playFabStore->ConsumePlayFabItem(itemInstance, count, std::move(onSuccess));
}

bool PlayFabManager::CanGetTime() const {
  return !_timePushingNow && _playFabStore && !_playFabStore->TimeIsUpdating();
}

// Sends at most one request in seven seconds. Callbacks added during that time are called after the next
// request, which is sent when the time is over.
bool PlayFabManager::GetTime(Callback onSuccess) {
  if (_timePushingNow) {
    // Even an empty callback is queued, because a list with entries is what makes SetTimeDelay
    // send another request.
    onTimeSuccess.push_back(std::move(onSuccess));
    return false;
  }
  _timePushingNow = true;
  StartRoutine(SetTimeDelay(kTimeWindowSeconds));
  if (!_playFabStore) return false;
  // Empty callbacks are left out here, so the follow-up GetTime({}) doesn't itself cause one more
  // request.
  if (onSuccess) onTimeSuccess.push_back(std::move(onSuccess));
  return _playFabStore->GetPlayFabTime(IfAlive(this, [this] { SendOnSuccess(); }));
}

Routine PlayFabManager::SetTimeDelay(float timeSec) {
  co_await Seconds(timeSec);
  // Must come before GetTime, which would otherwise only queue the empty callback and send
  // nothing. Callbacks whose request got no answer are still in the list, so this also repeats the
  // request for them.
  _timePushingNow = false;
  if (!onTimeSuccess.empty()) GetTime({});
}

// Empties the list first, because callbacks may add new ones.
void PlayFabManager::SendOnSuccess() {
  // Takes whatever is in the list when an answer arrives, including callbacks queued after that
  // request was sent.
  for (const Callback& callback : std::exchange(onTimeSuccess, {})) {
    if (callback) Guarded(this, callback);
  }
}

TimeSpan PlayFabManager::GetDiffTime() const {
  return _playFabStore ? _playFabStore->LocalDateTimeDiff() : TimeSpan();
}

// --- the social network ---

void PlayFabManager::RaiseOnUpdateUserOnlineStatus(const std::string& playFabId,
                                                   const ::PlayFabLogin::UserOnlineStatusInfo& info) {
  if (_playFabLogIn) _playFabLogIn->OnUpdateUserOnlineStatus.Raise(playFabId, info);
}

bool PlayFabManager::UpdateAvatarUrl(bool reset, Callback onCompleted) {
  if (!_playFabStore) return false;
  FacebookController* social = FacebookController::Instance();
  // A reset passes an empty address and doesn't use `social`. Otherwise the address is that of the
  // signed-in Facebook user's picture.
  const std::string address = reset ? std::string() : social->GetProfilePictureURL(social->GetUserID());
  return _playFabStore->UpdateAvatarUrl(address, std::move(onCompleted));
}
