/*
 * Buys kill signs on their profile page and checks which of them is worn afterwards, also after a
 * reload.
 */
#include "game/menu/social/kill_signs.h"

#include "tests/app/on_page.h"

namespace {

struct KillSignsTest : OnPage {
  KillSignsTest() : OnPage("Profile/profile_signs") {}
};

TEST_F(KillSignsTest, WhatIsBoughtIsPutOnOnlyWhileThePlayerLooksAtIt) {
  const auto signs = Find<KillsignController>()->View().items.Shown();
  const auto buy = [&](int place) {
    Tap(signs[place]);
    Play(0.1f);
    Tap(*FindByName("btnGetNow"));
  };
  buy(4);
  Play(0.5f);
  EXPECT_EQ(Profile().Progress.KillSign, "image_killsign_04");
  buy(5);
  // Picks another row while the purchase is still under way. Sign 05 must reach the inventory all
  // the same, but 04 stays on.
  signs[0]->OnItemClick.Raise(signs[0]);  // before the answer
  Play(0.5f);
  EXPECT_EQ(Profile().Progress.KillSign, "image_killsign_04");
  EXPECT_TRUE(Own::Store().HasItemInInventoty("image_killsign_05"));
  Find<KillsignController>()->Owner().SetActive(false);
  Reload();
  EXPECT_EQ(Profile().Progress.KillSign, "image_killsign_04");
}

}
