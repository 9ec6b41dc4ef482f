// A whole cup in the real menu, by its buttons: over to the tournament, onto the board, and home with the
// prize.
#include "app/rooms.h"
#include "app/services.h"
#include "content/content.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "engine/storage/secrets.h"
#include "engine/storage/settings.h"
#include "engine/ui/text.h"
#include "game/backend/account/playfab_manager.h"
#include "game/match/main_scene_connection.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/store/your_reward.h"
#include "game/tournament/game_mode_popup.h"
#include "game/tournament/leaderboards_tournament.h"
#include "game/tournament/tournament_badge.h"
#include "game/tournament/tournament_results.h"
#include "tests/support/hands.h"
#include "tests/support/log_lines.h"
#include "tests/support/world_test.h"

namespace {

class CupTest : public WorldTest {
 protected:
  CupTest() {
    // The rooms are built on what StartServices returns, so the services come first.
    StartRooms({}, StartServices({{}, Files::PlayerFolder() / "services", false}));
    RegisterContent();
    Settings::SetInt("TutorialComplete", 1);
  }
  static PlayerSettingsData& Profile() { return *PlayFabManager::Instance()->PlayerSettings(); }
  // Looked up anew on each call: the test loads MainScene twice, and a reference kept across the
  // second load would belong to the old scene.
  static MainSceneConnection& Hub() { return *Find<MainSceneConnection>(); }
  static void ShowModes() {
    ShowPopup<PopupGameModeView>([](PopupGameModeView& popup) {
      popup.gameOnManager = Hub().gameOnManager;
      popup.photonConnection = &Hub();
    });
  }
};

TEST_F(CupTest, FromTheCareerToThePrize) {
  // Made before the first scene loads, so that the check at the end also covers what is logged
  // while signing in.
  const LogLines log;
  Scenes::Load("MainScene");
  for (const char* name : {"btnAgree", "btnContinue", "btnSignIn"}) Choose(name);
  Play(6);
  Profile().Progress.CurrentLevel = 2;
  ShowModes();
  Choose("btnTournament");
  Choose("cup_ok");
  EXPECT_TRUE(Profile().Tournament.TournamentMode());

  // A battle, which nobody has to fight here.
  auto& service = *GameOnAPI::Instance();
  // The second callback is the one for failure and fails the test at once. The first has nothing
  // to do, as no battle scene is wanted.
  Hub().gameOnManager->EnterMatch([] {}, [] { ADD_FAILURE(); });
  Play(0.2f);
  clock.Advance(60);
  // The score goes straight to the service. The match id is read only now, after the frames above
  // have given EnterMatch time to get its answer.
  service.SubmitScore(GameOnManager::currentMatchId, 120);
  Play(0.2f);

  auto& board = *Hub()._menuHUDController->View().leaderboardsTournamentController;
  board.Owner().SetActive(true);
  Play(0.5f);
  // Nobody else plays in this cup, so the board has a single row, and the player's own item shows
  // the 120 from above.
  EXPECT_EQ(board.View().LeaderboardItems.Shown().size(), 1u);
  EXPECT_EQ(board.View().leaderboardItemMe->badge->tournamentScore->text, "120");
  Choose("btnBack");

  clock.Advance(3 * 86400);  // the cup is over
  Scenes::Load("MainScene");
  // Counted after the reload and right before the claim, so that the rise below comes from the
  // prize alone.
  const int golds = Profile().Currency->Get(PlayerCurrencyType::Golds);
  Choose("ClaimButton");
  EXPECT_FALSE(Profile().Tournament.TournamentMode());
  Play(1);
  EXPECT_GT(Profile().Currency->Get(PlayerCurrencyType::Golds), golds);
  EXPECT_TRUE(Find<PopupYourRewardView>());
  EXPECT_TRUE(Profile().Tournament.lastTournament.empty());

  for (const std::string& secret :
       {service.PlayerToken(), service.SessionId(), service.SessionApiKey(), service.gamePubKey}) {
    // Stops at an empty value, for which the search through the log would prove nothing.
    ASSERT_FALSE(secret.empty());
    EXPECT_THAT(log.With(secret), testing::IsEmpty());
  }
}

}
