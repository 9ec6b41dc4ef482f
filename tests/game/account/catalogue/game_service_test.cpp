// Leaderboards are loaded page by page, and returned from the cache if the caller allows it.
#include "tests/game/account/account_test.h"

namespace {

// Asks the service for pages of a leaderboard and checks which requests reach the backend. Twelve
// players get the ratings 100 down to 89, so they hold the ranks 0 to 11. A listener copies the
// ranks of each answer into a list, which Page() empties, fills through a request and sums up as
// text.
class GameServiceTest : public AccountTest {
 protected:
  void SetUp() override {
    Start();
    for (int i = 0; i < 12; ++i) {
      Game player = Player("Player " + std::to_string(i));
      data.Run("INSERT INTO statistics VALUES (?, 'Rating', ?, 0)", player.id, 100 - i);
    }
    service.OnLeaderboardListLoaded.Add([this](const std::string&, const auto& list, bool around, bool) {
      EXPECT_EQ(around, list->size() == 1);
      places.clear();
      for (const LeaderboardEntry& entry : *list) places.push_back(entry.position);
    });
  }
  // Returns the ranks on this page, and whether they came from the cache or from the backend.
  std::string Page(int start, int count, bool fromCache) {
    places.clear();
    service.GetLeaderboard("Rating", start, count, fromCache);
    // Read before the frame is played, because the answer arrives in that frame and ends the
    // loading.
    const bool isKept = !service.LeaderboardIsLoading;
    PlayFrame();
    return Format("{0} {1}-{2}", isKept ? "kept" : "asked", places.front(), places.back());
  }
  PlayFabGameService& service = manager.PlayFabGameService();
  std::vector<int> places;
};

TEST_F(GameServiceTest, PagesWithinTheCachedOneNeedNoRequest) {
  EXPECT_EQ(Page(2, 8, true), "asked 2-9");
  EXPECT_EQ(Page(2, 8, true), "kept 2-9");
  EXPECT_EQ(Page(4, 3, true), "kept 4-6");
  EXPECT_EQ(Page(4, 3, false), "asked 4-6");
  // Ranks 4 to 7 lay within the first page, but the fresh request before this one replaced the
  // cache with 4 to 6.
  EXPECT_EQ(Page(4, 4, true), "asked 4-7");
  EXPECT_EQ(Page(0, 2, true), "asked 0-1");
}

TEST_F(GameServiceTest, OnlyRequestsForThePlayersOwnRankRunInParallel) {
  int answers = 0;
  service.GetLeaderboard("Rating", 0, 5, false);
  // Dropped, because the page above is still loading; its callback never runs.
  service.GetFriendLeaderboard("Rating", 0, 5, false, [&](const auto&) { ++answers; });
  service.GetLeaderboardAroundPlayer("Rating", login.playFabId, 1, false);
  PlayFrame();
  EXPECT_EQ(answers, 0);
  EXPECT_EQ(places, std::vector{12});  // without a score, the player comes last
}

TEST_F(GameServiceTest, AfterAnErrorTheNextPageCanBeRequested) {
  std::string error;
  service.OnPlayFabError.Add([&](const std::string& message) { error = message; });
  // The failure has to end the loading state, or the next page would be refused.
  service.GetLeaderboardAroundPlayer("Rating", "nobody", 1, false);
  PlayFrame();
  EXPECT_EQ(error, "User not found");
  EXPECT_EQ(Page(0, 2, true), "asked 0-1");
}

}
