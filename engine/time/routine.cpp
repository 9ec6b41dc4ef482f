/*
 * Start runs a new routine up to its first wait; RunFrame and RunFrameEnd resume it when that wait
 * is ready. Routines that wait for each other form a chain through inner and outer, and only the
 * innermost one is resumed. A routine that ends is first marked, and its record stays in the list
 * until RunFrame erases it.
 */
#include "engine/time/routine.h"

#include "engine/base/log.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "engine/time/routine_runner.h"
#include "engine/time/time.h"

Seconds::Seconds(float seconds) : until(Time::Now() + seconds) {}
bool Seconds::Ready() {
  return Time::Reached(until);
}

RealSeconds::RealSeconds(float seconds) : until(Time::RealNow() + seconds) {}
bool RealSeconds::Ready() {
  return Time::RealReached(until);
}

RoutineHandle::operator bool() const {
  return RoutineRunner::Runs(*this);
}

// Held by pointer, so that references to it survive when a running routine starts another and the
// list grows.
struct RoutineRunner::Running {
  std::uint64_t id;
  Ref<Component> owner;
  Routine routine;
  Routine::Coroutine current;  // the innermost one, which is waiting
  int waitsSinceFrame = 0;
  bool stepping = false;  // its coroutine is running and mustn't be freed
  bool ended = false;
};

std::vector<std::unique_ptr<RoutineRunner::Running>>& RoutineRunner::All() {
  static auto& routines = *new std::vector<std::unique_ptr<Running>>;  // sorted by id
  return routines;
}

RoutineRunner::Running* RoutineRunner::Find(const RoutineHandle& handle) {
  const auto& all = All();
  // Ids only grow and new records go to the end, so the list stays sorted for this search.
  const auto place = std::lower_bound(all.begin(), all.end(), handle.id_,
                                      [](const auto& running, std::uint64_t id) { return running->id < id; });
  return place != all.end() && (*place)->id == handle.id_ && !(*place)->ended ? place->get() : nullptr;
}

bool RoutineRunner::Runs(const RoutineHandle& handle) {
  return Find(handle) != nullptr;
}

RoutineHandle RoutineRunner::Start(Component& owner, Routine routine) {
  static std::uint64_t lastId = 0;
  RoutineHandle handle;
  if (!routine.coroutine_) return handle;
  handle.id_ = ++lastId;
  // Copied first, because the routine is moved away in the next statement.
  const auto coroutine = routine.coroutine_;
  Running& running = *All().emplace_back(
      std::make_unique<Running>(Running{handle.id_, &owner, std::move(routine), coroutine}));
  Step(running);
  // The routine may already have ended in Step. The handle is then empty when tested.
  return handle;
}

// Runs until the routine waits for a Wait or ends. If A awaits B and B awaits Seconds, the first
// pass resumes A and moves on to B, and the second resumes B and leaves the loop.
void RoutineRunner::Step(Running& running) {
  running.stepping = true;
  while (!running.ended) {
    Routine::promise_type& promise = running.current.promise();
    // Both pointers lead into the coroutine's frame, to objects that are gone once it continues.
    promise.wait = nullptr;
    promise.inner = nullptr;
    running.current.resume();
    if (running.current.done()) {
      EndFinished(running);
    } else if (promise.inner) {
      running.current = promise.inner->coroutine_;  // runs immediately, up to its own first wait
    } else {
      break;
    }
  }
  running.stepping = false;
  running.waitsSinceFrame = Time::FrameCount();
  // A stop during the step only set the mark. The coroutine can be freed now that it isn't
  // running.
  if (running.ended) End(running);
}

// Continues the routine that was waiting for the finished one. If there is none, everything is done.
void RoutineRunner::EndFinished(Running& running) {
  const Routine::promise_type& finished = running.current.promise();
  if (finished.outer) {
    // The loop in Step resumes the outer routine at once, and its await_resume rethrows a failure
    // of the inner one.
    running.current = finished.outer;
    return;
  }
  running.ended = true;
  if (finished.failure) Guarded(running.owner.Get(), [&] { std::rethrow_exception(finished.failure); });
}

bool RoutineRunner::IsReady(const Running& running, bool atFrameEnd) {
  Wait* wait = running.current.promise().wait;
  // Each wait is tested in only one of the two passes. A routine without a wait belongs to the
  // normal one.
  if ((wait && wait->AtFrameEnd()) != atFrameEnd) return false;
  // A wait that began in frame 10 is first tested in frame 11. Waits for the frame's end are
  // exempt, so they can be ready in frame 10 itself.
  if (!atFrameEnd && Time::FrameCount() <= running.waitsSinceFrame) return false;
  return !wait || wait->Ready();
}

void RoutineRunner::StepIfReady(Running& running, bool atFrameEnd) {
  if (running.ended || running.stepping) return;
  StopWhereObjectEnded(running);
  if (running.ended) return;
  // If Ready() throws, failed stays true and the routine ends.
  bool ready = false, failed = true;
  running.stepping = true;  // Ready() may stop its own routine
  Guarded(running.owner.Get(), [&] {
    ready = IsReady(running, atFrameEnd);
    failed = false;
  });
  running.stepping = false;
  if (failed || running.ended) {
    // Also needed if Ready() stopped the routine: End couldn't free it while stepping was set.
    End(running);
  } else if (ready) {
    Step(running);
  }
}

// A routine stops when the object whose method it runs is destroyed. If another routine was waiting for it,
// that one continues.
void RoutineRunner::StopWhereObjectEnded(Running& running) {
  // Searches from the outermost routine inwards. The first one whose object is gone is dropped
  // with everything inside it.
  Routine::Coroutine coroutine = running.routine.coroutine_;
  while (coroutine) {
    const Routine::promise_type& promise = coroutine.promise();
    if (promise.hasObject && !promise.object) break;
    coroutine = promise.inner ? promise.inner->coroutine_ : Routine::Coroutine();
  }
  if (!coroutine) return;
  running.current = coroutine.promise().outer;
  // Otherwise the outer routine's inner pointer is cleared and the dropped routine freed. The
  // outer one now has no wait, so it can continue in the next normal pass.
  if (!running.current) return End(running);
  *std::exchange(running.current.promise().inner, nullptr) = Routine();
}

void RoutineRunner::RunFrame() {
  auto& all = All();
  // Routines that start during this pass go to the end of the list and aren't tested until a later
  // one.
  const std::size_t count = all.size();
  for (std::size_t i = 0; i < count; ++i) StepIfReady(*all[i], false);
  std::erase_if(all, [](const auto& running) { return running->ended; });
}
void RoutineRunner::RunFrameEnd() {
  auto& all = All();
  const std::size_t count = all.size();
  for (std::size_t i = 0; i < count; ++i) StepIfReady(*all[i], true);
}

void RoutineRunner::End(Running& running) {
  running.ended = true;
  // The assignment swaps the coroutine into a temporary, whose destructor frees it along with the
  // routines nested in its frame.
  if (!running.stepping) running.routine = Routine();
}

void RoutineRunner::Stop(const RoutineHandle& handle) {
  if (Running* running = Find(handle)) End(*running);
}
void RoutineRunner::StopAllOf(const Component& owner) {
  // Uses an index because freeing a coroutine destroys its local variables, which may run code
  // that starts routines.
  for (std::size_t i = 0; i < All().size(); ++i) {
    if (All()[i]->owner.Get() == &owner) End(*All()[i]);
  }
}
void RoutineRunner::StopHiddenBelow(const SceneObject& top) {
  for (std::size_t i = 0; i < All().size(); ++i) {
    const Component* owner = All()[i]->owner.Get();
    if (owner && !owner->Owner().Active() && owner->Owner().IsBelow(top)) End(*All()[i]);
  }
}
void RoutineRunner::StopOrphans() {
  for (std::size_t i = 0; i < All().size(); ++i) {
    if (!All()[i]->owner) End(*All()[i]);
    // The owner may still exist while the object of a nested routine is gone.
    if (!All()[i]->ended) StopWhereObjectEnded(*All()[i]);
  }
}
