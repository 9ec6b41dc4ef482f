#include "engine/base/log.h"

#include <dlfcn.h>
#include <execinfo.h>
#include <fcntl.h>
#include <unistd.h>

#include <ctime>
#include <thread>

#include "engine/base/clock.h"
#include "engine/base/names.h"
#include "engine/base/object.h"
#include "engine/ui/rich_text.h"

namespace Log {
namespace {

constexpr int kDeepestTrace = 64;
using Frames = std::vector<void*>;

struct Line {
  Kind kind = Kind::Plain;
  std::string text;
  Frames frames;
};

const std::thread::id kMainThread = std::this_thread::get_id();

std::shared_ptr<const Hook> hook;  // used only on the main thread, like insideHook
bool insideHook = false;
std::atomic<bool> hooked = false;
std::atomic<bool> tellsTimes = false;

std::mutex waitingMutex;
std::vector<Line> waiting;  // logged by other threads, not yet passed to the hook

Frames CurrentFrames() {
  Frames frames(kDeepestTrace);
  frames.resize(static_cast<std::size_t>(backtrace(frames.data(), kDeepestTrace)));
  return frames;
}

std::string TraceText(const Frames& frames) {
  std::string text;
  for (void* address : frames) {
    Dl_info place{};
    if (!dladdr(address, &place) || !place.dli_sname) continue;
    text += names::Readable(place.dli_sname) + "\n";
  }
  return text;
}

// Writes as much as fits without blocking. Other programs that share this output expect it to block, so this
// clears O_NONBLOCK again. Opening the output a second time would be simpler, but isn't permitted after `su`.
ssize_t WriteWithoutWaiting(std::string_view text) {
  const int flags = fcntl(STDERR_FILENO, F_GETFL);
  fcntl(STDERR_FILENO, F_SETFL, flags | O_NONBLOCK);
  const ssize_t written = write(STDERR_FILENO, text.data(), text.size());
  fcntl(STDERR_FILENO, F_SETFL, flags & ~O_NONBLOCK);
  return written;
}

// Writes a line, or drops it if the reader has paused the output, for example with Ctrl+S in a terminal: that
// mustn't stop the program. The next line that fits says how many are missing.
void WriteWhole(std::string text) {
  constexpr int kPatience = 200;  // ms to wait for the reader; no wait if lines are already missing
  static std::mutex mutex;
  static int missed = 0;  // lines
  const std::lock_guard lock(mutex);
  if (missed > 0) text.insert(0, "\n(" + std::to_string(missed) + " lines are missing here)\n");
  std::string_view rest = text;
  for (int patience = missed > 0 ? 0 : kPatience; !rest.empty();) {
    const ssize_t written = WriteWithoutWaiting(rest);
    if (written > 0) {
      rest.remove_prefix(static_cast<std::size_t>(written));
    } else if (errno == EAGAIN && patience-- > 0) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    } else {
      break;
    }
  }
  missed = rest.empty() ? 0 : missed + 1;
}

// "2024-05-01 14:30:05 +0200 ". Uses local time, as the system's own logs do.
std::string TimeOfLine() {
  const auto now = static_cast<std::time_t>(Clock::Shared().Utc().UnixSeconds());
  std::tm local{};
  localtime_r(&now, &local);
  std::array<char, 40> text{};
  return {text.data(), std::strftime(text.data(), text.size(), "%F %T %z ", &local)};
}

void WriteToStandardError(Kind kind, std::string_view text) {
  static constexpr std::array<std::string_view, 5> kPrefixes{
      "", "warning: ", "error: ", "exception: ", "assertion: "};
  std::string line = tellsTimes ? TimeOfLine() : "";
  line += kPrefixes[static_cast<std::size_t>(kind)];
  // Leaves out markup, which only the debug console can display.
  for (const TextRun& run : ReadRichText(text, {}, 0)) line += run.text;
  line.push_back('\n');
  WriteWhole(std::move(line));
}

void CallHook(Kind kind, const std::string& text, const StackTrace& stackTrace) {
  if (!hook || insideHook) return;
  insideHook = true;
  try {
    (*std::shared_ptr(hook))(kind, text, stackTrace);  // a copy, because the hook may replace itself
  } catch (const std::exception& problem) {
    WriteToStandardError(Kind::Exception, std::string("in the log hook: ") + problem.what());
  } catch (...) {
    WriteToStandardError(Kind::Exception, "in the log hook");
  }
  insideHook = false;
}

std::string DescribeCurrentException() {
  try {
    throw;
  } catch (const std::exception& problem) {
    return names::Readable(typeid(problem)) + ": " + problem.what();
  } catch (...) {
    return "an exception of unknown type";
  }
}

}

void Write(std::string_view text, Kind kind) {
  WriteToStandardError(kind, text);
  if (!hooked) return;
  if (std::this_thread::get_id() == kMainThread) {
    CallHook(kind, std::string(text), [] { return TraceText(CurrentFrames()); });
  } else {
    Line line{kind, std::string(text), CurrentFrames()};
    const std::lock_guard lock(waitingMutex);
    waiting.push_back(std::move(line));
  }
}
void Warning(std::string_view text) {
  Write(text, Kind::Warning);
}
void Error(std::string_view text) {
  Write(text, Kind::Error);
}

void TellTimes() {
  tellsTimes = true;
}

void CaughtException(const Object* where) {
  const std::string problem = DescribeCurrentException();
  Write(where ? where->Description() + ": " + problem : problem, Kind::Exception);
}

Hook SetHook(Hook newHook) {
  // A library may exit the program in the middle of a frame, for example when the display is lost.
  // Destructors may still log after that, but the hook can't run: the objects that it uses may already be
  // gone.
  [[maybe_unused]] static const int once = std::atexit([] { hooked = false; });
  Hook previous = hook ? *hook : Hook();
  hook = newHook ? std::make_shared<const Hook>(std::move(newHook)) : nullptr;
  hooked = hook != nullptr;
  return previous;
}

void DeliverFromOtherThreads() {
  std::vector<Line> lines;
  {
    const std::lock_guard lock(waitingMutex);
    lines.swap(waiting);
  }
  for (const Line& line : lines) CallHook(line.kind, line.text, [&line] { return TraceText(line.frames); });
}

}
