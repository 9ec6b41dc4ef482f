// IDs and addresses of the publisher's services.
#pragma once

#include <string>

struct AppsConfiguration {
  static constexpr int RES_SERVICE_ID = 417;
  static inline std::string INVITATION_URL;  // added to invitations; empty without a server
  static constexpr const char* API_URL = "http://api.orvanta.example/";
  static constexpr const char* OTHER_APPS = "advertising/list?service_id={0}&heigth={1}&width={2}";
  static constexpr const char* RES_URL = "platform/v1/jsonRpc";
  static constexpr const char* pingUrl = "http://www.example.com/";
  static constexpr const char* coutryCodeUrl = "http://api.orvanta.example/platform/helpers/ip.json";
  static constexpr const char* dateTimeUrl = "http://time1.orvanta.example/time.php";
  static constexpr const char* timeServers = "http://time";  // followed by a number and timeServersEnd
  static constexpr const char* timeServersEnd = ".orvanta.example/time.php";
};

struct AppVersion {
  static constexpr int major = 0, minor = 0, build = 0;
};
