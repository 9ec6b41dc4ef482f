/*
 * Keeps a flag for each kind of trouble and shows a panel with a localized text about it. The
 * server's flag follows the two events of CheckInternetService, so it can be cleared again, while
 * the other two stay set once raised. Any combines the three.
 */
#include "app/troubles.h"

#include "engine/scene/application.h"
#include "game/account/connection_popups.h"
#include "game/framework/core/popup_manager.h"
#include "game/framework/platform/check_internet.h"
#include "game/framework/texts/localization.h"
#include "services/panels/panel.h"
#include "services/rooms/client.h"

namespace {

bool isServerMissing = false, isFolderUnwritable = false, isAccountDamaged = false;

void GoOn() {}

Panel& Show(const std::string& key, const std::string& what, void (*then)() = GoOn) {
  const auto text = [](const std::string& of) { return Localization::GetValue(of, {}); };
  return Panel::Show({text("product_name"), Format(text(key), what), {"OK"}},
                     [then](int, const std::string&) { then(); });
}

}

void Troubles::WatchServer(const std::string& address) {
  // A state is only reported if it comes after the last one in this list.
  enum class State { Unknown, Silent, Answered, Untrusted };
  struct Watch {
    State state = State::Unknown;
    Ref<Panel> panel;
  };
  // Both callbacks hold this pointer, so the state outlives WatchServer and they share it.
  const auto watch = std::make_shared<Watch>();
  auto& service = *CheckInternetService::Instance();
  service.onInternetConnectionLost.Add([watch, address](bool isUntrusted) {
    const State state = isUntrusted ? State::Untrusted : State::Silent;
    const bool plays = watch->state == State::Answered && Rooms::InRoom();  // reported after the match
    // Once the server has answered, silence ranks lower and is skipped, but an untrusted
    // certificate still gets through. During a match the state stays as it is, so a later event
    // can report the trouble.
    if (watch->state >= state || plays) return;
    watch->state = state;
    isServerMissing = true;
    Log::Error("The server " + address +
               (isUntrusted ? " has a certificate that this device doesn't trust" : " doesn't answer"));
    // Presses the only button of the earlier panel, so that two messages about the server don't
    // pile up.
    if (watch->panel) watch->panel->Choose(0);
    watch->panel = &Show(isUntrusted ? "trouble_certificate" : "trouble_server", address);
  });
  service.onInternetConnectionAppear.Add([watch, address] {
    // Reads and clears the flag in one step, so the log line and the reconnecting below happen
    // once per reported loss.
    const bool wasMissing = std::exchange(isServerMissing, false);
    if (wasMissing) Log::Write("The server " + address + " answers");
    watch->state = State::Answered;
    if (watch->panel) watch->panel->Choose(0);
    auto* lost = PopupManager::Instance()->GetRegisteredPopup<PopupLostConnectionView>();
    if (wasMissing && lost && lost->Owner().Active()) lost->OnBtnReconnect();
  });
}

void Troubles::TellUnwritable(const std::filesystem::path& playerFolder) {
  isFolderUnwritable = true;
  Log::Error("Nothing is saved: the folder " + playerFolder.string() + " can't be written");
  Show("trouble_folder", playerFolder.string());
}

void Troubles::TellDamage() {
  // The exchange returns the old value, so further calls show no second panel.
  if (!std::exchange(isAccountDamaged, true)) Show("trouble_damage", {}, Application::Quit);
}

bool Troubles::Any() {
  return isServerMissing || isFolderUnwritable || isAccountDamaged;
}
