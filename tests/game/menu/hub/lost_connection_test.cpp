#include "game/menu/hub/lost_connection.h"
#include "tests/game/menu/hub/menu_test.h"

namespace {

TEST_F(MenuTest, ALostConnectionShowsItsNumberAndIsRestored) {
  OpenMenu();
  auto& view = AddPopup<PopupLostConnectionView>();
  auto& controller = view.Owner().Add<PopupLostConnectionController>();
  controller.SetView(view);
  controller.mainSceneConnection = hub;
  view.Title = &Child<class Text>(view.Owner(), "Title");

  Rooms::Disconnect();
  MainSceneConnection::LastDisconnectCause = 1040;
  hub->ShowPopupLostConnection();
  EXPECT_EQ(view.Title->text, "ERROR 1040 .");
  MainSceneConnection::LastDisconnectCause = 0;
  hub->ShowPopupLostConnection();
  EXPECT_EQ(view.Title->text, "ERROR 1040 .") << "the popup is already open, so its text must not change";

  view.OnBtnReconnect();
  EXPECT_FALSE(view.Owner().ActiveSelf());
  Play(4);
  EXPECT_TRUE(IsMenuShown());
  EXPECT_TRUE(Rooms::InLobby());
}

}
