// Notifications on the device while the game is in the background.
#include "game/account/push_manager.h"

#include "engine/scene/application.h"
#include "engine/storage/resources.h"
#include "engine/storage/settings.h"
#include "services/device/java.h"
#include "services/device/notifications.h"
#include "tests/game/account/store_test.h"

namespace {

// The tests write this setting themselves and check its removal, so its text format of ids
// separated by commas matters here.
constexpr const char* kIds = "PushController_Android_NIDs";

class PushManagerTest : public StoreTest {
 protected:
  PushManagerTest() {
    Resources::Add("Localization/GameLocalize",
                   std::make_shared<TextResource>("{}"));  // without texts, keys are shown instead
    PushManager::Instance()->AllowNotifications();
  }
  // Resuming first makes the following pause a real change, even if an earlier case left the game
  // paused. The clock runs in UTC, so the zone's offset is subtracted: with a zone 3 hours ahead,
  // 22:30 local is set as 19:30.
  void PauseAt(DateTime local) {
    Application::SetPaused(false);
    clock.SetUtc(local - clock.ZoneOffset());
    Application::SetPaused(true);
  }
  // Returns the time such as "05-20 09:30", in the device's time zone.
  static std::string When(const Notifications::Scheduled& one) {
    return one.at.ToLocal().ToText("MM-dd HH:mm");
  }

  // Returns all except the general notifications, each on its own line, such as "push_text_trial_over 05-17
  // 15:30".
  static std::string Events() {
    std::string events;
    for (const auto& one : Notifications::Waiting()) {
      // The general reminders are recognised by the prefix of their text. There are dozens of
      // them, which would hide the few lines a test compares.
      if (!one.text.starts_with("push_text_0")) events += one.text + " " + When(one) + "\n";
    }
    return events;
  }
};

TEST_F(PushManagerTest, TheSessionUsesTheConfiguredKeys) {
  // The fixture has already allowed notifications, so the setting is put back to 0 before the call
  // whose session is recorded.
  Settings::SetInt("isAllowNotification", 0);
  JavaValues session;
  Java::OnCalled.Add([&](const Java::Called& call) {
    if (call.member == "startSession") session = call.args;
  });
  PushManager::Instance()->AllowNotifications();
  ASSERT_EQ(session.size(), 3u);
  EXPECT_THAT(session[1].As<std::string>(), testing::MatchesRegex("[0-9a-f]{32}"));
  EXPECT_THAT(session[2].As<std::string>(), testing::MatchesRegex("[0-9]{13}"));
}

TEST_F(PushManagerTest, GeneralRemindersAppearEveryThreeDaysButNotAtNight) {
  // A reminder is due after three days, but from 21:00 on and in the early morning it moves to the
  // next hour of 9, keeping its minutes. So 22:30 on the 17th would give 22:30 on the 20th and
  // becomes 09:30 on the 21st, while 07:15 moves to 09:15 on the same day.
  const std::pair<DateTime, const char*> cases[] = {{{2024, 5, 17, 22, 30}, "05-21 09:30"},
                                                    {{2024, 5, 17, 7, 15}, "05-20 09:15"},
                                                    {{2024, 5, 17, 20, 59}, "05-20 20:59"},
                                                    {{2024, 5, 17, 21, 0}, "05-21 09:00"}};
  for (const auto& [local, first] : cases) {
    PauseAt(local);
    // The number stays at 60 in each case, so reminders of the previous pause don't pile up.
    ASSERT_EQ(Notifications::Waiting().size(), 60u);
    EXPECT_EQ(When(Notifications::Waiting().front()), first);
  }
  std::set<std::string> texts;
  for (const auto& one : Notifications::Waiting()) texts.insert(one.text);
  EXPECT_EQ(texts.size(), 5u);
  // The 60th reminder is due 180 days after 05-17 21:00, which is 11-13 21:00, and moves to the
  // next morning.
  EXPECT_EQ(When(Notifications::Waiting().back()), "11-14 09:00");
  Application::SetPaused(false);
  EXPECT_TRUE(Notifications::Waiting().empty());
}

TEST_F(PushManagerTest, RemindsOfThingsThatBecomeReady) {
  SignIn();
  Load();
  Store().GetPlayFabTime();
  PlayFrame();
  const DateTime now = Store().UtcNow();
  const auto in = [&](double hours) { return now + TimeSpan::FromHours(hours); };
  PlayerSettingsData& profile = *Profile();
  profile.Progress.FreeCrateTime = in(2);
  // A time in the past causes no reminder, so the expected text has no line for it.
  profile.Progress.FreeCreditsTime = in(-1);
  // The bonus is ready 24 hours after the last request, here in 3 hours. Rounding up to whole
  // seconds keeps the result from falling just before 16:30, which would be shown as 16:29.
  profile.Progress.DailyBonus.emplace().TimeLastRequest = std::ceil(now.UnixSeconds()) - 21 * 3600;
  // The weapon's trial ends after 4 hours and the item's after 5, but a single trial reminder is
  // expected, at the later time.
  profile.Weapons[0]->Timestamp = profile.Weapons[0]->TrialTimestamp = in(4).UnixSeconds();
  profile.Items.begin()->second->TrialTimestamp = in(5).UnixSeconds();
  clock.SetZoneOffset(TimeSpan::FromHours(4));  // daylight saving time begins
  Application::SetPaused(true);                 // at 13:30
  EXPECT_EQ(Events(),
            "push_text_free_crate_ready 05-17 15:30\n"
            "push_text_daily_bonus_ready 05-17 16:30\n"
            "push_text_upgarde_finish 05-17 17:30\n"
            "push_text_trial_over 05-17 18:30\n");
}

TEST_F(PushManagerTest, RemindersOfAnEarlierRunAreCancelled) {
  const int first = Notifications::Schedule(60, "a", "a"), second = Notifications::Schedule(60, "b", "b");
  // The word and the zero stand between the two real ids to show that such entries don't stop the
  // ones behind them from being cancelled.
  Settings::SetText(kIds, std::to_string(first) + ",word,0," + std::to_string(second));
  // Prevents new notifications, but the old ones are still removed.
  Settings::SetInt("isAllowNotification", 0);
  Application::SetPaused(true);
  EXPECT_TRUE(Notifications::Waiting().empty());
  EXPECT_FALSE(Settings::Has(kIds));
}

TEST_F(PushManagerTest, RefusedRemindersAreNotStored) {
  Notifications::RefuseAll(true);
  Application::SetPaused(true);
  EXPECT_FALSE(Settings::Has(kIds));
}

}
