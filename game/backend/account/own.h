// The player's own account, as screens and matches ask for it.
#pragma once

#include "game/backend/account/playfab_manager.h"

class Wallet;

namespace Own {

std::shared_ptr<PlayerSettingsData> Profile();               // none before it has loaded
std::shared_ptr<PlayerSettingsData::LoadoutData> Loadout();  // likewise
bool IsInTournament();                                       // in place of the career
std::string Id();                                            // empty before he has signed in
std::string Name();                                          // likewise

PlayFabLogin& Login();
PlayFabStore& Store();
::Wallet& Wallet();

// What outlives the menu. For another player it begins anew.
template <class T>
class Kept {
 public:
  T& operator*() {
    const std::string id = Id();  // empty while he signs in again
    if (!id.empty() && std::exchange(player_, id) != id) value_ = {};
    return value_;
  }
  T* operator->() { return &**this; }

 private:
  std::string player_;
  T value_;
};

}
