/*
 * Passes requests for mail, alerts and ratings on to the device. The rating dialog reports back to
 * RateUSPopupComplete, whose saved flag decides whether ShowRateUsPopUp asks again.
 */
#include "game/framework/platform/platform_util.h"

#include "engine/net/http_message.h"
#include "engine/storage/settings.h"
#include "game/framework/platform/service_keys.h"
#include "game/framework/texts/localization.h"
#include "services/device/device.h"
#include "services/device/dialogs.h"

namespace {

constexpr const char* kIsRated = "IsRateUs";

std::string Text(const char* key) {
  return Localization::GetValue(key, key);
}

void RateUSPopupComplete(RateAnswer answer) {
  if (answer == RateAnswer::Remind) {
    Log::Write("REMIND button pressed");
  } else {
    // Any answer but Remind ends the asking for good, a refusal included.
    Settings::SetInt(kIsRated, 1);
  }
}

}

void PlatformUtil::ETShowMailComposer(const std::string& adress, const std::string& subject,
                                      const std::string& body) {
  // Subject and body are encoded because a bare & in them would start a new field of the address.
  // The mail address itself goes in unchanged.
  Device::OpenAddress("mailto:" + adress + "?subject=" + Http::EncodePercent(subject) +
                      "&body=" + Http::EncodePercent(body));
}

void PlatformUtil::ShowAlert(const std::string& title, const std::string& msg) {
  Device::ShowMessage(title, msg);
}

void PlatformUtil::ShowRateUsPopUp() {
  const std::string store = Service::StorePage();
  // Without a store page there is nowhere to send the player, so the question isn't asked.
  if (store.empty() || Settings::GetInt(kIsRated) == 1) return;
  Device::AskForRating({Text("rateme_title"), Text("rateme_body"), Text("rate_now_button_text"),
                        Text("remind_me_later_button_text"), Text("no_thanks")},
                       store, RateUSPopupComplete);
}

void PlatformUtil::OpenAppStore() {
  Device::OpenAddress(Service::StorePage());
}
