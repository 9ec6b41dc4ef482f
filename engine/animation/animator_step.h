// Updates one animator in one frame. Only animator.cpp and the frame need this class.
#pragma once

#include "engine/animation/animator.h"

// RunAll makes a new step for each animator. Run enters start states, advances the layers and
// takes transitions, then builds the pose, writes it to the bones and lets the hands reach from
// there.
class AnimatorStep {
 public:
  static void Add(Animator& animator);
  static void Remove(Animator& animator);
  static void RunAll();

 private:
  using Machine = AnimatorMachine;
  using LayerState = Animator::LayerState;

  explicit AnimatorStep(Animator& animator) : me_(animator), beginnings_(animator.beginnings_) {}
  void Run();

  // An event handler may disable the animator, rebind it or replace its controller.
  bool Interrupted() const { return me_.beginnings_ != beginnings_; }
  void Begin();
  void Advance(float seconds);
  void AdvanceLayer(std::size_t index, float seconds);
  void RaiseEvents(LayerState& layer, const AnimationClip& clip);
  double Passes(const Machine::State& state, double from, float seconds) const;

  void TakeTransitions();
  // Has to run before the layer enters its next state, because it poses the layer in the state
  // that it is leaving.
  void KeepPose(std::size_t index);
  bool Fits(const Machine::Transition& transition, const LayerState& layer) const;
  bool Holds(const Machine::Condition& condition) const;
  bool IsTrigger(const Machine::Condition& condition) const;
  bool WaitsForTrigger(const Machine::Transition& transition) const;
  void UseTriggers(const Machine::Transition& transition);

  void Pose(std::size_t layers);
  void AddLayer(std::size_t index) const;
  void Cover(const Machine::State& state, double time) const;
  void WriteBones();
  void MoveHands();

  const AnimationClip* ClipOf(const Machine::State& state) const;
  const Machine::Layer& LayerAt(std::size_t index) const { return me_.controller_->Machine().layers[index]; }

  Animator& me_;
  // The animator's count when this step began. Once the two differ, an event handler has changed
  // the animator, and the loops stop before they use its layers again.
  const int beginnings_;
};
