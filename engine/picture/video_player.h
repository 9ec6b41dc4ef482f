// Plays a film in front of a camera.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/scene_object.h"

class VideoPlayer : public Component {
 public:
  enum class Plane { Near, Far };  // in front of everything, or behind it
  enum class Fit { Vertically, Horizontally, Inside, Outside, Stretch };

  std::string clip;  // a file in the content folder; empty: the scene itself is the film, and stays visible
  float length = 0;  // seconds
  Plane plane = Plane::Near;
  Fit fit = Fit::Vertically;
  float opacity = 1;
  bool loop = false;

  // Unless it loops, a film always ends. If the file is missing, it ends in the next frame.
  void Play();
  void Stop();
  bool IsPlaying() const { return playing_; }
  float Position() const { return position_; }  // seconds
  Event<> OnEnded;

 protected:
  void EachFrame() override;
  void WhenDisabled() override;

 private:
  bool IsThere() const;
  bool playing_ = false, missing_ = false;
  float position_ = 0;
};
