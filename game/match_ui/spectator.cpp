/*
 * Defines the spectator controller's methods with empty bodies: showing, hiding and the event
 * handlers return at once and leave the view, the timer and the stored player as they are.
 */
#include "game/match_ui/spectator.h"

void SpectatorController::Show(float, bool) {}
// The first arguments choose the overload: a time and a flag pick the one above, two strings this
// one.
void SpectatorController::Show(const std::string&, const std::string&, int, int, float, std::int64_t, int,
                               const std::string&, const std::string&, const std::string&) {}
void SpectatorController::UpdatePlayerInfo(const std::string&, const std::string&, int, int, std::int64_t,
                                           int, const std::string&, const std::string&, const std::string&) {}
void SpectatorController::ChangeFollowInfo(const std::string&) {}
void SpectatorController::ShowSwitchButton(bool) {}
void SpectatorController::Hide() {}
void SpectatorController::OnBtnContinueClick() {}
void SpectatorController::OnFBProfilePictureLoaded(const std::string&, const std::shared_ptr<Texture>&) {}
void SpectatorController::OnCreate() {}
void SpectatorController::_OnEnable() {}
void SpectatorController::_OnDisable() {}
void SpectatorController::OnUpdate() {}
void SpectatorController::OnReleaseResource() {}
