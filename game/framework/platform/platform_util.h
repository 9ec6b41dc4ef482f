// The device's own dialogs, mail and store page.
#pragma once

namespace PlatformUtil {

inline bool IsAmazon() {
  return false;
}
void ETShowMailComposer(const std::string& adress, const std::string& subject, const std::string& body);
void ShowAlert(const std::string& title, const std::string& msg);
void ShowRateUsPopUp();  // does nothing once the player has rated or declined
void OpenAppStore();

}
