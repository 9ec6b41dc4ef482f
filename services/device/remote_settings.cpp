#include "services/device/remote_settings.h"

#include "engine/time/main_thread.h"

namespace {

// A missing key would count as 0 there, and no offer would ever be shown.
std::unordered_map<std::string, double> values{
    {"MaxPromoIapImpressionsCount", 2},
    // How hard bots hit each other, and how hard the player: in his first, second and third match, and by his
    // level as soon as he has won. It rises in small steps, or who wins for once would be worse off for it.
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
