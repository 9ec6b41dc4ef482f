/*
 * Works out a flight path from a start position and velocity, and draws it as a line. The line's
 * number of points decides whether it can be seen: zero hides it. Delayed showing and hiding run
 * as routines, and the two flags let the methods tell which of them was started.
 */
#include "game/match/weapons/trajectory_path.h"

#include "engine/physics/physics.h"
#include "engine/picture/effects.h"
#include "engine/scene/frame.h"

namespace {

constexpr float kDelay = 1;  // seconds until it is shown or hidden

}

void TrajectoryPath::WhenCreated() {
  lineRenderer = Get<Line>();
  lineRenderer->SetPointCount(0);
}

// Disabling has stopped the routines, so nothing else would hide the line.
void TrajectoryPath::WhenDisabled() {
  lineRenderer->SetPointCount(0);
  showing = hiding = false;
}

void TrajectoryPath::Show(Vec3 velocity, bool fast, std::function<void()> onShow) {
  if (fast && (showing || hiding)) return;
  startVelocity = velocity;
  startPos = Owner().Position();
  if (fast) {
    lineRenderer->SetPointCount(numPositions);
  } else {
    StartRoutine(ShowWithDelay(std::move(onShow)));
  }
}

void TrajectoryPath::Stop() {
  // A Hide that is under way must go on, or the line would remain on screen.
  if (!hiding) StopRoutines();
}

void TrajectoryPath::Hide() {
  hiding = true;
  // A Show that is still waiting would otherwise draw the line and call onShow before the hiding
  // is done.
  if (std::exchange(showing, false)) StopRoutines();
  StartRoutine(HideWithDelay());
}

bool TrajectoryPath::Visible() const {
  return lineRenderer->PointCount() > 0 && !hiding;
}

Routine TrajectoryPath::ShowWithDelay(std::function<void()> onShow) {
  hiding = false;
  showing = true;
  co_await Seconds(kDelay);
  lineRenderer->SetPointCount(numPositions);
  DrawArc();
  showing = false;
  if (onShow) onShow();
}

Routine TrajectoryPath::HideWithDelay() {
  co_await Seconds(kDelay);
  lineRenderer->SetPointCount(0);
}

void TrajectoryPath::EachFrame() {
  DrawArc();
}

// Gravity changes the velocity before each move, so point 1 lies at startPos + (startVelocity +
// gravity * step) * step. 100 points cover 99 steps.
void TrajectoryPath::DrawArc() {
  Vec3 place = startPos, velocity = startVelocity;
  for (int i = 0; i < lineRenderer->PointCount(); ++i) {
    lineRenderer->SetPoint(i, place);
    velocity += Physics::Gravity() * Frame::kPhysicsStep;
    place += velocity * Frame::kPhysicsStep;
  }
}
