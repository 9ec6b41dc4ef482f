// The deployment's own keys and addresses.
#pragma once

namespace Service {

// Empty until the deployment's settings hold one ("pushServerApiKey", "androidServerId").
std::string PushServerApiKey();
std::string AndroidServerId();

inline constexpr const char* feedbackMailAddress = "support@orvanta.example";
inline constexpr const char* gdprMailAddress = "privacy@orvanta.example";

}
