// Signs the player in to the backend with their account of the device's game services.
#include "engine/base/random.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/playfab_login.h"
#include "game/account/requests.h"
#include "services/device/device.h"
#include "services/device/game_services.h"

using requests::Backend;
using requests::RunScript;

namespace {

// Together with the pause this bounds the wait for the code: 5 attempts with 0.5 s after each give
// up after about 2.5 s.
constexpr int kCodeAttempts = 5;
constexpr float kCodePause = 0.5f;

// Turns an error into the text for OnLoginFail. The field checks come first and Password goes
// before Username, so invalid parameters that concern both read "Invalid Password". A code without
// a case of its own shows the HTTP status and the service's message.
std::string MessageOf(const BackendError& error) {
  const auto concerns = [&error](const char* field) {
    return error.code == BackendError::kInvalidParameters && error.details.Contains(field);
  };
  if (concerns("Password")) return "Invalid Password";
  if (concerns("Username") || error.code == BackendError::kInvalidUserName) return "Invalid Username";
  switch (error.code) {
    case BackendError::kAccountNotFound:
      return "Account Not Found, you must have a linked PlayFab account. Start by registering a new account "
             "or using your device id";
    case BackendError::kBanned:
      return "Account Banned";
    case BackendError::kWrongPassword:
      return "Invalid Username or Password";
    default:
      return Format("Error {0}: {1}", error.http, error.message);
  }
}

}

void PlayFabLogin::LogIn() {
  if (Backend().SignedIn() && !ReloginNeeded) return;
  ReloginNeeded = false;
  // Own::Id() reads this, so it is empty from here until account information is set again.
  // Own::Kept relies on that: it keeps its value while the id is empty and resets it only when a
  // different id follows.
  LoggedInUserInfo.reset();
  playFabId.clear();
  StartSocialPlatformLogin();
}

// Both branches lead to StartSocialPlatformLoginC: directly if the game services are already
// signed in, otherwise from their callback. A refusal ends the attempt with OnLoginFail.
void PlayFabLogin::StartSocialPlatformLogin() {
  if (GameServices::SignedIn()) {
    StartRoutine(StartSocialPlatformLoginC());
    return;
  }
  Log::Write("PlayFabLogin::StartSocialPlatformLogin Authenticate");
  GameServices::SignIn(IfAlive(this, [this](bool success) {
    const std::string line =
        Format("PlayFabLogin::StartSocialPlatformLogin authenticate result: {0}", success);
    if (success) {
      Log::Write(line);
      StartRoutine(StartSocialPlatformLoginC());
    } else {
      Log::Warning(line);
      OnLoginFail.Raise(line);
    }
  }));
}

// The game services may need a moment after the sign-in to provide the code. The code is a credential, so
// only its presence is logged.
Routine PlayFabLogin::StartSocialPlatformLoginC() {
  std::string code;
  for (int attempts = kCodeAttempts; attempts > 0; --attempts) {
    // Asked before the pause, so a code that is ready at once costs no waiting.
    code = GameServices::ServerCode();
    Log::Write(Format("PlayFabLogin::StartSocialPlatformLoginC serverAuthCode: {0}", !code.empty()));
    if (!code.empty()) break;
    co_await Seconds(kCodePause);
  }
  if (code.empty()) {
    // Signing out makes the next attempt go through the whole sign-in of the game services again,
    // instead of reusing a session that gave no code.
    GameServices::SignOut();
    OnLoginFail.Raise("serverAuthCode is empty!");
  } else {
    LoginWithGoogle(code);
  }
}

// The shared path of the sign-ins in this file, except for CheckUserName, which must not run the
// login handlers. The answer goes to OnLoginResult or OnLoginError.
void PlayFabLogin::LoginWith(const Identity& identity, bool create) {
  FacebookLoggedIn = false;
  Backend().Login(identity, create,
                  IfAlive(this, [this](const LoginAnswer& result) { OnLoginResult(result); }),
                  IfAlive(this, [this](const BackendError& error) { OnLoginError(error); }));
}

void PlayFabLogin::LoginWithGoogle(const std::string& serverAuthCode) {
  Log::Write(Format("PlayFabLogin::LoginWithGoogle {0}", !serverAuthCode.empty()));
  // An empty code sends nothing and raises no event, so a caller has to report that case itself,
  // as StartSocialPlatformLoginC does.
  if (!serverAuthCode.empty()) LoginWith({IdentityKind::GameServices, serverAuthCode, {}}, true);
}

void PlayFabLogin::OnLoginResult(const LoginAnswer& result) {
  // Set before any listener runs, because ConnectToPhoton passes it on together with its ticket.
  playFabId = result.playFabId;
  // The rest of the sign-in is handed over as a callback, so OnLoginSuccess is raised when
  // CheckFacebookLogin calls it. The ticket is copied into it, since result is only a reference
  // and may be gone by then.
  CheckFacebookLogin([this, ticket = result.sessionTicket] {
    // Comes before the account information is requested, so listeners can use the ticket but can't
    // count on LoggedInUserInfo.
    OnLoginSuccess.Raise(ticket);
    GetAccountInfo();
  });
  AnalyticsManager::Instance()->TrackAccountCreationSuccess();
}

void PlayFabLogin::OnLoginError(const BackendError& error) {
  const std::string message = MessageOf(error);
  Log::Warning(message);
  OnLoginFail.Raise(message);
  FacebookLoggedIn = false;
}

void PlayFabLogin::LogError(const BackendError& error) {
  requests::LogError("PlayFabLogin::OnPlayFabCallbackError", error);
}

void PlayFabLogin::OnPlayFabCallbackError(const BackendError& error) {
  LogError(error);
  // Too many requests are only logged, so a burst of calls doesn't reach the player as a row of
  // error messages.
  if (error.code != BackendError::kTooManyRequests) OnPlayFabError.Raise(error.message);
}

void PlayFabLogin::ConnectToPhoton() {
  const auto received = [this](const std::string& ticket) {
    if (ShowDebug) Log::Write("PlayFabLogin::ConnectToPhoton ticket for " + playFabId);
    OnReadyConnectToPhoton.Raise(playFabId, ticket);
  };
  const auto failed = [this](const BackendError& error) {
    Log::Write("Could not get Auth Ticket From Photon. " + error.message);
    OnPlayFabError.Raise(error.message);
  };
  // The ID comes from the settings, where spaces around it are easily left in; Trim removes them.
  Backend().RealtimeTicket(Trim(PhotonAppId), IfAlive(this, received), IfAlive(this, failed));
}

// If the answer can't be read, passes an empty version, which means that there is no newer one.
void PlayFabLogin::GetVersionFromServer(std::function<void(std::string)> onVersion,
                                        std::function<void()> onFail) {
  RunScript(
      this, "getVersion", Json::object(),
      [this, onVersion](const ScriptResult& result) {
        // get_if gives null for an answer that isn't text, so the log line works for any kind of
        // result.
        const auto* text = std::get_if<std::string>(&result);
        Log::Write("GetVersionFromServer() " + (text ? *text : std::string()));
        // Stored before onVersion runs, so the callback can already read it. An unreadable answer
        // also clears the version of an earlier call.
        ServerAppVersionInfo = requests::ReadText<AppVersionInfo>(result, "getVersion");
        onVersion(ServerAppVersionInfo ? ServerAppVersionInfo->version : "");
      },
      [onFail](const BackendError& error) {
        Log::Warning("GetVersionFromServer() " + error.message);
        onFail();
      });
}

void PlayFabLogin::CheckAlreadyLoggedIn(std::function<void(bool)> onChecked,
                                        const std::string& sessionTicket) {
  RunScript(
      this, "checkAlreadyLoggedIn", {{"sessionTicket", sessionTicket}},
      [onChecked](const ScriptResult& result) {
        const bool* isElsewhere = std::get_if<bool>(&result);
        // Only a boolean true counts as signed in elsewhere; an answer of another type is taken as
        // false.
        onChecked(isElsewhere && *isElsewhere);
      },
      [](const BackendError&) {}, PlayStream::No);  // after an error, nothing changes
}

// --- other ways to sign in ---

bool PlayFabLogin::CheckForSupportedMobilePlatform() const {
  const Platform platform = Device::Facts().platform;
  return platform == Platform::Android || platform == Platform::IPhone;
}

bool PlayFabLogin::GetDeviceId() {
  if (!CheckForSupportedMobilePlatform()) {
    OnPlayFabError.Raise("Must be using android or ios platforms to use deveice id.");
    return false;
  }
  return true;
}

void PlayFabLogin::LoginWithDeviceId(bool createAcount) {
  // GetDeviceId only checks the platform and reports an unsupported one; the ID itself is read
  // below.
  if (!GetDeviceId()) return;
  Log::Write("Using Android Device ID");
  LoginWith({IdentityKind::Device, Device::UniqueId(), {}}, createAcount);
}

void PlayFabLogin::StartLoginWithCustomID() {
  // Sends the same ID as LoginWithDeviceId but as another kind of identity, and without the
  // platform check, so it also works where that one refuses.
  LoginWith({IdentityKind::Custom, Device::UniqueId(), {}}, true);
}

void PlayFabLogin::StartGameCenterLogin() {
  if (GameServices::SignedIn()) return LoginWithGamecenter(GameServices::UserId());
  GameServices::SignIn(IfAlive(this, [this](bool success) {
    const std::string line = Format("PlayFabLogin::StartGameCenterLogin authenticate result: {0}", success);
    // A refusal is only logged here and raises no OnLoginFail, unlike in StartSocialPlatformLogin.
    if (!success) return Log::Warning(line);
    Log::Write(line);
    LoginWithGamecenter(GameServices::UserId());
  }));
}

void PlayFabLogin::LoginWithGamecenter(const std::string& playerId) {
  LoginWith({IdentityKind::GameCenter, playerId, {}}, true);
}

// Signs in with a random password. The name is only free if the service answers that there is no such
// account.
void PlayFabLogin::CheckUserName(const std::string& name) {
  // The false keeps the check from creating an account under the name it asks about.
  Backend().Login({IdentityKind::UserName, name, RandomString(30)}, false,
                  IfAlive(this, [this](const LoginAnswer&) { OnUserNameChecked.Raise({.changed = true}); }),
                  IfAlive(this, [this](const BackendError& error) {
                    const bool isFree = error.code == BackendError::kAccountNotFound;
                    // The error code is passed on even if the name is free. A wrong password gives
                    // available = false, an unknown account gives available = true, and both have
                    // an error other than 0, so listeners must go by available.
                    OnUserNameChecked.Raise({.available = isFree, .changed = true, .error = error.code});
                  }));
}

void PlayFabLogin::OnTestDeviceIdHasAccountError(const BackendError& error) {
  const std::string line =
      Format("PlayFabLogin::OnTestDeviceIdHasAccountError Error Code {0} {1}", error.http, error.message);
  Log::Warning(Format("<b><color=red>{0}</color></b>", line));
  const Platform platform = Device::Facts().platform;
  const char* account = platform == Platform::IPhone    ? "GameCenter"
                        : platform == Platform::Android ? "Google"
                                                        : "Current Platform";
  OnPlayFabError.Raise(Format("No account matches for {0} Account ", account));
}

// The characters lie between '!' and '~' in ASCII, so the text is printable and has no spaces. A
// length of 0 or less gives an empty string.
std::string PlayFabLogin::RandomString(int length) {
  std::string text;
  for (int i = 0; i < length; ++i) text += static_cast<char>(Random::Shared().Below('!', '~'));
  return text;
}
