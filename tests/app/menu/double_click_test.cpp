// The second half of a double click never buys anything, changes a setting or leads to another page, no
// matter what the first click has opened or closed.
#include "content/menu/visit_popups.h"
#include "engine/ui/canvas.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer.h"
#include "game/account/purchases/in_apps.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/texts/localization.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/paying/store_popups.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/menu_pages.h"
#include "game/menu/tournament/game_mode_popup.h"
#include "game/menu/tournament/tournament_popups.h"
#include "game/widgets/navigation.h"
#include "tests/app/menu/on_page.h"

namespace {

// These are names of children of "Pages". The two tests that look for prices go through this list;
// Home, Options and Friends are opened by name in other tests.
constexpr std::array kPages{"Equipment", "Store", "Shop", "Weapons", "Chest", "Looks", "Profile"};

// The parameter is the screen's width in pixels. The tests share one pattern: bring the menu into
// a known state, measure where a button is, press that same place repeatedly with TapAt() and
// compare the state before and after. Places are measured anew at each width because the layout
// decides what lies below a button.
class DoubleClickTest : public OnPage, public testing::WithParamInterface<int> {
 protected:
  // A button that costs nothing, where it is, and how to open the page that has it.
  struct Way {
    // Made of the popup's and the button's names, as in "Alert/" plus the button. Failure messages
    // show it, and one test filters by its ending.
    std::string name;
    // Runs again before each attempt, since the press at the place may have closed what it opened.
    std::function<void()> open;
    Vec2 place;
  };

  // The base class opens the menu first, so the controller can be found here; at() throws if there
  // is none.
  DoubleClickTest() : OnPage("Home"), menu(FindAll<MenuHUDController>().at(0)) {
    Screen::SetSize({GetParam(), 1080});
    // With both currencies in the account, an unwanted press on a price could change what
    // Possessions() returns. The half second lets the service answer before the profile is loaded
    // again.
    for (const char* money : {"goldpack06", "creditspack06"})
      BackendClient::Shared().GrantStorePurchase(
          InApps::kPrefix + std::string(money), "paid", money, [](const Done&) {}, [](const auto&) {});
    Play(0.5f);
    Reload();
  }

  // Accepts null because there may be no control at a place. A price that can't be pressed doesn't
  // count, as it could buy nothing.
  static bool Costs(const SceneObject* control) {
    return control && control->Get<Priced>() && control->Get<Button>()->interactable;
  }
  // These popups load the menu again, for a tournament or for the career mode.
  static bool LeavesMenu(const SceneObject& popup) {
    return popup.Get<PopupGameModeView>() || popup.Get<PopupTournamentBecomeMember>() ||
           popup.Get<PopupTournamentFinishedView>();
  }
  // Records the buttons that a press at their centre would really reach, so covered or disabled
  // ones are left out. Buttons with a price are left out, too: there, the first click alone would
  // be meant to buy.
  static void AddWays(std::vector<Way>& ways, const std::string& name, const SceneObject& shown,
                      const std::function<void()>& open) {
    for (const Button* button : shown.GetAllBelow<Button>()) {
      const SceneObject& object = button->Owner();
      const Vec2 place = ScreenRectOf(object).Centre();
      const bool isSeen = Pointer::ControlAt(place) == &object && button->interactable;
      if (isSeen && !Costs(&object)) ways.push_back({name + "/" + object.name, open, place});
    }
  }
  std::vector<Way> WaysOutOfPopups() const {
    std::vector<Way> ways;
    // The loop runs over a copy of the list, so it stays valid even if opening a popup changes the
    // children.
    for (SceneObject* popup : std::vector(menu->Owner().Root().FindChild("Popups")->Children())) {
      if (!popup->Get<PopupView>() || LeavesMenu(*popup)) continue;
      const auto open = [popup] {
        FillPopup(*popup);
        popup->SetActive(true);
        Play(0.5f);  // or the first click could be ignored, too
      };
      // The popup must be visible while its buttons are measured, and hidden again afterwards, or
      // it could cover those of the next one.
      open();
      AddWays(ways, popup->name, *popup, open);
      popup->SetActive(false);
    }
    const auto tell = [] {
      PlatformUtil::ShowAlert("", "No");
      Play(0.1f);
    };
    // The alert is found as the top panel instead of among the popups, so it gets its own way
    // here. Choosing its first answer removes it before the tests begin.
    tell();
    AddWays(ways, "Alert", Panel::Top()->Owner(), tell);
    Panel::Top()->Choose(0);
    return ways;
  }

  TabsController* TabsOf(const std::string& page) const {
    return menu->Owner().FindChild("Pages/" + page)->GetBelow<TabsController>(true);
  }
  // A loop over the result thus runs once for a page without tabs, and Show() skips the null.
  std::vector<SceneObject*> TabsIn(const std::string& page) const {  // null stands for pages without tabs
    return TabsOf(page) ? TabsOf(page)->Owner().Children() : std::vector<SceneObject*>{nullptr};
  }
  // Panels are declined rather than accepted, so that cleaning up buys nothing. Each gets a frame
  // to disappear before the next is looked for; popups and the open page follow.
  void CloseAll() const {
    for (; Panel::Top(); PlayFrame()) Panel::Top()->Decline();
    PopupManager::Instance()->CloseAllPopups();
    menu->HandleBack(true, false);
  }
  // The page is activated before its tab is chosen.
  void Show(const std::string& page, SceneObject* tab) const {
    menu->Owner().FindChild("Pages/" + page)->SetActive(true);
    if (tab) TabsOf(page)->ToggleTab(*tab);
  }
  void Open(const std::string& page, SceneObject* tab) const {
    CloseAll();
    Show(page, tab);
    Play(0.7f);
  }
  // Opens a page with a click on a button that fills the screen.
  void OpenByPressAt(Vec2 place, const std::string& page, SceneObject* tab) const {
    CloseAll();
    SceneObject& screen = Create("Screen");
    // The high order puts this canvas above the menu, so the opener receives the press wherever
    // the place is.
    screen.Add<Canvas>().order = 1000;
    auto& opener = screen.AddChild("Opener").Add<Button>();
    opener.With<Image>();
    // Capturing local variables by reference works because TapAt() delivers the click before this
    // function returns.
    opener.OnClick.Add([&] {
      Destroy(&screen);
      Show(page, tab);
    });
    PlayFrame();
    TapAt(place);
  }
  // Returns null if no price can be reached at its centre, for example because all are covered or
  // disabled.
  Button* FirstPrice(const std::string& page) const {
    for (Button* button : menu->Owner().FindChild("Pages/" + page)->GetAllBelow<Button>()) {
      const SceneObject& object = button->Owner();
      if (Costs(&object) && Pointer::ControlAt(ScreenRectOf(object).Centre()) == &object) return button;
    }
    return nullptr;
  }

  // Press and release get a frame each, so the interface sees two separate events. Whatever
  // control is there receives them, even none.
  static void TapAt(Vec2 place) {
    for (const bool isDown : {true, false}) {
      Input::FeedTouch(0, isDown, place);
      PlayFrame();
    }
  }
  // Returns what the player owns, according to the service.
  static std::string Possessions() {
    // Without loading again, the text could show what the game assumes instead of what the service
    // has stored.
    Reload();
    std::string all = JsonText(*Profile().Currency);
    for (const InventoryItem& item : Own::Store().UserInventory()) all += " " + item.ItemId;
    return all;
  }

  // Returns what the player has chosen on the pages that only need one press.
  static std::string Choices() {
    auto& model = *AppController::Instance()->Model();
    const InputSettings& input = model.InputSettings();
    const AudioSettings& audio = model.AudioSettings();
    std::string choices = Localization::Instance()->Language() + " " + ToText(Profile().CurrentLoadout);
    for (const float value :
         {input.SensivityX(), input.SensivityY(), audio.MusicVolume(), audio.SoundsVolume()})
      choices += " " + ToText(value);
    return choices;
  }

  Ref<MenuHUDController> menu;
};

// A way is tried only where its button lies over a price of the page below. The first press closes
// the popup, and the following ones land on that price.
TEST_P(DoubleClickTest, BuysNothingBelowAPopupThatItCloses) {
  const std::vector<Way> ways = WaysOutOfPopups();
  int prices = 0;  // number of price buttons below the buttons of popups
  for (const std::string page : kPages) {
    for (SceneObject* tab : TabsIn(page)) {
      Open(page, tab);
      for (const Way& way : ways) {
        if (!Costs(Pointer::ControlAt(way.place))) continue;
        const std::string before = Possessions();
        way.open();
        TapAt(way.place);
        Play(0.1f);
        // Counts the cases in which the first press has really uncovered a price after 0.1
        // seconds.
        prices += Costs(Pointer::ControlAt(way.place));
        for (int i = 0; i < 5; ++i) {  // impatient players press more than twice
          TapAt(way.place);
          Play(0.2f);
        }
        Play(0.5f);
        EXPECT_EQ(Possessions(), before) << way.name << " over " << page;
        EXPECT_FALSE(Panel::Top()) << way.name << " over " << page << " asks for money";
        // The presses may have changed the page, so it is opened afresh for the next way.
        Open(page, tab);
      }
    }
  }
  // Without this, the test would pass even if no popup button lay over a price.
  EXPECT_GT(prices, 0);
}

TEST_P(DoubleClickTest, EntersNoTournamentAndStartsNoTutorial) {
  const std::set<std::string> exits{"GameModeActiveButton", "btnTutor"};
  std::set<std::string> below;  // the second clicks
  int exitsTaken = 0;
  for (Button* button : menu->Owner().GetAllBelow<Button>(true)) {
    // The counter is added beside the buttons' own listeners, so it notices a press whatever that
    // press leads to.
    if (exits.contains(button->Owner().name)) button->OnClick.Add([&exitsTaken] { ++exitsTaken; });
  }
  std::vector<Way> ways = WaysOutOfPopups();
  std::erase_if(ways, [](const Way& way) { return !way.name.ends_with("/btnClose"); });
  Open("Home", nullptr);
  const auto openSidebar = [] { Tap(*FindByName("btnMenu")); };
  openSidebar();
  // The sidebar isn't among the popups, so its button is measured while it is open and added by
  // hand.
  ways.push_back({"Sidebar/btnSettings", openSidebar, ScreenRectOf(*FindByName("btnSettings")).Centre()});
  for (const std::string page : {"Home", "Options"}) {
    for (const Way& way : ways) {
      Open(page, nullptr);
      Play(1);  // by then, its buttons react to every press
      way.open();
      TapAt(way.place);
      Play(0.3f);
      // Noted before the second press, which could change what is there.
      if (const SceneObject* next = Pointer::ControlAt(way.place)) below.insert(next->name);
      TapAt(way.place);
      // Taking the count also resets it, so one failure isn't reported again for the next way.
      EXPECT_EQ(std::exchange(exitsTaken, 0), 0) << way.name << " over " << page;
    }
  }
  // These two checks prove that second clicks really fell on the exits. At a width of 1440, the
  // game mode button needn't be hit.
  EXPECT_TRUE(below.contains("btnTutor"));
  EXPECT_TRUE(below.contains("GameModeActiveButton") || GetParam() == 1440);
}

TEST_P(DoubleClickTest, OnTheBackButtonLeadsToTheFirstPage) {
  for (const std::string page : {"Store", "Weapons", "Profile", "Options"}) {
    Open(page, nullptr);
    const Vec2 back = ScreenRectOf(*FindByName("btnBack")).Centre();
    for (int i = 0; i < 2; ++i, Play(0.1f)) TapAt(back);
    EXPECT_TRUE(Find<MenuPages>()->IsHome()) << page;
  }
}

TEST_P(DoubleClickTest, ChangesNothingOnThePageThatItOpens) {
  Own::Profile()->CurrentLoadout = 1;
  for (const auto& [page, name] : {std::pair{"Home", "btnEquipment"},
                                   {"Options", "btnLanguage"},
                                   {"Options", "btnSound"},
                                   {"Options", "btnControls"}}) {
    // The centre and four points near the corners, because different controls of the new page may
    // lie below each. On a button from (100, 200) to (300, 260), the share (0.1, 0.9) is the point
    // (120, 254).
    for (const Vec2 share : {Vec2(0.5f), Vec2(0.1f), Vec2(0.9f), Vec2(0.1f, 0.9f), Vec2(0.9f, 0.1f)}) {
      Open(page, nullptr);
      // Measured once, before the first press replaces the page.
      const Rect button = ScreenRectOf(*FindByName(name));
      const std::string before = Choices();
      for (int i = 0; i < 2; ++i, Play(0.1f)) TapAt(button.Min() + share * (button.Max() - button.Min()));
      EXPECT_EQ(Choices(), before) << name;
    }
  }
}

TEST_P(DoubleClickTest, OnFriendsShowsTheFriends) {
  Open("Home", nullptr);
  const Vec2 place = ScreenRectOf(*FindByName("btnFriends")).Centre();
  for (int i = 0; i < 2; ++i, Play(0.1f)) TapAt(place);
  EXPECT_TRUE(TabsIn("Friends")[0]->Active());
}

// The second click must not close the panel that the first has opened.
TEST_P(DoubleClickTest, OnTheMenuButtonShowsTheSidePanel) {
  Open("Home", nullptr);
  ::DoubleClick(*FindByName("btnMenu"));
  EXPECT_TRUE(FindByName("btnSettings"));
}

TEST_P(DoubleClickTest, NewPricesIgnorePressesAtFirstButBackButtonsDont) {
  Open("Shop", nullptr);
  auto& popup = Registered<PopupNotEnoughCurrencyView>();
  popup.Show(300);
  Play(0.1f);
  const Vec2 price = ScreenRectOf(popup.items.Shown()[0]->BuyController->View().Button->Owner()).Centre();
  // Only 0.1 seconds after the popup appears, this press must have no effect; the same press half
  // a second later must bring up the question.
  TapAt(price);
  Play(0.5f);
  EXPECT_FALSE(Panel::Top());
  TapAt(price);
  Play(0.1f);
  ASSERT_TRUE(Panel::Top());
  const Vec2 yes = ScreenRectOf(Panel::Top()->buttons[0]->Owner()).Centre();
  // Both answers are pressed a moment after the question appears, and neither may close it.
  for (const Vec2 answer : {yes, ScreenRectOf(Panel::Top()->buttons[1]->Owner()).Centre()}) TapAt(answer);
  Play(0.5f);
  ASSERT_TRUE(Panel::Top())
      << "the answer must be ignored until the player has had time to read the question";
  const int before = Balance("GD");
  TapAt(yes);
  Play(3);
  EXPECT_EQ(Balance("GD"), before + 400);

  popup.Show(300);
  Play(0.1f);
  // The first press comes after 0.1 seconds and the sixth after about 1.6. Ignored presses must
  // not prolong the wait forever.
  for (int i = 0; i < 6; ++i, Play(0.3f)) TapAt(price);
  ASSERT_TRUE(Panel::Top()) << "players who keep pressing must get through in the end";
  Panel::Top()->Decline();
  Play(0.5f);
  popup.Show(300);
  Play(0.1f);
  // Closing and going back cost nothing, so they must work at once, without the delay that prices
  // have.
  Tap(*popup.Owner().FindChild("Card/btnClose"));
  Tap(*FindByName("btnBack"));
  Play(0.1f);
  EXPECT_FALSE(menu->Owner().FindChild("Pages/Shop")->ActiveSelf());
}

TEST_P(DoubleClickTest, EachPagesPricesReactAfterThePointerHasMoved) {
  std::set<std::string> tested;
  // Several tabs may show the same button. The map makes sure that it gets one counter only, and
  // its references stay valid when more buttons are added.
  std::map<const Button*, int> presses;
  for (const std::string page : kPages) {
    for (SceneObject* tab : TabsIn(page)) {
      Open(page, tab);
      Button* price = FirstPrice(page);
      if (!price) continue;
      tested.insert(page);
      const auto [pressed, isNew] = presses.try_emplace(price);
      int& count = pressed->second;
      if (isNew) price->OnClick.Add([&count] { ++count; });
      const Vec2 place = ScreenRectOf(price->Owner()).Centre();
      // Moves 300 pixels towards the side with more room: from x = 500 to 800, from 900 to 600.
      const Vec2 elsewhere = place + Vec2(place.x < 700 ? 300 : -300, 0);
      for (const Vec2 first : {place, elsewhere}) {
        Play(0.5f);  // or the last press could count as the first half of this double click
        OpenByPressAt(first, page, tab);
        Play(0.4f);
        count = 0;
        TapAt(place);
        // One press is expected to count if the page was opened from elsewhere, none if it was
        // opened from the same place.
        EXPECT_EQ(count, first == elsewhere) << page << ", " << (tab ? tab->name : "");
      }
    }
  }
  // The other pages are visited as well, but must have no price within reach.
  EXPECT_EQ(tested, (std::set<std::string>{"Store", "Shop"}));
}

INSTANTIATE_TEST_SUITE_P(Widths, DoubleClickTest, testing::Values(1440, 1920, 2560));

}
