// Signing in, from the first frame to the loaded profile, and everything that can fail on the way.
#include "engine/scene/application.h"
#include "game/account/character/player_settings_storage.h"
#include "game/account/connection_popups.h"
#include "services/panels/panel.h"
#include "tests/game/account/account_test.h"

namespace {

class SignInTest : public AccountTest {
 protected:
  // Each event adds its word to one string, so a single comparison checks both which events came
  // and their order.
  SignInTest() {
    login.OnLoginFail.Add([this](const std::string& message) { failure = message; });
    login.OnLoginSuccess.Add([this](const std::string&) { steps += "login "; });
    login.OnUserInfoLoaded.Add([this] { steps += "account "; });
    Store().OnGetTimeChanged.Add([this] { steps += "time "; });
    Store().OnGetCombinedInfoSuccess.Add([this] {
      steps += "data ";
      loadedAt = Time::Now();
    });
  }
  // The storage starts signing in by itself once frames are played. Its listener checks that the
  // scene gets the store's own profile object, at most 0.11 seconds of game time after the data
  // arrived.
  PlayerSettingsStorage& Holder() {
    auto& holder = Create("Holder").Add<PlayerSettingsStorage>();
    holder.OnDataLoaded.Add([this](const auto& profile) {
      steps += "told";
      EXPECT_EQ(profile, Profile());
      EXPECT_LE(Time::Now() - loadedAt, 0.11);
    });
    return holder;
  }
  // The popup is registered while hidden, so the code under test can find and show it, and a test
  // only has to look at whether it is active.
  template <class T>
  static SceneObject& HiddenPopup() {
    SceneObject& object = CreateHidden("Popup");
    PopupManager::Instance()->RegisterPopup(&object.Add<T>());
    return object;
  }
  // This reads the backend's database directly, so it also counts accounts the client doesn't know
  // about.
  int Accounts() {
    auto count = data.Read("SELECT COUNT(*) FROM accounts");
    count.Next();
    return count.Int(0);
  }
  std::string steps, failure;
  double loadedAt = 0;
};

TEST_F(SignInTest, SigningInDeliversTheProfileToTheScene) {
  Holder();
  Play(1);
  EXPECT_EQ(steps, "login account time data told");
  EXPECT_EQ(Accounts(), 1);
  manager.LogIn();  // has no effect: already signed in
  Play(1);
  EXPECT_EQ(steps, "login account time data told");
}

// The scene's storage and the menu's hub both start signing in.
TEST_F(SignInTest, TwoFirstSignInsLeadToOneAccount) {
  // The popup is present to show that the overlapping sign-ins of one device aren't taken for a
  // sign-in elsewhere.
  SceneObject& popup = HiddenPopup<PopupAlreadyLoggedInView>();
  Holder();
  manager.LogIn();
  PlayFrame();
  manager.LogIn();
  // The time exceeds the 10 seconds in which the next test expects a sign-in elsewhere to be
  // noticed, so a false alarm would show up here.
  Play(12);
  EXPECT_EQ(failure, "");
  EXPECT_EQ(Accounts(), 1);
  EXPECT_TRUE(steps.ends_with("told")) << steps;
  EXPECT_FALSE(popup.ActiveSelf());
}

TEST_F(SignInTest, ASignInElsewhereIsNoticed) {
  SceneObject& popup = HiddenPopup<PopupAlreadyLoggedInView>();
  Start();
  Play(2);
  EXPECT_FALSE(popup.ActiveSelf());
  SignInOn("tablet");
  Play(10);
  EXPECT_TRUE(popup.ActiveSelf());
  data.Run("ALTER TABLE accounts RENAME TO missing");  // makes all requests fail
  Play(10);
  // Failed requests say nothing about who is signed in, so they must not hide the popup.
  EXPECT_TRUE(popup.ActiveSelf());
  data.Run("ALTER TABLE missing RENAME TO accounts");

  // Without this flag the manager still counts as signed in, and LogIn would do nothing.
  login.ReloginNeeded = true;
  EXPECT_FALSE(manager.IsClientAuthenticated());
  manager.LogIn();  // the last sign-in wins
  Play(2);
  EXPECT_FALSE(popup.ActiveSelf());
}

TEST_F(SignInTest, NothingIsLoadedIfTheServerIsNewer) {
  SceneObject& popup = HiddenPopup<PopupNewUpdateView>();
  // Adding a part to the game's own version makes the server newer. Text that isn't a version must
  // not block the player, so loading goes on as usual.
  for (const auto& [version, isNewer] :
       {std::pair(Application::VersionText() + ".1", true), std::pair(std::string("soon"), false)}) {
    BackendOptions options = Options();
    options.applicationVersion = version;
    BackendServer other(data, economy, clock, dice, options);
    BackendClient::SetShared(std::make_unique<BackendClient>(other));
    popup.SetActive(false);
    steps.clear();
    manager.LogIn();
    Play(1);
    EXPECT_EQ(popup.ActiveSelf(), isNewer) << version;
    // A newer server stops the sequence after the account, before the time and the data are
    // requested.
    EXPECT_EQ(steps, isNewer ? "login account " : "login account time data ") << version;
    // The two values must differ: a profile exists exactly when the server isn't newer. The newer
    // server is tried first, while no profile has been loaded yet.
    EXPECT_NE(Profile() != nullptr, isNewer) << version;
    // The client is removed before the server it was built on goes out of scope. The same order is
    // needed wherever a test makes its own server.
    BackendClient::SetShared(nullptr);
  }
}

TEST_F(SignInTest, AnOlderServerIsReportedOnce) {
  BackendOptions options = Options();
  options.applicationVersion = "1.0.9";
  BackendServer other(data, economy, clock, dice, options);
  BackendClient::SetShared(std::make_unique<BackendClient>(other));
  manager.LogIn();
  Play(1);
  ASSERT_TRUE(Panel::Top());
  EXPECT_TRUE(Profile());
  Panel::Top()->Choose(0);
  // Raising the event by hand repeats the steps that follow a sign-in, and the message must not
  // appear a second time.
  manager.PlayFabLogin().OnLoginSuccess.Raise("another ticket");
  Play(1);
  EXPECT_FALSE(Panel::Top());
  BackendClient::SetShared(nullptr);
}

TEST_F(SignInTest, TheServerCodeMayArriveLate) {
  GameServices::Configure({{}, false});
  manager.LogIn();
  // The code is still missing after 0.9 seconds and the sign-in keeps waiting. Once the code is
  // available, 0.3 seconds are enough to go on.
  Play(0.9f);
  GameServices::Configure({});
  Play(0.3f);
  // Later steps may already have been added, so just the first word is compared.
  EXPECT_EQ(steps.substr(0, 6), "login ");
}

TEST_F(SignInTest, WithoutGameServicesSigningInFails) {
  GameServices::Configure({{}, false});
  manager.LogIn();
  // The two periods enclose the limit: no failure after 2.4 seconds, but one after 2.7.
  Play(2.4f);
  EXPECT_EQ(failure, "");
  Play(0.3f);
  EXPECT_EQ(failure, "serverAuthCode is empty!");
  EXPECT_FALSE(GameServices::SignedIn());

  // A refusal is reported within a frame, unlike a missing code, and leaves the manager ready for
  // another attempt.
  GameServices::Refuse(true);
  manager.LogIn();
  PlayFrame();
  EXPECT_EQ(failure, "PlayFabLogin::StartSocialPlatformLogin authenticate result: False");
  EXPECT_TRUE(manager.CanLogIn());
}

TEST_F(SignInTest, EachSignInErrorHasItsMessage) {
  // If both fields are wrong, the password is the one named. Without a known code or field, the
  // text is built from the status and the server's message, such as "Error 400: Bad".
  const std::vector<std::pair<BackendError, std::string>> cases = {
      {{400, 1000, "", {{"Username", {}}, {"Password", {}}}}, "Invalid Password"},
      {{400, 1000, "Bad", {}}, "Error 400: Bad"},
      {{400, 1000, "", {{"Username", {}}}}, "Invalid Username"},
      {{403, 1002, "", {}}, "Account Banned"},
      {{400, 1004, "Odd", {}}, "Error 400: Odd"},
      {{400, 1007, "", {}}, "Invalid Username"}};
  for (const auto& [error, message] : cases) {
    // The flag is set again for each case, because the error handler is expected to clear it.
    login.FacebookLoggedIn = true;
    login.OnLoginError(error);
    EXPECT_EQ(failure, message);
    EXPECT_FALSE(login.FacebookLoggedIn);
  }
}

}
