// Runs the game's frames. Each frame has a fixed order of phases.
#pragma once

// The points in each frame where the layers above the core can run code.
enum class Phase {
  Messages,   // after functions posted to the main thread, before the pointer events of widgets
  Physics,    // in each physics step, after EachPhysicsStep
  Movement,   // before EachFrame
  Animation,  // after timers and routines
  Culling,    // after AfterFrame
  Drawing,    // after destroying objects, changing the scene, and the layout
  Sending,    // last
};

namespace Frame {

inline constexpr float kPhysicsStep = 0.02f;

void At(Phase phase, std::function<void()> work);  // in every frame from now on, in order of registration
void Run(float seconds);                           // real seconds since the last frame
bool IsRunning();

// Used by the core's own parts. Each of these has one fixed place between the phases.
void AtInput(std::function<void()> work);         // first, before functions posted to the main thread
void AtPointer(std::function<void()> work);       // after Phase::Messages: pointer events on widgets
void AtWidgetMotion(std::function<void()> work);  // animates widgets, before Phase::Animation
void AtLayout(std::function<void()> work);        // after destroying objects and changing the scene

}
