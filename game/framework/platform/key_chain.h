// The device's key chain, which this build doesn't use.
#pragma once

#include "engine/base/json.h"

struct KeyChain {
  struct KeyChainUser {
    std::string userId, uuid;
    FIELDS(KeyChainUser, userId, uuid)
  };
  static std::string BindGetKeyChainUser() { return JsonText(KeyChainUser{}); }
};
