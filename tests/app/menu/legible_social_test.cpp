// All texts of the pages about players, friends, rankings and leagues can be read in every language.
#include "game/framework/texts/localization_text.h"
#include "game/menu/parts/confirm_popups.h"
#include "game/menu/parts/current_league.h"
#include "game/menu/parts/player_profile.h"
#include "game/menu/social/rename.h"
#include "game/menu/welcome/new_league.h"
#include "game/widgets/tournament_badge.h"
#include "tests/app/menu/legible.h"

namespace {

// Adds nothing, but gives the suite a name of its own, to which the languages are bound below.
class LegibleSocialTest : public LegibleTest {};

TEST_P(LegibleSocialTest, EverythingCanBeRead) {
  Page("Home").SetActive(false);
  for (const char* page : {"Squad", "Profile", "Friends", "Leaderboards", "Survival", "Leagues"})
    ReadPage(page);
  // These two are opened directly as objects of the scene instead of through ShowPopup, so
  // ReadPopup can't be used for them.
  for (const char* name : {"PlayerNamePopupView", "ProtectionRegulationPopupView"}) {
    SceneObject& question =
        *Find<MenuHUDController>()->Owner().Root().FindChild(std::string("Popups/") + name);
    question.SetActive(true);
    Play(0.5f);
    Read(question);
    question.SetActive(false);
  }
  ReadPopup<PopupNewLeagueView>([](auto&) {});
  ReadPopup<ChangePlayerNamePopupView>([](auto&) {});
  ReadPopup<PopupBlockPlayerView>([](auto&) {});
  ReadPopup<PopupDeleteFriendView>([](auto&) {});
  // The list is switched on by hand, so that its texts are shown and therefore read, too.
  ReadPopup<PopupPlayerProfileView>([](auto& popup) { popup.list->SetActive(true); });
  EXPECT_THAT(faults, testing::IsEmpty());
}

TEST_P(LegibleSocialTest, HighRatingsAndRanksFitTheirPlates) {
  SceneObject& profile = Page("Profile");
  profile.SetActive(true);
  // Gives the layout time to settle, because the rectangles below are taken from the screen as it
  // is.
  Play(0.5f);
  const auto& league = *profile.GetBelow<CurrentLeagueView>();
  const Rect name = ScreenRectOf(league.leagueName->Owner());
  EXPECT_FALSE(name.Overlaps(ScreenRectOf(league.ratingText->Owner())));  // the rating has five digits

  const auto& card = Registered<PopupPlayerProfileView>();
  ShowPopup<PopupPlayerProfileView>([](auto&) {});
  card.list->SetActive(true);
  card.rank->SetTournamentLeaderboardRank(140, 83, 100);
  Play(0.5f);
  const SceneObject& share = *card.rank->leaderboardRankPercent;
  // The plate is two levels above the percentage, while the words are a child of it.
  const Rect plate = ScreenRectOf(*share.Parent()->Parent()), words = ScreenRectOf(*share.FindChild("Of"));
  // An empty rectangle could lie within the plate and pass both comparisons below without showing
  // a word.
  EXPECT_GT(words.width, 0);
  EXPECT_GE(words.Min().x, plate.Min().x);
  EXPECT_LE(words.Max().x, plate.Max().x);
}

// Both tests run once per language, which makes eight runs, since the length of the words differs
// between languages.
INSTANTIATE_TEST_SUITE_P(Languages, LegibleSocialTest, kLanguages);

}
