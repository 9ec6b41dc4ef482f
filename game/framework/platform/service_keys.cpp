#include "game/framework/platform/service_keys.h"

#include "services/deployment.h"

std::string Service::PushServerApiKey() {
  return DeploymentSetting("PushServerApiKey");
}
std::string Service::AndroidServerId() {
  return DeploymentSetting("AndroidServerId");
}
std::string Service::RealtimeApplicationId() {
  return DeploymentSetting("RealtimeApplicationId");
}
