// The device's local notifications. They are kept in a file, so that they can be cancelled in a later run;
// the player reads those that come due while the game runs.
#pragma once

#include "engine/base/json.h"
#include "engine/base/math.h"

struct NotificationLook {
  Color background = Color::Clear;
  bool sound = false, vibration = true, lights = true;
  std::string largeIcon, soundName, channel = "default";
};

namespace Notifications {

// After so many seconds, 0: now. Gives its id, which is never used again, or 0 when it was refused: a moment
// that has passed is nothing to announce.
int Schedule(double delay, const std::string& title, const std::string& text,
             const NotificationLook& look = {});
void Cancel(int id);  // an unknown one is no error

struct Scheduled {
  int id = 0;
  DateTime at;  // UTC
  std::string title, text;
  FIELDS(Scheduled, id, at, title, text)
};
const std::vector<Scheduled>& Waiting();
// Who shows them. None at first: they are only logged. The program hands in Device::NotifyOnDesktop.
void SetAnnouncer(std::function<void(const std::string& title, const std::string& text)> announcer);
void RefuseAll(bool refuse);  // for tests

}
