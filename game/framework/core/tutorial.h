// Whether the player has completed the tutorial on this device. Until then, the game starts with it.
#pragma once

#include "engine/storage/settings.h"

namespace Tutorial {

inline constexpr const char* kStoredAs = "TutorialComplete";

inline bool IsDone() {
  return Settings::GetInt(kStoredAs) != 0;
}
inline void SetDone() {
  Settings::SetInt(kStoredAs, 1);
}

}
