// The platform's sign-in for games. Each device has one player, the owner of the player's folder.
#pragma once

namespace GameServices {

struct Configuration {
  std::vector<std::string> scopes;
  bool serverCode = true, idToken = false;
};
void Configure(Configuration configuration);
void SetDebugLog(bool enabled);

void SignIn(std::function<void(bool success)> then);  // answers in a later frame
void SignOut();
bool SignedIn();
std::string UserId();      // empty while signed out, like ServerCode
std::string ServerCode();  // a secret: the backend identifies the player by it

void Refuse(bool refuse);  // for tests: lets signing in fail

}
