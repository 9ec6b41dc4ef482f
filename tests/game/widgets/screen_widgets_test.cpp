// The game's own widgets, as players use them.
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/ui/widgets.h"
#include "game/widgets/character_view.h"
#include "game/widgets/navigation.h"
#include "game/widgets/scene_tools.h"
#include "game/widgets/toggle_button.h"
#include "game/widgets/value_views.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Builds widgets on a sleeping screen, so that a test can set their fields before Wake() starts
// them. What the widgets report is collected in heard, in order.
class ScreenWidgetsTest : public WorldTest {
 protected:
  // Widgets are built while their screen is inactive.
  ScreenWidgetsTest() { screen.SetActive(false); }
  void Wake() { screen.SetActive(true); }

  // Uses the type's own Build if it has one, because such widgets need more than the bare
  // component.
  template <class T>
  T& Make(SceneObject& parent, const std::string& name, int column = 0) {
    SceneObject& object = parent.AddChild(name);
    // Columns are 220 apart and widgets 200 wide, so neighbours don't overlap and a tap hits just
    // one of them.
    PlaceOf(object) = {Anchor::BottomLeft, {static_cast<float>(column) * 220, 0}, {200, 80}};
    if constexpr (requires { T::Build(object); }) {
      return T::Build(object);
    } else {
      return object.Add<T>();
    }
  }
  SceneObject& screen = Create("Menu").Add<Canvas>().Owner();
  std::vector<std::string> heard;
};

TEST_F(ScreenWidgetsTest, OnlyOneButtonInAGroupIsOn) {
  SceneObject& bar = screen.AddChild("Bar");
  std::vector<ToggleButton*> buttons;
  for (const int i : {0, 1, 2}) {
    auto& button = Make<ToggleButton>(bar, "tab", i);
    button.OnToggleButtonClick.Add([this, i](bool on, const Ref<SceneObject>& shown) {
      heard.push_back("click " + std::to_string(i) + (on ? " on" : " off") + " " + shown->name);
    });
    buttons.push_back(&button);
  }
  buttons[1]->initialValue = true;
  Wake();
  // These listeners are added after Wake(), so they don't hear how the buttons take their initial
  // values.
  for (const int i : {0, 1, 2}) {
    buttons[i]->OnToggleButtonChanged.Add([this, i](bool on, const Ref<SceneObject>&) {
      heard.push_back(std::to_string(i) + (on ? " on" : " off"));
    });
  }
  // The button is on already, so nothing has changed and nothing is reported.
  buttons[1]->SetIsOn(true);
  EXPECT_THAT(heard, IsEmpty());
  Tap(*buttons[2]);
  // A button that is on can't be switched off by a tap in this mode. The second tap isn't even
  // reported as a click.
  Tap(*buttons[2]);
  // The tapped button reports its change and the click before the old one reports that it is off.
  // A listener can therefore meet two buttons that are on.
  EXPECT_THAT(heard, ElementsAre("2 on", "click 2 on On", "1 off"));

  heard.clear();
  // Now the same tap switches the button off and leaves the group without any that is on.
  buttons[2]->allowSwitchOff = true;
  Tap(*buttons[2]);
  EXPECT_THAT(heard, ElementsAre("2 off", "click 2 off Off"));

  // When the screen wakes again, this button goes back to its initial value, although it was off
  // before.
  buttons[1]->resetInitialOnEnable = true;
  screen.SetActive(false);
  Wake();
  EXPECT_TRUE(buttons[1]->IsOn());
}

TEST_F(ScreenWidgetsTest, ANavigationButtonThatLooksDisabledStillWorks) {
  auto& next = Make<NavButton>(screen, "next");
  next.OnClick.Add([this] { heard.push_back("next"); });
  Wake();
  // This changes the look and the answer of Enabled(), but not whether clicks are passed on. Who
  // listens to OnClick has to ask Enabled() if it matters.
  next.SetEnabled(false);
  next.SetEnabledNotification(true);
  EXPECT_TRUE(next.disabledState->Active() && next.notification->Active() && !next.enabledState->Active());
  EXPECT_FALSE(next.Enabled());
  Tap(next);
  EXPECT_THAT(heard, ElementsAre("next"));
}

TEST_F(ScreenWidgetsTest, TabsReportTheOldAndTheNewOne) {
  auto& tabs = Make<TabsController>(screen, "Tabs");
  tabs.OnTabToggleStarted.Add([this](const Ref<SceneObject>& tab) { heard.push_back("from " + tab->name); });
  tabs.OnTabToggleEnded.Add([this](const Ref<SceneObject>& tab) { heard.push_back("to " + tab->name); });
  SceneObject& online = tabs.Owner().AddChild("online");
  Wake();
  // With a single tab nothing is chosen. Only once there is a second one does ToggleFirst select
  // the first.
  tabs.ToggleFirst();
  EXPECT_FALSE(tabs.CurrentTab);
  SceneObject& requests = tabs.Owner().AddChild("requests");
  tabs.ToggleFirst();
  EXPECT_EQ(tabs.CurrentTab, &online);
  // The first choice has no old tab to leave, so neither event is raised.
  EXPECT_THAT(heard, IsEmpty());
  // The old tab is reported and the new one after it. The old one is also switched off.
  tabs.ToggleTab(requests);
  EXPECT_FALSE(online.Active());
  tabs.ToggleFirst();
  EXPECT_THAT(heard, ElementsAre("from online", "to requests", "from requests", "to online"));
}

TEST_F(ScreenWidgetsTest, ArrowsShowWhereAListContinues) {
  struct Case {
    bool horizontal;
    int items;
    float position;
    bool first, second;
  };
  // Four items show no arrow at all, the fifth brings them. A row begins at position 0, but a
  // column at 1, its top. So a column at 1 shows just the second arrow, as a row at 0 does.
  for (const Case& one :
       {Case{true, 4, 0, false, false}, Case{true, 5, 0, false, true}, Case{true, 5, 0.5f, true, true},
        Case{true, 5, 1, true, false}, Case{false, 5, 1, false, true}, Case{false, 5, 0, true, false}}) {
    SceneObject& page = screen.AddChild("Page");
    auto& list = Make<ScrollView>(page, "list");
    if (one.horizontal) {
      list.MakeRow();
    } else {
      list.MakeColumn();
    }
    for (int i = 0; i < one.items; ++i)
      PlaceOf(list.content->AddChild("item")) = {Anchor::TopLeft, {}, {150, 150}};
    auto& arrows = page.Add<ScrollArrows>();
    arrows.scrollRect = &list;
    arrows.horizontal = one.horizontal;
    arrows.arrow1 = &page.AddChild("arrow1");
    arrows.arrow2 = &page.AddChild("arrow2");
    Wake();
    // The list gets a frame with its new items before it is scrolled, and another one below for
    // the arrows to follow.
    PlayFrame();
    if (one.horizontal) {
      list.SetHorizontalPosition(one.position);
    } else {
      list.SetVerticalPosition(one.position);
    }
    PlayFrame();
    EXPECT_EQ(std::pair(arrows.arrow1->Active(), arrows.arrow2->Active()), std::pair(one.first, one.second))
        << (one.horizontal ? "horizontal, " : "vertical, ") << one.items << " items at " << one.position;
    // The screen sleeps again, so that the next case's page is also built before it wakes.
    screen.SetActive(false);
    DestroyNow(&page);
  }
}

TEST_F(ScreenWidgetsTest, AProgressBarShowsTheShareGivenByItsTexts) {
  auto& bar = Make<FillProgressImage>(screen, "Bar");
  bar.progressImage = &Make<Image>(screen, "Fill");
  bar.progressScroll = &Make<ScrollBar>(screen, "Scroll");
  bar.currentValueText = &Make<Text>(screen, "Current");
  bar.maxValueText = &Make<Text>(screen, "Max");
  Wake();
  // The order of the rows matters. 30 of 120 is a quarter, and 150 of 120 is cut to 1. "-" is no
  // number, and the share stays at the 1 of the row before. A maximum of 0 gives 0 instead of a
  // division by zero.
  for (const auto& [current, most, share] : {std::tuple{"30", "120", 0.25f},
                                             {"150", "120", 1.0f},
                                             {"-", "120", 1.0f},
                                             {"5", "0", 0.0f},
                                             {"60", "120", 0.5f}}) {
    bar.currentValueText->text = current;
    bar.maxValueText->text = most;
    // Nobody tells the bar about the new texts. It has to notice them itself within this time.
    Play(0.2f);
    EXPECT_EQ(bar.progressImage->fill, share) << current << " of " << most;
    EXPECT_EQ(bar.progressScroll->Size(), share);
  }
}

TEST_F(ScreenWidgetsTest, ACharacterTurnsWithTheFinger) {
  auto& area = Make<CharacterSwipeForRotation>(screen, "Area");
  area.OnCharacterAreaClick.Add([this] { heard.push_back("click"); });
  SceneObject& character = Create("Character");
  character.SetEulerAngles({0, 30, 0});
  Wake();
  area.SetCharacter(&character);
  // A drag of 40 to the right turns the character back by 20 degrees, from 30 to 10. It must not
  // count as a click as well.
  Drag(area, {40, 0});
  EXPECT_NEAR(character.EulerAngles().y, 10, 0.01f);
  EXPECT_THAT(heard, IsEmpty());
  Tap(area);
  EXPECT_THAT(heard, ElementsAre("click"));
  // Closing the area gives the character back the angle it had when it was handed over.
  area.Owner().SetActive(false);
  EXPECT_NEAR(character.EulerAngles().y, 30, 0.01f);
}

TEST_F(ScreenWidgetsTest, ACamerasPositionDependsOnTheScreensShape) {
  SceneObject& object = Create("Camera");
  object.SetActive(false);
  object.SetLocalEulerAngles({10, 0, 0});
  auto& camera = object.Add<Camera>();
  auto& mix = object.Add<MixCameraPosition>();
  mix.firstAspect = 1, mix.secondAspect = 2;
  mix.secondPosition = {4, 0, 0};
  mix.secondRotationY = 40;
  object.SetActive(true);
  // The share is the aspect's place between 1 and 2, limited to that range: 1.25 gives a quarter,
  // so x is 1 and the turn 10 degrees. 0.5 and 3 stay at the ends. The tilt of 10 degrees isn't
  // part of the mix and must survive.
  for (const auto& [aspect, share] : {std::pair{0.5f, 0.0f}, {1.25f, 0.25f}, {3.0f, 1.0f}}) {
    camera.aspect = aspect;
    PlayFrame();
    EXPECT_NEAR(object.LocalPosition().x, 4 * share, 0.001f);
    EXPECT_NEAR(object.LocalEulerAngles().y, 40 * share, 0.01f);
    EXPECT_NEAR(object.LocalEulerAngles().x, 10, 0.01f);
  }
}

TEST_F(ScreenWidgetsTest, ADirectChildIsFoundBeforeADeeperOne) {
  SceneObject& first = screen.AddChild("first");
  SceneObject& hand = screen.AddChild("second").AddChild("hand");
  EXPECT_EQ(TransformDeepChildExtension::FindDeepChild(&screen, "hand"), &hand);
  // This hand comes first if the tree is searched branch by branch. The direct child, added last,
  // must still win.
  first.AddChild("deep").AddChild("hand");
  SceneObject& direct = screen.AddChild("hand");
  EXPECT_EQ(TransformDeepChildExtension::FindDeepChild(&screen, "hand"), &direct);
  EXPECT_EQ(TransformDeepChildExtension::FindDeepChild(&screen, "foot"), nullptr);
  // A missing root is allowed and finds nothing.
  EXPECT_EQ(TransformDeepChildExtension::FindDeepChild(nullptr, "hand"), nullptr);
}

}
