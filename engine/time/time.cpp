/*
 * Keeps the game's clock in one shared state, which FrameClock advances and Time reads. BeginFrame
 * adds the newest frame to the totals. Repeated BeginPhysicsStep calls then use up the scaled time
 * in fixed steps until one returns false, and StepShare gives the part of a step that is left
 * over.
 */
#include "engine/time/time.h"

#include "engine/base/math.h"
#include "engine/scene/frame.h"
#include "engine/time/frame_clock.h"

namespace {

constexpr float kLongestFrame = 0.25f;  // so that a long load doesn't cause a burst of physics steps
constexpr float kLongestSeen = 0.1f;
constexpr float kSmoothing = 0.2f;  // the weight of the newest frame
constexpr double kForgiven = 1e-4;  // seconds of rounding errors from adding up frames

struct {
  double now = 0, realNow = 0, sceneStart = 0;
  double unsimulated = 0;  // scaled seconds that no physics step has covered yet
  float frame = 0, realFrame = 0, smoothFrame = 0, scale = 1;
  int frames = 0;
  bool inPhysicsStep = false;
} state;

}

namespace Time {

double Now() {
  return state.now;
}
double SinceLoad() {
  return state.now - state.sceneStart;
}
double RealNow() {
  return state.realNow;
}
float FrameTime() {
  return state.inPhysicsStep ? Frame::kPhysicsStep : state.frame;
}
float RealFrameTime() {
  return state.realFrame;
}
float SeenFrameTime() {
  return std::min(state.realFrame, kLongestSeen);
}
float SmoothFrameTime() {
  return state.smoothFrame;
}
float StepLength() {
  return Frame::kPhysicsStep;
}
int FrameCount() {
  return state.frames;
}
float Scale() {
  return state.scale;
}
void SetScale(float scale) {
  // A scale that isn't finite keeps the old one, and a negative one becomes 0, so time can't run
  // backwards.
  if (IsFinite(scale)) state.scale = std::max(scale, 0.0f);
}
bool Reached(double moment) {
  return state.now + kForgiven >= moment;
}
bool RealReached(double moment) {
  return state.realNow + kForgiven >= moment;
}

}

void FrameClock::BeginFrame(float realSeconds) {
  state.realFrame = IsFinite(realSeconds) ? std::max(realSeconds, 0.0f) : 0;
  // The cap applies after scaling: 0.2 real seconds at scale 2 give 0.25, not 0.4, while realNow
  // still gets the full 0.2.
  state.frame = std::min(state.realFrame * state.scale, kLongestFrame);
  state.smoothFrame = state.frames == 0 ? state.frame : Lerp(state.smoothFrame, state.frame, kSmoothing);
  state.realNow += state.realFrame;
  state.now += state.frame;
  state.unsimulated += state.frame;
  ++state.frames;
}

bool FrameClock::BeginPhysicsStep() {
  // The tolerance can leave unsimulated slightly below 0. The next frame makes up for it, and
  // StepShare clamps it.
  state.inPhysicsStep = state.unsimulated + kForgiven >= Frame::kPhysicsStep;
  if (state.inPhysicsStep) state.unsimulated -= Frame::kPhysicsStep;
  return state.inPhysicsStep;
}

float FrameClock::StepShare() {
  return Clamp01(static_cast<float>(state.unsimulated) / Frame::kPhysicsStep);
}

void FrameClock::BeginScene() {
  state.sceneStart = state.now;
}
