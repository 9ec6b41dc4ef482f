// Moves the bones of characters and the parts of guns. Its states advance even if the object can't be seen or
// nothing is drawn, because the game waits for them.
#pragma once

#include "engine/animation/animator_controller.h"
#include "engine/animation/hand_ik.h"
#include "engine/base/event.h"
#include "engine/scene/scene_object.h"

struct AnimatorState {
  std::string_view name, tag;  // valid as long as the controller exists
  float time = 0;              // in passes of the clip: 2.5 is the middle of the third pass
};

class Animator : public Component {
 public:
  enum class Culling { Always, Completely };  // has no effect: states and bones are always updated

  void SetController(std::shared_ptr<AnimatorController> controller);  // null removes it
  const std::shared_ptr<AnimatorController>& Controller() const { return controller_; }

  float speed = 1;
  bool rootMotion = false;
  Culling culling = Culling::Always;
  // Everything below this object when the animator is created is a bone. Each update writes all bones; those
  // that no clip moves return to their rest pose. Objects added later are never changed. Null: the animator's
  // own object.
  Ref<SceneObject> skeleton;

  // Returns to the start, and resets the parameters. Also happens when the object is deactivated.
  void Rebind();
  // Parameters that the controller doesn't have are ignored, and read as false. A trigger stays set until a
  // transition uses it. Triggers of inactive objects are ignored.
  void SetBool(std::string_view name, bool value);
  void SetInt(std::string_view name, int value);
  void SetFloat(std::string_view name, float value);
  void SetTrigger(std::string_view name);
  bool GetBool(std::string_view name) const;

  int Layer(std::string_view name) const;    // -1 if there is none
  AnimatorState State(int layer = 0) const;  // empty before the first update and without a controller
  void Play(std::string_view state, int layer, float time);

  Event<>& At(std::string_view name);  // raised by timed events of the clips, once in each pass
  // Raised in each update. Handlers set the goals below, which only apply to that update. The hands are the
  // bones named "LeftHand" and "RightHand".
  Event<> OnHandIk;
  HandGoal leftHand, rightHand;

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  friend class AnimatorStep;  // updates the animator in each frame
  struct LayerState {
    int state = -1;  // -1: not started
    double time = 0;
    double toldUpTo = 0;           // timed events up to this time have been raised
    int entries = 0;               // how many states have been entered
    int taken = -1;                // index of the transition taken in this update, or -1
    float fade = 0, fadeTime = 0;  // seconds: how long the state fades in, and how much of that has passed
    // The pose that the layer has left, from which the state fades in. Empty for bones that it didn't move.
    std::vector<std::optional<BoneOffset>> left;

    void Enter(int next, double at);
    bool Fades() const { return fadeTime < fade; }
  };
  struct Bone {
    Ref<SceneObject> object;
    Vec3 restPlace{0}, restSize{1};
    Quat restTurn = kNoTurn;
  };
  SceneObject& Skeleton() const;
  void FindNewSkeleton();  // needed if `skeleton` was set after the animator was created
  void FindBones();        // finds all objects that are below the skeleton now
  void BindClips();
  void Set(std::string_view name, float value);

  std::shared_ptr<AnimatorController> controller_;
  std::vector<float> parameters_;
  std::vector<LayerState> layers_;
  int beginnings_ = 0;  // changes on each Rebind and when disabled, which ends an update in progress

  Ref<SceneObject> bonesOf_;
  std::vector<Bone> bones_;
  std::vector<std::vector<int>> tracks_;  // for each clip and track: the index of the bone, or -1
  Ref<SceneObject> leftHandBone_, rightHandBone_;
  std::map<std::string, Event<>, std::less<>> events_;
};
