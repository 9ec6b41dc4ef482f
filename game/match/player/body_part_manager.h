// Manages the hit boxes of an avatar's body, and turns it into a ragdoll when it dies.
#pragma once

#include "game/match/rules/photon_helper.h"

class Animator;
class Collider;
class Customization;
class RigidBody;
class SkinnedRenderer;
class kv_PlayerAnimator;

class kv_BodyPartManager : public kv_PhotonHelper {
 public:
  struct Part {
    std::string name;
    Ref<Collider> m_Collider;
    float m_Multipler = 1;  // damage is multiplied by this
    bool m_HeatShot = false;
  };

  // Set by the template.
  Ref<kv_PlayerAnimator> playerAnimator;
  Ref<::Customization> customization;
  float m_ForceFactor = 1;  // multiplies the push that throws the body
  // "LocalPlayer" on the local player's own body, so that their shots pass through it.
  std::string HitBoxTag = "BodyPart";

  std::vector<Part> HitBoxs;
  std::vector<Ref<RigidBody>> mRigidBody;
  std::vector<Ref<SkinnedRenderer>> SkinnedMeshes;

  void Init();  // call this after each change of the character
  void SetKinematic(bool kinematic);
  void RagdolledGuns(SceneObject* newParent);  // drops the guns, and moves the body to newParent, if given
  void Ragdolled(Vec3 push);                   // detaches the body and lets it fall
  void IgnorePlayerCollider();                 // lets the local player walk through this body

 protected:
  void WhenEnabled() override;

 private:
  void OnCharacterChanged(const std::string& character);
  void FindHitBoxes();
  Animator* FigureAnimator();
};

// Throws bodies by applying the push as if it lasted for the current frame. So the effect is stronger in
// shorter frames.
void PushBodies(const std::vector<Ref<RigidBody>>& bodies, Vec3 push);
