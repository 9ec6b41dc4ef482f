#include "game/menu/social/social_link.h"

#include "engine/base/text.h"
#include "engine/scene/scenes.h"
#include "engine/ui/button.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/social/facebook_controller.h"
#include "game/menu/hub/main_scene_connection.h"
#include "services/device/game_services.h"
#include "services/rooms/client.h"

// --- the button ---

bool LinkSocialButton::Enabled() const {
  const auto* button = Owner().GetBelow<Button>(true);
  return button && button->interactable;
}
void LinkSocialButton::SetEnabled(bool enabled) {
  for (Button* button : Owner().GetAllBelow<Button>(true)) button->interactable = enabled;
}
void LinkSocialButton::Toggle(bool connected) {
  if (ConnectedState) ConnectedState->SetActive(connected);
  if (DisconnectedState) DisconnectedState->SetActive(!connected);
}

// --- linking and unlinking ---

// Reloads the menu from the beginning, because the player may now have another account.
static void ReloadScene() {
  Rooms::SetNickname(" ");
  if (Rooms::IsConnected()) Rooms::Disconnect();
  auto& backend = *PlayFabManager::Instance();
  backend.PlayFabLogin().ReloginNeeded = true;
  GameServices::SignOut();
  FacebookController::Instance()->RemoveMyProfilePicture();
  backend.PlayFabStore().Reset();
  Scenes::Load(Scenes::Active().index);
}

void SocialPlatformManager::WhenEnabled() {
  auto& login = Own::Login();
  login.OnLinkSuccess.Hear(this, &SocialPlatformManager::OnLinkSuccess);
  login.OnPlayFabError.Hear(this, &SocialPlatformManager::OnFailure);
  FacebookController::OnLoggedIn.Hear(this, &SocialPlatformManager::OnFacebookLoggedIn);
  login.FacebookLoggedIn = login.FacebookLoggedIn && FacebookController::Instance()->IsLoggedIn();
  FacebookButton->Owner().SetActive(true);
  FacebookButton->SetEnabled(true);
  FacebookButton->Toggle(login.FacebookLoggedIn);
}

void SocialPlatformManager::OnLoginFacebookButtonClick() {
  if (!FacebookButton->Enabled()) return;
  FacebookButton->SetEnabled(false);
  const bool isLoggedIn = FacebookController::Instance()->IsLoggedIn();
  Log::Write("SocialPlatformManager.LoginFacebook() loggedIn = " + ToText(isLoggedIn));
  if (isLoggedIn) return CheckFacebookForLogin();
  FacebookController::Instance()->Login2();
  StartRoutine(WaitForLogin());
}

// Enables the button again if the player cancels the login.
Routine SocialPlatformManager::WaitForLogin() {
  co_await Until([] { return !FacebookController::Instance()->IsExecuting(); });
  if (!FacebookController::Instance()->IsLoggedIn()) FacebookButton->SetEnabled(true);
}

void SocialPlatformManager::OnFacebookLoggedIn() {
  Log::Write("SocialPlatformManager.OnFacebookLoggedIn()");
  CheckFacebookForLogin();
}

// If another account is linked to this identity, the menu signs in to that account. But players who have
// unlinked their account before keep it, and the identity is linked to it instead.
void SocialPlatformManager::CheckFacebookForLogin() {
  const auto answer = [](bool hasAccount) {
    Log::Write("SocialPlatformManager.CheckFacebookForLogin() result = " + ToText(hasAccount));
    const auto profile = Own::Profile();
    if (hasAccount && !(profile && profile->Progress.CanRelinkFacebook)) return ReloadScene();
    Own::Login().LinkFacebook(FacebookController::Instance()->GetAccessToken());
  };
  Own::Login().CheckFacebook(FacebookController::Instance()->GetUserID(), IfAlive(this, answer));
}

void SocialPlatformManager::OnLinkSuccess(const std::string& platform) {
  Log::Write("SocialPlatformManager.OnLinkSuccess() " + platform);
  if (platform != "Facebook") return;
  FacebookButton->Toggle(true);
  FacebookButton->SetEnabled(true);
  SetCanRelinkFacebook(false);
  PlayFabManager::Instance()->SendUserData();
}

void SocialPlatformManager::SetCanRelinkFacebook(bool can) {
  const auto profile = Own::Profile();
  if (!profile || std::exchange(profile->Progress.CanRelinkFacebook, can) == can) return;
  PlayFabManager::Instance()->SetUserData("Progress", JsonText(profile->Progress), false);
}

// Blocks the menu until it is reloaded, because that would throw the player out of a match.
void SocialPlatformManager::OnLogoutFacebookButtonClick() {
  if (!FacebookButton->Enabled()) return;
  FacebookButton->SetEnabled(false);
  if (auto* hub = Owner().Root().Get<MainSceneConnection>()) hub->ShowPending(true);
  SetCanRelinkFacebook(true);
  // Removes the profile picture, which belongs to the social network.
  PlayFabManager::Instance()->UpdateAvatarUrl(true);
  PlayFabManager::Instance()->SendUserData([] {
    FacebookController::Instance()->Logout();
    ReloadScene();
  });
}
