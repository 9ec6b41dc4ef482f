// The game's time in seconds. During a physics step, FrameTime() returns the length of that step.
#pragma once

namespace Time {

double Now();        // scaled, since the start
double SinceLoad();  // scaled, since the active scene was loaded
double RealNow();    // unscaled, since the start
float FrameTime();   // scaled; at most 0.25
float RealFrameTime();
float SeenFrameTime();  // unscaled; at most 0.1, because after a freeze, players see changes late
float SmoothFrameTime();
float StepLength();
int FrameCount();
float Scale();
void SetScale(float scale);  // 0 stops physics, timers, scaled waits and animators, but not EachFrame

// Whether Now() or RealNow() has reached this moment. Tolerates the rounding errors of adding up many frames.
bool Reached(double moment);
bool RealReached(double moment);

}
