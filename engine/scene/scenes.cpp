/*
 * Keeps the list of registered scenes and replaces the running scene on request. Loading only
 * stores a request, and a newer one takes its place; ChangeIfDue() carries it out once it is
 * allowed. The caller's HeldLoad shares the request's state, so Allow() can release it and
 * Progress() can follow it.
 */
#include "engine/scene/scenes.h"

#include "engine/base/log.h"
#include "engine/scene/application.h"
#include "engine/scene/life.h"
#include "engine/scene/scene_loader.h"
#include "engine/time/frame_clock.h"
#include "engine/time/time.h"

struct HeldLoad::State {
  int scene;
  int askedInFrame;
  bool allowed, done = false;

  // Becomes true by the passing of a frame alone: a request made in frame 10 reports 0 until frame
  // 11, then 0.9.
  bool Prepared() const { return Time::FrameCount() > askedInFrame; }
};

struct SceneLoader::Scene {
  std::string name;
  std::function<void()> build;
};

std::vector<SceneLoader::Scene>& SceneLoader::All() {
  // Created at the first call and never destroyed, so scenes can be registered while other static
  // objects are still being initialized.
  static auto& scenes = *new std::vector<Scene>;
  return scenes;
}

int SceneLoader::IndexOf(std::string_view name) {
  const auto& all = All();
  const auto found = std::ranges::find(all, name, &Scene::name);
  return found == all.end() ? -1 : static_cast<int>(found - all.begin());
}

HeldLoad SceneLoader::Ask(int index, bool allowed) {
  HeldLoad load;
  // A HeldLoad whose request is replaced here keeps its old state, which then never becomes done.
  load.state_ = due_ = std::make_shared<HeldLoad::State>(HeldLoad::State{index, Time::FrameCount(), allowed});
  return load;
}

void SceneLoader::ChangeIfDue() {
  if (!due_ || !due_->allowed) return;
  // Cleared first, so that a request made by hooks during the change is kept for the next call.
  const auto load = std::exchange(due_, nullptr);
  // Copies, because code run below may register scenes, which can move the list's elements, and
  // active_ is overwritten before OnChanged needs the old value.
  const Scene scene = All()[load->scene];
  const SceneInfo previous = active_;

  Life::EndScene();
  active_ = {scene.name, load->scene, previous.load + 1};
  FrameClock::BeginScene();
  Life::BuildScene(scene.build);
  // Set before the event and the activation, so code run by them already sees a progress of 1.
  load->done = true;
  Scenes::OnChanged.Raise(previous, active_);
  Life::ActivateScene();
  // The count starts at 0, so this holds for the first scene only.
  if (active_.load == 1) Application::OnLoaded.Raise();
  Life::EndDue();  // the new objects may have destroyed each other
}

float HeldLoad::Progress() const {
  if (!state_) return 0;
  if (state_->done) return 1;
  return state_->Prepared() ? 0.9f : 0;
}
void HeldLoad::Allow() {
  // There is no state if the scene was unknown; the call then does nothing.
  if (state_) state_->allowed = true;
}

namespace Scenes {

Event<SceneInfo, SceneInfo> OnChanged;

void Register(const std::string& name, std::function<void()> build) {
  SceneLoader::All().push_back({name, std::move(build)});
}
bool IsRegistered(std::string_view name) {
  return SceneLoader::IndexOf(name) >= 0;
}
int Count() {
  return static_cast<int>(SceneLoader::All().size());
}

void Load(const std::string& name) {
  if (IsRegistered(name)) {
    SceneLoader::Ask(SceneLoader::IndexOf(name), true);
  } else {
    Log::Warning("There is no scene \"" + name + "\"");
  }
}
void Load(int index) {
  if (index >= 0 && index < Count()) {
    SceneLoader::Ask(index, true);
  } else {
    Log::Warning("There is no scene " + std::to_string(index));
  }
}
HeldLoad LoadHeld(const std::string& name) {
  if (IsRegistered(name)) return SceneLoader::Ask(SceneLoader::IndexOf(name), false);
  Log::Warning("There is no scene \"" + name + "\"");
  return {};
}

const SceneInfo& Active() {
  return SceneLoader::Active();
}
const std::vector<SceneObject*>& Roots() {
  return Life::SceneRoots();
}

}
