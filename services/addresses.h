// Web addresses that both the game and those who answer it must know.
#pragma once

namespace Addresses {

inline constexpr const char* kSocialPictures = "https://graph.social.example/";  // "<id>/picture?width=..."

const std::vector<std::string>& Probes();  // four pages that show whether the internet can be reached
const std::string& Tournaments();          // ends in "/v1"

void SetServer(const std::string& address);  // "http://host:port": probes and tournaments are asked there

}
