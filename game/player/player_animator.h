// Moves the full figure of an avatar: its steps by the speed, its knees when it crouches, its back and head
// towards what it aims at.
#pragma once

#include "engine/scene/scene_object.h"

class Animator;
class Customization;

class kv_PlayerAnimator : public Component {
 public:
  // A chain of bones that bends towards the target.
  struct BendingSegment {
    std::string firstTransformName, lastTransformName;
    float thresholdAngleDifference = 0;  // degrees that don't count
    float bendingMultiplier = 0.6f;
    float maxAngleDifference = 30, maxBendingAngle = 80;
    float responsiveness = 5;
    bool OnlyVertical = false;

    Ref<SceneObject> firstTransform, lastTransform;
    float angleH = 0, angleV = 0;  // of now
    Vec3 dirUp{0}, referenceLookDir{0}, referenceUpDir{0};
    std::vector<Quat> origRotations;  // one for each bone, the first one first
  };
  struct NonAffectedJoints {
    Ref<SceneObject> joint;
    float effect = 0;  // 0: keeps the direction that the animation gave it

    Vec3 animated{0};  // that direction
  };

  // Set by the template.
  Ref<::Customization> customization;
  Ref<SceneObject> networkTransform;  // holds the figure
  std::vector<BendingSegment> segments;
  std::vector<NonAffectedJoints> nonAffectedJoints;
  Vec3 headLookVector{0, 0, 1}, headUpVector{0, 1, 0};
  bool overrideAnimation = false;

  // What the figure is to show.
  Ref<SceneObject> mTarget;  // what it looks at
  Vec3 target{0};            // where that is; kept without mTarget
  float effect = 1;          // how far it bends towards it
  bool fire = false, readyAttack = false;
  Vec3 velocity{0};
  float crouch = 0;  // 0: it stands, 1: it is as low as it gets
  int JumpType = 0;
  bool IsMorkin = false;
  bool m_Update = true;

  bool Grounded() const { return grounded; }
  void SetGrounded(bool value) { grounded = value; }
  SceneObject* RootNode();  // or none
  Animator* Anim();         // or none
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
  Vec3 DirectionalSpeed{0};  // as the figure sees it
  float lastYRotation = 0;
  std::array<Vec3, 10> sumValues{};  // the last ones
  int sumIntex = 0;

  Ref<SceneObject> hips, leftFoot, rightFoot;
  float crouchShown = 0;  // follows `crouch`
};
