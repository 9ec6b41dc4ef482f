// What a deployment sets for itself, without compiling: its keys with other services and its own addresses,
// in content/Configs/Services.json.
#pragma once

std::string DeploymentSetting(const std::string& name);  // empty when it isn't there
