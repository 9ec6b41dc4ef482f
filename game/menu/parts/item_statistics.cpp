/*
 * Turns one of a player's numbers into text, chosen by `type`: a ratio of kills to deaths, a
 * duration, or a plain count. UpdateView() gets its values through GetStatistics() and
 * SecondsInBattle(), which prefer what InitCustom() stored and otherwise read the local player's
 * account. InitCustom() draws nothing itself, so a call after the object was enabled needs an
 * UpdateView() to follow.
 */
#include "game/menu/parts/item_statistics.h"

#include "engine/base/text.h"
#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/texts/localization.h"

namespace {

// 93784 seconds make 1563 minutes and 26 hours, shown as "1.02:03:04": one day, then 26 % 24
// hours.
std::string Duration(std::int64_t seconds) {
  const std::int64_t minutes = seconds / 60, hours = minutes / 60;
  return Format("{0}.{1:00}:{2:00}:{3:00}", hours / 24, hours % 24, minutes % 60, seconds % 60);
}

}

void ItemStatistics::InitCustom(std::optional<Statistics> stats, std::int64_t timeInBattle) {
  Stats = std::move(stats);
  TimeInBattle = timeInBattle;
}

int ItemStatistics::GetStatistics(const std::string& name) const {
  // The prefix depends on the local player's mode, also when the statistics are another player's.
  const std::string full = (Own::IsInTournament() ? "TNM_" : "") + name;
  return Stats ? Stats->Get(full) : PlayFabManager::Instance()->GetStatistics(full);
}

std::int64_t ItemStatistics::SecondsInBattle() const {
  // A given time of 0 counts as given; the local profile is not asked then.
  if (TimeInBattle) return *TimeInBattle;
  const auto profile = Own::Profile();
  if (!profile) return 0;
  return Own::IsInTournament() ? profile->Tournament.timeInBattle : profile->Progress.TimeInBattle;
}

void ItemStatistics::UpdateView() {
  if (type == Type::RatingKD) {
    // At least one death, so that nothing is divided by zero: 7 kills without a death show 7.0.
    const int deaths = std::max(GetStatistics("NumOfDeaths"), 1);
    const float rating = static_cast<float>(GetStatistics("NumOfKills")) / static_cast<float>(deaths);
    countText->text = Replace(Format("{0:0.0}", rating), ".", Localization::GetValue("decimal_sign", {}));
  } else if (type == Type::TimeInBattle) {
    countText->text = Duration(SecondsInBattle());
  } else {
    // The enumerator's name is the statistic's key, so renaming one changes what is looked up.
    countText->text = ToText(GetStatistics(std::string(EnumName(type))));
  }
}
