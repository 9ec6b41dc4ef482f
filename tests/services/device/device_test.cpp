/*
 * Checks how the game deals with the device around it: addresses, dialogs, notifications, Java
 * classes, game services and remote settings. The fixture replaces the opener with one that only
 * records, so addresses can be opened without starting a program. The tests of the desktop's own
 * programs change PATH instead, and those that put a script there wait in real time, because it
 * runs as a separate process. The other tests that wait play frames, since answers and
 * notifications arrive in a later frame than the call that causes them.
 */
#include "services/device/device.h"

#include <fstream>
#include <thread>

#include "engine/base/names.h"
#include "engine/storage/files.h"
#include "services/device/dialogs.h"
#include "services/device/game_services.h"
#include "services/device/java.h"
#include "services/device/notifications.h"
#include "services/device/remote_settings.h"
#include "services/panels/panel.h"
#include "tests/support/hands.h"
#include "tests/support/test_folder.h"
#include "tests/support/world_test.h"

namespace {

using testing::ElementsAre;

class DeviceTest : public WorldTest {
 protected:
  DeviceTest() {
    // The opener keeps a pointer to this fixture. The constructor of the next test replaces it
    // with its own.
    Device::SetOpener([this](const std::string& address) { opened.push_back(address); });
  }
  std::vector<std::string> opened;
};

TEST_F(DeviceTest, OpensOnlyWebMailAndStoreAddresses) {
  for (const char* address :
       {"http://a.b/", "HTTPS://a.b/", "mailto:a@b?subject=c", "market://details?id=a"}) {
    EXPECT_TRUE(Device::OpenAddress(address));
    EXPECT_EQ(opened.back(), address);
  }
  opened.clear();
  // "httpx" shows that a matching beginning isn't enough, and "--help" is text that a program
  // would take for an option.
  for (const char* address : {"file:///etc/passwd", "javascript:1", "--help", "", "/bin/sh", "httpx://a"})
    EXPECT_FALSE(Device::OpenAddress(address)) << address;
  // The result alone wouldn't show whether the address had reached the opener before it was
  // refused.
  EXPECT_TRUE(opened.empty());
}

TEST_F(DeviceTest, ShowsAddressesThatTheDesktopCantOpen) {
  // With an empty PATH the desktop's program isn't found. The panel then has to be there at once,
  // without a frame in between, and shows the bare mail address without scheme and subject.
  setenv("PATH", "", 1);
  Device::OpenOnDesktop("mailto:help@a.example?subject=c");
  EXPECT_EQ(Panel::Top()->text->text, "help@a.example");
}

TEST_F(DeviceTest, ShowsAddressesForWhichTheDesktopHasNoProgram) {
  const TestFolder folder;
  std::ofstream(folder / "xdg-open") << "#!/bin/sh\nexit 4\n";
  std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
  setenv("PATH", folder.path.c_str(), 1);
  // Sleeps in real time for the script's process, and plays a frame so that the game can notice
  // its end. Fifty tries take at least half a second, a thousand at least ten.
  const auto waitForPanel = [](int tries) {
    for (; !Panel::Top() && tries > 0; --tries) {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      PlayFrame();
    }
  };
  Device::OpenOnDesktop("https://a.example/");
  // Moved before the first frame, so the failure is noticed an hour after the start by the game's
  // clock, although the script ended at once.
  clock.Advance(3600);  // as if it had been a browser that crashed after an hour
  waitForPanel(50);
  EXPECT_FALSE(Panel::Top());

  Device::OpenOnDesktop("mailto:help@a.example?subject=c");
  // The wait above has to run to its end to show that no panel comes. This one ends as soon as the
  // panel is there, so its length costs time only on failure.
  waitForPanel(1000);
  ASSERT_TRUE(Panel::Top());
  EXPECT_EQ(Panel::Top()->text->text, "help@a.example");
}

// Replaces notify-send with a script that records its arguments.
TEST_F(DeviceTest, NotificationTextsAreNeitherOptionsNorMarkup) {
  const TestFolder folder;
  const Files::Path told = folder / "told";
  // The script writes to another name and then renames the file, so the loop below, which waits
  // for the file to exist, can't read it half written.
  std::ofstream(folder / "notify-send")
      << "#!/bin/sh\nprintf '%s\\n' \"$@\" > " << told << ".new\nmv " << told << ".new " << told << "\n";
  std::filesystem::permissions(folder / "notify-send", std::filesystem::perms::owner_all);
  // The folder comes first, so that its script is found before an installed notify-send. The
  // script itself needs the other two for mv.
  setenv("PATH", (folder.path.string() + ":/usr/bin:/bin").c_str(), 1);
  // The title looks like an option, so "--" has to precede it. In the text, & and < are escaped,
  // and the backslash is doubled because \074 is the octal code of <, which could otherwise return
  // as markup.
  Device::NotifyOnDesktop("--help", R"(<b>Ann</b> & \074i>Bob)");
  for (int tries = 0; !Files::Exists(told) && tries < 1000; ++tries)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_EQ(Files::Read(told), R"(--
--help
&lt;b>Ann&lt;/b> &amp; \\074i>Bob
)");
}

TEST_F(DeviceTest, DialogsAreStackedAndAnswerOnce) {
  std::vector<std::string> answers;
  Device::ShowMessage("First", "text", "OK", [&] { answers.push_back("first"); });
  // Asked second, so it lies on top of the message. Answering it has to reveal the message, which
  // is why the answers come in reverse order.
  Device::AskForRating({"Rate", "text", "now", "later", "never"}, "market://details?id=a",
                       [&](RateAnswer answer) { answers.emplace_back(EnumName(answer)); });
  Play(0.1f);
  Tap(Panel::Top()->buttons[0]);
  Play(0.1f);
  EXPECT_THAT(opened, ElementsAre("market://details?id=a"));
  EXPECT_EQ(Panel::Top()->title->text, "First");
  Tap(Panel::Top()->buttons[0]);
  Play(0.1f);
  EXPECT_THAT(answers, ElementsAre("Rated", "first"));
  EXPECT_FALSE(Panel::Top());

  Device::Share("Subject", "Look", "picture.png");
  Play(0.1f);
  Tap(Panel::Top()->buttons[0]);
  Play(0.1f);
  EXPECT_EQ(Device::Clipboard(), "Look");
}

TEST_F(DeviceTest, NotificationsAppearOnceAndCanBeCancelled) {
  std::vector<std::string> told;
  Notifications::SetAnnouncer(
      [&](const auto& title, const auto& text) { told.push_back(title + ": " + text); });
  // A time in the past gives 0, which is no valid number: those of real notifications are above 0
  // and rise. A delay of 0 is announced within the call itself.
  EXPECT_EQ(Notifications::Schedule(-1, "Late", ""), 0);
  const int first = Notifications::Schedule(10, "Crate", "ready");
  const int second = Notifications::Schedule(20, "Bonus", "ready");
  const int now = Notifications::Schedule(0, "Now", "here");
  EXPECT_TRUE(0 < first && first < second && second < now);
  EXPECT_THAT(told, ElementsAre("Now: here"));
  Notifications::Cancel(second);
  Notifications::Cancel(999);
  // Long enough for both delays of 10 and 20, so "Bonus" would appear here if it hadn't been
  // cancelled.
  Play(30);
  EXPECT_THAT(told, ElementsAre("Now: here", "Crate: ready"));
  EXPECT_TRUE(Notifications::Waiting().empty());
  // Numbers aren't used again, even when no notification is waiting, so an old number can't cancel
  // a new one.
  EXPECT_GT(Notifications::Schedule(5, "Next", ""), now);
  // The announcer refers to `told`, which ends with this test.
  Notifications::SetAnnouncer({});
}

TEST_F(DeviceTest, TheSimulatedJavaClassesAnswerTheGame) {
  const auto activity = JavaClass(Java::kPlayerClass).StaticField<JavaObject>("currentActivity");
  const JavaClass availability("com.google.android.gms.common.GoogleApiAvailability");
  const auto api = availability.CallStatic<JavaObject>("getInstance");
  EXPECT_EQ(api.Call<int>("isGooglePlayServicesAvailable", activity), 0);
  const auto packages = activity.Call<JavaObject>("getPackageManager");
  EXPECT_TRUE(packages.Call<JavaObject>("getLaunchIntentForPackage", "com.google.android.play.games"));
  EXPECT_FALSE(packages.Call<JavaObject>("getLaunchIntentForPackage", "another.one"));
  EXPECT_EQ(
      JavaClass("java/util/Locale").CallStatic<JavaObject>("getDefault").Call<std::string>("getLanguage"),
      "en");
  EXPECT_NE(JavaClass("com.orvanta.sdk.push.PushService")
                .CallStatic<JavaObject>("getInstance")
                .Field<std::string>("token"),
            "");
  // The new answer also applies to `api`, which was obtained before.
  Java::Answer("com.google.android.gms.common.GoogleApiAvailability", "isGooglePlayServicesAvailable", 2);
  EXPECT_EQ(api.Call<int>("isGooglePlayServicesAvailable", activity), 2);
  EXPECT_THROW(JavaClass("no.such.Class"), JavaError);
  EXPECT_THROW(api.Call("noSuchMember"), JavaError);
  EXPECT_THROW(JavaObject().Call("anything"), JavaError);
}

TEST_F(DeviceTest, RichMediaNotifiesItsListenerWhileThatExists) {
  struct Listener : JavaProxy {
    explicit Listener(std::vector<std::string>& heard)
        : JavaProxy("com.orvanta.sdk.richmedia.OVRichMedia$OVRichMediaCompletionListener"), heard(heard) {}
    JavaValue WhenCalled(std::string_view method, const JavaValues&) override {
      heard.emplace_back(method);
      return {};
    }
    std::vector<std::string>& heard;
  };
  std::vector<std::string> heard;
  const auto media = JavaClass("com.orvanta.sdk.richmedia.OVRichMedia").CallStatic<JavaObject>("getInstance");
  // Held by a pointer, so that the test can end it between a call and its notifications.
  auto listener = std::make_unique<Listener>(heard);
  media.Call("show", listener->Object());
  Play(0.1f);
  EXPECT_THAT(heard, ElementsAre("showing", "completion"));
  media.Call("show", listener->Object());
  // The second show has been called but has not notified yet. The count stays at the two lines of
  // the first.
  listener.reset();
  Play(0.1f);
  EXPECT_EQ(heard.size(), 2u);
}

TEST_F(DeviceTest, APlayersServerCodeStaysTheSame) {
  EXPECT_EQ(GameServices::ServerCode(), "");
  std::vector<bool> answers;
  const auto signIn = [&] {
    GameServices::SignIn([&](bool success) { answers.push_back(success); });
    Play(0.1f);
  };
  signIn();
  const std::string code = GameServices::ServerCode();
  EXPECT_NE(code, "");
  // This relies on the code not being empty, as checked above: an empty one would be found at 0 in
  // whatever the id is.
  EXPECT_EQ(GameServices::UserId().find(code), std::string::npos);
  GameServices::SignOut();
  EXPECT_EQ(GameServices::ServerCode(), "");
  signIn();
  EXPECT_EQ(GameServices::ServerCode(), code);
  GameServices::Refuse(true);
  // The player is still signed in from the second time. A refusal has to end that too, instead of
  // keeping the earlier state.
  signIn();
  EXPECT_FALSE(GameServices::SignedIn());
  EXPECT_THAT(answers, ElementsAre(true, true, false));
  for (const auto& [name, value] : Device::SystemInformation()) EXPECT_NE(value, Device::UniqueId()) << name;
}

TEST_F(DeviceTest, MissingRemoteSettingsReturnTheCallersDefault) {
  EXPECT_EQ(RemoteSettings::GetInt("MaxPromoIapImpressionsCount"), 2);
  EXPECT_EQ(RemoteSettings::GetInt("LoadingMatchTime", 20), 20);
  EXPECT_EQ(RemoteSettings::GetFloat("HighDamage", 1), 1);
}

}
