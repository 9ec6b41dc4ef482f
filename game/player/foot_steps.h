// The sounds of an avatar's steps, by ground and pace. Whoever moves it tells the others.
#pragma once

#include "game/match/photon_helper.h"

class AudioClip;
class CharacterMover;
class NavAgent;
class kv_PlayerSync;

class kv_FootSteps : public kv_PhotonHelper {
 public:
  using Sounds = std::vector<std::shared_ptr<AudioClip>>;

  // Set by the template.
  bool CanSyncSteps = true;
  Sounds m_dirtSounds, m_concreteSounds, m_WoodSounds, m_MetalSounds, m_WaterSounds;
  float m_minSpeed = 2, m_maxSpeed = 8;  // a walk lies between
  float audioStepLengthCrouch = 0.65f, audioStepLengthWalk = 0.45f, audioStepLengthRun = 0.25f;  // seconds
  float audioVolumeCrouch = 0.3f, audioVolumeWalk = 0.4f, audioVolumeRun = 1;
  Ref<SceneObject> FootStepPosition;  // where its player hears them

 protected:
  void WhenCreated() override;
  void EachFrame() override;
  void ListCalls(CallList& calls) override;

 private:
  struct Pace;
  std::array<Pace, 3> Paces() const;
  void FeelGround();
  void Step(const Pace& pace, const std::string& surface, Vec3 place);
  void SyncSteps(std::string kind, std::string surface);
  const Sounds* SoundsOf(const std::string& surface) const;

  Ref<CharacterMover> characterController;
  Ref<kv_PlayerSync> playerSync;
  Ref<NavAgent> navMeshAgent;
  std::string m_MaterialHit;  // the tag of the ground that was last below
  double nextStep_ = 0;
};
