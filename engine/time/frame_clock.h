// Advances the game's time. Only used by the frame and by scene changes.
#pragma once

namespace FrameClock {

void BeginFrame(float realSeconds);
// Returns whether another physics step is due in this frame. While it returns true, Time::FrameTime() is the
// length of a step.
bool BeginPhysicsStep();
float StepShare();  // how much of the next physics step has passed, from 0 to 1
void BeginScene();

}
