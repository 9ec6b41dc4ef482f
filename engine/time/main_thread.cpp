/*
 * Collects work from any thread in a locked queue, which RunPosted empties and runs on its own
 * thread.
 */
#include "engine/time/main_thread.h"

#include "engine/base/log.h"

namespace {

struct Queue {
  std::mutex mutex;
  std::vector<std::function<void()>> posted;
};

// Never destroyed: detached threads may still post something while the program ends.
Queue& Shared() {
  static Queue& queue = *new Queue;
  return queue;
}

}

void MainThread::Post(std::function<void()> work) {
  const std::lock_guard lock(Shared().mutex);
  Shared().posted.push_back(std::move(work));
}

void MainThread::RunPosted() {
  std::vector<std::function<void()>> due;
  {
    const std::lock_guard lock(Shared().mutex);
    // The lock is released before the work runs, so work may call Post itself. What it posts waits
    // for the next call.
    due.swap(Shared().posted);
  }
  for (const auto& work : due) Guarded(nullptr, work);
}
