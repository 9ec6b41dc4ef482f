/*
 * Holds what one animator needs between updates: parameter values, the current state of each
 * layer, and the bones with their rest poses. AnimatorStep uses this data while the component is
 * enabled; the methods here prepare it and take the game's requests. Clips refer to bones by
 * index, so a new controller or skeleton requires binding them again.
 */
#include "engine/animation/animator.h"

#include "engine/animation/animator_step.h"

void Animator::WhenCreated() {
  FindBones();
}
void Animator::WhenEnabled() {
  AnimatorStep::Add(*this);
}
void Animator::WhenDisabled() {
  AnimatorStep::Remove(*this);
  ++beginnings_;
  // If only the component was disabled, the object is still active, and states and parameters are
  // kept.
  if (!Owner().Active()) Rebind();
}

void Animator::SetController(std::shared_ptr<AnimatorController> controller) {
  if (controller == controller_) return;
  controller_ = std::move(controller);
  // This binds the clips only if the skeleton has changed, so BindClips() is still needed
  // afterwards. Rebind() then fits the parameters and layers to the new controller.
  FindNewSkeleton();
  BindClips();
  Rebind();
}

void Animator::Rebind() {
  ++beginnings_;
  parameters_.clear(), layers_.clear();
  if (!controller_) return;
  for (const auto& parameter : controller_->Machine().parameters) parameters_.push_back(parameter.start);
  // New layers have state -1, which means that they haven't started yet.
  layers_.resize(controller_->Machine().layers.size());
}

void Animator::Set(std::string_view name, float value) {
  const int index = controller_ ? AnimatorMachine::IndexOf(controller_->Machine().parameters, name) : -1;
  if (index >= 0 && IsFinite(value)) parameters_[index] = value;
}
void Animator::SetBool(std::string_view name, bool value) {
  Set(name, value ? 1 : 0);
}
void Animator::SetInt(std::string_view name, int value) {
  Set(name, static_cast<float>(value));
}
void Animator::SetFloat(std::string_view name, float value) {
  Set(name, value);
}
void Animator::SetTrigger(std::string_view name) {
  if (Owner().Active()) Set(name, 1);
}
bool Animator::GetBool(std::string_view name) const {
  const int index = controller_ ? AnimatorMachine::IndexOf(controller_->Machine().parameters, name) : -1;
  return index >= 0 && parameters_[index] != 0;
}

int Animator::Layer(std::string_view name) const {
  return controller_ ? AnimatorMachine::IndexOf(controller_->Machine().layers, name) : -1;
}

AnimatorState Animator::State(int layer) const {
  // Without a controller there are no layers, so this check also protects the use of controller_
  // below. Play() relies on the same rule.
  if (layer < 0 || layer >= std::ssize(layers_)) return {};
  const LayerState& now = layers_[layer];
  if (now.state < 0) return {};
  const auto& states = controller_->Machine().layers[layer].states;
  const auto& state = states[now.state];
  return {state.name, state.tag, static_cast<float>(now.time)};
}

void Animator::Play(std::string_view state, int layer, float time) {
  if (layer < 0 || layer >= std::ssize(layers_) || !IsFinite(time)) return;
  const int index = AnimatorMachine::IndexOf(controller_->Machine().layers[layer].states, state);
  if (index >= 0) layers_[layer].Enter(index, std::max(time, 0.0f));
}

// If the clip has an event at exactly the time at which it starts, the next update raises that event, too.
void Animator::LayerState::Enter(int next, double at) {
  state = next;
  time = at;
  toldUpTo = std::nextafter(at, -1.0);
  // Without a fade, the new state's pose applies at once.
  fade = fadeTime = 0;
  ++entries;
}

Event<>& Animator::At(std::string_view name) {
  const auto known = events_.find(name);
  // An event is created when first asked for, even if no clip has it. References stay valid,
  // because a map doesn't move its elements when it grows.
  return known == events_.end() ? events_[std::string(name)] : known->second;
}

SceneObject& Animator::Skeleton() const {
  SceneObject* given = skeleton.Get();
  return given ? *given : Owner();
}

void Animator::FindNewSkeleton() {
  if (bonesOf_ != Ref<SceneObject>(&Skeleton())) FindBones();
}
// The pose that the objects have at this moment becomes their rest pose.
void Animator::FindBones() {
  bonesOf_ = &Skeleton();
  bones_.clear();
  leftHandBone_ = rightHandBone_ = nullptr;
  // Parents come before their children in bones_. The lambda receives itself as an argument
  // because it can't call itself by name.
  const auto collect = [this](const auto& self, const SceneObject& object) -> void {
    for (SceneObject* child : object.Children()) {
      bones_.push_back({child, child->LocalPosition(), child->LocalScale(), child->LocalRotation()});
      if (child->name == "LeftHand") leftHandBone_ = child;
      if (child->name == "RightHand") rightHandBone_ = child;
      self(self, *child);
    }
  };
  collect(collect, *bonesOf_);
  for (LayerState& layer : layers_) layer.fade = 0;  // it would fade from the old skeleton's pose
  // The indices in tracks_ refer to the old list of bones.
  BindClips();
}

void Animator::BindClips() {
  tracks_.clear();
  if (!controller_) return;
  const auto boneNamed = [this](const std::string& name) {
    // If several bones share a name, the first one is used. Destroyed objects are skipped.
    const auto found = std::find_if(bones_.begin(), bones_.end(), [&](const Bone& bone) {
      return bone.object && bone.object->name == name;
    });
    return found == bones_.end() ? -1 : static_cast<int>(found - bones_.begin());
  };
  for (const auto& clip : controller_->Clips()) {
    auto& bones = tracks_.emplace_back();
    // A track without a bone still gets an entry, -1, so that the indices match those of the
    // clip's tracks.
    for (const auto& track : clip->tracks) bones.push_back(boneNamed(track.object));
  }
}
