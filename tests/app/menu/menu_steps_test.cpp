// Every control of the menu can be reached with a gamepad.
#include "content/menu/visit_popups.h"
#include "engine/ui/button.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/shown.h"
#include "engine/ui/slider.h"
#include "engine/ui/steps.h"
#include "game/account/connection_popups.h"
#include "game/framework/core/virtual_input.h"
#include "game/menu/options/options.h"
#include "game/menu/shell/menu_hud.h"
#include "game/widgets/navigation.h"
#include "tests/app/menu/on_page.h"

namespace {

// Walks through the menu as a gamepad does, in steps to the left, right, up and down, and reports
// controls that no chain of steps reaches. Visit activates a page and passes it on to
// WalkThroughTabs, which calls Walk for the page and for each tab in it. Walk compares the
// controls that can be seen with those that StepFrom leads to. The tests do this for pages, popups
// and the scenes around a match, at two widths of the screen, because the width changes which
// control is next.
class MenuStepsTest : public OnPage, public testing::WithParamInterface<int> {
 protected:
  MenuStepsTest() : OnPage("Home/Rich") {
    CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
    Screen::SetSize({GetParam(), 1080});
  }

  static std::vector<SceneObject*> Controls() {
    std::vector<SceneObject*> controls;
    EachShown([&](const ShownObject& shown) {
      SceneObject& object = shown.object;
      // Something else at the centre means that the object is covered or out of view, so it
      // needn't be reachable.
      if (Pointer::ControlAt(ScreenRectOf(object).Centre()) != &object) return;
      const Button* button = object.Get<Button>();
      const bool isArrow = object.name == "btnScroll";  // the list scrolls on its own as the selection moves
      if (!isArrow && (!button || button->interactable)) controls.push_back(&object);
    });
    return controls;
  }
  // Returns where the pointer is after a step to this control.
  static Vec2 PlaceOn(const SceneObject& control) {
    // Scrolls the list first, because the place on the screen is only right after that.
    if (ScrollView* list = control.GetAbove<ScrollView>()) list->Reveal(control);
    const Slider* slider = control.Get<Slider>();
    // On a slider the pointer rests on the handle, which may be far from the centre of the
    // control.
    return (slider ? slider->handle->ScreenRect() : ScreenRectOf(control)).Centre();
  }
  // Visits all controls, starting from the middle of the screen. No frame runs between the steps, because
  // lists would create new rows.
  static void Walk(const std::string& page) {
    // A breadth-first search: each control that is reached for the first time joins the queue and
    // is later a starting point itself. It stops early once nothing is missed.
    const auto controls = Controls();
    std::set<const SceneObject*> missed(controls.begin(), controls.end()), reached;
    // The null pointer stands for the middle of the screen, where the selection starts.
    std::deque<const SceneObject*> ahead{nullptr};
    for (; !ahead.empty() && !missed.empty(); ahead.pop_front()) {
      const SceneObject* from = ahead.front();
      for (const Vec2 way : {Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1)}) {
        // Left and right change the slider's value instead.
        if (from && from->Get<Slider>() && way.x != 0) continue;
        // Measured again for each direction, since revealing a control can move the list.
        const Vec2 place = from ? PlaceOn(*from) : Screen::Size() / 2.0f;
        const SceneObject* next = Pointer::ControlAt(StepFrom(place, way));
        if (!next || !reached.insert(next).second) continue;
        missed.erase(next);
        ahead.push_back(next);
      }
    }
    for (const SceneObject* control : missed) {
      ADD_FAILURE() << page << ": no step of a gamepad leads to " << control->Description()
                    << ". Place it beside, above or below another control, and not in the corner of one.";
    }
  }
  // Tabs can contain tabs.
  static void WalkThroughTabs(const SceneObject& page, const std::string& name) {
    // Walks the page as it opens, then each tab, which may have further tabs inside. The name
    // grows with the depth, so a failure tells the path, such as "Page/Tab/Inner".
    Walk(name);
    for (TabsController* tabs : page.GetAllBelow<TabsController>()) {
      // Groups of tabs that are switched off can't be used, so they are left out.
      if (!tabs->Owner().Active()) continue;
      for (SceneObject* tab : tabs->Owner().Children()) {
        tabs->ToggleTab(*tab);
        Play(0.1f);
        WalkThroughTabs(*tab, name + "/" + tab->name);
      }
    }
  }
  static void Visit(SceneObject& page) {
    page.SetActive(true);
    Play(0.5f);
    WalkThroughTabs(page, page.name);
  }
};

TEST_P(MenuStepsTest, ReachEveryControlOfEachPage) {
  for (SceneObject* page : Find<MenuHUDController>()->Owner().FindChild("Pages")->Children()) {
    Visit(*page);
    if (const auto* options = page->Get<OptionsView>()) {
      for (const auto& part : options->pages) {
        Visit(part->Owner());
        // Hides the part again, or it would cover the next one.
        part->Owner().SetActive(false);
      }
    }
    // Leaves only the first page open, so that the next page isn't walked together with this one.
    page->SetActive(page->name == "Home");
  }
}

TEST_P(MenuStepsTest, ReachEveryControlOfEachPopup) {
  SceneObject& screen = Find<MenuHUDController>()->Owner().Root();
  std::vector<SceneObject*> popups = screen.FindChild("Popups")->Children();
  popups.push_back(screen.FindChild("PopupNewUpdateView"));
  popups.push_back(screen.FindChild("MenuHUD/Sidebar/SidebarMenu"));
  for (SceneObject* popup : popups) {
    // Gives the popup its contents before it is shown, as nothing in the game has opened it here.
    FillPopup(*popup);
    Visit(*popup);
    popup->SetActive(false);
    PlayFrame();
  }
}

TEST_P(MenuStepsTest, ReachEveryControlOfEachPageOfAMatch) {
  for (const char* scene : {"Pause", "Death", "Results", "Experience", "Boxes", "RewardsTournament"}) {
    Scenes::Load(scene);
    Play(8);
    // Walk finds nothing wrong with an empty screen, so a scene that failed to show its controls
    // would pass without this check.
    EXPECT_FALSE(Controls().empty()) << scene;
    Walk(scene);
    // Scenes without this button have no settings to visit.
    if (!FindByName("btnSettings")) continue;
    Tap(*FindByName("btnSettings"));
    Play(0.5f);
    Walk("Settings");
  }
}

INSTANTIATE_TEST_SUITE_P(Widths, MenuStepsTest, testing::Values(1920, 2560));

}
