#include "services/device/remote_settings.h"

#include "engine/time/main_thread.h"

namespace {

// Without MaxPromoIapImpressionsCount, the game would use 0 and never show an offer.
std::unordered_map<std::string, double> values{
    {"MaxPromoIapImpressionsCount", 2},
    // Damage factors of bots, against each other and against the player. The latter depends on whether it is
    // the player's first, second or third match, and after the first victory on their level. It increases in
    // small steps, so that winning once doesn't make the next match much harder.
    {"BotVsBotDmgCoef", 0.3},
    {"MidDamage", 0.7},
    {"LowDamage", 0.8},
    {"LowestDamage", 0.9},
    {"HighDamage", 1},
    {"HigherDamage", 1.1},
    {"MaxDamage", 1.1}};

}

int RemoteSettings::GetInt(const std::string& key, int byDefault) {
  const auto found = values.find(key);
  return found == values.end() ? byDefault : static_cast<int>(found->second);
}
float RemoteSettings::GetFloat(const std::string& key, float byDefault) {
  const auto found = values.find(key);
  return found == values.end() ? byDefault : static_cast<float>(found->second);
}

Event<> RemoteSettings::OnUpdated;
void RemoteSettings::Update() {
  MainThread::Post([] { OnUpdated.Raise(); });
}

void RemoteSettings::Set(const std::string& key, double value) {
  values[key] = value;
}
void RemoteSettings::Remove(const std::string& key) {
  values.erase(key);
}
