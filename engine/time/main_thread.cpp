#include "engine/time/main_thread.h"

#include <thread>

#include "engine/base/log.h"

namespace {

const std::thread::id mainThread = std::this_thread::get_id();

std::mutex lock;
std::vector<std::function<void()>> posted;

}

void MainThread::Post(std::function<void()> work) {
  const std::lock_guard guard(lock);
  posted.push_back(std::move(work));
}

bool MainThread::IsCurrent() {
  return std::this_thread::get_id() == mainThread;
}

void MainThread::RunPosted() {
  std::vector<std::function<void()>> due;
  {
    const std::lock_guard guard(lock);
    due.swap(posted);
  }
  for (const auto& work : due) Guarded(nullptr, work);
}
