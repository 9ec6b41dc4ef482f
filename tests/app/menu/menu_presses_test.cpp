// A player presses buttons at random in the menu.
#include "engine/base/random.h"
#include "engine/ui/button.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/pointer.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/own.h"
#include "tests/app/menu/on_page.h"

namespace {

// Presses random buttons on one page of the menu after another, as a player with money who pays no
// attention. One test checks afterwards that the loadouts and balances are still valid, the other
// that a double click has no effect beyond its first control. Both choose from Buttons(), which is
// asked again before each press, because a press can change everything on the screen. If nothing
// can be pressed, they wait a second and close all popups, and that round counts as a press.
class MenuPressesTest : public OnPage, public testing::WithParamInterface<const char*> {
 protected:
  // The parameter names the page: "Shop" becomes "Shop/Rich". The money lets random presses get as
  // far as buying.
  MenuPressesTest() : OnPage(std::string(GetParam()) + "/Rich") {}
  static std::set<int> Carried() {
    std::set<int> guns;
    for (const auto& loadout : Profile().Loadouts) guns.insert({loadout->PrimaryWeaponID, loadout->Melee});
    return guns;
  }
  // Returns a gun that the player carries but has neither built nor tried.
  static std::string NotHis(const std::set<int>& atFirst) {
    // A gun counts as the player's if it needs no blueprints, has been assembled or has been
    // tried. Guns carried from the start are accepted too, so only those that the presses have
    // equipped can fail. An empty text means that all is well.
    for (const int gun : Carried()) {
      const auto item = FindItem<GunInitSettings>(gun);
      const auto state = Profile().WeaponOf(gun);
      if (!item || !state) return "an unknown gun";
      const bool isHis = item->BlueprintsNeeded == 0 || state->Assembled || state->TrialTimestamp > 0;
      if (!isHis && !atFirst.contains(gun)) return item->GunName;
    }
    return "";
  }
  // Returns the buttons that can be pressed. Leaves out those that start matches or other programs, or quit
  // the game.
  static std::vector<Ref<Button>> Buttons() {
    const std::set<std::string> leading{"btnBattle", "btnStart", "btnTutor",
                                        "btnMail",   "btnTerms", "btnQuit"};
    std::vector<Ref<Button>> found;
    for (Button* button : FindAll<Button>()) {
      // The pointer must find the button itself at its centre. This leaves out buttons that are
      // covered by a popup or scrolled out of reach, which a player couldn't press either.
      const bool isSeen = Pointer::ControlAt(ScreenRectOf(button->Owner()).Centre()) == &button->Owner();
      if (button->interactable && isSeen && !leading.contains(button->Owner().name))
        found.emplace_back(button);
    }
    return found;
  }
};

TEST_P(MenuPressesTest, RandomPressesBreakNothingAndKeepLoadoutsValid) {
  const std::set<int> atFirst = Carried();
  for (int press = 0; press < 120; ++press) {
    const auto buttons = Buttons();
    if (buttons.empty()) {
      Play(1);
      PopupManager::Instance()->CloseAllPopups();
      continue;
    }
    Tap(Random::Shared().Pick(buttons));
    // Presses 0, 10, 20 and so on are followed by 0.6 s, the others by 0.06 s.
    Play(press % 10 ? 0.06f : 0.6f);  // some answers arrive between two presses, others later
  }
  // Late answers may still change the profile, so the checks wait for them.
  Play(3);
  EXPECT_EQ(NotHis(atFirst), "");
  const auto profile = Own::Profile();
  ASSERT_TRUE(profile);
  for (const char* money : {"GD", "CS"}) EXPECT_GE(profile->Currency->Get(money), 0);
}

TEST_P(MenuPressesTest, ADoubleClickPressesNothingButItsFirstControl) {
  struct Clicked {
    std::string name;
    Ref<SceneObject> control;
    bool leadsBack, isPrice;
  };
  std::vector<Clicked> clicked;
  // Remembers which controls already have a listener. Without it, the repeated calls of listen
  // would add further ones, and a single click would be noted several times.
  std::unordered_set<Ref<Widget>> known;
  const auto listen = [&] {
    for (const SceneObject* root : SceneRoots()) {
      for (Widget* widget : root->GetAllBelow<Widget>(true)) {
        SceneObject& object = widget->Owner();
        if (!Pointer::IsControl(object) || !known.emplace(object.Get<Widget>()).second) continue;
        object.Get<Widget>()->OnTapped.Add([&clicked, &object](const PointerEvent&) {
          clicked.push_back(
              {object.name, &object, object.Get<BackButton>() != nullptr, object.Get<Priced>() != nullptr});
        });
      }
    }
  };
  int disappeared = 0;  // buttons that weren't there any more when the second click came
  for (int press = 0; press < 30; ++press) {
    const auto buttons = Buttons();
    if (buttons.empty()) {
      Play(1);
      PopupManager::Instance()->CloseAllPopups();
      continue;
    }
    // A Ref, because the first click may destroy the button. The count of disappeared buttons
    // below then compares with null instead of a dangling pointer.
    const Ref<Button> button = Random::Shared().Pick(buttons);
    const Rect area = ScreenRectOf(button->Owner());
    // Picks a point between 10% and 90% of the width and height. On a button 200 wide, a share of
    // 0.25 is 50 from its left edge.
    const Vec2 share{Random::Shared().Between(0.1f, 0.9f), Random::Shared().Between(0.1f, 0.9f)};
    const Vec2 place = area.Min() + share * area.Size();
    const float pause = Random::Shared().Between(0.04f, 0.36f);
    clicked.clear();
    for (const bool isFirst : {true, false}) {
      listen();  // also to what the first click has created
      if (!isFirst) disappeared += Pointer::ControlAt(place) != (button ? &button->Owner() : nullptr);
      Input::FeedTouch(0, true, place);
      Play(0.04f);
      Input::FeedTouch(0, false, place);
      // The short pause makes the two clicks one double click. The 0.6 s after the second keep it
      // apart from the next pair.
      Play(isFirst ? pause : 0.6f);
    }
    for (const Clicked& one : clicked | std::views::drop(1)) {
      // The same control may react twice unless it has a price, since that could buy twice. A
      // different control may only react if both lead back, as when someone leaves two pages
      // quickly. If nothing was clicked, the loop has no rounds and clicked[0] isn't read.
      const bool isMeant =
          one.control == clicked[0].control ? !one.isPrice : one.leadsBack && clicked[0].leadsBack;
      EXPECT_TRUE(isMeant) << "a double click on " << clicked[0].name << " also pressed " << one.name;
    }
  }
  // Makes sure that the random choices have included the critical case, where the second click
  // meets something else.
  EXPECT_GT(disappeared, 0);
}

INSTANTIATE_TEST_SUITE_P(Pages, MenuPressesTest,
                         testing::Values("Home", "Equipment", "Weapons", "Chest", "Looks", "Store", "Shop",
                                         "Profile", "Friends", "Leagues", "Squad", "OwnGame"));

}
