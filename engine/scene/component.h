// What gives scene objects their behaviour. Its hooks run as the object wakes, lives and ends.
#pragma once

#include "engine/base/ref.h"
#include "engine/time/routine.h"

class Collider;
class SceneObject;
struct Contact;

class Component : public Object {
 public:
  ~Component() override;

  SceneObject& Owner() const { return *owner_; }  // known from the constructor on
  bool Enabled() const { return enabled_; }       // its own switch
  void SetEnabled(bool enabled);
  bool ActiveAndEnabled() const;  // with its object active in the hierarchy
  bool Created() const { return created_; }
  bool Started() const { return started_; }
  std::uint64_t Awakening() const { return awake_ ? turn_ : 0; }  // another number each time that it wakes
  std::string Description() const override;

  // The first component of this class on the same object, or none.
  template <class T>
  T* Get() const;

  // A routine runs at once up to its first wait. It ends with its object's deactivation or its owner's end,
  // not with the component's own switch. On an inactive object it is refused with a warning.
  RoutineHandle StartRoutine(Routine routine);
  void StopRoutine(RoutineHandle& routine);  // clears the handle
  void StopRoutines();

  // Calls the method on scaled time, first after `first` seconds and then in each period; a period of 0 means
  // once. Starting a running name restarts it. Timers go on while the object is hidden and end with the
  // component.
  template <class T>
  void StartTimer(std::string_view name, float first, float period, void (T::*method)()) {
    StartTimerCall(name, first, period, [self = static_cast<T*>(this), method] { (self->*method)(); });
  }
  void StopTimer(std::string_view name);
  bool TimerRuns(std::string_view name) const;

 protected:
  Component();

  virtual void WhenCreated() {}  // once, at the first activation in the hierarchy
  virtual void WhenEnabled() {}
  virtual void WhenStarted() {}  // before its first frame
  virtual void EachPhysicsStep() {}
  virtual void EachFrame() {}
  virtual void AfterFrame() {}  // after every EachFrame and the animation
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
  friend class Collider;  // tells of triggers and touches
  template <class T>
  friend struct FrameHooksOf;

  void StartTimerCall(std::string_view name, float first, float period, std::function<void()> call);

  SceneObject* owner_;
  std::uint64_t turn_ = 0;  // its place in the order of enabling
  std::uint8_t frameHooks_ = 0;
  bool enabled_ = true, created_ = false, awake_ = false, started_ = false;
  bool creating_ = false;   // its WhenCreated is at work
  bool destroyed_ = false;  // Destroy was called for it
  bool leaving_ = false;    // its end has begun
  bool ended_ = false;      // its WhenDestroyed has run
};

// Which of the three per-frame hooks a class has. A hook counts as absent only where it is provably the
// base's own, so private overrides run too.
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
