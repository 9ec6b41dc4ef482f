#include "services/device/remote_settings.h"

#include "engine/time/main_thread.h"

namespace {

// A missing key would count as 0 there, and no offer would ever be shown.
std::unordered_map<std::string, double> values{{"MaxPromoIapImpressionsCount", 2}};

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
