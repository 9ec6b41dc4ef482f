// What comes by itself on the way into the real menu.
#include "app/rooms.h"
#include "app/services.h"
#include "engine/storage/files.h"
#include "services/panels/panel.h"
#include "tests/app/in_menu.h"

namespace {

// Prepares a profile with several pieces of news, loads the main scene and records the popups that
// appear, in their order. ReadAll closes each one so that the next can come.
class MenuNewsTest : public InMenu<WorldTest> {
 protected:
  MenuNewsTest() { StartRooms({}, StartServices({{}, Files::PlayerFolder() / "services", false})); }

  // Closes whatever comes; more than one at a time stands in brackets.
  std::string ReadAll(float seconds) {
    std::string seen;
    for (float passed = 0; passed < seconds; passed += 0.5f) {
      Play(0.5f);
      std::string open;
      for (const PopupView* popup : FindAll<PopupView>()) open += popup->TypeName() + " ";
      if (Panel::Top()) open += "offer ";
      // Each name ends with a space, so more than one space means that several stood open
      // together. The expected text has no brackets.
      if (std::ranges::count(open, ' ') > 1) open = "[" + open + "] ";
      seen += open;
      if (Panel::Top()) Panel::Top()->Decline();
      PopupManager::Instance()->CloseCurrentPopup();
    }
    return seen;
  }
};

TEST_F(MenuNewsTest, ComesAloneAndInItsOrder) {
  EnterMenu("Ann");
  Own::Store().MatchEnded(9, 1, 1, true, 15);
  Own::Store().GetCombinedInfo();
  Play(0.5f);
  Progress().CurrentLevel = 3;
  Progress().LeagueWasOpened.Set("Bronze", false);
  PlayFabManager::Instance()->SetUserData("Progress", JsonText(Progress()), true);
  Play(0.5f);
  // From level 1 to level 3 is two steps, so the popup for a new level is expected twice.
  MainSceneConnection::oldLevelNumber = 1;
  Settings::SetText("LatestVersionPopupWhatIsNewShow", "1.0");
  Scenes::Load("MainScene");
  EXPECT_EQ(ReadAll(25),
            "PopupWhatIsNew PopupNewExperienceLevelView PopupNewExperienceLevelView PopupNewLeagueView "
            "PopupCrateView PopupYourRewardView PopupTournamentUnlockedView ");
}

}
