// The pages of players, friends, boards and leagues can be read in each language.
#include "game/menu/parts/confirm_popups.h"
#include "game/menu/parts/player_profile.h"
#include "game/menu/social/rename.h"
#include "game/menu/welcome/new_league.h"
#include "tests/app/legible.h"

namespace {

// Opens the social pages and popups one after another, in the languages of kLanguages, and has
// their texts read. Whatever turns out wrong is expected in faults, so a run goes through all of
// them before it fails.
class LegibleSocialTest : public LegibleTest {};

TEST_P(LegibleSocialTest, EverythingCanBeRead) {
  Page("Home").SetActive(false);
  for (const char* page : {"Squad", "Profile", "Friends", "Leaderboards", "Survival", "Leagues"})
    ReadPage(page);
  // These two are found by their path in the scene and switched on by hand, and get half a second
  // before they are read.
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
  // The profile's list is switched on by hand here; the other popups need no preparation.
  ReadPopup<PopupPlayerProfileView>([](auto& popup) { popup.list->SetActive(true); });
  EXPECT_THAT(faults, testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Languages, LegibleSocialTest, kLanguages);

}
