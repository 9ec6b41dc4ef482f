// One frame of the game, in the order of its phases.
#pragma once

// Where layers above the core take their turn.
enum class Phase {
  Messages,   // after the posted functions, before the widgets' pointer events
  Physics,    // in each physics step, after EachPhysicsStep
  Movement,   // before EachFrame
  Animation,  // after timers and routines
  Culling,    // after AfterFrame
  Drawing,    // after ends, scene change and layout
  Sending,    // last
};

namespace Frame {

inline constexpr float kPhysicsStep = 0.02f;

void At(Phase phase, std::function<void()> work);  // in order of adding, for the rest of the run
void Run(float seconds);                           // real seconds since the last frame
bool IsRunning();

// What the core's own rooms do between the phases; each has one fixed place in the frame.
void AtInput(std::function<void()> work);         // before the posted functions: flags of keys and pointers
void AtPointer(std::function<void()> work);       // after Phase::Messages: pointer events on widgets
void AtWidgetMotion(std::function<void()> work);  // with the animators, before Phase::Animation
void AtLayout(std::function<void()> work);        // after the ends and a scene change, before Phase::Drawing

}
