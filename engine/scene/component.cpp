/*
 * Passes a component's requests on: a changed enabled state to Life, routines to RoutineRunner,
 * and timers to Timers, which get the component along with the timer's name.
 */
#include "engine/scene/component.h"

#include "engine/base/log.h"
#include "engine/scene/life.h"
#include "engine/time/routine_runner.h"
#include "engine/time/timers.h"

// The owner comes from SceneObject rather than from a parameter, so the constructors of derived
// classes don't have to pass it on.
Component::Component() : owner_(SceneObject::UnderConstruction()) {
  if (!owner_) throw std::logic_error("components are made by SceneObject::Add alone");
}
Component::~Component() = default;

std::string Component::Description() const {
  return TypeName() + " on \"" + owner_->name + "\"";
}

void Component::SetEnabled(bool enabled) {
  // Setting the same value again does nothing, so the hooks don't run twice.
  if (std::exchange(enabled_, enabled) != enabled) Life::Refresh(*this);
}
bool Component::ActiveAndEnabled() const {
  return enabled_ && owner_->Active();
}

RoutineHandle Component::StartRoutine(Routine routine) {
  if (owner_->Active() && !leaving_) return RoutineRunner::Start(*this, std::move(routine));
  Log::Warning(Description() + ": a routine can't start on an inactive object");
  return {};
}
void Component::StopRoutine(RoutineHandle& routine) {
  RoutineRunner::Stop(std::exchange(routine, {}));
}
void Component::StopRoutines() {
  RoutineRunner::StopAllOf(*this);
}

void Component::StartTimerCall(std::string_view name, float first, float period, std::function<void()> call) {
  Timers::Start(*this, name, first, period, std::move(call));
}
void Component::StopTimer(std::string_view name) {
  Timers::Stop(*this, name);
}
bool Component::TimerRuns(std::string_view name) const {
  return Timers::Runs(*this, name);
}
