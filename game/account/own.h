// The player's own account, as used by screens and matches.
#pragma once

#include "game/account/playfab_manager.h"

class Wallet;

namespace Own {

std::shared_ptr<PlayerSettingsData> Profile();               // null until it has loaded
std::shared_ptr<PlayerSettingsData::LoadoutData> Loadout();  // null until it has loaded
bool IsInTournament();  // true in tournament mode, which replaces the career
std::string Id();       // empty until the player has signed in
std::string Name();     // empty until the player has signed in

PlayFabLogin& Login();
PlayFabStore& Store();
::Wallet& Wallet();

// A value that survives scene changes. It is reset when another player signs in.
template <class T>
class Kept {
 public:
  T& operator*() {
    const std::string id = Id();  // empty while the player signs in again
    if (!id.empty() && std::exchange(player_, id) != id) value_ = {};
    return value_;
  }
  T* operator->() { return &**this; }

 private:
  std::string player_;
  T value_;
};

}
