// How the files of the login component ask the backend. Included by them alone.
#pragma once

#include "engine/base/text.h"
#include "game/backend/account/playfab_login.h"

namespace login {

inline BackendClient& Backend() {
  return BackendClient::Shared();
}

// The warning that every failed request leaves.
inline void LogError(const BackendError& error) {
  Log::Warning(
      Format("<b><color=red>{0}</color></b>", "PlayFabLogin::OnPlayFabCallbackError " + error.Text()));
}

// A script's text as a record; none for any other result.
template <class Record>
std::optional<Record> ReadText(const ScriptResult& result, std::string_view origin) {
  const auto* text = std::get_if<std::string>(&result);
  return text && !text->empty() ? ReadJson<Record>(*text, origin) : std::nullopt;
}

}
