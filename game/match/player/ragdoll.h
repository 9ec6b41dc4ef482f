// Replaces the local player's avatar when it dies. Shows the falling body and the kill camera, and waits for
// the respawn.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class Camera;
class kv_KillCam;
class kv_RoomMenu;

class kv_Ragdoll : public Component {
 public:
  // Set by the template.
  Ref<SceneObject> KillCamera;
  Ref<kv_KillCam> KillCamScript;
  float m_ForceFactor = 1;

  // Call this first. The kill camera starts with the view of the dead player.
  void SeeOnFrom(const Camera& eyes);
  void RespawnAfter(float seconds, const std::string& killer, const std::string& weapon, int rarity,
                    int level, Vec3 push);

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenStarted() override;

 private:
  void End();
  Routine Wait(float seconds);

  Ref<kv_RoomMenu> m_roomMenu;
  Vec3 m_velocity{0};  // the push that throws the body at the start
};
