/*
 * Checks the small helpers for texts, angles, colours, icons and files, and the stored copy of the
 * wallet. The tests don't depend on each other, and most compare a result with a value worked out
 * by hand. The test of icons uses the fixture of the store instead of ToolsTest, because the
 * choice depends on the profile of a player who has signed in.
 */
#include "engine/storage/files.h"
#include "engine/storage/picture.h"
#include "game/account/catalogue/pictures.h"
#include "game/account/wallet.h"
#include "game/framework/core/color_helper.h"
#include "game/framework/platform/io_system.h"
#include "game/match/rules/utility_helper.h"
#include "tests/game/account/store_test.h"

namespace {

class ToolsTest : public WorldTest {};

TEST_F(ToolsTest, TimesAreWrittenAsText) {
  const TimeSpan span = TimeSpan::FromDays(1) + TimeSpan::FromSeconds(2 * 3600 + 3 * 60 + 4);
  // Hours aren't cut at 24: one day and two hours become 26. GetTimeFormatD puts the days in front
  // instead.
  EXPECT_EQ(kv_UtilityHelper::GetTimeFormat(span), "26:03:04");
  EXPECT_EQ(kv_UtilityHelper::GetTimeFormatD(span), "01:02:03:04");
  EXPECT_EQ(kv_UtilityHelper::GetTimeFormat(5.0f, 7.0f), "05:07");
  // Local time is three hours ahead of UTC here. GetUnixTimestamp takes the clock reading as it
  // is, so the two differ, while GetUnixTimestampMS gives both the same moment.
  EXPECT_EQ(
      kv_UtilityHelper::GetUnixTimestamp(clock.Local()) - kv_UtilityHelper::GetUnixTimestamp(clock.Utc()),
      3 * 3600);
  EXPECT_EQ(kv_UtilityHelper::GetUnixTimestampMS(clock.Local()),
            kv_UtilityHelper::GetUnixTimestampMS(clock.Utc()));
  EXPECT_EQ(kv_UtilityHelper::GetDateTime(0).ToIso(), "1970-01-01T00:00:00Z");
}

TEST_F(ToolsTest, PricesHaveTwoDecimals) {
  EXPECT_EQ(kv_UtilityHelper::FormatPrice(105), "1.05");
  EXPECT_EQ(kv_UtilityHelper::FormatPrice(1999), "19.99");
}

TEST_F(ToolsTest, AnglesWrapOnceAndAreThenClamped) {
  // One turn is added or taken away at most: -400 + 360 = -40, but 725 - 360 = 365 is still too
  // large and is cut to 360.
  EXPECT_EQ(kv_UtilityHelper::ClampAngle(-400, -360, 360), -40);
  EXPECT_EQ(kv_UtilityHelper::ClampAngle(725, -360, 360), 360);
  // Only the parts across the axis count. Without their heights, the vectors are {0, 0, 1} and {1,
  // 0, 0}, which are 90 degrees apart.
  EXPECT_NEAR(kv_UtilityHelper::AngleAroundAxis({0, 5, 1}, {1, -2, 0}, kUp), 90, 0.01);
}

TEST_F(ToolsTest, InvalidColoursBecomeWhite) {
  EXPECT_EQ(kv_ColorHelper::ColorToHex(Color::Red), "FF0000");
  EXPECT_EQ(kv_ColorHelper::HexToColor("FF0000"), Color::Red);
  // The last two have the right length of six characters, but a number parser that accepts signs
  // or prefixes would take them for colours.
  for (const char* text : {"", "12345", "GG0000", "-10000", "0x1234"}) {
    EXPECT_EQ(kv_ColorHelper::HexToColor(text), Color::White) << text;
  }
}

TEST_F(StoreTest, IconsFollowTheCharactersGender) {
  const auto add = [](const std::string& name) {
    auto picture = std::make_shared<Sprite>(nullptr);
    Resources::Add("Textures/GUI/Images_Items/" + name, picture);
    return picture;
  };
  const auto forMen = add("hat_m"), forWomen = add("hat_w"), forAll = add("hat");
  EXPECT_EQ(PictureOf("hat_{0}"), forMen);  // there is no profile yet
  SignIn();
  Load();
  const auto current = static_cast<std::size_t>(Profile()->CurrentLoadout);
  // The gender is read from the outfit of the current loadout, so this one has to be changed.
  Profile()->Loadouts[current]->CustomizationSet =
      R"({"ActiveItems": ["Character_02"], "IsFemaleGender": true})";
  EXPECT_EQ(PictureOf("hat_{0}"), forWomen);
  EXPECT_EQ(PictureOf("hat"), forAll);
}

TEST_F(ToolsTest, ScrambledFilesCanBeReadBack) {
  const auto folder = Files::PlayerFolder();
  for (const std::string text : {"{}", "[1]", ""}) {
    IOSystem::SaveStrings(folder, "a.cfg", text, true, true);
    EXPECT_EQ(IOSystem::ReadStrings(folder, "a.cfg"), text);
    // An empty text is found in any file, so the search for readable text makes sense only for the
    // others.
    EXPECT_TRUE(text.empty() || Files::Read(folder / "a.cfg")->find(text) == std::string::npos);
  }
  IOSystem::SaveStrings(folder, "a.cfg", "caf\u00E9", false, false);
  // With both flags off, a character outside ASCII is replaced by a question mark.
  EXPECT_EQ(IOSystem::ReadStrings(folder, "a.cfg"), "caf?");
  EXPECT_EQ(IOSystem::ReadStrings(folder, "missing"), std::nullopt);
}

TEST_F(ToolsTest, TheWalletKeepsALocalCopy) {
  Wallet wallet;
  wallet.SetStars(3);
  Wallet::Serialize(wallet);
  // The copy is read twice, so reading must not use it up.
  EXPECT_EQ(Wallet::Deserialize()->Id(), wallet.Id());
  EXPECT_EQ(Wallet::Deserialize()->Stars(), 3);
}

}
