/*
 * Turns a backend refusal into an alert for the player, directly or as a ready-made error handler.
 */
#include "game/account/goods.h"

#include "game/framework/platform/platform_util.h"
#include "game/framework/texts/localization.h"

void TellRefusal(const BackendError& error, const std::string& key) {
  if (error.code != BackendError::kNoAnswer) PlatformUtil::ShowAlert("", Localization::GetValue(key, {}));
}

Else Refused(std::function<void()> then, const std::string& key) {
  return [then = std::move(then), key](const BackendError& error) {
    TellRefusal(error, key);
    // Runs even if no alert was shown.
    if (then) then();
  };
}
