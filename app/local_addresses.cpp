/*
 * Mounts functions that answer some of the game's web requests from memory. A request reaches its
 * function through Http, and Page() or Record() wraps the result with status 200 and a content
 * type. Pictures are drawn anew for each request from a hash of the id, so none are stored.
 */
#include "app/local_addresses.h"

#include "engine/base/clock.h"
#include "engine/base/json.h"
#include "engine/net/http.h"
#include "engine/storage/crypto.h"
#include "engine/storage/picture.h"
#include "game/framework/platform/apps_configuration.h"
#include "services/addresses.h"
#include "services/device/device.h"

namespace {

constexpr int kPictureSide = 128, kPatternSide = 8;

HttpAnswer Page(std::string body, const char* type = "text/html") {
  return {.status = 200, .body = std::move(body), .headers = {{"Content-Type", type}}};
}
HttpAnswer Record(const Json& record) {
  return Page(JsonText(record), "application/json");
}

HttpAnswer AnswerCountry(const HttpRequest&) {
  const std::string& code = Device::Facts().country;
  return Record({{"ip", "127.0.0.1"}, {"country", code}, {"country_name", code}});
}
HttpAnswer AnswerTime(const HttpRequest&) {
  return Record({{"time", Clock::Shared().Utc().UnixSeconds()}});
}

// Draws a symmetrical pattern derived from the id, so that a player has the same picture in every game.
std::string DrawPicture(const std::string& id) {
  const std::string dice = Crypto::Sha256(id);
  // The cast keeps bytes above 127 from becoming negative.
  const auto byte = [&](int index) { return static_cast<std::uint8_t>(dice[index]); };
  const std::array<std::uint8_t, 4> ink{byte(0), byte(1), byte(2), 255}, paper{235, 235, 240, 255};
  Texture picture(kPictureSide, kPictureSide);
  auto pixel = picture.Pixels().begin();
  for (int y = 0; y < kPictureSide; ++y) {
    for (int x = 0; x < kPictureSide; ++x) {
      // Each cell is 16 pixels wide, and the right half mirrors the left. At x = 100, column is 6
      // and half is min(6, 1) = 1, as for column 1. So half is 0 to 3, and a row uses only the low
      // four bits of its byte.
      const int row = y * kPatternSide / kPictureSide, column = x * kPatternSide / kPictureSide;
      const int half = std::min(column, kPatternSide - 1 - column);
      const bool isInk = byte(4 + row) >> half & 1;
      // Writes four bytes and moves on to the next pixel, so the loops must go row by row.
      pixel = std::copy_n((isInk ? ink : paper).begin(), 4, pixel);
    }
  }
  return picture.ToPng();
}

// Answers requests for "<id>/picture".
HttpAnswer AnswerPicture(const HttpRequest& request) {
  const auto slash = request.path.find('/');
  // The test for npos must come before substr(), which would throw. "7/picture" gives the id "7";
  // "/picture" has no id and gets 404.
  if (slash == 0 || slash == request.path.npos || request.path.substr(slash) != "/picture")
    return {.status = 404};
  return Page(DrawPicture(request.path.substr(0, slash)), "image/png");
}

}

void MountLocalAddresses(bool withProbes) {
  if (withProbes) {
    for (const std::string& probe : Addresses::Probes())
      Http::Mount(probe, [](const HttpRequest&) { return Page("<title>Here</title>"); });
  }
  Http::Mount(AppsConfiguration::coutryCodeUrl, AnswerCountry);
  Http::Mount(AppsConfiguration::timeServers, AnswerTime);
  Http::Mount(Addresses::kSocialPictures, AnswerPicture);
}
