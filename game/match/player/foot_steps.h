// Plays the sounds of an avatar's steps, depending on its speed and the ground. The game that controls the
// avatar sends its steps to the others.
#pragma once

#include "game/match/rules/photon_helper.h"

class AudioClip;
class CharacterMover;
class NavAgent;
class kv_PlayerMovement;
class kv_PlayerSync;

class kv_FootSteps : public kv_PhotonHelper {
 public:
  using Sounds = std::vector<std::shared_ptr<AudioClip>>;

  // Set by the template.
  bool CanSyncSteps = true;
  Sounds m_dirtSounds, m_concreteSounds, m_WoodSounds, m_MetalSounds, m_WaterSounds;
  float m_minSpeed = 2, m_maxSpeed = 8;  // metres per second; the range for walking
  // Seconds between steps.
  float audioStepLengthCrouch = 0.65f, audioStepLengthWalk = 0.45f, audioStepLengthRun = 0.25f;
  float audioVolumeCrouch = 0.3f, audioVolumeWalk = 0.4f, audioVolumeRun = 1;
  Ref<SceneObject> FootStepPosition;  // where the game that controls the avatar plays the sounds

 protected:
  void WhenCreated() override;
  void EachFrame() override;
  void ListCalls(CallList& calls) override;

 private:
  struct Pace;
  std::array<Pace, 3> Paces() const;
  float Speed() const;  // metres per second
  void FeelGround();
  void Step(const Pace& pace, const std::string& surface, Vec3 place);
  void SyncSteps(std::string kind, std::string surface);
  const Sounds* SoundsOf(const std::string& surface) const;

  Ref<CharacterMover> characterController;
  Ref<kv_PlayerSync> playerSync;
  Ref<NavAgent> navMeshAgent;
  Ref<kv_PlayerMovement> movement;
  std::string m_MaterialHit;  // the tag of the last ground below
  double nextStep_ = 0;
};
