// The device's local notifications. They are saved, so that a later run can cancel them. Only those that
// become due while the game runs are shown.
#pragma once

#include "engine/base/json.h"
#include "engine/base/math.h"

struct NotificationLook {
  Color background = Color::Clear;
  bool sound = false, vibration = true, lights = true;
  std::string largeIcon, soundName, channel = "default";
};

namespace Notifications {

// Shows the notification after `delay` seconds; 0: now. Returns its id, which is never reused, or 0 if it was
// refused, for example because its time has passed.
int Schedule(double delay, const std::string& title, const std::string& text,
             const NotificationLook& look = {});
void Cancel(int id);  // unknown ids are ignored

struct Scheduled {
  int id = 0;
  DateTime at;  // UTC
  std::string title, text;
  FIELDS(Scheduled, id, at, title, text)
};
const std::vector<Scheduled>& Waiting();
// Sets the function that shows notifications. Without one, they are only logged. The program sets
// Device::NotifyOnDesktop.
void SetAnnouncer(std::function<void(const std::string& title, const std::string& text)> announcer);
void RefuseAll(bool refuse);  // for tests

}
