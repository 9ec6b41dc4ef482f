// The game's time in seconds. Inside a physics step the frame time reads as the step's length.
#pragma once

namespace Time {

double Now();        // scaled, since the start
double SinceLoad();  // scaled, since the active scene was loaded
double RealNow();    // unscaled, since the start
float FrameTime();   // scaled; at most 0.25
float RealFrameTime();
float SmoothFrameTime();
float StepLength();
int FrameCount();
float Scale();
void SetScale(float scale);  // 0 stops physics, timers, scaled waits and animators, but not EachFrame

// Whether a moment of Now() or RealNow() has come. They forgive what is lost when short frames are added up.
bool Reached(double moment);
bool RealReached(double moment);

}
