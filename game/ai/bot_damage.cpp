/*
 * Picks the one remote setting that scales a gun's damage for the local player: by his level once
 * he has a win, by his number of battles until then. A setting that isn't there counts as 1, which
 * leaves the damage unchanged.
 */
#include "game/ai/bot_damage.h"

#include "game/backend/account/player_settings_data.h"
#include "game/backend/account/playfab_manager.h"
#include "services/device/remote_settings.h"

namespace {

float FactorOf(const char* key) {
  return RemoteSettings::GetFloat(key, 1);
}

float FactorOfWinner(int level) {
  if (level <= 2) return FactorOf("HighDamage");
  return FactorOf(level == 4 ? "HigherDamage" : "MaxDamage");
}

// Where two thresholds are equal, the later one counts.
float FactorOfNewcomer(int battles) {
  // Compared for equality, not as a range: with the default thresholds 0 battles give MidDamage, 1
  // LowDamage, 2 LowestDamage, and from 3 on the factor is 1 again.
  if (battles == RemoteSettings::GetInt("LossesBeforeLastDamageReduction", 2))
    return FactorOf("LowestDamage");
  if (battles == RemoteSettings::GetInt("LossesBeforeSecondDamageReduction", 1)) return FactorOf("LowDamage");
  if (battles == RemoteSettings::GetInt("LossesBeforeFirstDamageReduction", 0)) return FactorOf("MidDamage");
  return 1;
}

}

float DamageFactorOfPlayer() {
  const PlayFabManager& backend = *PlayFabManager::Instance();
  const auto player = backend.PlayerSettings();
  if (!player) return 1;
  return backend.GetStatistics("NumOfWins") != 0 ? FactorOfWinner(player->Progress.CurrentLevel)
                                                 : FactorOfNewcomer(backend.GetStatistics("NumOfBattles"));
}
