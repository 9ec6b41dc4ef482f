/*
 * Checks how the popup manager tracks which popups are open, using tiny popups that close by
 * deactivating their owner. Each test creates its popups hidden and then drives them through the
 * owner's active state, so the order of activation alone decides which one GetUpper reports.
 * Closing through the manager calls the popup's own Close, which is why a popup may refuse to
 * disappear.
 */
#include "game/framework/core/popup_manager.h"

#include "tests/support/world_test.h"

namespace {

struct Plain : PopupView {
  void Close() override { Owner().SetActive(false); }
};
struct First : Plain {};
struct Second : Plain {};
struct Stubborn : Plain {
  // Does nothing, so the owner stays active and CloseAllPopups has to stop instead of trying
  // forever.
  void Close() override {}
};

template <class T>
T& Hidden(const char* name) {
  SceneObject& object = Create(name);
  // Deactivated before the popup is added, so it doesn't count as open until a test activates it.
  object.SetActive(false);
  return object.Add<T>();
}

class PopupTest : public WorldTest {
 protected:
  PopupManager& manager = *PopupManager::Instance();
};

TEST_F(PopupTest, AHiddenPopupIsFetchedByItsClassAndShown) {
  First& popup = Hidden<First>("First");
  manager.RegisterPopup(&popup);
  EXPECT_EQ(manager.GetRegisteredPopup<Second>(), nullptr);
  manager.GetRegisteredPopup<First>()->Owner().SetActive(true);
  EXPECT_EQ(manager.GetUpper(), &popup);
}

TEST_F(PopupTest, OpenOnesStackAndCloseFromTheTop) {
  First& first = Hidden<First>("First");
  Second& second = Hidden<Second>("Second");
  first.Owner().SetActive(true);
  second.Owner().SetActive(true);
  first.Close();
  EXPECT_EQ(manager.GetUpper(), &second);
  // Opening it again puts it above the second popup, so closing the current one uncovers the
  // second.
  first.Owner().SetActive(true);
  manager.CloseCurrentPopup();
  EXPECT_EQ(manager.GetUpper(), &second);
  manager.CloseAllPopups();
  EXPECT_FALSE(manager.IsShowing());
  DestroyNow(&second.Owner());
  EXPECT_EQ(manager.GetRegisteredPopup<Second>(), nullptr);
}

TEST_F(PopupTest, OneThatEndsWhileOpenLeavesTheStack) {
  First& first = Hidden<First>("First");
  Second& second = Hidden<Second>("Second");
  first.Owner().SetActive(true);
  second.Owner().SetActive(true);
  DestroyNow(&second.Owner());
  EXPECT_EQ(manager.GetUpper(), &first);
}

TEST_F(PopupTest, ClosingAllStopsAtOneThatStaysOpen) {
  Hidden<First>("First").Owner().SetActive(true);
  Stubborn& stubborn = Hidden<Stubborn>("Stubborn");
  stubborn.Owner().SetActive(true);
  manager.CloseAllPopups();
  EXPECT_EQ(manager.GetUpper(), &stubborn);
}

}
