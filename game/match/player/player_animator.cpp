#include "game/match/player/player_animator.h"

#include <numeric>

#include "engine/animation/animator.h"
#include "engine/animation/hand_ik.h"
#include "engine/time/time.h"
#include "game/account/character/customization.h"
#include "game/match/rules/utility_helper.h"
#include "game/widgets/scene_tools.h"

namespace {

// Players who turn on the spot make steps. The speed of these steps in metres per second, for each degree
// turned in a frame, and its maximum.
constexpr float kStepForDegree = 0.2f, kLargestStep = 2;
constexpr float kSideways = 2;   // a higher ratio of speeds to the side and ahead counts as purely sideways
constexpr float kUpFollows = 5;  // how fast the upward direction of a chain changes, per second

// How far hips and feet are lowered when crouching, in metres. The capsule for crouching raises the avatar's
// root, so the feet must be further below it.
constexpr float kHipsSink = 0.5f, kFeetSink = 0.1f;
constexpr float kCrouchTime = 0.15f;  // seconds for crouching or standing up

// There is no animation between walking and running.
float Paced(float speed) {
  return speed > 4 && speed <= 5.9f ? 4 : speed;
}

// Returns how fast the clips with steps are played. The steps become longer and quicker with the speed, close
// to the steps that are heard.
float StepSpeed(float speed) {
  constexpr float kSlowest = 0.34f, kPerMetre = 0.09f;
  return kSlowest + kPerMetre * Paced(speed);
}

Vec3 FirstChildDirection(const SceneObject& joint) {
  return joint.Children().empty() ? Vec3(0) : joint.Children().front()->Position() - joint.Position();
}

}

void kv_PlayerAnimator::WhenEnabled() {
  if (customization) customization->OnCharacterChanged.Hear(this, &kv_PlayerAnimator::OnCharacterChanged);
}
void kv_PlayerAnimator::WhenStarted() {
  SetupSegments();
}
void kv_PlayerAnimator::OnCharacterChanged() {
  rootNode = {};
  anim = {};
  SetupSegments();
}

SceneObject* kv_PlayerAnimator::RootNode() {
  if (rootNode || !networkTransform) return rootNode.Get();
  for (SceneObject* const child : networkTransform->Children()) {
    if (child->Get<Animator>()) return (rootNode = child).Get();
  }
  if (Get<Animator>()) rootNode = &Owner();
  return rootNode.Get();
}
Animator* kv_PlayerAnimator::Anim() {
  if (anim) return anim.Get();
  SceneObject* const root = RootNode();
  if (root) anim = root->Get<Animator>();
  return anim.Get();
}
void kv_PlayerAnimator::SetAnim(Animator* animator) {
  anim = animator;
}

// --- steps ---

void kv_PlayerAnimator::EachFrame() {
  if (!m_Update) return;
  ControllerInfo();
  Animate();
}

void kv_PlayerAnimator::ControllerInfo() {
  const SceneObject* const root = RootNode();
  if (!root) return;
  DirectionalSpeed = root->DirectionToLocal(velocity);
  DirectionalSpeed.y = 0;
}

void kv_PlayerAnimator::Animate() {
  Animator* const animator = Anim();
  if (!animator || !animator->Controller()) return;
  // Without this, a player who moves almost sideways would seem to run forwards or backwards.
  if (!IsMorkin && std::abs(DirectionalSpeed.x) > kSideways * std::abs(DirectionalSpeed.z))
    DirectionalSpeed.z = 0;
  if (DirectionalSpeed.z < -0.1f) DirectionalSpeed.x = -DirectionalSpeed.x;
  StepWhileTurning();

  sumValues[sumIntex] = DirectionalSpeed;
  sumIntex = (sumIntex + 1) % static_cast<int>(sumValues.size());
  const Vec3 average =
      std::accumulate(sumValues.begin(), sumValues.end(), Vec3(0)) / static_cast<float>(sumValues.size());
  animator->SetFloat("X", Paced(average.x));
  animator->SetFloat("Z", Paced(average.z));
  animator->SetFloat("StepSpeed", StepSpeed(Length(average)));
  animator->SetBool("isGround", grounded);
  animator->SetInt("JumpType", JumpType);
  if (IsMorkin) return;
  animator->SetBool("ReadyAttack", readyAttack);
  animator->SetBool("Fire", fire);
}

void kv_PlayerAnimator::StepWhileTurning() {
  if (DirectionalSpeed.x != 0 || DirectionalSpeed.z != 0) return;
  const float turned = DeltaAngle(lastYRotation, Owner().EulerAngles().y);
  const float step = std::clamp(turned * kStepForDegree, -kLargestStep, kLargestStep);
  DirectionalSpeed += Vec3(step, 0, -std::abs(step));
}

// Changes the result of the animation: lowers the hips, and keeps the feet on the ground.
void kv_PlayerAnimator::BendKnees() {
  crouchShown = MoveTowards(crouchShown, crouch, Time::FrameTime() / kCrouchTime);
  if (crouchShown == 0 || !hips) return;
  const auto ground = [this](const SceneObject& foot) {
    return HandGoal{foot.Position() - kUp * kFeetSink * crouchShown, foot.Rotation(), 1, 1};
  };
  const HandGoal left = ground(*leftFoot), right = ground(*rightFoot);
  hips->SetPosition(hips->Position() - kUp * kHipsSink * crouchShown);
  ReachFor(*leftFoot, left);
  ReachFor(*rightFoot, right);
}

// --- bending towards the target ---

void kv_PlayerAnimator::SetupSegments() {
  m_Update = networkTransform && !networkTransform->Children().empty();
  if (!m_Update || !RootNode()) return;
  anim = RootNode()->Get<Animator>();
  hips = TransformDeepChildExtension::FindDeepChild(RootNode(), "Hips");
  leftFoot = TransformDeepChildExtension::FindDeepChild(RootNode(), "LeftFoot");
  rightFoot = TransformDeepChildExtension::FindDeepChild(RootNode(), "RightFoot");
  for (BendingSegment& chain : segments) {
    m_Update = SetupSegment(chain);
    if (!m_Update) return;
  }
}

// Returns false if the figure doesn't have these bones.
bool kv_PlayerAnimator::SetupSegment(BendingSegment& chain) {
  const SceneObject& root = *RootNode();
  chain.firstTransform = TransformDeepChildExtension::FindDeepChild(&root, chain.firstTransformName);
  chain.lastTransform = TransformDeepChildExtension::FindDeepChild(&root, chain.lastTransformName);
  if (!chain.firstTransform || !chain.lastTransform) return false;
  const SceneObject& parent = *chain.firstTransform->Parent();
  chain.referenceLookDir = parent.DirectionToLocal(root.DirectionToWorld(Normalize(headLookVector)));
  chain.referenceUpDir = parent.DirectionToLocal(root.DirectionToWorld(Normalize(headUpVector)));
  chain.dirUp = chain.referenceUpDir;
  chain.angleH = chain.angleV = 0;
  chain.origRotations.clear();
  for (const SceneObject* bone = chain.lastTransform.Get(); bone; bone = bone->Parent()) {
    chain.origRotations.insert(chain.origRotations.begin(), bone->LocalRotation());
    if (bone == chain.firstTransform.Get()) break;
  }
  return true;
}

void kv_PlayerAnimator::AfterFrame() {
  if (!m_Update || Time::Scale() == 0) return;
  BendKnees();
  if (mTarget) target = mTarget->Position();
  for (NonAffectedJoints& each : nonAffectedJoints) each.animated = FirstChildDirection(*each.joint);
  for (BendingSegment& chain : segments) {
    if (chain.firstTransform) Bend(chain);
  }
  for (const NonAffectedJoints& each : nonAffectedJoints) {
    const Vec3 bent = FirstChildDirection(*each.joint);
    const Vec3 wanted = Slerp(each.animated, bent, each.effect);
    each.joint->SetRotation(FromTo(bent, wanted) * each.joint->Rotation());
  }
  lastYRotation = Owner().EulerAngles().y;
}

// Moves the chain's two angles closer to the target. All directions are relative to the parent of the first
// bone.
void kv_PlayerAnimator::Aim(BendingSegment& chain, Quat parent) const {
  const Vec3 up = chain.referenceUpDir;
  const Vec3 goal = glm::conjugate(parent) * Normalize(target - chain.lastTransform->Position());
  const auto follow = [&chain](float offset) {
    const float counted = std::max(0.0f, std::abs(offset) - chain.thresholdAngleDifference);
    const float bend =
        std::max(counted * std::abs(chain.bendingMultiplier), std::abs(offset) - chain.maxAngleDifference);
    return std::copysign(bend, offset) * std::copysign(1.0f, chain.bendingMultiplier);
  };
  const float most = chain.maxBendingAngle;
  float aside = follow(kv_UtilityHelper::AngleAroundAxis(chain.referenceLookDir, goal, up));
  aside = chain.OnlyVertical ? std::clamp(aside, -1.0f, 1.0f) / 2.5f : std::clamp(aside, -most, most);
  const float upwards =
      follow(kv_UtilityHelper::AngleAroundAxis(ProjectOnPlane(goal, up), goal, glm::cross(up, goal)));

  const float share = Time::FrameTime() * chain.responsiveness;
  chain.angleH = Lerp(chain.angleH, aside, share);
  chain.angleV = Lerp(chain.angleV, std::clamp(upwards, -most, most), share);
}

void kv_PlayerAnimator::Bend(BendingSegment& chain) const {
  const auto length = static_cast<int>(chain.origRotations.size());
  if (overrideAnimation) {
    SceneObject* bone = chain.lastTransform.Get();
    for (int i = length - 1; i >= 0; --i, bone = bone->Parent())
      bone->SetLocalRotation(chain.origRotations[i]);
  }
  const Quat parent = chain.firstTransform->Parent()->Rotation();
  Aim(chain, parent);

  const Vec3 up = chain.referenceUpDir, ahead = chain.referenceLookDir;
  const Vec3 look = AngleAxis(chain.angleH, up) * AngleAxis(chain.angleV, glm::cross(up, ahead)) * ahead;
  chain.dirUp = Slerp(chain.dirUp, Normalize(ProjectOnPlane(up, look)), Time::FrameTime() * kUpFollows);
  chain.dirUp = Normalize(ProjectOnPlane(chain.dirUp, look));
  const Quat bend =
      parent * LookRotation(look, chain.dirUp) * glm::conjugate(parent * LookRotation(ahead, up));
  // Each bone turns by an equal share of the angle. Bones also turn with their parents, so the shares add up.
  const Quat part = Slerp(kNoTurn, bend, effect / static_cast<float>(length));
  SceneObject* bone = chain.lastTransform.Get();
  for (int i = 0; i < length; ++i, bone = bone->Parent()) bone->SetRotation(part * bone->Rotation());
}
