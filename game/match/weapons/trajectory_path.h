// A line that shows where a grenade will fly.
#pragma once

#include "engine/scene/scene_object.h"

class Line;

class TrajectoryPath : public Component {
 public:
  int numPositions = 100;  // number of points; one per physics step

  // With `fast`, shows the line immediately, unless it is just being shown or hidden. Otherwise, shows it
  // after a second, then calls onShow.
  void Show(Vec3 velocity, bool fast, std::function<void()> onShow = {});
  void Stop();  // cancels a delayed Show
  void Hide();  // hides the line after a second
  bool Visible() const;

 protected:
  void WhenCreated() override;
  void EachFrame() override;
  void WhenDisabled() override;

 private:
  Routine ShowWithDelay(std::function<void()> onShow);
  Routine HideWithDelay();
  void DrawArc();

  Ref<Line> lineRenderer;
  Vec3 startVelocity{0}, startPos{0};
  bool showing = false, hiding = false;
};
