/*
 * Visible() answers false; showing, stopping and hiding change nothing, and onShow isn't called.
 */
#include "game/weapons/trajectory_path.h"

void TrajectoryPath::Show(Vec3, bool, std::function<void()>) {}
void TrajectoryPath::Stop() {}
void TrajectoryPath::Hide() {}
bool TrajectoryPath::Visible() const {
  return false;
}
void TrajectoryPath::WhenCreated() {}
void TrajectoryPath::EachFrame() {}
