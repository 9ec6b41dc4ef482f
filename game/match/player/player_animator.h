// Animates the full figure of an avatar. The steps depend on its speed, the knees bend when it crouches, and
// back and head turn towards what it aims at.
#pragma once

#include "engine/scene/scene_object.h"

class Animator;
class Customization;

class kv_PlayerAnimator : public Component {
 public:
  // A chain of bones that bends towards the target.
  struct BendingSegment {
    std::string firstTransformName, lastTransformName;
    float thresholdAngleDifference = 0;  // smaller angles are ignored
    float bendingMultiplier = 0.6f;
    float maxAngleDifference = 30, maxBendingAngle = 80;
    float responsiveness = 5;
    bool OnlyVertical = false;

    Ref<SceneObject> firstTransform, lastTransform;
    float angleH = 0, angleV = 0;  // current angles
    Vec3 dirUp{0}, referenceLookDir{0}, referenceUpDir{0};
    std::vector<Quat> origRotations;  // one per bone, starting with firstTransform
  };
  struct NonAffectedJoints {
    Ref<SceneObject> joint;
    float effect = 0;  // 0: keeps its animated direction; 1: turns with the rest

    Vec3 animated{0};  // its animated direction in this frame
  };

  // Set by the template.
  Ref<::Customization> customization;
  Ref<SceneObject> networkTransform;  // the figure's parent
  std::vector<BendingSegment> segments;
  std::vector<NonAffectedJoints> nonAffectedJoints;
  Vec3 headLookVector{0, 0, 1}, headUpVector{0, 1, 0};
  bool overrideAnimation = false;

  // Input for the animation.
  Ref<SceneObject> mTarget;  // the object that the figure looks at
  Vec3 target{0};            // position of mTarget; keeps its last value if mTarget is null
  float effect = 1;          // how far the figure bends towards the target, from 0 to 1
  bool fire = false, readyAttack = false;
  Vec3 velocity{0};
  float crouch = 0;  // 0: standing; 1: fully crouched
  int JumpType = 0;
  bool IsMorkin = false;
  bool m_Update = true;

  bool Grounded() const { return grounded; }
  void SetGrounded(bool value) { grounded = value; }
  SceneObject* RootNode();  // may be null
  Animator* Anim();         // may be null
  void SetAnim(Animator* animator);
  void SetupSegments();

 protected:
  void WhenEnabled() override;
  void WhenStarted() override;
  void EachFrame() override;
  void AfterFrame() override;

 private:
  void OnCharacterChanged();
  void ControllerInfo();
  void Animate();
  void StepWhileTurning();
  void BendKnees();
  bool SetupSegment(BendingSegment& chain);
  void Aim(BendingSegment& chain, Quat parent) const;
  void Bend(BendingSegment& chain) const;

  Ref<SceneObject> rootNode;
  Ref<Animator> anim;
  bool grounded = true;
  Vec3 DirectionalSpeed{0};  // relative to the figure
  float lastYRotation = 0;
  std::array<Vec3, 10> sumValues{};  // recent values of DirectionalSpeed, for calculating the average
  int sumIntex = 0;

  Ref<SceneObject> hips, leftFoot, rightFoot;
  float crouchShown = 0;  // follows `crouch` smoothly
};
