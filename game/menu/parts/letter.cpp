/*
 * Composes a support e-mail and hands it to the platform's mail composer. The subject and the
 * first part of the body come from localized templates, filled with facts about the app and the
 * device. The lines about the account are added at the end.
 */
#include "game/menu/parts/letter.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/scene/application.h"
#include "game/account/own.h"
#include "game/framework/platform/apps_configuration.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/texts/localization.h"
#include "services/device/device.h"

// Local time, with the difference from UTC in whole hours.
static std::string LocalTime() {
  // With 15:30 on the local clock and 12:30 in UTC, the text ends in "15:30 UTC+3".
  const DateTime now = Clock::Shared().Utc(), local = Clock::Shared().Local();
  return local.ToText("yyyy-MM-dd HH:mm") + " UTC+" + ToText(static_cast<int>((local - now).TotalHours()));
}

static std::string WhoWrites() {
  const PlayFabLogin& login = Own::Login();
  // Without a login there is no name or id to give, so the letter asks the player to fill in the
  // nickname.
  if (!login.LoggedInUserInfo) return "[Please, enter your nickname here]\n";
  return "Nickname: " + login.LoggedInUserInfo->displayName +
         "\nSystemTag: " + login.LoggedInUserInfo->playFabId + "\n";
}

void WriteLetter(const std::string& address, const std::string& subjectKey) {
  const auto* texts = Localization::Instance();
  const auto say = [texts](const std::string& key) { return texts->GetValueByKey(key); };
  // Translations refer to these values by position: {0} name, {1} version, {2} language, {3}
  // service id. Changing their order here changes the subject in each language. A locale "en-US"
  // gives "EN".
  const std::string subject =
      Format(say(subjectKey), Application::Name(), Application::VersionText(),
             ToUpper(texts->Locale().substr(0, 2)), AppsConfiguration::RES_SERVICE_ID);
  const DeviceFacts& device = Device::Facts();
  const std::string body =
      Format(say("email_template"), device.model, device.operatingSystem, device.languageName, LocalTime());
  // The account lines are joined on after formatting, so braces in a nickname are not taken for
  // placeholders.
  PlatformUtil::ETShowMailComposer(address, subject, body + WhoWrites());
}
