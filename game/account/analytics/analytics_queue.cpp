/*
 * Keeps events in a list and sends them from a single routine that ends when the list is empty.
 * AddEvent starts it if none is running, and an event leaves the list only after the service has
 * accepted it. Unsent events are saved when the game pauses and loaded again by the next run.
 */
#include "game/account/analytics/analytics_queue.h"

#include "engine/storage/settings.h"
#include "game/framework/platform/check_internet.h"

namespace {

constexpr const char* kStoredEvents = "NorvelAnalyticsEvents";
constexpr float kBackOffSeconds = 3600;

}

void NorvelAnalyticsEventManager::OnCreate() {
  // Restored events wait here until the next AddEvent starts the routine.
  if (!Settings::Has(kStoredEvents)) return;
  events = ReadJson<std::vector<NorvelAnalyticsEventData>>(Settings::GetText(kStoredEvents), kStoredEvents)
               .value_or(std::vector<NorvelAnalyticsEventData>());
  // Removed even if the text couldn't be read, so a damaged list isn't tried again.
  Settings::Delete(kStoredEvents);
}

void NorvelAnalyticsEventManager::WhenPaused(bool paused) {
  if (paused && !events.empty()) Settings::SetText(kStoredEvents, JsonText(events));
}

void NorvelAnalyticsEventManager::AddEvent(const std::string& name,
                                           std::optional<OrderedMap<std::string, std::string>> parameters) {
  events.push_back({name, std::move(parameters)});
  // Only the caller that changes the flag from false starts a routine, so two never send the same
  // event.
  if (std::exchange(isSending, true)) return;
  StartRoutine(SendEvents());
}

Routine NorvelAnalyticsEventManager::SendEvents() {
  while (!events.empty()) {
    co_await Until([] { return CheckInternetService::Instance()->IsInternetAvailable(); });
    // If the last attempt was at 10.00 s and it is now 10.05 s, 0.15 s remain.
    const auto wait = static_cast<float>(timeLastSend + DefaultWaitTime - Time::RealNow());
    if (wait > 0) co_await RealSeconds(wait);
    // Set before sending, so that failed attempts are spaced out as well.
    timeLastSend = Time::RealNow();
    const NorvelAnalyticsEventData event = events.front();
    const AnalyticsResult result = SendEvent(event);
    if (result == AnalyticsResult::Success) {
      events.erase(events.begin());
      continue;
    }
    Log::Warning("Send Event " + event.Name + " " + std::string(EnumName(result)));
    // The event stays first in the list and is tried again after the pause.
    if (result == AnalyticsResult::TooManyRequests) co_await RealSeconds(kBackOffSeconds);
  }
  isSending = false;
  // Everything has been sent, so a copy saved during a pause must go, or the next run would send
  // it again.
  if (Settings::Has(kStoredEvents)) Settings::Delete(kStoredEvents);
}

AnalyticsResult NorvelAnalyticsEventManager::SendEvent(const NorvelAnalyticsEventData& event) const {
  return event.Parameters ? Analytics::SendEvent(event.Name, *event.Parameters)
                          : Analytics::SendEvent(event.Name);
}
