// Measures reading a player's profile into its record. This may take at most twice as long as parsing the
// text alone.
#include <benchmark/benchmark.h>

#include "services/backend/records/player_settings_data.h"

namespace {

// The profile of someone who has played for months: many items and weapons, and all loadouts.
std::string ProfileText() {
  constexpr int kItems = 150, kWeapons = 60, kLoadouts = 5, kRecentPlayers = 25;
  PlayerSettingsData profile;
  profile.Progress.Experience = 1'234'567;
  profile.Progress.FreeCrateTime = DateTime(2024, 5, 6, 7, 8, 9, DateTime::Kind::Utc);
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

double SecondsOf(const std::function<void()>& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Alternates between both, so that a busy machine slows them down equally.
void ReadProfile(benchmark::State& state) {
  const std::string text = ProfileText();
  double parsing = 0, reading = 0;
  for (auto _ : state) {
    parsing += SecondsOf([&] { benchmark::DoNotOptimize(Json::parse(text)); });
    const double seconds =
        SecondsOf([&] { benchmark::DoNotOptimize(ReadJson<PlayerSettingsData>(text, "a profile")); });
    reading += seconds;
    state.SetIterationTime(seconds);
  }
  state.counters["times_parsing"] = reading / parsing;
}
BENCHMARK(ReadProfile)->UseManualTime()->Unit(benchmark::kMicrosecond);

void WriteProfile(benchmark::State& state) {
  const auto profile = *ReadJson<PlayerSettingsData>(ProfileText(), "a profile");
  for (auto _ : state) benchmark::DoNotOptimize(JsonText(profile));
}
BENCHMARK(WriteProfile)->Unit(benchmark::kMicrosecond);

}

BENCHMARK_MAIN();
