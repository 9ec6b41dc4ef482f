// Schedules reminders when the game goes to the background: general ones, and one for each thing that will be
// ready later.
#pragma once

#include "game/framework/core/singletons.h"
#include "game/framework/platform/push_controller.h"

struct PlayerSettingsData;

class PushManager : public DontDestroyMonoSingleton<PushManager> {
 public:
  std::function<void()> createShedulesPushNotificationsCallback, customRegisterForPushNotifications;
  bool testMode = false;

  // The player's choice, saved only on this device.
  static bool AreAllowed();
  static bool HasChosen();
  void AllowNotifications();
  static void ForbidNotifications();

  void CancelScheduledTasks();
  void CreateLocalPush(const std::string& alertAction, const std::string& alertBody,
                       const std::string& soundName, DateTime fireDate);
  void PresentLocalNotificationNow(const std::string& alertAction, const std::string& alertBody,
                                   const std::string& soundName);

 protected:
  void OnCreate() override;
  void WhenPaused(bool paused) override;

 private:
  void StartSession();
  void DidReceiveRemoteNotification(const std::string& result);
  void DidReceiveLocalNotification(const std::string& result);
  void CreateSchedulePushes();
  void PlanningPushesWorker();
  void ScheduleRandomBodyPush(int days);
  void RemindOfEvents(const PlayerSettingsData& settings);
  void RemindOfUpgrades(const PlayerSettingsData& settings);
  void Remind(const char* textKey, TimeSpan remaining);  // remaining: the time from now

  Ref<PushController_Android> _strategy;
};
