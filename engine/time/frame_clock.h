// Moves the game's time on. Only the frame and the scenes do.
#pragma once

namespace FrameClock {

void BeginFrame(float realSeconds);
// Whether another physics step is due in this frame. From a yes on, the frame time reads as the step's
// length.
bool BeginPhysicsStep();
void BeginScene();

}
