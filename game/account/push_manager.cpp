/*
 * Connects the game to the push service and to the device's local notifications. OnCreate
 * configures the SDK, creates the strategy and starts a session, which goes ahead only if the
 * player has allowed notifications. After that, each pause replaces the scheduled reminders and
 * each return removes them. Local notifications go through the strategy, so requests made before
 * OnCreate do nothing.
 */
#include "game/account/push_manager.h"

#include "engine/storage/settings.h"
#include "game/framework/platform/apps_configuration.h"
#include "game/framework/platform/orvanta_sdk_binding.h"
#include "game/framework/platform/sdk_listeners.h"
#include "game/framework/platform/service_keys.h"

namespace {

// Has three states: not saved means that the player hasn't chosen yet, 0 means forbidden and 1
// allowed.
constexpr const char* kAllowed = "isAllowNotification";

}

void PushManager::OnCreate() {
  PushService::didReceiveRemoteNotificationEvent.Add(this, &PushManager::DidReceiveRemoteNotification);
  PushService::didReceiveLocalNotificationEvent.Add(this, &PushManager::DidReceiveLocalNotification);
  IOrvantaSdk& sdk = OrvantaSdkBinding::Instance();
  sdk.OVEnableApplicationNotification();
  sdk.OrvantaSdkConfigure(AppsConfiguration::RES_SERVICE_ID, Service::PushServerApiKey());
  sdk.OVRichMediaStartSessionWithOptions(true, testMode, "", "landscape");
  // Must exist before StartSession, which otherwise only logs a warning.
  _strategy = &Owner().Add<PushController_Android>();
  Log::Write("PushManager::OnCreate ");
  StartSession();
  // The player is back in the game, so reminders from the last time are out of date.
  CancelScheduledTasks();
}

bool PushManager::AreAllowed() {
  return Settings::GetInt(kAllowed) != 0;
}
bool PushManager::HasChosen() {
  return Settings::Has(kAllowed);
}
void PushManager::ForbidNotifications() {
  // Doesn't end a running session. Reminders stop because WhenPaused checks the choice before it
  // creates new ones.
  Settings::SetInt(kAllowed, 0);
}

void PushManager::AllowNotifications() {
  // Keeps a second call from starting the session again.
  if (AreAllowed()) return;
  // Save first: StartSession reads this choice and would return without it.
  Settings::SetInt(kAllowed, 1);
  StartSession();
}

void PushManager::StartSession() {
  if (!_strategy) return Log::Warning("PushManager::StartSession. Create Strategy before start session");
  Log::Write(Format("PushManager::StartSession is Notification Allowed: {0}", AreAllowed() ? 1 : 0));
  if (!AreAllowed()) return;
  _strategy->Initialize();
  // An optional hook that runs after the strategy is ready but before the SDK's session starts.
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
  // The strategy is given local time. In a zone two hours ahead of UTC, 18:00 UTC becomes 20:00; a
  // time not marked as UTC is passed on unchanged.
  const DateTime local = fireDate.GetKind() == DateTime::Kind::Utc ? fireDate.ToLocal() : fireDate;
  if (_strategy) _strategy->CreateLocalPush(alertAction, alertBody, soundName, local);
}

void PushManager::PresentLocalNotificationNow(const std::string& alertAction, const std::string& alertBody,
                                              const std::string& soundName) {
  Log::Write("PushManager::PresentLocalNotificationNow False");
  if (_strategy) _strategy->PresentLocalNotificationNow(alertAction, alertBody, soundName);
}

void PushManager::DidReceiveRemoteNotification(const std::string& result) {
  Log::Write("PushManager::DidReceiveRemoteNotification " + result);
}
void PushManager::DidReceiveLocalNotification(const std::string& result) {
  Log::Write("PushManager::DidReceiveLocalNotification " + result);
}

// Cancels the old reminders both when the game goes to the background and when it returns.
void PushManager::WhenPaused(bool paused) {
  // Cancel before creating, or the new reminders would be removed as well. This also happens if
  // notifications are forbidden, to clear those scheduled while they were allowed.
  CancelScheduledTasks();
  if (paused && AreAllowed()) CreateSchedulePushes();
}
