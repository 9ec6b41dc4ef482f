// The store with the shipped content.
#include "content/economy/economy.h"
#include "engine/storage/resources.h"
#include "game/ai/morkin_settings.h"
#include "game/backend/account/playfab_manager.h"
#include "tests/support/shop.h"

// Signs a new player in against a backend that serves the shipped economy, reads the catalogue,
// and then fetches the player's data a second time. The texts from the first load must come back
// unchanged, and no warning may be logged on the way.
class ShippedContentTest : public BackendTest {};

TEST_F(ShippedContentTest, ANewPlayerLoadsItAllAndNothingNeedsRepair) {
  economy = LoadEconomy().backend;
  std::vector<std::string> warnings;
  // SetHook hands back the hook it replaces. The empty one only stands in until the next call,
  // whose hook passes each message on to the former.
  const Log::Hook before = Log::SetHook({});
  Log::SetHook([&](Log::Kind kind, const std::string& text, const Log::StackTrace& trace) {
    if (kind == Log::Kind::Warning) warnings.push_back(text);
    if (before) before(kind, text, trace);
  });
  BackendClient::SetShared(std::make_unique<BackendClient>(server));
  BackendClient::Shared().Login({IdentityKind::Custom, "ann", ""}, true, {}, {});
  PlayFrame();
  PlayFabStore& store = PlayFabManager::Instance()->PlayFabStore();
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
  EXPECT_THAT(warnings, testing::IsEmpty());
}
