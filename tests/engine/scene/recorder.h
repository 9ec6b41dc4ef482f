// Components that write down their hooks, so that a test compares one text.
#pragma once

#include "engine/scene/find.h"

namespace recorder {

inline std::string record;

// The lines since the last call.
inline std::string Take() {
  return std::exchange(record, {});
}

}

// Writes "name hook" for each hook of its life. A test hangs what a hook should do into `on`.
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

// Writes its frame hooks too.
class FrameRecorder : public Recorder {
 private:  // hooks that a class keeps to itself run as well
  void EachPhysicsStep() override { Note("step"); }
  void EachFrame() override { Note("frame"); }
  void AfterFrame() override { Note("after"); }
};
