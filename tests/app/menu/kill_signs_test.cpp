/*
 * Opens the kill signs in the profile page and checks that a purchase, a choice or a colour ends
 * up both in the player's progress and on the screen. The fixture starts each test on that tab.
 * The tests act through taps, events and the slider, play on briefly so that the service and the
 * layout can follow, and then compare.
 */
#include "game/menu/social/kill_signs.h"

#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "game/framework/core/color_helper.h"
#include "game/menu/parts/player_profile.h"
#include "tests/app/menu/on_page.h"

namespace {

struct KillSignsTest : OnPage {
  KillSignsTest() : OnPage("Profile/profile_signs") {}
};

TEST_F(KillSignsTest, ABoughtSignIsOnlyUsedWhileItIsSelected) {
  const auto signs = Find<KillsignController>()->View().items.Shown();
  // Returns right after the tap on the button, so the purchase is still under way and the caller
  // decides how long to wait.
  const auto buy = [&](int place) {
    Tap(signs[place]);
    Play(0.1f);
    Tap(*FindByName("btnGetNow"));
  };
  buy(4);
  Play(0.5f);
  EXPECT_EQ(Profile().Progress.KillSign, "image_killsign_04");
  buy(5);
  // Another sign is selected when the purchase completes, so the bought one must reach the
  // inventory without being put on.
  signs[0]->OnItemClick.Raise(signs[0]);  // before the service has answered
  Play(0.5f);
  EXPECT_EQ(Profile().Progress.KillSign, "image_killsign_04");
  EXPECT_TRUE(Own::Store().HasItemInInventoty("image_killsign_05"));
  EXPECT_FALSE(signs[5]->price->Owner().Active());
  Find<KillsignController>()->Owner().SetActive(false);
  Reload();
  EXPECT_EQ(Profile().Progress.KillSign, "image_killsign_04");
}

TEST_F(KillSignsTest, TheCurrentSignIsFullyVisibleEvenInTheLastRow) {
  SceneObject& tab = Find<KillsignController>()->Owner();
  tab.SetActive(false);
  // Changed while the tab is closed, so that opening it has to scroll to the new sign.
  Profile().Progress.KillSign = "image_killsign_15";
  tab.SetActive(true);
  Play(0.1f);
  const Ref<KillsignItem> own = Find<KillsignController>()->View().items.Shown().back();
  EXPECT_TRUE(own->Ready());
  const SceneObject& list = own->Owner().GetAbove<ScrollView>()->Owner();
  // Compares the lower edges, because y grows upwards. One pixel is left for rounding.
  EXPECT_GE(ScreenRectOf(own->Owner()).Min().y, ScreenRectOf(list).Min().y - 1);
}

// The profile page has loaded the card a moment ago.
TEST_F(KillSignsTest, TheProfileCardShowsTheNewColour) {
  const Ref<KillsignController> tab = Find<KillsignController>();
  const std::string before = Profile().Progress.KillSignColor;
  tab->View().Slider->SetValue(90);
  // If the slider had changed nothing, the comparison at the end would also succeed with the old
  // colour.
  ASSERT_NE(Profile().Progress.KillSignColor, before);
  tab->Owner().SetActive(false);
  ShowPlayerProfile(Own::Id());
  Play(0.5f);
  EXPECT_EQ(Registered<PopupPlayerProfileView>().CurrentKillsign->tint,
            kv_ColorHelper::HexToColor(Profile().Progress.KillSignColor));
}

}
