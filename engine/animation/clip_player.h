// Plays single clips by name, without states: what it plays is kept and can be read.
#pragma once

#include "engine/scene/scene_object.h"

class ClipPlayer : public Component {
 public:
  enum class Wrap { Loop, Once, PingPong };
  struct Clip {
    std::vector<Ref<SceneObject>> mixingBones;  // none: the clip moves all
    Wrap wrap = Wrap::Once;
    int layer = 0;
    float time = 0, speed = 1, weight = 0;
  };

  Clip& operator[](std::string_view name);  // makes an absent one
  void Play(std::string_view name) { playing_ = name; }
  void Rewind(std::string_view name);

  const std::string& Playing() const { return playing_; }  // the last one that was asked for

 private:
  std::map<std::string, Clip, std::less<>> clips_;
  std::string playing_;
};
