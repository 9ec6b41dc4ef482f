// The hit boxes of an avatar's body, and how it falls.
#pragma once

#include "game/match/photon_helper.h"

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
    float m_Multipler = 1;  // of the damage
    bool m_HeatShot = false;
  };

  // Set by the template.
  Ref<kv_PlayerAnimator> playerAnimator;
  Ref<::Customization> customization;
  float m_ForceFactor = 1;             // of the push that throws the body
  std::string HitBoxTag = "BodyPart";  // "LocalPlayer" on one's own: shots pass through

  std::vector<Part> HitBoxs;
  std::vector<Ref<RigidBody>> mRigidBody;
  std::vector<Ref<SkinnedRenderer>> SkinnedMeshes;

  void Init();  // with each new character
  void SetKinematic(bool kinematic);
  void RagdolledGuns(SceneObject* newParent);  // the guns fall; the body moves there, if given
  void Ragdolled(Vec3 push);                   // the body stays behind and falls
  void IgnorePlayerCollider();                 // the local player can walk through it

 protected:
  void WhenEnabled() override;

 private:
  void OnCharacterChanged(const std::string& character);
  void FindHitBoxes();
  Animator* FigureAnimator();
};

// Throws what falls. As if it had been pushed for the length of a frame: harder in shorter ones.
void PushBodies(const std::vector<Ref<RigidBody>>& bodies, Vec3 push);
