#include "services/deployment.h"

#include "engine/base/json.h"
#include "engine/storage/files.h"

std::string DeploymentSetting(const std::string& name) {
  const auto text = Files::Read(Files::ContentFolder() / "Configs" / "Services.json");
  const auto settings =
      text ? ReadJson<OrderedMap<std::string, std::string>>(*text, "The settings of the services")
           : std::nullopt;
  return settings ? settings->Get(name) : std::string();
}
