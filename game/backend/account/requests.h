// How the parts of the backend client ask the service. Included by their .cpp files alone.
#pragma once

#include "engine/base/text.h"
#include "engine/time/main_thread.h"
#include "services/backend/client.h"

namespace requests {

inline BackendClient& Backend() {
  return BackendClient::Shared();
}

// Runs a server-side script for a component, which may have ended by the answer. False while nobody is signed
// in: then nothing is sent.
inline bool RunScript(Object* owner, const char* script, const Json& arguments, Then<ScriptResult> then,
                      Else otherwise, PlayStream playStream = PlayStream::Yes) {
  if (!Backend().SignedIn()) return false;
  Backend().RunScript(script, arguments, playStream, IfAlive(owner, std::move(then)),
                      IfAlive(owner, std::move(otherwise)));
  return true;
}

// Likewise for what must not be lost: it waits until the player is signed in again.
inline void Report(Object* owner, const char* script, const Json& arguments, Then<ScriptResult> then,
                   Else otherwise) {
  Backend().Report(script, arguments, IfAlive(owner, std::move(then)), IfAlive(owner, std::move(otherwise)));
}

// A script's text as a record; none for any other result.
template <class Record>
std::optional<Record> ReadText(const ScriptResult& result, std::string_view origin) {
  const auto* text = std::get_if<std::string>(&result);
  return text && !text->empty() ? ReadJson<Record>(*text, origin) : std::nullopt;
}

// Callbacks may be left out.
template <class Callback, class... Args>
void Answer(const Callback& callback, const Args&... args) {
  if (callback) callback(args...);
}

// For an answer that needs no request: like every other one it never comes inside the call that asked.
inline void AnswerLater(Object* owner, std::function<void()> callback) {
  if (callback) MainThread::Post(IfAlive(owner, std::move(callback)));
}

// The warning that a failed request leaves.
inline void LogError(const std::string& origin, const BackendError& error) {
  Log::Warning(Format("<b><color=red>{0}</color></b>", origin + " " + error.Text()));
}

}
