// The scenes by name. A scene is a function that builds its roots with Create().
#pragma once

#include "engine/base/event.h"
#include "engine/scene/scene_object.h"

struct SceneInfo {
  std::string name;
  int index = -1;  // in order of registration
  int load = 0;    // counts the loads of this run
};

// A scene that waits to be shown: 0 at first, 0.9 once it is ready, and 1 after Allow() and the change.
// Routines can wait for it.
class HeldLoad : public Wait {
 public:
  float Progress() const;
  bool Done() const { return Progress() >= 1; }
  void Allow();
  bool Ready() override { return Done(); }

 private:
  friend class SceneLoader;
  struct State;
  std::shared_ptr<State> state_;
};

namespace Scenes {

void Register(const std::string& name, std::function<void()> build);
bool IsRegistered(std::string_view name);
int Count();

// The change comes at the end of the frame; of several calls the last counts. An unknown scene is a warning.
void Load(const std::string& name);
void Load(int index);
HeldLoad LoadHeld(const std::string& name);

const SceneInfo& Active();
const std::vector<SceneObject*>& Roots();  // without the persistent ones

// (previous, next): after the old scene has ended and before the new one's objects wake.
extern Event<SceneInfo, SceneInfo> OnChanged;

}
