// Recording and broadcasting the screen, where the device can.
#pragma once

#include "game/framework/core/singletons.h"

class ReplayKitInfo : public Component {};  // a button for it

class ReplayKitManager : public DontDestroyMonoSingleton<ReplayKitManager> {
 public:
  bool IsStartsRecording() const { return isStartsRecording; }  // asked for

 private:
  bool isStartsRecording = false;
};
