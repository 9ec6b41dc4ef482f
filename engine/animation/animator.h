// Moves the bones of figures and the parts of guns. Its states run in full, seen or not, with or without a
// picture: the game waits for them.
#pragma once

#include "engine/animation/animator_controller.h"
#include "engine/animation/hand_ik.h"
#include "engine/base/event.h"
#include "engine/scene/scene_object.h"

struct AnimatorState {
  std::string_view name, tag;  // they live as long as the controller
  float time = 0;              // in passes of the clip; grows on
};

class Animator : public Component {
 public:
  enum class Culling { Always, Completely };  // what the scene asks for; states and bones go on in both

  void SetController(std::shared_ptr<AnimatorController> controller);  // may be none
  const std::shared_ptr<AnimatorController>& Controller() const { return controller_; }

  float speed = 1;
  bool rootMotion = false;
  Culling culling = Culling::Always;
  // All that hangs below it when the animator is created are its bones: each step writes them, at least back
  // to their rest pose. What is hung in later is never touched. None: the animator's own object.
  Ref<SceneObject> skeleton;

  void Rebind();  // back to the start, parameters as in the file; so does hiding the object
  // Parameters that the controller lacks are ignored and read as false. A trigger stays set until a move uses
  // it; on an inactive object it is dropped.
  void SetBool(std::string_view name, bool value);
  void SetInt(std::string_view name, int value);
  void SetFloat(std::string_view name, float value);
  void SetTrigger(std::string_view name);
  bool GetBool(std::string_view name) const;

  int Layer(std::string_view name) const;    // -1: no such layer
  AnimatorState State(int layer = 0) const;  // empty before the first step and without a controller
  void Play(std::string_view state, int layer, float time);

  Event<>& At(std::string_view name);  // raised by the clips' timed events, once in each pass
  // Set the goals here, each time: they hold for one step. The hands are the bones "LeftHand" and
  // "RightHand".
  Event<> OnHandIk;
  HandGoal leftHand, rightHand;

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  friend class AnimatorStep;  // runs the frame's step
  struct LayerState {
    int state = -1;  // -1: not begun
    double time = 0;
    double toldUpTo = 0;  // the timed events up to here have been raised
    int entries = 0;      // counts the states that were entered
    int taken = -1;       // the move of this step
    int previous = -1;    // the state that is faded out
    double previousTime = 0;
    float fade = 0, fadeTime = 0;  // seconds

    void Enter(int next, double at);
  };
  struct Bone {
    Ref<SceneObject> object;
    Vec3 restPlace{0}, restSize{1};
    Quat restTurn = kNoTurn;
  };
  SceneObject& Skeleton() const;
  void FindNewSkeleton();  // where the animator was made before its skeleton was named
  void FindBones();        // as they hang there now
  void BindClips();
  void Set(std::string_view name, float value);

  std::shared_ptr<AnimatorController> controller_;
  std::vector<float> parameters_;
  std::vector<LayerState> layers_;
  int beginnings_ = 0;  // counts them, and the times it was switched off: both end a running step

  Ref<SceneObject> bonesOf_;
  std::vector<Bone> bones_;
  std::vector<std::vector<int>> tracks_;  // for each clip and track the bone, or -1
  Ref<SceneObject> leftHandBone_, rightHandBone_;
  std::map<std::string, Event<>, std::less<>> events_;
};
