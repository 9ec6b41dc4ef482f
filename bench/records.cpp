// Compares reading a player's profile into its record with parsing the text alone.
#include "bench/compare.h"
#include "bench/length.h"
#include "services/backend/records/player_settings_data.h"

namespace {

// The loop in main sums its seconds over this many rounds, and the printed averages divide by it
// again. The final ratio needs no division, because both of its sums cover the same rounds.
const int kRounds = Times(1000);

// The profile of someone who has played for months: many items and weapons, and all loadouts.
std::string ProfileText() {
  constexpr int kItems = 150, kWeapons = 60, kLoadouts = 5, kRecentPlayers = 25;
  PlayerSettingsData profile;
  profile.Progress.Experience = 1'234'567;
  profile.Progress.FreeCrateTime = DateTime(2024, 5, 6, 7, 8, 9, DateTime::Kind::Utc);
  // The id ends in i, so it has 16 characters for the first ten players and 17 for the rest.
  for (int i = 0; i < kRecentPlayers; ++i)
    profile.Progress.RecentPlayers.push_back(
        {"Player " + std::to_string(i), "8F3C21A9D04E77B" + std::to_string(i)});
  for (int i = 0; i < kLoadouts; ++i) {
    auto loadout = std::make_shared<PlayerSettingsData::LoadoutData>();
    loadout->ArmorSet = {{"BodyArmor", "Kestrun::BodyArmor::Armor2"},
                         {"LegsArmor", "Sundral::LegsArmor::Armor1"}};
    profile.Loadouts.push_back(loadout);
  }
  for (int i = 0; i < kItems; ++i) {
    auto item = std::make_shared<ItemState>("BodyArmor");
    // The id is also the key in Items. If two items shared one, the second would replace the first
    // and the profile would shrink.
    item->ItemID = "Kestrun::BodyArmor::Armor" + std::to_string(i);
    item->Timestamp = 1'700'000'000.25;
    profile.Items[item->ItemID] = item;
  }
  for (int i = 0; i < kWeapons; ++i) {
    auto weapon = std::make_shared<WeaponState>();
    weapon->GunID = i;
    weapon->ShotsNumber = 4321 * i;
    profile.Weapons.push_back(weapon);
  }
  return JsonText(profile);
}

}

int main() {
  const std::string text = ProfileText();
  // Read once before any timing, so that writing starts from a record that came out of the same
  // text.
  const auto profile = *ReadJson<PlayerSettingsData>(text, "a profile");
  // Alternates between them, so that a busy machine slows them down equally.
  double parsing = 0, reading = 0, writing = 0;
  for (int round = 0; round < kRounds; ++round) {
    // Each result is a local of its lambda, so destroying it belongs to the timed call in all
    // three cases.
    parsing += SecondsOf([&] { const Json parsed = Json::parse(text); });
    reading += SecondsOf([&] { const auto read = ReadJson<PlayerSettingsData>(text, "a profile"); });
    writing += SecondsOf([&] { const std::string written = JsonText(profile); });
  }
  std::printf("reading a profile of %zu bytes takes %.0f us, and writing it %.0f us\n", text.size(),
              reading / kRounds * 1e6, writing / kRounds * 1e6);
  Compare("reading a profile, relative to parsing the text alone", reading / parsing, 0, 2);
}
