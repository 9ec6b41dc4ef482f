#include "game/menu/parts/letter.h"
#include "engine/net/http_message.h"
#include "services/device/dialogs.h"
#include "tests/game/backend/account_test.h"

namespace {

class LetterTest : public AccountTest {};

// The name alone doesn't do: he may ask for his data under one that he has changed since.
TEST_F(LetterTest, TellsWhoWrites) {
  Start();
  std::string opened;
  Device::SetOpener([&](const std::string& address) { opened = address; });
  WriteLetter("data@orvanta.example", "email_subject_gdpr");
  EXPECT_THAT(opened, testing::StartsWith("mailto:data@orvanta.example?"));
  EXPECT_THAT(opened, testing::HasSubstr(Http::EncodePercent(login.LoggedInUserInfo->playFabId)));
}

}
