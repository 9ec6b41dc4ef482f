#include "services/device/remote_settings.h"

#include "engine/time/main_thread.h"

namespace {

// A missing key would count as 0 there, and no offer would ever be shown.
std::unordered_map<std::string, double> values{
    {"MaxPromoIapImpressionsCount", 2},
    // How hard bots hit: each other, newcomers after their first defeats, and winners by their level.
    {"BotVsBotDmgCoef", 0.2},
    {"MidDamage", 0.8},
    {"LowDamage", 0.65},
    {"LowestDamage", 0.5},
    {"HighDamage", 1},
    {"HigherDamage", 1.15},
    {"MaxDamage", 1.3}};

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
