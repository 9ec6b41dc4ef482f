/*
 * Starts the social network's SDK, logs the player in, reads friends and likes, and turns events
 * into rewards. An operation first passes a connection check, then a requirement check. That check
 * may start initialization or login and register the operation on OnInitialized or OnLoggedIn, so
 * that it runs again when the event is raised. Answers come back through Answered, which clears
 * the shared _isExecuting flag before the operation's own code runs. Logins, shares and
 * invitations raise static events that WhenEnabled connects to GiveOnce, which raises
 * OnRewardSuccess while the stored key is still due.
 */
#include "game/account/social/facebook_controller.h"

#include "engine/storage/settings.h"
#include "engine/time/time.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/connection_popups.h"
#include "game/framework/platform/check_internet.h"
#include "game/framework/texts/localization.h"

namespace {

const std::vector<std::string> kPermissions{"public_profile", "email", "user_friends"};

// One-time rewards: 1 or no value means that the reward is still available.
bool IsDue(const char* key) {
  // The second argument is the default, so a player without a stored value counts as due. GiveOnce
  // stores 0, and from then on this is false.
  return Settings::GetInt(key, 1) == 1;
}

void ShowNoConnectionPopup() {
  if (auto* popup = PopupManager::Instance()->GetRegisteredPopup<PopupLostConnectionView>()) popup->Show();
}

}

std::string FacebookController::ProductName() {
  constexpr const char* key = "product_name";
  return Localization::GetValue(key, key);
}

// Looks at the error text alone. A cancelled request without an error passes, so callers test
// result.cancelled themselves.
bool FacebookController::IsCorrectResult(const SocialResult& result) {
  if (!result.error.empty()) Log::Write("something goes wrong with result:" + result.error);
  return result.error.empty();
}

void FacebookController::OnCreate() {
  // A second instance destroys its own object and returns before it can touch the SDK.
  if (Instance() != this) {
    Destroy(&Owner());
    return;
  }
  if (SocialNetwork::Initialized()) {
    SocialNetwork::ActivateApp();
  } else {
    StartInitializing();
  }
}

void FacebookController::StartInitializing() {
  const auto whenDone = [this] {
    _isExecuting = false;
    // After a failure OnInitialized isn't raised, so operations registered by IsInitialized stay
    // registered until a later attempt succeeds.
    if (!SocialNetwork::Initialized()) return Log::Warning("Failed to Initialize the Facebook SDK");
    SocialNetwork::ActivateApp();
    OnInitialized.Raise();
  };
  // The second callback sets the time scale to 0 while the game is hidden and back to 1 when it is
  // shown again.
  SocialNetwork::Initialize(IfAlive(this, whenDone),
                            [](bool isGameShown) { Time::SetScale(isGameShown ? 1 : 0); });
}

void FacebookController::WhenEnabled() {
  OnInitialized.Add(this, &FacebookController::FetchFacebookData);
  OnAppLiked.Add(this, &FacebookController::OnAppLikedHandler);
  OnInviteSuccess.Add(this, &FacebookController::GiveOnce, "facebookInvited", FacebookRewardType::Invite);
  OnLoggedIn.Add(this, &FacebookController::GiveOnce, "facebookLogined", FacebookRewardType::Login);
  OnShared.Add(this, &FacebookController::GiveOnce, "facebookShared", FacebookRewardType::Share);
}

// The events are static and outlive this object, so each Add in WhenEnabled needs its Remove here.
// Otherwise handlers would stay registered, or be added twice after enabling again.
void FacebookController::WhenDisabled() {
  OnInitialized.Remove(this, &FacebookController::FetchFacebookData);
  OnAppLiked.Remove(this, &FacebookController::OnAppLikedHandler);
  OnInviteSuccess.Remove(this, &FacebookController::GiveOnce);
  OnLoggedIn.Remove(this, &FacebookController::GiveOnce);
  OnShared.Remove(this, &FacebookController::GiveOnce);
}

void FacebookController::WhenPaused(bool paused) {
  // Reads the likes again when the player returns, so a like given outside the game is noticed.
  if (!paused && SocialNetwork::Initialized()) FetchFacebookData();
}

void FacebookController::GiveOnce(const char* key, FacebookRewardType reward) {
  if (!IsDue(key)) return;
  // Stored before the event is raised, so a handler that triggers the same event again finds the
  // reward already taken.
  Settings::SetInt(key, 0);
  OnRewardSuccess.Raise(reward);
}

void FacebookController::OnAppLikedHandler() {
  // Runs after each likes answer that contains the product's name. Unlike GiveOnce it keeps no
  // stored flag, so the reward event can be raised repeatedly.
  IsAppLiked = true;
  OnRewardSuccess.Raise(FacebookRewardType::Like);
}

bool FacebookController::IsFirstLogin() {
  return IsDue("facebookLogined");
}
bool FacebookController::IsFirstShared() {
  return IsDue("facebookShared");
}
bool FacebookController::IsFirstInvite() {
  return IsDue("facebookInvited");
}
bool FacebookController::IsLikeRecievedThroughApp() {
  return Settings::GetInt("facebookLikedApp") == 1;
}
void FacebookController::SetLikeRecievedThroughApp() {
  Settings::SetInt("facebookLikedApp", 1);
}

// --- requirements of an operation. It is called again once they are met. ---

void FacebookController::WhenOnline(void (FacebookController::*proceed)()) {
  CheckInternetService::Instance()->CheckInternet([this, proceed] { (this->*proceed)(); },
                                                  ShowNoConnectionPopup, false);
}

bool FacebookController::IsInitialized(void (FacebookController::*again)()) {
  // Removed first for two reasons: a repeated attempt must not register the operation twice, and
  // once the SDK is ready the operation must not run again at the next OnInitialized.
  OnInitialized.Remove(this, again);
  if (SocialNetwork::Initialized()) return true;
  OnInitialized.Add(this, again);
  StartInitializing();
  return false;
}

// Works like IsInitialized, but waits for OnLoggedIn. For example, ShareLink leads to SendLink,
// which registers ShareLink here and returns. When AuthCallback raises OnLoggedIn, ShareLink
// starts from the top, and this time the check passes. Login also initializes the SDK if needed.
bool FacebookController::IsLogined(void (FacebookController::*again)()) {
  OnLoggedIn.Remove(this, again);
  if (IsLoggedIn()) return true;
  OnLoggedIn.Add(this, again);
  Login();
  return false;
}

SocialNetwork::Answer FacebookController::Answered(std::function<void(const SocialResult&)> then) {
  return IfAlive(this, [this, then = std::move(then)](const SocialResult& result) {
    // Must come before `then`: AuthCallback raises OnLoggedIn, and the operations waiting for it
    // refuse to start while the flag is set.
    _isExecuting = false;
    then(result);
  });
}

// --- login ---

void FacebookController::Login() {
  if (!_isExecuting) WhenOnline(&FacebookController::Login2);
}

void FacebookController::Login2() {
  // Tests the flag again, because another operation may have started during the connection check
  // or initialization. It comes first so that a busy controller doesn't register Login2 on
  // OnInitialized.
  if (_isExecuting || !IsInitialized(&FacebookController::Login2) || IsLoggedIn()) return;
  _isExecuting = true;
  SocialNetwork::LogIn(kPermissions, Answered([this](const SocialResult&) { AuthCallback(); }));
}

// Never log the raw answer, because it contains the access token.
void FacebookController::AuthCallback() {
  // Decides by the SDK's login state, not by the answer, so a failed login ends here just like a
  // cancelled one.
  if (!IsLoggedIn()) return Log::Write("User cancelled login");
  std::string line = "User id:" + GetUserID() + " Permissions: ";
  for (const std::string& permission : SocialNetwork::Token()->permissions) line += permission + " ";
  Log::Write(line);
  FetchUserLikes();
  // Gives the login reward and resumes the operations that IsLogined has registered.
  OnLoggedIn.Raise();
  GetFriendList();
  AnalyticsManager::Instance()->TrackFacebookLogin();
}

void FacebookController::Logout() {
  if (IsLoggedIn()) SocialNetwork::LogOut();
}

bool FacebookController::IsLoggedIn() const {
  return SocialNetwork::Initialized() && SocialNetwork::LoggedIn();
}

std::string FacebookController::GetUserID() const {
  const SocialToken* token = SocialNetwork::Token();
  return token ? token->userId : std::string();
}

std::string FacebookController::GetAccessToken() const {
  const SocialToken* token = SocialNetwork::Token();
  return token ? token->text : std::string();
}

// --- friends, likes and links ---

void FacebookController::GetFriendList() {
  if (!IsLoggedIn()) return;
  SocialNetwork::Graph("me/friends?fields=id,name", SocialNetwork::Method::Get,
                       Answered([this](const SocialResult& result) {
                         Log::Write("FACEBOOK::FRIENDS raw:" + result.raw);
                         if (!IsCorrectResult(result)) return;
                         // An answer with an error or unreadable text leaves the previous list in
                         // place.
                         if (auto friends = ReadJson<FriendList>(result.raw, "me/friends"))
                           Friends = std::move(*friends);
                       }));
}

void FacebookController::FetchUserLikes() {
  if (!IsLoggedIn()) return;
  SocialNetwork::Graph("me/likes", SocialNetwork::Method::Get, Answered([](const SocialResult& result) {
                         Log::Write("FACEBOOK::LIKE app raw:" + result.raw);
                         // Searches the raw text for the localized product name instead of reading
                         // the list of liked pages.
                         if (!IsCorrectResult(result) || result.raw.find(ProductName()) == std::string::npos)
                           return;
                         Log::Write("app is liked");
                         OnAppLiked.Raise();
                       }));
}

void FacebookController::FetchFacebookData() {
  // Makes a handler that just logs its answer. It keeps the pointer to the name, not a copy, so
  // the name must outlive the request, as the literals below do.
  const auto logged = [this](const char* name) {
    return Answered([name](const SocialResult& result) {
      if (IsCorrectResult(result)) Log::Write(name + result.raw);
    });
  };
  SocialNetwork::FetchDeferredAppLink(logged("Deffered app link raw:"));
  SocialNetwork::FetchAppLink(logged("App link raw:"));
  FetchUserLikes();
}

void FacebookController::LogAppEvent(const std::string& eventName,
                                     const OrderedMap<std::string, std::string>& parameters) {
  // Events sent before the SDK is ready are dropped with a warning, not kept for later.
  if (SocialNetwork::Initialized()) {
    SocialNetwork::LogEvent(eventName, {}, parameters);
  } else {
    Log::Warning("FacebookEvent: " + eventName);
  }
}
