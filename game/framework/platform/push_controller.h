// Schedules local notifications on the device. Saves their IDs, so that a later run can cancel them.
#pragma once

#include "engine/base/date_time.h"
#include "engine/scene/component.h"

class IPushController {
 public:
  virtual ~IPushController() = default;
  virtual void CancelScheduledTasks() = 0;
  virtual void Initialize() = 0;
  // alertAction is the title; fireDate is in local time.
  virtual void CreateLocalPush(const std::string& alertAction, const std::string& alertBody,
                               const std::string& soundName, DateTime fireDate) = 0;
  virtual void PresentLocalNotificationNow(const std::string& alertAction, const std::string& alertBody,
                                           const std::string& soundName) = 0;
};

class PushController_Android : public Component, public IPushController {
 public:
  void CancelScheduledTasks() override;
  void Initialize() override {}
  void CreateLocalPush(const std::string& alertAction, const std::string& alertBody,
                       const std::string& soundName, DateTime fireDate) override;
  void PresentLocalNotificationNow(const std::string& alertAction, const std::string& alertBody,
                                   const std::string& soundName) override;
};
