// Commands for the player's account. The service grants levels, boosts and money only to developers.
// The log shows what it refuses.
#include "engine/base/text.h"
#include "engine/storage/settings.h"
#include "game/account/playfab_manager.h"
#include "game/commands/console_commands.h"
#include "game/framework/core/tutorial.h"
#include "game/framework/platform/ads_manager.h"
#include "game/match/bots/bot_damage.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/shell/menu_hud.h"

namespace {

constexpr const char* kNoProfile = "Player Settings is null";
constexpr int kTopLevel = 100;
constexpr int kMuchMoney = 1'000'000;

// Both tutorial flags share this. "tutor 1" stores 1 under the key and answers "Tutorial Completed
// : ok!"; without a number nothing is stored and the usage is shown.
std::string SetFlag(const CommandWords& words, const char* key) {
  return WithNumber(words, "Tutorial Completed : ", "Use argument (1 - completed, 0 - not completed)",
                    [key](int value) {
                      Settings::SetInt(key, value);
                      return "ok!";
                    });
}

}

std::string CMDAddBoost(const CommandWords& words) {
  PlayFabManager& backend = *PlayFabManager::Instance();
  const auto player = backend.PlayerSettings();
  if (!player) return kNoProfile;
  // The words are the command, the boost's name and the minutes. A missing word, an unknown boost
  // and a bad number all end in the usage text below.
  const auto* boost = words.size() > 2 ? player->Items.Find(words[1]) : nullptr;
  const auto minutes = boost ? ToInt(words[2]) : std::nullopt;
  if (!minutes)
    return "AddBoost [name:BoostExperience,BoostDamage] [minutes] (e.g. 'AddBoost BoostExperience 60')";
  // The boost's end in Unix seconds by the store's clock: 60 minutes give now + 3600. It replaces
  // the earlier end and isn't added to it.
  const double now = backend.PlayFabStore().UtcNow().UnixSeconds();
  (*boost)->Timestamp = now + *minutes * 60.0;
  // Sends the whole list of items, in which the live profile has already been changed.
  backend.SetUserData("Items", JsonText(player->Items), true);
  return "OK!";
}

// The profile, the hub and the score table are checked before anything is changed, so an error
// answer leaves the player as he was.
std::string CMDSetMaxLevel(const CommandWords&) {
  PlayFabManager& backend = *PlayFabManager::Instance();
  const auto player = backend.PlayerSettings();
  if (!player) return kNoProfile;
  const auto* hub = Find<MainSceneConnection>();
  if (!hub) return "Can't find MainSceneConnection";
  std::vector<std::int64_t> scores;
  // One level is asked for, so the first score is the one for level 100. Level and experience are
  // set together to agree with each other.
  if (!backend.TryGetScoresToLevelUp({kTopLevel}, scores)) return "Can not change experience value!";
  player->Progress.CurrentLevel = kTopLevel;
  player->Progress.Experience = scores.front();
  backend.SetUserData("Progress", JsonText(player->Progress), true);
  backend.SendGolds(kMuchMoney);
  backend.SendCredits(kMuchMoney);
  // The menu is told to show the new values; this is what the hub was needed for.
  hub->_menuHUDController->View().UpdatePlayerInfo();
  return "OK!";
}

std::string CMDSetTutorialCompletedFlag(const CommandWords& words) {
  return SetFlag(words, Tutorial::kStoredAs);
}
std::string CMDSetTutorialUICompletedFlag(const CommandWords& words) {
  return SetFlag(words, "TutorialUICharacterComplete");
}

std::string CMDShowAd(const CommandWords& words) {
  if (!AdsManager::IsAlive()) return "AdsManager is null";
  // Only 1 shows a video. A larger number brings the usage, 0 or less just the label "Ad".
  return WithNumber(words, "Ad", " : Use argument (1 - rewarded video)", [](int kind) -> std::string {
    if (kind > 1) return " : Use argument ( 1 - rewarded video)";
    if (kind < 1) return "";
    AdsManager::Instance()->ShowRewardedVideo();
    return " : showing rewarded video";
  });
}

// Changes nothing. Wins and battles come from the statistics, the level from the profile, and the
// factor is worked out at the moment of the call.
std::string CMDShowBotCoef(const CommandWords&) {
  const PlayFabManager& backend = *PlayFabManager::Instance();
  const auto player = backend.PlayerSettings();
  if (!player) return "<b><color=#ff0505>Cant find PlayFabManager</color></b>";
  return Format(
      "<b><color=#0575ff>Player wins: {0}</color></b> \n"
      "<b><color=#0575ff>Player battles: {1}</color></b>\n"
      "<b><color=#0575ff>Player level: {2}</color></b>\n"
      "<b><color=#719e21>Bot Coef is {3} now!</color></b>",
      backend.GetStatistics("NumOfWins"), backend.GetStatistics("NumOfBattles"),
      player->Progress.CurrentLevel, DamageFactorOfPlayer());
}
