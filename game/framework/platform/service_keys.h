// The deployment's own keys and addresses.
#pragma once

#include "game/framework/platform/apps_configuration.h"

namespace Service {

std::string PushServerApiKey();       // 32 hexadecimal digits
std::string AndroidServerId();        // 13 digits
std::string RealtimeApplicationId();  // the rooms', a GUID

inline constexpr const char* feedbackMailAddress = AppsConfiguration::SUPPORT_EMAIL;
inline constexpr const char* gdprMailAddress = AppsConfiguration::PRIVACY_EMAIL;

}
