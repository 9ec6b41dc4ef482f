// The timers of all components. They run on scaled time, in the order they were started.
#pragma once

#include "engine/base/ref.h"

class Component;

class Timers {
 public:
  static void Start(Component& owner, std::string_view name, float first, float period,
                    std::function<void()> call);
  static void Stop(const Component& owner, std::string_view name);
  static bool Runs(const Component& owner, std::string_view name);
  static void RunDue();  // calls each timer once for every period that has passed

 private:
  struct Timer;
  static std::vector<std::unique_ptr<Timer>>& All();
  static Timer* Find(const Component& owner, std::string_view name);
};
