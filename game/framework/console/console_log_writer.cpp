/*
 * Queues lines from the game and lets a background thread append them in small batches to a log
 * file named after the local time. Start opens the file before the thread runs, and Stop ends the
 * thread before it closes the file. The mutex guards the queue, the file and the line counter,
 * which both sides use.
 */
#include "game/framework/console/console_log_writer.h"

#include <pthread.h>
#include <sched.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/storage/files.h"

namespace {

// Ten lines each 150 ms make about 66 a second at most; a faster stream waits in lines_.
constexpr std::size_t kLinesAtOnce = 10;
constexpr std::chrono::milliseconds kPause{150};

}

void ConsoleLogWriter::Start() {
  if (IsWriting()) return;
  CreateNewLogFile();
  stopping_ = false;
  thread_ = std::thread([this] { Run(); });
  pthread_setname_np(thread_.native_handle(), "LogThread");
  const sched_param lowest{};
  pthread_setschedparam(thread_.native_handle(), SCHED_IDLE, &lowest);
}

void ConsoleLogWriter::Stop() {
  if (!IsWriting()) return;
  {
    const std::lock_guard lock(mutex_);
    stopping_ = true;
  }
  wake_.notify_one();
  thread_.join();
  file_.close();
  lines_.clear();
}

void ConsoleLogWriter::Add(std::string line) {
  const std::lock_guard lock(mutex_);
  lines_.push_back(std::move(line));
}

void ConsoleLogWriter::SwitchFileWhenFull() {
  if (!IsWriting()) return;
  {
    const std::lock_guard lock(mutex_);
    if (written_ < maxLinesForAsyncRecord) return;
  }
  CreateNewLogFile();
}

void ConsoleLogWriter::CreateNewLogFile() {
  const auto folder = Files::PlayerFolder() / "Log";
  Files::MakeFolder(folder);
  std::unique_lock lock(mutex_);
  written_ = 0;
  file_.close();
  file_.clear();
  // Two files begun within one second share a name, so appending keeps the earlier lines.
  file_.open(folder / (Clock::Shared().Local().ToText("yyyy-MM-dd-HH-mm-ss") + ".log"),
             std::ios::app | std::ios::binary);
  const bool isOpen = file_.is_open();
  lock.unlock();  // the warning is added to this log, which needs the lock
  if (!isOpen) Log::Warning("CreateNewLogFile exception:the file can't be opened");
}

void ConsoleLogWriter::Run() {
  while (WriteBatch()) {
  }
}

bool ConsoleLogWriter::WriteBatch() {
  std::unique_lock lock(mutex_);
  std::string batch;
  for (std::size_t i = 0; i < kLinesAtOnce && !lines_.empty(); ++i) {
    batch += lines_.front() + "\n";
    lines_.pop_front();
    ++written_;
  }
  if (!batch.empty()) file_ << batch << std::flush;
  // The wait frees the mutex for Add and returns true once stopping_ is set, which ends Run.
  return !wake_.wait_for(lock, kPause, [this] { return stopping_; });
}
