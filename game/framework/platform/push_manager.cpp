/*
 * Plans the reminders that appear while the player is away. Each pause cancels the old set and
 * builds a new one from the current state, and each resume only cancels. General reminders come
 * first, then those for events and upgrades, which need the player's data from PlayFabManager. All
 * of them pass through CreateLocalPush to the strategy that OnCreate adds. The saved permission
 * controls both the push session and this planning.
 */
#include "game/framework/platform/push_manager.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/storage/settings.h"
#include "game/backend/account/playfab_manager.h"
#include "game/framework/platform/apps_configuration.h"
#include "game/framework/platform/orvanta_sdk_binding.h"
#include "game/framework/platform/sdk_listeners.h"
#include "game/framework/platform/service_keys.h"
#include "game/framework/services/localization.h"
#include "game/framework/services/utility_helper.h"

namespace {

constexpr const char* kAllowed = "isAllowNotification";
// Together these cover 60 × 3 = 180 days without a visit.
constexpr int kGeneralReminders = 60, kDaysBetween = 3;
constexpr int kMorning = 9, kEvening = 20;  // hours between which reminders come
constexpr int kDay = 86400;
constexpr std::array kBodies{"push_text_01", "push_text_02", "push_text_03", "push_text_04", "push_text_05"};

std::string Text(const char* key) {
  return Localization::GetValue(key, key);
}

// Out of the night into the next morning; the minutes stay.
DateTime NightTimeCorrection(DateTime time) {
  // The hour alone is compared, so 20:59 is still allowed. 21:30 moves by 24 + 9 - 21 = 12 hours
  // to 9:30 the next day, and 6:15 moves by 3 hours to 9:15.
  if (time.Hour() > kEvening) return time + TimeSpan::FromHours(24 + kMorning - time.Hour());
  if (time.Hour() < kMorning) return time + TimeSpan::FromHours(kMorning - time.Hour());
  return time;
}

}

void PushManager::OnCreate() {
  PushService::didReceiveRemoteNotificationEvent.Add(this, &PushManager::DidReceiveRemoteNotification);
  PushService::didReceiveLocalNotificationEvent.Add(this, &PushManager::DidReceiveLocalNotification);
  IOrvantaSdk& sdk = OrvantaSdkBinding::Instance();
  sdk.OVEnableApplicationNotification();
  sdk.OrvantaSdkConfigure(AppsConfiguration::RES_SERVICE_ID, Service::PushServerApiKey());
  sdk.OVRichMediaStartSessionWithOptions(true, testMode, "", "landscape");
  // Must come before StartSession and CancelScheduledTasks, which do no work without a strategy.
  _strategy = &Owner().Add<PushController_Android>();
  Log::Write("PushManager::OnCreate ");
  StartSession();
  // The player is back, so reminders left by an earlier run are out of date.
  CancelScheduledTasks();
}

void PushManager::AllowNotifications() {
  // Only an unset permission is changed, so a value that was saved before is kept. Repeated calls
  // don't start another session.
  if (Settings::GetInt(kAllowed) != 0) return;
  Settings::SetInt(kAllowed, 1);
  StartSession();
}

void PushManager::StartSession() {
  if (!_strategy) return Log::Warning("PushManager::StartSession. Create Strategy before start session");
  const int allowed = Settings::GetInt(kAllowed);
  Log::Write(Format("PushManager::StartSession is Notification Allowed: {0}", allowed));
  if (allowed != 1) return;
  _strategy->Initialize();
  // The optional hook runs before the session starts, and only if notifications are allowed.
  if (customRegisterForPushNotifications) customRegisterForPushNotifications();
  OrvantaSdkBinding::Instance().OVPushServiceStartSession(
      AppsConfiguration::RES_SERVICE_ID, Service::PushServerApiKey(), Service::AndroidServerId());
}

void PushManager::CancelScheduledTasks() {
  Log::Write("PushManager.CancelScheduledTasks()");
  if (_strategy) _strategy->CancelScheduledTasks();
}

void PushManager::CreateLocalPush(const std::string& alertAction, const std::string& alertBody,
                                  const std::string& soundName, DateTime fireDate) {
  // The strategy compares against the local clock. Only a date marked as UTC is converted: 12:00
  // UTC becomes 14:00 on a device two hours ahead. Other dates are taken as local already.
  const DateTime local = fireDate.GetKind() == DateTime::Kind::Utc ? fireDate.ToLocal() : fireDate;
  if (_strategy) _strategy->CreateLocalPush(alertAction, alertBody, soundName, local);
}

void PushManager::PresentLocalNotificationNow(const std::string& alertAction, const std::string& alertBody,
                                              const std::string& soundName) {
  Log::Write(Format("PushManager::PresentLocalNotificationNow {0}", recreatePushNotifications));
  if (_strategy) _strategy->PresentLocalNotificationNow(alertAction, alertBody, soundName);
}

void PushManager::DidReceiveRemoteNotification(const std::string& result) {
  Log::Write("PushManager::DidReceiveRemoteNotification " + result);
}
void PushManager::DidReceiveLocalNotification(const std::string& result) {
  Log::Write("PushManager::DidReceiveLocalNotification " + result);
}

// Old reminders go first, whichever way the application turns.
void PushManager::WhenPaused(bool paused) {
  CancelScheduledTasks();
  // The old set is already gone at this point, so repeated pauses don't pile up duplicates.
  if (paused) CreateSchedulePushes();
}

void PushManager::CreateSchedulePushes() {
  if (Settings::GetInt(kAllowed) == 0) return;
  recreatePushNotifications = true;
  Log::Write(Format("PushManager::CreateSchedulePushes {0}", recreatePushNotifications));
  notificationIndex = 0;
  // These need no player data, so they are planned even if the backend check below ends the
  // method.
  PlanningPushesWorker();
  if (!Localization::IsAlive() || !PlayFabManager::IsAlive()) return;
  PlayFabManager& backend = *PlayFabManager::Instance();
  const kv_GameManager* match = kv_UtilityHelper::GetGameManager();
  // No game manager counts as not IsTutor. With IsTutor set, the reminders are based on
  // oldPlayerSettings instead of the current settings.
  const bool isTutor = match && match->IsTutor;
  const auto settings = isTutor ? backend.PlayFabStore().oldPlayerSettings : backend.PlayerSettings();
  if (!settings) return;
  RemindOfEvents(*settings);
  RemindOfUpgrades(*settings);
}

void PushManager::PlanningPushesWorker() {
  for (; recreatePushNotifications && notificationIndex < kGeneralReminders; ++notificationIndex) {
    // Index 0 gives day 3, index 1 day 6, and the last index, 59, day 180.
    ScheduleRandomBodyPush(kDaysBetween * notificationIndex + kDaysBetween);
  }
  recreatePushNotifications = false;
  // Runs after the general reminders and before those for events and upgrades.
  if (createShedulesPushNotificationsCallback) createShedulesPushNotificationsCallback();
  Log::Write(Format("PushManager::PlanningPushesWorker Already Finished{0}", recreatePushNotifications));
}

void PushManager::ScheduleRandomBodyPush(int days) {
  // Drawn anew for each reminder, so two in a row can have the same text.
  const int body = Random::Shared().Below(0, static_cast<int>(kBodies.size()));
  const std::string text = Text(kBodies[static_cast<std::size_t>(body)]);
  if (text.empty()) return;
  CreateLocalPush(Text("product_name"), text, "",
                  NightTimeCorrection(Clock::Shared().Local() + TimeSpan::FromDays(days)));
}

void PushManager::Remind(const char* textKey, TimeSpan remaining) {
  // Takes a time span, not a date, so a device clock that differs from the server's does no harm.
  // If the server says 12:00 and something is due at 14:00, a device showing 11:50 reminds at
  // 13:50.
  CreateLocalPush(Text("product_name"), Text(textKey), "",
                  NightTimeCorrection(Clock::Shared().Local() + remaining));
}

// What comes due by the server's clock.
void PushManager::RemindOfEvents(const PlayerSettingsData& settings) {
  const PlayFabStore& store = PlayFabManager::Instance()->PlayFabStore();
  const DateTime serverNow = Clock::Shared().Local() + store.LocalDateTimeDiff();
  const auto remindAt = [&](const char* textKey, DateTime due) {
    // What is already due gets no reminder.
    if (due > serverNow) Remind(textKey, due - serverNow);
  };
  const InventoryItem* container = store.GetItemFromInventory(settings.Progress.CurBMContainer.ContainerId);
  // The container may be missing from the inventory or have no expiry date; either way there is
  // nothing to announce.
  if (container && container->Expiration) remindAt("push_text_bm_update", *container->Expiration);
  remindAt("push_text_free_crate_ready", settings.Progress.FreeCrateTime);
  remindAt("push_text_free_credits_ready", settings.Progress.FreeCreditsTime);
  if (const auto& bonus = settings.Progress.DailyBonus) {
    const double elapsed =
        kv_UtilityHelper::GetUnixTimestamp(store.ServerDateTime()) - bonus->TimeLastRequest;
    // The bonus returns a day after the last request. If 80000 seconds have passed, the reminder
    // comes in 86400 - 80000 = 6400 seconds; after a full day there is none.
    if (elapsed < kDay) Remind("push_text_daily_bonus_ready", TimeSpan::FromSeconds(kDay - elapsed));
  }
}

void PushManager::RemindOfUpgrades(const PlayerSettingsData& settings) {
  const DateTime now = PlayFabManager::Instance()->PlayFabStore().UtcNow();
  const auto remind = [&](const BaseItemState& state) {
    // An item gets at most one reminder. A running Timestamp takes precedence over a trial, and an
    // item with neither is skipped.
    if (state.Timestamp > 0) {
      Remind("push_text_upgarde_finish", kv_UtilityHelper::GetDateTime(state.Timestamp) - now);
    } else if (state.TrialTimestamp > 0) {
      Remind("push_text_trial_over", kv_UtilityHelper::GetDateTime(state.TrialTimestamp) - now);
    }
  };
  for (const auto& weapon : settings.Weapons) remind(*weapon);
  for (const auto& [id, item] : settings.Items) remind(*item);
}
