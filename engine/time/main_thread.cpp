#include "engine/time/main_thread.h"

#include "engine/base/log.h"

namespace {

std::mutex postedMutex;
std::vector<std::function<void()>> posted;

}

void MainThread::Post(std::function<void()> work) {
  const std::lock_guard lock(postedMutex);
  posted.push_back(std::move(work));
}

void MainThread::RunPosted() {
  std::vector<std::function<void()>> due;
  {
    const std::lock_guard lock(postedMutex);
    due.swap(posted);
  }
  for (const auto& work : due) Guarded(nullptr, work);
}
