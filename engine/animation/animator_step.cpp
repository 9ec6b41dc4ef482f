#include "engine/animation/animator_step.h"

#include "engine/base/live_list.h"
#include "engine/time/time.h"

namespace {

LiveList<Animator> animators;

// The difference between each bone and its rest pose, and the same without the layer that is being added.
// Shared by all animators, because they are updated one after the other.
std::vector<BoneOffset> offsets, below;

// More passes in one update can only be caused by a wrong speed.
constexpr double kMostPasses = 100;

}

void AnimatorStep::Add(Animator& animator) {
  animators.Add(animator);
}
void AnimatorStep::Remove(Animator& animator) {
  animators.Remove(animator);
}
void AnimatorStep::RunAll() {
  animators.Each([](Animator& animator) { AnimatorStep(animator).Run(); });
}

void AnimatorStep::Run() {
  me_.FindNewSkeleton();
  Begin();
  if (const float seconds = Time::FrameTime(); seconds > 0) Advance(seconds);
  if (!me_.ActiveAndEnabled()) return;  // the code that disabled it may be moving the bones now
  Pose(me_.layers_.size());
  WriteBones();
  MoveHands();
}

void AnimatorStep::Begin() {
  for (std::size_t i = 0; i < me_.layers_.size(); ++i) {
    if (me_.layers_[i].state < 0 && !LayerAt(i).states.empty()) me_.layers_[i].Enter(LayerAt(i).start, 0);
  }
}

void AnimatorStep::Advance(float seconds) {
  for (std::size_t i = 0; i < me_.layers_.size(); ++i) {
    AdvanceLayer(i, seconds);
    if (Interrupted()) return;
  }
  TakeTransitions();
}

void AnimatorStep::AdvanceLayer(std::size_t index, float seconds) {
  LayerState& layer = me_.layers_[index];
  if (layer.state < 0) return;
  const Machine::State& state = LayerAt(index).states[layer.state];
  layer.time += Passes(state, layer.time, seconds);
  if (layer.Fades()) layer.fadeTime += seconds;
  if (const AnimationClip* clip = ClipOf(state); clip && !clip->events.empty()) RaiseEvents(layer, *clip);
}

// A clip without a length ends immediately.
double AnimatorStep::Passes(const Machine::State& state, double from, float seconds) const {
  const AnimationClip* clip = ClipOf(state);
  if (!clip || !(clip->length > 0)) return std::max(1 - from, 0.0);
  const double pace = state.speedBy < 0 ? 1 : me_.parameters_[state.speedBy];
  const double passes = seconds * me_.speed * state.speed * pace / clip->length;
  return passes > 0 ? std::min(passes, kMostPasses) : 0;
}

void AnimatorStep::RaiseEvents(LayerState& layer, const AnimationClip& clip) {
  const double from = layer.toldUpTo, to = layer.time;
  const int entries = layer.entries;
  layer.toldUpTo = to;
  const double lastPass = clip.loop ? std::floor(to) : 0;
  for (double pass = std::max(std::floor(from), 0.0); pass <= lastPass; ++pass) {
    for (const auto& event : clip.events) {
      const double at = pass + (clip.length > 0 ? event.time / clip.length : 0);
      if (at <= from || at > to) continue;
      const auto known = me_.events_.find(event.name);
      if (known == me_.events_.end()) continue;
      known->second.Raise();
      if (Interrupted() || layer.entries != entries) return;
    }
  }
}

// Layers share their triggers, so these are only reset once every layer has chosen its transition.
void AnimatorStep::TakeTransitions() {
  for (std::size_t i = 0; i < me_.layers_.size(); ++i) {
    LayerState& layer = me_.layers_[i];
    const auto& transitions = LayerAt(i).transitions;
    const auto next =
        std::ranges::find_if(transitions, [&](const auto& transition) { return Fits(transition, layer); });
    layer.taken = next == transitions.end() ? -1 : static_cast<int>(next - transitions.begin());
    if (layer.taken < 0) continue;
    if (next->fade > 0) KeepPose(i);
    layer.Enter(next->to, 0);
    layer.fade = next->fade;
  }
  for (std::size_t i = 0; i < me_.layers_.size(); ++i) {
    if (const int taken = me_.layers_[i].taken; taken >= 0) {
      UseTriggers(LayerAt(i).transitions[taken]);
    }
  }
}

// Keeps the pose that the layer shows now, even in the middle of a fade, so that the next state can fade in
// from there. Only keeps the bones that the layer moves: the others keep following the layers below.
void AnimatorStep::KeepPose(std::size_t index) {
  Pose(index + 1);
  LayerState& layer = me_.layers_[index];
  if (!layer.Fades()) layer.left.assign(me_.bones_.size(), std::nullopt);
  if (const int clip = LayerAt(index).states[layer.state].clip; clip >= 0) {
    for (const int bone : me_.tracks_[clip]) {
      if (bone >= 0) layer.left[bone].emplace();
    }
  }
  for (std::size_t bone = 0; bone < offsets.size(); ++bone) {
    if (layer.left[bone]) layer.left[bone] = offsets[bone];
  }
}

bool AnimatorStep::Fits(const Machine::Transition& transition, const LayerState& layer) const {
  if (layer.state < 0 || (transition.from >= 0 && transition.from != layer.state) ||
      layer.time < transition.after)
    return false;
  // Without a trigger, a transition from any state would restart its target state in every frame.
  if (transition.from < 0 && transition.to == layer.state && !WaitsForTrigger(transition)) return false;
  return std::all_of(transition.when.begin(), transition.when.end(),
                     [&](const auto& condition) { return Holds(condition); });
}

bool AnimatorStep::Holds(const Machine::Condition& condition) const {
  using Test = Machine::Condition::Test;
  const float value = me_.parameters_[condition.parameter];
  switch (condition.test) {
    case Test::Equal:
      return value == condition.value;
    case Test::Unequal:
      return value != condition.value;
    case Test::Less:
      return value < condition.value;
    case Test::Greater:
      return value > condition.value;
    case Test::AtMost:
      return value <= condition.value;
    case Test::AtLeast:
      return value >= condition.value;
  }
  return false;
}

bool AnimatorStep::IsTrigger(const Machine::Condition& condition) const {
  const auto& parameters = me_.controller_->Machine().parameters;
  return parameters[condition.parameter].kind == Machine::Parameter::Kind::Trigger;
}
bool AnimatorStep::WaitsForTrigger(const Machine::Transition& transition) const {
  return std::any_of(transition.when.begin(), transition.when.end(),
                     [&](const auto& one) { return IsTrigger(one); });
}
void AnimatorStep::UseTriggers(const Machine::Transition& transition) {
  for (const auto& condition : transition.when) {
    if (IsTrigger(condition)) me_.parameters_[condition.parameter] = 0;
  }
}

const AnimationClip* AnimatorStep::ClipOf(const Machine::State& state) const {
  return state.clip < 0 ? nullptr : me_.controller_->Clips()[state.clip].get();
}

void AnimatorStep::Pose(std::size_t layers) {
  offsets.assign(me_.bones_.size(), {});
  for (std::size_t i = 0; i < layers; ++i) {
    if (me_.layers_[i].state >= 0) AddLayer(i);
  }
}

// Overrides the layers below, for the bones that the layer's clip moves.
void AnimatorStep::AddLayer(std::size_t index) const {
  const LayerState& layer = me_.layers_[index];
  if (layer.Fades()) below = offsets;
  Cover(LayerAt(index).states[layer.state], layer.time);
  if (!layer.Fades()) return;
  for (std::size_t bone = 0; bone < offsets.size(); ++bone) {
    const BoneOffset& from = layer.left[bone] ? *layer.left[bone] : below[bone];
    offsets[bone] = Lerp(from, offsets[bone], layer.fadeTime / layer.fade);
  }
}

void AnimatorStep::Cover(const Machine::State& state, double time) const {
  const AnimationClip* clip = ClipOf(state);
  if (!clip) return;
  const double share = clip->loop ? time - std::floor(time) : std::min(time, 1.0);
  const auto& bones = me_.tracks_[state.clip];
  for (std::size_t i = 0; i < bones.size(); ++i) {
    if (bones[i] >= 0) offsets[bones[i]] = clip->tracks[i].At(static_cast<float>(share) * clip->length);
  }
}

// Overwrites any changes that other code has made to the bones since the last update.
void AnimatorStep::WriteBones() {
  for (std::size_t i = 0; i < offsets.size(); ++i) {
    const Animator::Bone& bone = me_.bones_[i];
    SceneObject* object = bone.object.Get();
    if (!object) continue;
    const Vec3 place = bone.restPlace + offsets[i].place, size = bone.restSize * offsets[i].size;
    const Quat turn = bone.restTurn * offsets[i].turn;
    if (object->LocalPosition() != place || object->LocalRotation() != turn)
      object->SetLocalPose(place, turn);
    if (object->LocalScale() != size) object->SetLocalScale(size);
  }
}

void AnimatorStep::MoveHands() {
  me_.OnHandIk.Raise();
  if (!me_.ActiveAndEnabled()) return;
  if (SceneObject* hand = me_.leftHandBone_.Get()) ReachFor(*hand, me_.leftHand);
  if (SceneObject* hand = me_.rightHandBone_.Get()) ReachFor(*hand, me_.rightHand);
  me_.leftHand = me_.rightHand = {};
}
