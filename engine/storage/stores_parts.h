// Shared by settings.cpp, secrets.cpp and stores.cpp.
#pragma once

#include "engine/storage/stored_values.h"

namespace Stores {

extern StoredValues settings, secrets;

struct SealingKey {
  std::filesystem::path file;  // empty: the key only exists in memory
  std::string key;             // empty until it is needed
};
extern SealingKey sealingKey;

}
