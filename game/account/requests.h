// How the parts of the backend client send requests. Only their .cpp files include this.
#pragma once

#include "engine/base/text.h"
#include "engine/time/main_thread.h"
#include "services/backend/client.h"

namespace requests {

inline BackendClient& Backend() {
  return BackendClient::Shared();
}

// Runs a server-side script. If the owner has been destroyed before the answer, no callback runs. Returns
// false and sends nothing if nobody is signed in.
inline bool RunScript(Object* owner, const char* script, const Json& arguments, Then<ScriptResult> then,
                      Else otherwise, PlayStream playStream = PlayStream::Yes) {
  if (!Backend().SignedIn()) return false;
  Backend().RunScript(script, arguments, playStream, IfAlive(owner, std::move(then)),
                      IfAlive(owner, std::move(otherwise)));
  return true;
}

// The same for requests that mustn't get lost: if necessary, waits until the player is signed in again.
inline void Report(Object* owner, const char* script, const Json& arguments, Then<ScriptResult> then,
                   Else otherwise) {
  Backend().Report(script, arguments, IfAlive(owner, std::move(then)), IfAlive(owner, std::move(otherwise)));
}

// Reads a script's result as a record. Empty if the result isn't such a text.
template <class Record>
std::optional<Record> ReadText(const ScriptResult& result, std::string_view origin) {
  const auto* text = std::get_if<std::string>(&result);
  return text && !text->empty() ? ReadJson<Record>(*text, origin) : std::nullopt;
}

// Calls the callback if there is one.
template <class Callback, class... Args>
void Answer(const Callback& callback, const Args&... args) {
  if (callback) callback(args...);
}

// For answers that need no request. Calls back later, because answers never arrive during the call that asks
// for them.
inline void AnswerLater(Object* owner, std::function<void()> callback) {
  if (callback) MainThread::Post(IfAlive(owner, std::move(callback)));
}

// Logs a failed request as a warning.
inline void LogError(const std::string& origin, const BackendError& error) {
  Log::Warning(Format("<b><color=red>{0}</color></b>", origin + " " + error.Text()));
}

}
