// Components that record which of their hooks are called, so that a test can compare a single text.
#pragma once

#include "engine/scene/find.h"

namespace recorder {

inline std::string record;

// Returns the lines recorded since the last call.
inline std::string Take() {
  return std::exchange(record, {});
}

}

// Records "name hook" for each hook. Tests can add functions to `on` that a hook then runs.
class Recorder : public Component {
 public:
  std::map<std::string, std::function<void()>> on;

 protected:
  void WhenCreated() override { Note("created"); }
  void WhenEnabled() override { Note("enabled"); }
  void WhenStarted() override { Note("started"); }
  void WhenDisabled() override { Note("disabled"); }
  void WhenDestroyed() override { Note("destroyed"); }
  void WhenPaused(bool paused) override { Note(paused ? "paused" : "resumed"); }
  void WhenQuitting() override { Note("quitting"); }

  void Note(const std::string& hook) {
    recorder::record += Owner().name + " " + hook + "\n";
    if (const auto found = on.find(hook); found != on.end()) found->second();
  }
};

// Also records the hooks that run in each frame.
class FrameRecorder : public Recorder {
 private:  // private hooks are called, too
  void EachPhysicsStep() override { Note("step"); }
  void EachFrame() override { Note("frame"); }
  void AfterFrame() override { Note("after"); }
};
