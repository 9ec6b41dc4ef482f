/*
 * Opens popups, pages and panels and checks which of them is on top and which one closes next. A
 * popup enters the manager's stack when its object is activated and leaves it when the object is
 * deactivated or destroyed. The manager looks popups up by class, so the tests use several classes
 * that hardly differ. The back key is tested by pressing Escape, which should deal with one thing
 * per press.
 */
#include "game/framework/core/popup_manager.h"

#include "engine/picture/screen.h"
#include "engine/ui/widgets.h"
#include "game/account/connection_popups.h"
#include "game/framework/core/back_key.h"
#include "services/panels/panel.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

struct Plain : PopupView {
  void Close() override { Owner().SetActive(false); }
};
struct First : Plain {};
struct Second : Plain {};
// Stays open when asked to close, to test that closing all popups copes with a refusal.
struct Stubborn : Plain {
  void Close() override {}
};

template <class T>
T& Hidden(const char* name) {
  SceneObject& object = Create(name);
  // The object must be inactive before T is added, or the popup would count as open from the
  // start.
  object.SetActive(false);
  return object.Add<T>();
}

class PopupTest : public WorldTest {
 protected:
  PopupManager& manager = *PopupManager::Instance();
};

TEST_F(PopupTest, HiddenPopupsAreFoundByTheirClass) {
  First& popup = Hidden<First>("First");
  manager.RegisterPopup(&popup);
  EXPECT_EQ(manager.GetRegisteredPopup<Second>(), nullptr);
  manager.GetRegisteredPopup<First>()->Owner().SetActive(true);
  EXPECT_EQ(manager.GetUpper(), &popup);
}

TEST_F(PopupTest, OpenPopupsAreStackedAndCloseFromTheTop) {
  First& first = Hidden<First>("First");
  Second& second = Hidden<Second>("Second");
  first.Owner().SetActive(true);
  second.Owner().SetActive(true);
  first.Close();
  EXPECT_EQ(manager.GetUpper(), &second);
  // Opening it again puts first above second, so CloseCurrentPopup closes first and second is on
  // top once more.
  first.Owner().SetActive(true);
  manager.CloseCurrentPopup();
  EXPECT_EQ(manager.GetUpper(), &second);
  manager.CloseAllPopups();
  EXPECT_FALSE(manager.IsShowing());
  // A closed popup stays registered; only its destruction makes the lookup give null.
  DestroyNow(&second.Owner());
  EXPECT_EQ(manager.GetRegisteredPopup<Second>(), nullptr);
}

TEST_F(PopupTest, APopupDestroyedWhileOpenLeavesTheStack) {
  First& first = Hidden<First>("First");
  Second& second = Hidden<Second>("Second");
  first.Owner().SetActive(true);
  second.Owner().SetActive(true);
  DestroyNow(&second.Owner());
  EXPECT_EQ(manager.GetUpper(), &first);
}

TEST_F(PopupTest, ClosingAllLeavesOnlyPopupsThatRefuse) {
  First& first = Hidden<First>("First");
  Stubborn& stubborn = Hidden<Stubborn>("Stubborn");
  first.Owner().SetActive(true);
  stubborn.Owner().SetActive(true);
  // The popup that refuses is on top. Closing must go on to the one below it and must not repeat
  // until the stack is empty.
  manager.CloseAllPopups();
  EXPECT_EQ(manager.GetUpper(), &stubborn);
  EXPECT_FALSE(first.Owner().ActiveSelf());
}

struct Page : Component {
  // The page takes the back key each time it is enabled, so a page that was hidden and shown again
  // is the latest to have asked for it.
  void WhenEnabled() override { BackKey::Take(this, &Page::GoBack); }
  void GoBack() { Owner().SetActive(false); }
};

TEST_F(PopupTest, TheBackKeyClosesOnePopupOrPageAtATime) {
  SceneObject& menu = Create("Menu");
  menu.Add<Canvas>();
  SceneObject &page = menu.AddChild("Page"), &upper = menu.AddChild("Upper");
  page.Add<Page>(), upper.Add<Page>();
  Plain &first = menu.AddChild("First").Add<First>(), &second = menu.AddChild("Second").Add<Second>();
  // Showing first again moves it above second, both in the stack and among the menu's children.
  first.Owner().SetActive(false);
  first.Owner().SetActive(true);
  EXPECT_EQ(menu.Children().back(), &first.Owner());  // the popup that is closing is in front
  // Enabled last, this page closes before the upper one, but still after both popups.
  page.SetActive(false);
  page.SetActive(true);  // behind the popups

  InputField& field = menu.AddChild("Name").Add<InputField>();
  field.SetFocused(true);
  const auto open = [&] {
    std::string names;
    for (const SceneObject* object : {&page, &upper, &second.Owner(), &first.Owner()}) {
      if (object->Active()) names += object->name + " ";
    }
    return names;
  };
  // The first press only takes the focus from the input field; the loop below starts with
  // everything still open.
  Press(Key::Escape);
  EXPECT_FALSE(field.Focused());
  std::optional<int> answer;
  Panel::Show({"Special offer", "", {"Take it", "Close"}},
              [&](int button, const std::string&) { answer = button; });
  Press(Key::Escape);
  // The panel is answered before any popup closes, and Escape picks the last button: 1 of two
  // here, 0 when there is just one.
  EXPECT_EQ(answer, 1);
  // Each text is what is open before a press, so the fifth press happens with nothing left to
  // close.
  for (const char* left : {"Page Upper Second First ", "Page Upper Second ", "Page Upper ", "Upper ", ""}) {
    EXPECT_EQ(open(), left);
    Press(Key::Escape);
  }
  Panel::Show({"", "Nothing is below", {"OK"}}, [&](int button, const std::string&) { answer = button; });
  Press(Key::Escape);
  EXPECT_EQ(answer, 1) << "an impatient press must not answer a panel that has just appeared";
  Play(0.5f);
  Press(Key::Escape);
  EXPECT_EQ(answer, 0);
}

TEST_F(PopupTest, TheBackKeyDoesntCloseWaitingPopups) {
  Hidden<First>("First").Owner().SetActive(true);
  auto& pending = Hidden<PopupPending>("Pending");
  pending.Show();
  EXPECT_TRUE(IsPictureKept()) << "it must not flash up if the answer comes immediately";
  Press(Key::Escape);
  EXPECT_TRUE(pending.Owner().Active());
  // Only code closes the waiting popup. Once it is gone, the next press reaches the popup below
  // it.
  pending.Close();
  Press(Key::Escape);
  EXPECT_FALSE(manager.IsShowing());
}

}
