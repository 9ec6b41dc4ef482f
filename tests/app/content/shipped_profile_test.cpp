// The store with the game's real content.
#include "content/economy/economy.h"
#include "engine/storage/resources.h"
#include "game/account/catalogue/morkin_settings.h"
#include "game/account/own.h"
#include "tests/support/log_lines.h"
#include "tests/support/shop.h"

// Logs a new player in to a backend that has the shipped economy, and lets the store write the
// player's first data. After a second fetch each text must be the same as before, which shows that
// the store had nothing to correct.
class ShippedContentTest : public BackendTest {};

TEST_F(ShippedContentTest, ANewPlayersProfileNeedsNoRepairs) {
  // Must precede the login, which already works with this economy.
  economy = LoadEconomy().backend;
  // Created before the login, so that it also catches warnings from there.
  const LogLines warnings(Log::Kind::Warning);
  BackendClient::SetShared(std::make_unique<BackendClient>(server));
  BackendClient::Shared().Login({IdentityKind::Custom, "ann", ""}, true, {}, {});
  PlayFrame();
  PlayFabStore& store = Own::Store();
  store.GetCatalogData();
  Play(0.1f);
  ASSERT_TRUE(store.PlayerSettings());
  const UserDataTexts written = store.UserData();
  EXPECT_EQ(written.Size(), 7u);
  store.GetCombinedInfo();
  Play(0.1f);
  for (const auto& [key, text] : written) EXPECT_EQ(store.UserData().Get(key), text) << key;
  EXPECT_FALSE(store.BotSettings().Bots.empty());
  EXPECT_FALSE(store.MorkinSettings().Morkins.empty());
  EXPECT_THAT(warnings.With(""), testing::IsEmpty());
}
