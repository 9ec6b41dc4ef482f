// The loading screens of the real menu.
#include "engine/ui/image.h"
#include "engine/ui/pointer.h"
#include "game/account/connection_popups.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/loading.h"
#include "game/menu/hub/loading_contents.h"
#include "game/menu/hub/main_scene_connection.h"
#include "services/rooms/client.h"
#include "tests/app/menu/on_page.h"

namespace {

class LoadersTest : public OnPage {
 protected:
  LoadersTest() : OnPage("Home") {}
  // Both ids are static and would otherwise still be set when the next test in this process
  // starts.
  ~LoadersTest() override { Hub::currentMatchId = Hub::nextMatchId = 0; }
  using Hub = MainSceneConnection;
};

TEST_F(LoadersTest, LoadingScreensShowTheArenaAndWhatIsHappening) {
  auto& hub = *Find<Hub>();
  SceneObject& wait = *hub.LoadingPrefab->Get<Loading>()->_main;
  // The text depends on three things. Without any match it is a plain wait; after match 2 it is a
  // return, unless a next match is set, too. Where others can join, it speaks of connecting,
  // although the last row has a latest match and no next one, like the second.
  struct {
    int latest, next;
    bool isAlone;
    std::string text;
  } const kCases[]{{0, 0, true, "menu_wait"},
                   {2, 0, true, "menu_returning"},
                   {2, 2, true, "menu_entering_match"},
                   {3, 0, false, "menu_connecting"}};  // others can join these rooms
  for (const auto& one : kCases) {
    Hub::currentMatchId = one.latest, Hub::nextMatchId = one.next;
    Rooms::SetOthersCanCome(!one.isAlone);
    hub.ShowLoading(true, true);
    Play(0.1f);
    EXPECT_EQ(wait.FindChild("Text")->Get<LocalizationTextUI>()->LocalizationKey(), one.text);
    const auto arena = wait.FindChild("Arena")->Get<Image>()->sprite;
    // Ids count from 1 but the scenes from 0, so match 2 has the picture of m_scenes[1]. Without a
    // latest match, any picture will do.
    EXPECT_TRUE(one.latest > 0 ? arena == hub.m_scenes[one.latest - 1].m_Preview : arena != nullptr);
    EXPECT_FALSE(wait.FindChild("Hint")->Get<Text>()->text.empty());
    // Hidden again, so that the next case opens the screen anew with its own values.
    hub.ShowLoading(false, true);
  }
  Rooms::SetOthersCanCome(false);
}

// After a match, the player stays in its room until the server has answered.
TEST_F(LoadersTest, OnlyTheWayToAMatchIsCalledSo) {
  auto& hub = *Find<Hub>();
  Hub::currentMatchId = 2;
  // Offline, the room can be created without a server, which puts the player in a room as after a
  // match.
  Rooms::SetOffline(true);
  ASSERT_TRUE(Rooms::Create("last match", {}));
  hub.ShowLoading(true, true);
  // The screen stays open between the two steps, so its text has to follow the flag while it is
  // shown.
  for (const bool isNext : {false, true}) {
    hub.RoomIsCheking = isNext;
    Play(0.1f);
    EXPECT_EQ(hub.LoadingPrefab->GetBelow<LoadingStatus>()->Get<LocalizationTextUI>()->LocalizationKey(),
              isNext ? "menu_entering_match" : "menu_returning");
  }
}

TEST_F(LoadersTest, NothingCoversTheNewsOfANewVersion) {
  auto& hub = *Find<Hub>();
  // Shown first on purpose: everything that opens after it must still end up below it.
  ShowPopup<PopupNewUpdateView>();
  hub.ShowPopupLostConnection();
  ShowPopup<PopupAlreadyLoggedInView>();
  hub.ShowPending(true);
  hub.ShowLoading(true, true);
  Play(0.1f);
  EXPECT_TRUE(CanPress("btnUpdate"));
  const Vec2 again = ScreenRectOf(*FindByName("btnReconnect")).Centre();
  EXPECT_FALSE(Pointer::ControlAt(again))
      << "another press at the same place must not hit a button, because that one quits the game";
}

}
