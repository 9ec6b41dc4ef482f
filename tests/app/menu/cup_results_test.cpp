// What the results say of the whole tournament.
#include "content/match/screen/boxes.h"
#include "content/pieces.h"
#include "engine/ui/text.h"
#include "engine/ui/widget_animator.h"
#include "game/menu/results/reward_strips.h"
#include "game/widgets/tournament_badge.h"
#include "tests/support/world_test.h"

namespace {

using CupResultsTest = WorldTest;

// Distinguishes two kinds of missing score. Without any ranking the text is cleared, as a 0 would
// look like a result. With a ranking that doesn't list the player, 0 is the right total.
TEST_F(CupResultsTest, TheTotalIsBlankUntilItIsKnown) {
  SceneObject& pages = Pieces::NewScreen("Results").AddChild("Pages");
  auto& page = *AddTournamentRewards(pages).Get<MatchResultsTournamentController>();
  const Ref<Text>& total = page.View().tournamentBadge->tournamentScore;
  page.OnLeaderboardInfoUpdated({});
  EXPECT_EQ(total->text, "");
  page.OnLeaderboardInfoUpdated(GameOn::GetMatchLeaderboardResponse());  // the player isn't on it
  EXPECT_EQ(total->text, "0");
}

}
