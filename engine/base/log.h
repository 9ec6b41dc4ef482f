// Writes log lines to standard error, and to a hook that the debug console sets.
#pragma once

class Object;

namespace Log {

enum class Kind { Plain, Warning, Error, Exception, Assertion };

void Write(std::string_view text, Kind kind = Kind::Plain);
void Warning(std::string_view text);
void Error(std::string_view text);

// From now on, starts each line on standard error with the date, time and time zone. Meant for servers.
void TellTimes();

// Logs the exception being handled. `where` is the object whose code threw it, or null.
void CaughtException(const Object* where);

// Receives every line, on the main thread. Call `stackTrace` to get the stack trace; it isn't built
// otherwise. Lines that the hook itself logs only go to standard error.
using StackTrace = std::function<std::string()>;
using Hook = std::function<void(Kind kind, const std::string& text, const StackTrace& stackTrace)>;
Hook SetHook(Hook hook);  // returns the previous hook, so that the new one can call it

// Passes lines logged by other threads to the hook. Called in every frame.
void DeliverFromOtherThreads();

}

// Runs a piece of the game's code. If it throws, logs the exception and returns normally.
template <class F>
void Guarded(const Object* where, F&& run) {
  try {
    run();
  } catch (...) {
    Log::CaughtException(where);
  }
}
