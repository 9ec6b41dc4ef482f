#include "game/framework/platform/service_keys.h"

#include "engine/storage/secrets.h"

std::string Service::PushServerApiKey() {
  return Secrets::Get("pushServerApiKey");
}
std::string Service::AndroidServerId() {
  return Secrets::Get("androidServerId");
}
