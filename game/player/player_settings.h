// What makes an avatar one's own or somebody else's. It is the first component on the avatar's root: what it
// hides there never wakes.
#pragma once

#include "game/match/photon_helper.h"

class Customization;
class Renderer;
class kv_BodyPartManager;

class kv_PlayerSettings : public kv_PhotonHelper {
 public:
  Team m_Team = Team::All;

  // Set by the template.
  Ref<kv_BodyPartManager> body;               // casts its owner's shadow, and is seen by the others alone
  std::vector<Ref<SceneObject>> ownObjects;   // what only the player himself needs: hidden for the others
  std::vector<Ref<Component>> ownComponents;  // and switched off

  void HideBody();  // once more after each change of what the body wears or holds

 protected:
  void WhenCreated() override;

 private:
  void BecomeOwn();
  void BecomeForeign();
  void ShowBody();

  std::vector<Ref<Renderer>> unseen_;
};
