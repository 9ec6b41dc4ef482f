// The line that shows where a readied grenade will fly.
#pragma once

#include "engine/scene/scene_object.h"

class Line;

class TrajectoryPath : public Component {
 public:
  int numPositions = 100;  // points, one for each physics step

  // Fast: at once, unless it is on its way to be shown or hidden. Else a second later; then calls onShow.
  void Show(Vec3 velocity, bool fast, std::function<void()> onShow = {});
  void Stop();  // a show that was to come
  void Hide();  // a second later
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
