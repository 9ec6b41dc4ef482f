/*
 * Schedules notifications and keeps their IDs as comma-separated text in the settings.
 * CreateLocalPush appends an ID, and CancelScheduledTasks goes through the list and then deletes
 * it, which also works for IDs saved by an earlier run.
 */
#include "game/framework/platform/push_controller.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/storage/settings.h"
#include "services/device/notifications.h"

namespace {

constexpr const char* kIds = "PushController_Android_NIDs";

// Reads the list from the settings each time, because another run may have changed it.
std::vector<std::string> StoredIds() {
  const std::string text = Settings::GetText(kIds);
  return text.empty() ? std::vector<std::string>() : Split(text, ",");
}

NotificationLook LookWith(const std::string& soundName) {
  NotificationLook look;
  look.sound = !soundName.empty();
  look.soundName = soundName;
  look.largeIcon = "notify_icon_big";
  return look;
}

}

void PushController_Android::CancelScheduledTasks() {
  for (const std::string& text : StoredIds()) {
    // Skips entries that aren't numbers, and 0, which is no notification's ID.
    if (const auto id = ToInt(text); id && *id != 0) Notifications::Cancel(*id);
  }
  Settings::Delete(kIds);
}

void PushController_Android::CreateLocalPush(const std::string& alertAction, const std::string& alertBody,
                                             const std::string& soundName, DateTime fireDate) {
  // The device wants a delay, not a date: at 10:00:00, a fireDate of 10:00:30 gives 30 seconds.
  const double delay = (fireDate - Clock::Shared().Local()).TotalSeconds();
  const int id = Notifications::Schedule(delay, alertAction, alertBody, LookWith(soundName));
  // 0 means that nothing was scheduled, so there is no ID to keep.
  if (id == 0) return;
  std::vector<std::string> ids = StoredIds();
  ids.push_back(std::to_string(id));
  Settings::SetText(kIds, Join(ids, ","));
}

void PushController_Android::PresentLocalNotificationNow(const std::string& alertAction,
                                                         const std::string& alertBody,
                                                         const std::string& soundName) {
  // The ID isn't saved, so CancelScheduledTasks leaves this notification alone.
  Notifications::Schedule(0, alertAction, alertBody, LookWith(soundName));
}
