/*
 * Runs one frame as a fixed sequence: input, physics steps, game logic, then destruction, drawing
 * and saving. Other parts register functions with At and its siblings, which are kept in a Turn
 * for each place and called in order of registration. The hooks of components run in between,
 * through Life. StartDue comes before the physics and frame hooks, so that WhenStarted precedes
 * them, and the memory of destroyed objects is freed last.
 */
#include "engine/scene/frame.h"

#include "engine/base/log.h"
#include "engine/scene/application.h"
#include "engine/scene/life.h"
#include "engine/scene/scene_loader.h"
#include "engine/time/frame_clock.h"
#include "engine/time/main_thread.h"
#include "engine/time/routine_runner.h"
#include "engine/time/timers.h"

namespace {

// A deque, because a function may add others while it runs.
class Turn {
 public:
  void Add(std::function<void()> work) { works_.push_back(std::move(work)); }
  void Take() const {
    // The size is read again each time, so a function added during the loop still runs in this
    // pass.
    for (std::size_t i = 0; i < works_.size(); ++i) Guarded(nullptr, works_[i]);
  }

 private:
  std::deque<std::function<void()>> works_;
};

struct Turns {
  // Sized by the last phase: Sending has the value 6, which makes 7 entries. A phase added after
  // it would need this changed.
  std::array<Turn, static_cast<std::size_t>(Phase::Sending) + 1> phases;
  Turn input, pointer, widgetMotion, layout;
};
Turns& All() {
  static Turns& turns = *new Turns;
  return turns;
}
void Take(Phase phase) {
  All().phases[static_cast<std::size_t>(phase)].Take();
}

bool running = false;

void ReceiveInput() {
  Log::DeliverFromOtherThreads();
  All().input.Take();
  MainThread::RunPosted();
  Take(Phase::Messages);
  All().pointer.Take();
}

void RunPhysicsSteps() {
  while (FrameClock::BeginPhysicsStep()) {
    // Repeated for each step, because the previous step may have enabled components.
    Life::StartDue();
    Life::EachPhysicsStep();
    Take(Phase::Physics);
  }
}

void RunGame() {
  Life::StartDue();
  Take(Phase::Movement);
  Life::EachFrame();
  Timers::RunDue();
  RoutineRunner::RunFrame();
  All().widgetMotion.Take();
  Take(Phase::Animation);
  Life::AfterFrame();
  Take(Phase::Culling);
}

void FinishFrame() {
  Life::EndDue();
  SceneLoader::ChangeIfDue();
  All().layout.Take();
  Take(Phase::Drawing);
  RoutineRunner::RunFrameEnd();
  Take(Phase::Sending);
  Life::EndDue();  // so that nothing destroyed in this frame appears in the next one
  Application::QuitIfDue();
  Application::OnStoresDue.Raise();
  // Comes after the last hooks of the frame, as code of destroyed objects may still be running
  // until then.
  Life::FreeEnded();
}

}

namespace Frame {

void At(Phase phase, std::function<void()> work) {
  All().phases[static_cast<std::size_t>(phase)].Add(std::move(work));
}
void AtInput(std::function<void()> work) {
  All().input.Add(std::move(work));
}
void AtPointer(std::function<void()> work) {
  All().pointer.Add(std::move(work));
}
void AtWidgetMotion(std::function<void()> work) {
  All().widgetMotion.Add(std::move(work));
}
void AtLayout(std::function<void()> work) {
  All().layout.Add(std::move(work));
}

bool IsRunning() {
  return running;
}

void Run(float seconds) {
  running = true;
  FrameClock::BeginFrame(seconds);
  ReceiveInput();
  RunPhysicsSteps();
  RunGame();
  FinishFrame();
  running = false;
}

}
