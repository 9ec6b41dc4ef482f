// The tie between the player's account and the social network: his picture there can stand for him in the
// game.
#pragma once

#include "engine/scene/scene_object.h"

// A button with two looks. Both may hold buttons of their own.
class LinkSocialButton : public Component {
 public:
  Ref<SceneObject> ConnectedState, DisconnectedState;  // either may be none

  bool Enabled() const;
  void SetEnabled(bool enabled);
  void Toggle(bool connected);
};

class SocialPlatformManager : public Component {
 public:
  Ref<LinkSocialButton> FacebookButton;

  void OnLoginFacebookButtonClick();
  void OnLogoutFacebookButtonClick();  // the menu then signs in anew

 protected:
  void WhenEnabled() override;

 private:
  Routine WaitForLogin();
  void OnFacebookLoggedIn();
  void CheckFacebookForLogin();
  void OnLinkSuccess(const std::string& platform);
  void OnFailure() { FacebookButton->SetEnabled(true); }
  static void SetCanRelinkFacebook(bool can);
};
