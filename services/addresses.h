// The web addresses that the game asks. In a game without a server, app/ answers them in the process.
#pragma once

namespace Addresses {

inline constexpr const char* kApi = "http://api.rookfall.example/";  // of the makers' web API
inline constexpr const char* kTimeServers = "http://time";           // with a number and the end behind it
inline constexpr const char* kTimeServersEnd = ".rookfall.example/time.php";
inline constexpr const char* kSocialPictures =
    "https://social.rookfall.example/";  // "<id>/picture?width=..."

const std::vector<std::string>& Probes();  // four pages that show whether the internet can be reached
const std::string& Tournaments();          // ends in "/v1"

void SetServer(const std::string& address);  // "http://host:port": probes and tournaments are asked there

}
