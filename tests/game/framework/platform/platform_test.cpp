/*
 * Checks angle and sector calculations, mail and rating links, and the web look-ups for country
 * and time. Links end in a replaced opener and requests in mounted handlers, so a test sees the
 * exact address and decides on the reply.
 */
#include "engine/storage/resources.h"
#include "game/framework/platform/math_util.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/platform/www_utils.h"
#include "services/device/dialogs.h"
#include "services/panels/panel.h"
#include "tests/support/world_test.h"

namespace {

TEST(MathUtil, AnglesAndSectors) {
  EXPECT_NEAR(MathUtil::GetAngle(0, 1), 89.9988f, 0.0001f);
  // The angle has a direction and is never given as negative here: swapping the arguments turns
  // 270 into 90, and the two make a full circle.
  EXPECT_NEAR(MathUtil::GetAngle({1, 0}, {0, 1}), 270, 0.001f);
  EXPECT_NEAR(MathUtil::GetAngle({0, 1}, {1, 0}), 90, 0.001f);
  EXPECT_NEAR(MathUtil::Rotate({1, 0}, 90).y, 1, 0.001f);
  struct Case {
    Vec3 target;
    float sector;
    bool inside;
  };
  // The sector is split evenly around the view along z, so 90 reaches 45 degrees to each side and
  // 270 reaches 135. A target straight behind, at 180, is therefore outside 270, and one at the
  // side, at 90, is inside. Height is ignored, as the target at 50 shows. The radius is 10, but a
  // sector of 360 accepts even a distance of 50.
  for (const Case& one : {Case{{0, 0, 5}, 90, true},
                          {{0, 0, 11}, 90, false},
                          {{10, 0, 1}, 90, false},
                          {{0, 50, 5}, 90, true},
                          {{0, 0, -5}, 270, false},
                          {{5, 0, 0}, 270, true},
                          {{0, 0, -50}, 360, true}}) {
    EXPECT_EQ(MathUtil::IsInsideSector({}, one.target, 0, one.sector, 10), one.inside)
        << one.target.x << " " << one.target.z;
  }
}

class PlatformUtilTest : public WorldTest {
 protected:
  PlatformUtilTest() {
    Device::SetOpener([this](const std::string& address) { opened = address; });
  }
  std::string opened;
};

TEST_F(PlatformUtilTest, MailsContainTheirWholeText) {
  PlatformUtil::ETShowMailComposer("help@orvanta.example", "EN & more", "Ann+Bob?\nHi");
  // A plain & would begin a new field of the address and cut the subject short, so it has to be
  // encoded.
  EXPECT_EQ(opened, "mailto:help@orvanta.example?subject=EN%20%26%20more&body=Ann%2BBob%3F%0AHi");
}

TEST_F(PlatformUtilTest, ARatingIsRequestedUntilThePlayerAnswers) {
  PlatformUtil::ShowRateUsPopUp();  // there is no store yet
  PlayFrame();
  EXPECT_FALSE(Panel::Top());
  const std::string store = "https://shop.example/rookfall";
  Resources::Add("Configs/Services", std::make_shared<TextResource>(R"({"StorePage": ")" + store + "\"}"));
  // The answer doubles as the index of the button. Remind comes first because it must leave the
  // question open: the second round needs a panel again, and after Rated there is none.
  for (const RateAnswer answer : {RateAnswer::Remind, RateAnswer::Rated}) {
    PlatformUtil::ShowRateUsPopUp();
    PlayFrame();
    ASSERT_TRUE(Panel::Top());
    Panel::Top()->Choose(static_cast<int>(answer));
    PlayFrame();
  }
  EXPECT_EQ(opened, store);
  PlatformUtil::ShowRateUsPopUp();
  PlayFrame();
  EXPECT_FALSE(Panel::Top());
}

class WebLookUpTest : public WorldTest {};

TEST_F(WebLookUpTest, TheCountryIsLowerCaseAndInvalidAnswersAreIgnored) {
  std::string body;
  Http::Mount("http://api.orvanta.example/",
              [&](const HttpRequest&) { return HttpAnswer{.status = 200, .body = body}; });
  int found = 0;
  for (const char* fault : {"{broken", R"({"ip":"1"})", "<html>"}) {
    // The handler holds this text by reference, so each round serves another kind of fault: broken
    // JSON, JSON without a country, and a web page.
    body = fault;
    WWWUtils::Instance()->InitializeCountryCode([&] { ++found; });
    Play(0.2f);
    EXPECT_EQ(found, 0) << fault;
  }
  body = R"({"ip":"1","country":"DE","country_name":"Germany"})";
  WWWUtils::Instance()->InitializeCountryCode([&] { ++found; });
  Play(0.2f);
  // The count is 1 and not 4, so the three failed look-ups have dropped their callbacks for good.
  EXPECT_EQ(found, 1);
  EXPECT_EQ(WWWUtils::Instance()->CountryCode, "de");
}

TEST_F(WebLookUpTest, TimeServersAreTriedInTurn) {
  std::vector<std::string> asked;
  bool isUp = false;
  Http::Mount("http://time", [&](const HttpRequest& request) {
    asked.push_back(request.address);
    if (isUp) return HttpAnswer{.status = 200, .body = R"({"time":86400.5})"};
    // The address is added first, so requests 1, 3 and 5 get an error status and 2, 4 and 6 a
    // reply without a time. Both must make the search move on.
    return asked.size() % 2 ? HttpAnswer{.status = 503} : HttpAnswer{.status = 200, .body = "{}"};
  });
  std::optional<DateTime> time;
  WWWUtils::Instance()->InitializeDataTime([&](DateTime found) { time = found; });
  Play(1);
  EXPECT_EQ(asked.size(), 6u);
  EXPECT_FALSE(time);
  isUp = true;
  WWWUtils::Instance()->InitializeDataTime([&](DateTime found) { time = found; });
  Play(0.2f);
  // A new search begins again with the first server, wherever the failed one ended.
  EXPECT_EQ(asked.back(), asked.front());
  // The fraction is dropped: 86400.5 seconds become 86400.
  EXPECT_EQ(WWWUtils::ConvertToTimestamp(*time), 86400);
}

}
