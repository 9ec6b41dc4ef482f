// The popup for choosing a region, used with its buttons in the real menu.
#include "game/menu/hub/region_chooser.h"

#include "app/rooms.h"
#include "app/services.h"
#include "content/content.h"
#include "engine/picture/screen.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "engine/storage/settings.h"
#include "game/widgets/toggle_button.h"
#include "services/rooms/client.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

// Drives the region popup through the real main menu and checks when a choice reaches Rooms. The
// constructor starts the services, registers the content, marks the tutorial as complete and
// prefers EU; each test then loads MainScene and passes the welcome buttons. Chosen() reads the
// toggles back, so that the marked region can be compared with the stored one.
class RegionTest : public WorldTest {
 protected:
  RegionTest() {
    StartRooms({}, StartServices({{}, Files::PlayerFolder() / "services", false}));
    RegisterContent();
    Settings::SetInt("TutorialComplete", 1);
    Rooms::SetPreferredRegion(Region::eu);
  }
  // A space follows each code, so "EU " proves that exactly one toggle is on; two would give
  // something like "EU JP ".
  static std::string Chosen() {
    std::string regions;
    for (const auto& row : Find<PopupChangeRegionView>()->regions.Shown()) {
      if (row->Get<ToggleButton>()->IsOn()) regions += row->regionCode->text + " ";
    }
    return regions;
  }
};

TEST_F(RegionTest, ARegionIsOnlySavedIfConfirmed) {
  Scenes::Load("MainScene");
  for (const char* name : {"btnAgree", "btnContinue", "btnSignIn", "btnGoOn"}) Choose(name);
  // The first round ends with btnClose, the second with changeButton. As the second round expects
  // EU again at its start, closing must have dropped the JP of the first.
  for (const char* end : {"btnClose", "changeButton"}) {
    Choose("btnRegion");
    Play(4);
    const auto& regions = Find<PopupChangeRegionView>()->regions;
    ASSERT_EQ(regions.Shown().size(), 12u);
    EXPECT_EQ(Chosen(), "EU ");
    Tap(regions.Shown()[3]->Owner());
    EXPECT_EQ(Chosen(), "JP ");
    Tap(regions.Shown()[0]->Owner());
    EXPECT_EQ(Chosen(), "EU ");
    Tap(regions.Shown()[3]->Owner());
    EXPECT_EQ(Chosen(), "JP ");
    EXPECT_EQ(Rooms::PreferredRegion(), Region::eu);
    Choose(end);
    EXPECT_FALSE(Find<PopupChangeRegionView>());
  }
  EXPECT_EQ(Rooms::PreferredRegion(), Region::jp);
  Play(5);
  EXPECT_TRUE(Rooms::IsConnected());
  EXPECT_EQ(FindByName("regionText")->Get<Text>()->text, "JP");
}

TEST_F(RegionTest, ThePopupNeverAppearsWithoutItsList) {
  Scenes::Load("MainScene");
  for (const char* name : {"btnAgree", "btnContinue", "btnSignIn", "btnGoOn"}) Choose(name);
  Play(4);
  const auto* popup = ShowPopup<PopupChangeRegionView>();
  do PlayFrame();
  while (IsPictureKept());
  EXPECT_TRUE(popup->main->ActiveSelf());
}

}
