// What a deployment sets for itself: its keys and ids with other services, in content/Configs/Services.json.
#pragma once

std::string DeploymentSetting(const std::string& name);  // empty when it isn't there
