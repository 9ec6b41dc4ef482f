// What settings.cpp, secrets.cpp and stores.cpp share.
#pragma once

#include "engine/storage/stored_values.h"

namespace Stores {

extern StoredValues settings, secrets;

struct SealingKey {
  std::filesystem::path file;  // none: the key lives in memory alone
  std::string key;             // empty until it is needed
};
extern SealingKey sealingKey;

}
