// Gives a scene object its behaviour. Override the hooks you need.
#pragma once

#include "engine/base/ref.h"
#include "engine/time/routine.h"

class Collider;
class SceneObject;
struct Contact;

class Component : public Object {
 public:
  ~Component() override;

  SceneObject& Owner() const { return *owner_; }  // available in the constructor, too
  bool Enabled() const { return enabled_; }       // regardless of its object
  void SetEnabled(bool enabled);
  bool ActiveAndEnabled() const;  // enabled, on an active object
  bool Created() const { return created_; }
  bool Started() const { return started_; }
  std::uint64_t Awakening() const { return awake_ ? turn_ : 0; }  // a new number each time it is enabled
  std::string Description() const override;

  // The first component of this class on the same object, or null.
  template <class T>
  T* Get() const;

  // Runs the routine immediately up to its first wait. It stops when its object is deactivated or its owner
  // destroyed, but not when the component is disabled. Fails with a warning on an inactive object.
  RoutineHandle StartRoutine(Routine routine);
  void StopRoutine(RoutineHandle& routine);  // clears the handle
  void StopRoutines();

  // Calls the method after `first` seconds of scaled time, then once every `period`, or only once if that is
  // 0. Starting a running timer again restarts it. Timers keep running while the object is inactive, and end
  // when the component is destroyed.
  template <class T>
  void StartTimer(std::string_view name, float first, float period, void (T::*method)()) {
    StartTimerCall(name, first, period, [self = static_cast<T*>(this), method] { (self->*method)(); });
  }
  void StopTimer(std::string_view name);
  bool TimerRuns(std::string_view name) const;

 protected:
  Component();

  virtual void WhenCreated() {}  // once, when its object first becomes active
  virtual void WhenEnabled() {}
  virtual void WhenStarted() {}  // before its first frame
  virtual void EachPhysicsStep() {}
  virtual void EachFrame() {}
  virtual void AfterFrame() {}  // after all EachFrame hooks and the animation
  virtual void WhenDisabled() {}
  virtual void WhenDestroyed() {}
  virtual void WhenPaused(bool paused) { (void)paused; }
  virtual void WhenQuitting() {}
  virtual void WhenTriggerEntered(Collider& other) { (void)other; }
  virtual void WhenTriggerLeft(Collider& other) { (void)other; }
  virtual void WhenTouched(const Contact& contact) { (void)contact; }

 private:
  friend class SceneObject;
  friend class Life;      // runs the hooks (scene/life.h)
  friend class Collider;  // reports triggers and contacts
  template <class T>
  friend struct FrameHooksOf;

  void StartTimerCall(std::string_view name, float first, float period, std::function<void()> call);

  SceneObject* owner_;
  std::uint64_t turn_ = 0;  // its position in the order of enabling
  std::uint8_t frameHooks_ = 0;
  bool enabled_ = true, created_ = false, awake_ = false, started_ = false;
  bool creating_ = false;   // WhenCreated is running
  bool destroyed_ = false;  // Destroy was called
  bool leaving_ = false;    // destruction has begun
  bool ended_ = false;      // WhenDestroyed has run
};

// Finds out which of the three per-frame hooks a class overrides. Only hooks that are certainly the base's
// own are left out, so private overrides run, too.
enum FrameHook : std::uint8_t { kEachPhysicsStep = 1, kEachFrame = 2, kAfterFrame = 4 };

template <class T>
struct FrameHooksOf {
  struct Probe : T {
    template <class P>
    static consteval std::uint8_t Find() {
      std::uint8_t hooks = kEachPhysicsStep | kEachFrame | kAfterFrame;
      if constexpr (requires {
                      { &P::EachPhysicsStep } -> std::same_as<void (Component::*)()>;
                    })
        hooks &= ~kEachPhysicsStep;
      if constexpr (requires {
                      { &P::EachFrame } -> std::same_as<void (Component::*)()>;
                    })
        hooks &= ~kEachFrame;
      if constexpr (requires {
                      { &P::AfterFrame } -> std::same_as<void (Component::*)()>;
                    })
        hooks &= ~kAfterFrame;
      return hooks;
    }
  };
  static constexpr std::uint8_t value = Probe::template Find<Probe>();
};
template <class T>
  requires std::is_final_v<T>
struct FrameHooksOf<T> {
  static constexpr std::uint8_t value = kEachPhysicsStep | kEachFrame | kAfterFrame;
};
