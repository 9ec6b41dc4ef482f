// Links the player's account to the social network. Their profile picture from there can then represent them
// in the game.
#pragma once

#include "engine/scene/scene_object.h"

// A button with two states, each of which may contain buttons of its own.
class LinkSocialButton : public Component {
 public:
  Ref<SceneObject> ConnectedState, DisconnectedState;  // either may be null

  bool Enabled() const;
  void SetEnabled(bool enabled);
  void Toggle(bool connected);
};

class SocialPlatformManager : public Component {
 public:
  Ref<LinkSocialButton> FacebookButton;

  void OnLoginFacebookButtonClick();
  void OnLogoutFacebookButtonClick();  // reloads the menu, which signs in again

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
