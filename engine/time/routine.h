// Routines: coroutines that belong to a component and can wait for frames, seconds or conditions.
//
//   Routine Door::Open(std::string sound) {   // arguments by value
//     co_await Seconds(0.5f);
//     co_await Until([&] { return progress >= 1; });
//   }
//   StartRoutine(Open("creak"));
//
// The compiler frees a temporary of aggregate type inside a co_await expression twice. Store braced records,
// and lambdas that capture strings by value, in a variable on the line before.
#pragma once

#include "engine/base/ref.h"

class Routine;

// Refers to a running routine. Empty once that has ended.
class RoutineHandle {
 public:
  explicit operator bool() const;
  bool operator==(const RoutineHandle&) const = default;

 private:
  friend class RoutineRunner;
  std::uint64_t id_ = 0;
};

// Something that a routine can wait for. Ready() is called once per frame, starting with the next one.
class Wait {
 public:
  virtual ~Wait() = default;
  virtual bool Ready() = 0;
  virtual bool AtFrameEnd() const { return false; }  // true: Ready() is called after drawing
};

class Routine {
 public:
  struct promise_type;
  using Coroutine = std::coroutine_handle<promise_type>;

  Routine() = default;
  explicit Routine(Coroutine coroutine) : coroutine_(coroutine) {}
  Routine(Routine&& other) noexcept : coroutine_(std::exchange(other.coroutine_, {})) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(coroutine_, other.coroutine_);
    return *this;
  }
  ~Routine() {
    if (coroutine_) coroutine_.destroy();
  }

 private:
  friend class RoutineRunner;
  friend class RoutineAwaiter;
  Coroutine coroutine_;
};

// co_await accepts any class derived from Wait, or another routine. That one runs inside the waiting routine,
// which also receives its exceptions.
template <class W>
class WaitAwaiter {
 public:
  explicit WaitAwaiter(W wait) : wait_(std::move(wait)) {}
  bool await_ready() const noexcept { return false; }
  void await_suspend(Routine::Coroutine waiting) noexcept;
  void await_resume() const noexcept {}

 private:
  W wait_;
};
class RoutineAwaiter {
 public:
  explicit RoutineAwaiter(Routine inner) : inner_(std::move(inner)) {}
  bool await_ready() const noexcept { return !inner_.coroutine_; }
  void await_suspend(Routine::Coroutine waiting) noexcept;
  void await_resume() const;

 private:
  Routine inner_;
};

struct Routine::promise_type {
  promise_type() = default;
  // The object whose method this coroutine is. The routine stops when that object is destroyed.
  template <class Self, class... Args>
    requires std::derived_from<std::remove_cvref_t<Self>, Object>
  explicit promise_type(Self& self, const Args&...)
      : object(const_cast<std::remove_cvref_t<Self>*>(&self)), hasObject(true) {}

  Routine get_return_object() { return Routine(Coroutine::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { failure = std::current_exception(); }

  template <class W>
    requires std::derived_from<W, Wait>
  WaitAwaiter<W> await_transform(W wait) {
    return WaitAwaiter<W>(std::move(wait));
  }
  RoutineAwaiter await_transform(Routine inner) { return RoutineAwaiter(std::move(inner)); }

  Ref<Object> object;
  bool hasObject = false;
  Wait* wait = nullptr;      // what it is waiting for; stored in the coroutine's frame
  Routine* inner = nullptr;  // the routine that it is waiting for; also stored there
  Coroutine outer;           // the routine that is waiting for this one
  std::exception_ptr failure;
};

template <class W>
void WaitAwaiter<W>::await_suspend(Routine::Coroutine waiting) noexcept {
  waiting.promise().wait = &wait_;
}
inline void RoutineAwaiter::await_suspend(Routine::Coroutine waiting) noexcept {
  waiting.promise().inner = &inner_;
  inner_.coroutine_.promise().outer = waiting;
}
inline void RoutineAwaiter::await_resume() const {
  if (inner_.coroutine_ && inner_.coroutine_.promise().failure)
    std::rethrow_exception(inner_.coroutine_.promise().failure);
}

struct NextFrame : Wait {
  bool Ready() override { return true; }
};
// In scaled time. 0 waits for the next frame.
struct Seconds : Wait {
  explicit Seconds(float seconds);
  bool Ready() override;
  double until;
};
struct RealSeconds : Wait {
  explicit RealSeconds(float seconds);
  bool Ready() override;
  double until;
};
// Calls the test once per frame, starting with the next one. The test mustn't own anything: capture by
// reference, or store it in a variable first.
template <class Test>
struct UntilWait : Wait {
  explicit UntilWait(Test test) : test(std::move(test)) {}
  bool Ready() override { return test(); }
  Test test;
};
template <class Test>
auto Until(Test&& test) {
  static_assert(std::is_lvalue_reference_v<Test> || std::is_trivially_destructible_v<Test>,
                "Name this lambda on the line before: the compiler would free its captures twice.");
  return UntilWait<std::decay_t<Test>>(std::forward<Test>(test));
}
// Waits until the frame has been drawn.
struct FrameEnd : Wait {
  bool Ready() override { return true; }
  bool AtFrameEnd() const override { return true; }
};
