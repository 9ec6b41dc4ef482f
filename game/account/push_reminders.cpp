// The reminders that players get while the game is in the background.
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/push_manager.h"
#include "game/framework/texts/localization.h"

namespace {

constexpr int kGeneralReminders = 60, kDaysBetween = 3;
constexpr int kMorning = 9, kEvening = 20;  // reminders only come between these hours
constexpr int kDay = 86400;
// Localization keys. ScheduleRandomBodyPush takes its range from the size of this array, so a
// further text only needs its key here.
constexpr std::array kBodies{"push_text_01", "push_text_02", "push_text_03", "push_text_04", "push_text_05"};

std::string Localized(const char* key) {
  return Localization::GetValue(key, key);
}

// Moves a time at night to the next morning, and keeps its minutes.
DateTime NightTimeCorrection(DateTime time) {
  // Only the hour counts, so 20:59 is left alone. 21:15 moves by 24 + 9 - 21 = 12 hours to 9:15
  // the next day, and 7:40 moves by 2 hours to 9:40 the same day.
  if (time.Hour() > kEvening) return time + TimeSpan::FromHours(24 + kMorning - time.Hour());
  if (time.Hour() < kMorning) return time + TimeSpan::FromHours(kMorning - time.Hour());
  return time;
}

// The tutorial replaces the player's profile with its own. Meanwhile, the real one is in oldPlayerSettings.
std::shared_ptr<PlayerSettingsData> RealProfile() {
  const PlayFabStore& store = Own::Store();
  return store.TutorialRuns() ? store.oldPlayerSettings : store.PlayerSettings();
}

}

void PushManager::CreateSchedulePushes() {
  Log::Write("PushManager::CreateSchedulePushes True");
  // The general reminders don't need a profile, so they are planned before the checks below can
  // end the method.
  PlanningPushesWorker();
  if (!Localization::IsAlive() || !PlayFabManager::IsAlive()) return;
  const auto profile = RealProfile();
  if (!profile) return;
  RemindOfEvents(*profile);
  RemindOfUpgrades(*profile);
}

void PushManager::PlanningPushesWorker() {
  // Covers about half a year: the first reminder comes after 3 days, the last after 60 * 3 = 180.
  for (int i = 1; i <= kGeneralReminders; ++i) ScheduleRandomBodyPush(kDaysBetween * i);
  if (createShedulesPushNotificationsCallback) createShedulesPushNotificationsCallback();
  Log::Write("PushManager::PlanningPushesWorker Already FinishedFalse");
}

void PushManager::ScheduleRandomBodyPush(int days) {
  const int body = Random::Shared().Below(0, static_cast<int>(kBodies.size()));
  const std::string text = Localized(kBodies[body]);
  // A text that is empty in the current language gives no reminder for that day.
  if (text.empty()) return;
  // Keeps the time of day at which the player left. Someone who leaves at 22:30 would be reminded
  // at 22:30 three days later, which is moved to 9:30 the morning after.
  CreateLocalPush(Localized("product_name"), text, "",
                  NightTimeCorrection(Clock::Shared().Local() + TimeSpan::FromDays(days)));
}

void PushManager::Remind(const char* textKey, TimeSpan remaining) {
  // Adds the waiting time to the device's clock. The callers measure it on the server's clock, so
  // a difference between the two clocks doesn't change the wait: 3 hours stay 3 hours.
  CreateLocalPush(Localized("product_name"), Localized(textKey), "",
                  NightTimeCorrection(Clock::Shared().Local() + remaining));
}

// Reminds the player of events that are timed by the server's clock.
void PushManager::RemindOfEvents(const PlayerSettingsData& settings) {
  const PlayFabStore& store = Own::Store();
  const DateTime serverNow = store.UtcNow();
  const auto remindAt = [&](const char* textKey, DateTime due) {
    // Whatever is already due needs no reminder.
    if (due > serverNow) Remind(textKey, due - serverNow);
  };
  const InventoryItem* container = store.GetItemFromInventory(settings.Progress.CurBMContainer.ContainerId);
  // A container without an expiry time, or one no longer in the inventory, is skipped.
  if (container && container->Expiration) remindAt("push_text_bm_update", *container->Expiration);
  remindAt("push_text_free_crate_ready", settings.Progress.FreeCrateTime);
  remindAt("push_text_free_credits_ready", settings.Progress.FreeCreditsTime);
  if (const auto& bonus = settings.Progress.DailyBonus) {
    const double elapsed = serverNow.UnixSeconds() - bonus->TimeLastRequest;
    // The bonus is ready one day after the last request. If 20000 seconds have passed, the
    // reminder comes in 86400 - 20000 = 66400; after a full day there is none.
    if (elapsed < kDay) Remind("push_text_daily_bonus_ready", TimeSpan::FromSeconds(kDay - elapsed));
  }
}

void PushManager::RemindOfUpgrades(const PlayerSettingsData& settings) {
  const DateTime now = Own::Store().UtcNow();
  const auto remind = [&](const BaseItemState& state) {
    // Times are in Unix seconds, and 0 means that nothing is running. Each item gets at most one
    // reminder, and an upgrade takes precedence over a trial.
    if (state.Timestamp > 0) {
      Remind("push_text_upgarde_finish", DateTime::FromUnixSeconds(state.Timestamp) - now);
    } else if (state.TrialTimestamp > 0) {
      Remind("push_text_trial_over", DateTime::FromUnixSeconds(state.TrialTimestamp) - now);
    }
  };
  for (const auto& weapon : settings.Weapons) remind(*weapon);
  for (const auto& [id, item] : settings.Items) remind(*item);
}
