/*
 * Each function asks for the deployment record again and returns one field as a text of the
 * caller's own, so nothing is kept here between calls.
 */
#include "game/framework/platform/service_keys.h"

#include "services/deployment.h"

std::string Service::PushServerApiKey() {
  return ReadDeployment().PushServerApiKey;
}
std::string Service::AndroidServerId() {
  return ReadDeployment().AndroidServerId;
}
std::string Service::RealtimeApplicationId() {
  return ReadDeployment().RealtimeApplicationId;
}
std::string Service::FeedbackMailAddress() {
  return ReadDeployment().FeedbackMailAddress;
}
std::string Service::GdprMailAddress() {
  return ReadDeployment().GdprMailAddress;
}
std::string Service::TermsAddress() {
  return ReadDeployment().TermsAddress;
}
std::string Service::StorePage() {
  return ReadDeployment().StorePage;
}
