// Log lines. They go to standard error and to one hook, which the debug console sets.
#pragma once

class Object;

namespace Log {

enum class Kind { Plain, Warning, Error, Exception, Assertion };

void Write(std::string_view text, Kind kind = Kind::Plain);
void Warning(std::string_view text);
void Error(std::string_view text);

// From now on each line in standard error begins with its date, time and zone, for programs that
// nobody watches.
void TellTimes();

// Logs the exception that is being handled, with the class and name of the object whose code it left.
void CaughtException(const Object* where);

// Gets every line on the main thread; the stack trace is made only when asked for. A line logged inside the
// hook goes to standard error alone.
using StackTrace = std::function<std::string()>;
using Hook = std::function<void(Kind kind, const std::string& text, const StackTrace& stackTrace)>;
Hook SetHook(Hook hook);  // gives the one before, to which the new one may pass the lines on

// Hands the lines that other threads have logged to the hook. The frame calls it.
void DeliverFromOtherThreads();

}

// Runs one piece of the game's code. An exception ends this piece alone and is logged.
template <class F>
void Guarded(const Object* where, F&& run) {
  try {
    run();
  } catch (...) {
    Log::CaughtException(where);
  }
}
