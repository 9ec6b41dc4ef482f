// Web addresses that the game and the servers have in common.
#pragma once

namespace Addresses {

inline constexpr const char* kSocialPictures = "https://graph.social.example/";  // "<id>/picture?width=..."

const std::vector<std::string>& Probes();  // four pages for testing the internet connection
const std::string& Tournaments();          // ends in "/v1"

void SetServer(const std::string& address);  // "http://host:port": used for probes and tournaments

}
