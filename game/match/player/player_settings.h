// Sets up an avatar for its own player or for the others. Must be the first component on the avatar's root,
// so that the objects and components that it disables never run.
#pragma once

#include "game/match/rules/photon_helper.h"

class Customization;
class Renderer;
class kv_BodyPartManager;

class kv_PlayerSettings : public kv_PhotonHelper {
 public:
  Team m_Team = Team::All;

  // Set by the template.
  Ref<kv_BodyPartManager> body;               // other players see it; its own player only sees its shadow
  std::vector<Ref<SceneObject>> ownObjects;   // needed only by the avatar's own player; hidden for others
  std::vector<Ref<Component>> ownComponents;  // the same for components, which are disabled

  void HideBody();  // call this again after each change to the body's clothes or weapons

 protected:
  void WhenCreated() override;

 private:
  void BecomeOwn();
  void BecomeForeign();
  void ShowBody();

  std::vector<Ref<Renderer>> unseen_;
};
