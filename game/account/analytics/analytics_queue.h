// Sends events to the analytics service one by one, in order, whenever the internet can be reached.
#pragma once

#include "engine/base/json.h"
#include "game/framework/core/singletons.h"
#include "services/analytics/analytics.h"

struct NorvelAnalyticsEventData {
  std::string Name;
  std::optional<OrderedMap<std::string, std::string>> Parameters;
  FIELDS(NorvelAnalyticsEventData, Name, Parameters)
};

class NorvelAnalyticsEventManager : public DontDestroyMonoSingleton<NorvelAnalyticsEventManager> {
 public:
  float DefaultWaitTime = 0.2f;  // seconds between two events

  void AddEvent(const std::string& name, std::optional<OrderedMap<std::string, std::string>> parameters = {});
  bool IsSend() const { return true; }

 protected:
  void OnCreate() override;               // restores the unsent events of an earlier run
  void WhenPaused(bool paused) override;  // saves unsent events, because the process may be killed

 private:
  Routine SendEvents();
  AnalyticsResult SendEvent(const NorvelAnalyticsEventData& event) const;

  bool isSending = false;
  double timeLastSend = 0;
  std::vector<NorvelAnalyticsEventData> events;  // the oldest first
};
