#include "engine/time/timers.h"

#include "engine/base/log.h"
#include "engine/scene/component.h"
#include "engine/time/time.h"

struct Timers::Timer {
  Ref<Component> owner;
  std::string name;
  double due;
  float period;  // 0: runs only once
  std::function<void()> call;
  bool stopped = false;  // freed at the end of RunDue, because the timer's own call may have stopped it

  void RunDuePeriods() {
    while (!stopped && owner && Time::Reached(due)) {
      due += period;
      stopped = period <= 0;
      Guarded(owner.Get(), call);
    }
  }
};

std::vector<std::unique_ptr<Timers::Timer>>& Timers::All() {
  // Never destroyed, because static objects may still use it.
  static auto& timers = *new std::vector<std::unique_ptr<Timer>>;
  return timers;
}

Timers::Timer* Timers::Find(const Component& owner, std::string_view name) {
  for (const auto& timer : All()) {
    if (!timer->stopped && timer->owner.Get() == &owner && timer->name == name) return timer.get();
  }
  return nullptr;
}

void Timers::Start(Component& owner, std::string_view name, float first, float period,
                   std::function<void()> call) {
  Stop(owner, name);
  All().push_back(std::make_unique<Timer>(
      Timer{&owner, std::string(name), Time::Now() + std::max(first, 0.0f), period, std::move(call)}));
}

void Timers::Stop(const Component& owner, std::string_view name) {
  if (Timer* timer = Find(owner, name)) timer->stopped = true;
}

bool Timers::Runs(const Component& owner, std::string_view name) {
  return Find(owner, name) != nullptr;
}

void Timers::RunDue() {
  if (Time::FrameTime() == 0) return;  // the game's time is stopped
  auto& timers = All();
  const std::size_t count = timers.size();  // timers started during the loop wait for the next frame
  for (std::size_t i = 0; i < count; ++i) timers[i]->RunDuePeriods();
  std::erase_if(timers, [](const auto& timer) { return timer->stopped || !timer->owner; });
}
