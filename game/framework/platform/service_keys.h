// The deployment's own keys and addresses.
#pragma once

namespace Service {

std::string PushServerApiKey();       // 32 hexadecimal digits
std::string AndroidServerId();        // 13 digits
std::string RealtimeApplicationId();  // the rooms', a GUID

inline constexpr const char* feedbackMailAddress = "support@orvanta.example";
inline constexpr const char* gdprMailAddress = "privacy@orvanta.example";

}
