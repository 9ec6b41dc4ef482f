#pragma once

#include "engine/net/http.h"
#include "services/backend/client.h"
#include "tests/support/world_test.h"

// From now on, the backend accepts requests, but doesn't answer. The player remains signed in.
inline void SilenceBackend() {
  Http::Mount("http://silent", [](const HttpRequest& request) {
    if (request.body->find("\"Login\"") == std::string::npos) return HttpAnswer{.delay = 1e6};
    return HttpAnswer{.status = 200, .body = JsonText(BackendAnswer{{}, LoginAnswer{"me", "ticket"}})};
  });
  BackendClient::SetShared(std::make_unique<BackendClient>("http://silent"));
  BackendClient::Shared().Login({}, false, {}, {});
  WorldTest::Play(0.1f);
}
