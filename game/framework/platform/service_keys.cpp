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
std::string Service::FeedbackMailAddress() {
  return DeploymentSetting("FeedbackMailAddress");
}
std::string Service::GdprMailAddress() {
  return DeploymentSetting("GdprMailAddress");
}
std::string Service::TermsAddress() {
  return DeploymentSetting("TermsAddress");
}
std::string Service::StorePage() {
  return DeploymentSetting("StorePage");
}
