// Stores which clips are played by name, and how. It doesn't move any objects.
#pragma once

#include "engine/scene/scene_object.h"

class ClipPlayer : public Component {
 public:
  enum class Wrap { Loop, Once, PingPong };
  struct Clip {
    std::vector<Ref<SceneObject>> mixingBones;  // empty: the clip moves all bones
    Wrap wrap = Wrap::Once;
    int layer = 0;
    float time = 0, speed = 1, weight = 0;
  };

  Clip& operator[](std::string_view name);  // adds a missing clip
  void Play(std::string_view name) { playing_ = name; }
  void Rewind(std::string_view name);

  const std::string& Playing() const { return playing_; }  // the last clip that was requested

 private:
  std::map<std::string, Clip, std::less<>> clips_;
  std::string playing_;
};
