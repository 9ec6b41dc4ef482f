// How the files of the login component ask the backend. Included by them alone.
#pragma once

#include "game/backend/account/playfab_login.h"
#include "game/backend/account/requests.h"

namespace login {

using requests::Backend;
using requests::ReadText;

inline void LogError(const BackendError& error) {
  requests::LogError("PlayFabLogin::OnPlayFabCallbackError", error);
}

}
