/*
 * Popups that cover the game while it waits for the backend or can't go on, and CoverScreen(),
 * which makes the pending popup transparent while a loading screen is up.
 */
#include "game/account/connection_popups.h"

#include "engine/picture/screen.h"
#include "engine/scene/application.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/platform/service_keys.h"
#include "services/backend/client.h"

namespace {

constexpr double kLongSilence = 5;  // seconds

}

void PopupPending::WhenEnabled() {
  WaitingPopupView::WhenEnabled();
  KeepPicture();  // the service often answers immediately
}

void PopupPending::EachFrame() {
  if (silence) silence->SetActive(BackendClient::Shared().SilentSeconds() >= kLongSilence);
}

void PopupNewUpdateView::OnUpdateClick() {
  Service::StorePage().empty() ? Application::Quit() : PlatformUtil::OpenAppStore();
}

void PopupAlreadyLoggedInView::OnQuitClick() {
  Application::Quit();
}

void CoverScreen(bool covered) {
  const auto* popup =
      PopupManager::IsAlive() ? PopupManager::Instance()->GetRegisteredPopup<PopupPending>() : nullptr;
  // Only the opacity changes, so a popup that is still open when the loading screen goes becomes
  // visible again.
  if (auto* group = popup ? popup->Get<CanvasGroup>() : nullptr) group->opacity = covered ? 0 : 1;
  Screen::KeepAwake(covered);
}
