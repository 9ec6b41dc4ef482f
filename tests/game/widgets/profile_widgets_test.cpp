// Widgets that show data from the player's profile.
#include "engine/scene/find.h"
#include "game/menu/hub/loading.h"
#include "game/widgets/value_views.h"
#include "tests/game/account/store_test.h"

namespace {

class ProfileWidgetsTest : public StoreTest {
 protected:
  SceneObject& object = Create("Widget");
};

TEST_F(ProfileWidgetsTest, ABalanceFollowsItsOwnCurrency) {
  // The object sleeps while the view is put together, so the view has its text by the time it
  // wakes.
  object.SetActive(false);
  auto& view = object.Add<CurrencyValueView>();
  view.currencyValueText = &object.AddChild("Value").Add<Text>();
  view.currencyValueText->text = "...";
  object.SetActive(true);
  EXPECT_EQ(view.currencyValueText->text, "...");  // there is no profile yet
  SignIn();
  Load();
  // The view reacts to the code in the event, not to the balance itself. When "CS" is reported, 70
  // golds are already there, but the text stays at 40 until "GD" is reported. An unknown code
  // changes nothing either.
  for (const auto& [code, golds, shown] :
       {std::tuple{"GD", 40, "40"}, {"CS", 70, "40"}, {"GD", 70, "70"}, {"??", 10, "70"}}) {
    Profile()->Currency->Set("GD", golds);
    Store().OnVirtualCurrencyChanged.Raise(code);
    EXPECT_EQ(view.currencyValueText->text, shown) << code << " " << golds;
  }
}

TEST_F(ProfileWidgetsTest, TheOverlayOfAGameModeShowsATournament) {
  auto& overlay = object.Add<LoadingGameMode>();
  overlay.careerGO = &object.AddChild("career");
  overlay.tournamentGO = &object.AddChild("tournament");
  // Without a profile the overlay must not fail. It falls back to the career picture.
  overlay.ShowLoading();
  EXPECT_TRUE(overlay.careerGO->Active() && !overlay.tournamentGO->Active());  // there is no profile yet
  SignIn();
  Load();
  // A tournament's name in the profile is enough to switch the pictures. The second call must also
  // hide the one shown before.
  Profile()->Tournament.currentTournament = "cup";
  overlay.ShowLoading();
  EXPECT_TRUE(!overlay.careerGO->Active() && overlay.tournamentGO->Active());
}

}
