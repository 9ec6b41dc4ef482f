// The platform's sign-in for games. There is one player on this device: the one whose folder it is.
#pragma once

namespace GameServices {

struct Configuration {
  std::vector<std::string> scopes;
  bool serverCode = true, idToken = false;
};
void Configure(Configuration configuration);
void SetDebugLog(bool enabled);

void SignIn(std::function<void(bool success)> then);  // answers on a later frame
void SignOut();
bool SignedIn();
std::string UserId();      // empty while signed out, as is the code
std::string ServerCode();  // a secret: the backend knows the player by it

void Refuse(bool refuse);  // for tests: signing in fails

}
