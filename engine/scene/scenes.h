// Registers and loads scenes. A scene is a function that creates its root objects with Create().
#pragma once

#include "engine/base/event.h"
#include "engine/scene/scene_object.h"

struct SceneInfo {
  std::string name;
  int index = -1;  // in order of registration
  int load = 0;    // how many scenes this run has loaded so far
};

// A scene that is loaded, but only shown after Allow(). Its progress is 0 at first, 0.9 when it is ready, and
// 1 once it is shown. Routines can wait for that.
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

// Changes the scene at the end of the frame. If there are several calls, the last one counts. An unknown
// scene only causes a warning.
void Load(const std::string& name);
void Load(int index);
HeldLoad LoadHeld(const std::string& name);

const SceneInfo& Active();
const std::vector<SceneObject*>& Roots();  // without the persistent ones

// (previous, next). Raised after the old scene was destroyed and before the new one's objects are activated.
extern Event<SceneInfo, SceneInfo> OnChanged;

}
