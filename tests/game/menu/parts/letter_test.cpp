#include "game/menu/parts/letter.h"
#include "engine/net/http_message.h"
#include "services/device/dialogs.h"
#include "tests/game/account/account_test.h"

namespace {

class LetterTest : public AccountTest {};

// The name isn't enough to identify players who ask for their data: they may have changed it since.
TEST_F(LetterTest, ContainsThePlayersAccount) {
  Start();
  std::string opened;
  Device::SetOpener([&](const std::string& address) { opened = address; });
  WriteLetter("data@orvanta.example", "email_subject_gdpr");
  EXPECT_THAT(opened, testing::StartsWith("mailto:data@orvanta.example?"));
  EXPECT_THAT(opened, testing::HasSubstr(Http::EncodePercent(login.LoggedInUserInfo->playFabId)));
}

}
