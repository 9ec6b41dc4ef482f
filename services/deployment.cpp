#include "services/deployment.h"

#include "engine/storage/json_kind.h"

std::string DeploymentSetting(const std::string& name) {
  const auto settings = Resources::ReadFile<OrderedMap<std::string, std::string>>("Configs/Services");
  return settings ? settings->Get(name) : std::string();
}
